#include "device_kind.h"

#include <QPainter>
#include <QPainterPath>
#include <QtMath>

using light_enums::DeviceCategory;

QPen roundPen(const QColor& color, double width) {
  return {color, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin};
}

QColor faded(QColor color, double alpha) {
  color.setAlphaF(color.alphaF() * float(alpha));
  return color;
}

namespace {

// Draws in fractions of its box, while strokes and corners keep their size.
class KindPainter {
 public:
  KindPainter(QPainter& painter, QSizeF size, const QColor& color, bool filled)
      : painter_(painter), size_(size), color_(color), filled_(filled) {
    painter_.setPen(roundPen(color, 2));
  }

  QPointF at(double x, double y) const { return {x * size_.width(), y * size_.height()}; }
  QRectF box(double x, double y, double width, double height) const {
    return {at(x - width / 2, y - height / 2), at(x + width / 2, y + height / 2)};
  }
  QRectF circle(double x, double y, double radius) const {
    const QPointF reach(radius * size_.width(), radius * size_.width());
    return {at(x, y) - reach, at(x, y) + reach};
  }

  void outline(const QPainterPath& path) { painter_.strokePath(path, painter_.pen()); }
  void shape(const QPainterPath& path) {
    if (filled_) painter_.fillPath(path, faded(color_, 0.25));
    outline(path);
  }
  void roundedBox(const QRectF& rect, double radius) {
    QPainterPath path;
    path.addRoundedRect(rect, radius, radius);
    shape(path);
  }
  void ellipse(const QRectF& rect) {
    QPainterPath path;
    path.addEllipse(rect);
    shape(path);
  }
  void line(QPointF from, QPointF to) { painter_.drawLine(from, to); }
  void dot(QPointF centre, double radius) {
    QPainterPath path;
    path.addEllipse(centre, radius, radius);
    painter_.fillPath(path, color_);
  }
  void arc(const QRectF& rect, double from, double sweep) {
    QPainterPath path;
    path.arcMoveTo(rect, -qRadiansToDegrees(from));
    path.arcTo(rect, -qRadiansToDegrees(from), -qRadiansToDegrees(sweep));
    outline(path);
  }

  void bulb() {
    const QRectF glass = circle(0.5, 0.38, 0.35);
    QPainterPath path;
    const double neck = -90 - qRadiansToDegrees(0.65);
    path.arcMoveTo(glass, neck);
    path.arcTo(glass, neck, -qRadiansToDegrees(4.98));
    path.lineTo(at(0.62, 0.72));
    path.lineTo(at(0.38, 0.72));
    path.closeSubpath();
    shape(path);
    line(at(0.4, 0.8), at(0.6, 0.8));
    line(at(0.44, 0.88), at(0.56, 0.88));
  }
  void lightStrip() {
    QPainterPath path(at(0.15, 0.75));
    path.cubicTo(at(0.35, 0.2), at(0.65, 1), at(0.85, 0.35));
    if (filled_) painter_.strokePath(path, roundPen(faded(color_, 0.35), 6));
    outline(path);
    for (const QPointF place : {at(0.22, 0.6), at(0.48, 0.5), at(0.78, 0.45)}) dot(place, 2.2);
  }
  void ceilingLight() {
    ellipse(box(0.5, 0.45, 0.85, 0.42));
    QPainterPath mount;
    mount.addRoundedRect(box(0.5, 0.22, 0.38, 0.14), 3, 3);
    outline(mount);
    QPainterPath glow(at(0.25, 0.72));
    glow.quadTo(at(0.5, 0.82), at(0.75, 0.72));
    outline(glow);
  }
  void portableLight() {
    roundedBox(box(0.5, 0.55, 0.46, 0.58), 8);
    QPainterPath handle(at(0.32, 0.26));
    handle.cubicTo(at(0.32, 0.08), at(0.68, 0.08), at(0.68, 0.26));
    outline(handle);
    line(at(0.5, 0.4), at(0.5, 0.68));
  }
  void smartPlug() {
    roundedBox(box(0.5, 0.5, 0.65, 0.65), 8);
    dot(at(0.4, 0.48), 2.5);
    dot(at(0.6, 0.48), 2.5);
    line(at(0.46, 0.62), at(0.54, 0.62));
  }
  void switchDevice() {
    roundedBox(box(0.5, 0.5, 0.6, 0.75), 6);
    line(at(0.28, 0.5), at(0.72, 0.5));
    dot(at(0.5, 0.35), 2);
  }
  void sensor() {
    ellipse(circle(0.5, 0.6, 0.28));
    arc(circle(0.5, 0.6, 0.42), 3.8, 1.88);
    arc(circle(0.5, 0.6, 0.56), 3.9, 1.68);
  }

 private:
  QPainter& painter_;
  QSizeF size_;
  QColor color_;
  bool filled_;
};

}  // namespace

void paintDeviceKind(QPainter& painter, DeviceCategory kind, QSizeF size, const QColor& color,
                     bool filled) {
  KindPainter icon(painter, size, color, filled);
  switch (kind) {
    case DeviceCategory::Bulb:
      return icon.bulb();
    case DeviceCategory::LightStrip:
      return icon.lightStrip();
    case DeviceCategory::CeilingLight:
      return icon.ceilingLight();
    case DeviceCategory::PortableLight:
      return icon.portableLight();
    case DeviceCategory::SmartPlug:
      return icon.smartPlug();
    case DeviceCategory::SwitchDevice:
      return icon.switchDevice();
    case DeviceCategory::Sensor:
      return icon.sensor();
  }
}
