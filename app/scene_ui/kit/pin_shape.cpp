/*
 * Paints a pin in layers: shadow, white edge, colour and gloss, all from one outline. Changed
 * properties lead to repaint(), which fits the item's size and asks for a new painting. The
 * blurred shadow is kept from one painting to the next and made again only for another outline or
 * pixel size.
 */
#include "pin_shape.h"

#include <QPainter>
#include <algorithm>
#include <cmath>

#include "any_change.h"
#include "color_maths.h"
#include "pin_path.h"
#include "soft_painting.h"

namespace {

// The larger shadow falls by 4 and fades out within 2.5 * 7 = 17.5, which makes 21.5.
constexpr double kShadowReach = 22;

QColor shade(double opacity) {
  return QColor::fromRgbF(10 / 255.0F, 13 / 255.0F, 16 / 255.0F, float(opacity));
}

void paintShadow(QPainter& painter, const QPainterPath& shape, double fall, double sigma,
                 double opacity) {
  const double reach = 2.5 * sigma;
  const QPainterPath fallen = shape.translated(0, fall);
  paintSoftly(
      painter, fallen.boundingRect().adjusted(-reach, -reach, reach, reach), sigma,
      [&](QPainter& soft) { soft.fillPath(fallen, QColor::fromRgbF(0, 0, 0, float(opacity))); });
}

void paintGloss(QPainter& painter, const QPainterPath& shape) {
  const QRectF box = shape.boundingRect();
  const auto fromAbove = [&](std::initializer_list<double> opacities) {
    QLinearGradient gradient(box.topLeft(), box.bottomLeft());
    double place = 0;
    for (const double opacity : opacities) {
      gradient.setColorAt(place, shade(opacity));
      place += 1.0 / double(opacities.size() - 1);
    }
    return gradient;
  };
  painter.fillPath(shape, fromAbove({0, 0.05}));
  painter.strokePath(
      shape, QPen(fromAbove({0.05, 0.1, 0.5}), 0.5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
}

}  // namespace

PinShape::PinShape(QQuickItem* parent) : QQuickPaintedItem(parent) {
  setAntialiasing(true);
  onAnyChange(this, staticMetaObject, "repaint()");
  repaint();
}

void PinShape::repaint() {
  // The head is in the middle, so the room for the tip below counts on every side. A diameter of
  // 48 gives 2 * (36 + 22) = 116.
  const double side = 2 * (std::ceil(0.75 * diameter()) + kShadowReach);
  setImplicitSize(side, side);
  update();
}

bool PinShape::isLight() const {
  const RgbColor fill = RgbColor::of(color());
  // Brightness is weighed in linear light, where green counts most: pure green at 0.7152 is light,
  // pure red at 0.2126 is not.
  return 0.2126 * srgbToLinear(fill.red) + 0.7152 * srgbToLinear(fill.green) +
             0.0722 * srgbToLinear(fill.blue) >
         0.5;
}

const QImage& PinShape::shadowOf(const QPainterPath& shape, double scale) {
  const QSize size = (boundingRect().size() * scale).toSize();
  if (shape == shadowShape_ && size == shadow_.size()) return shadow_;
  shadowShape_ = shape;
  shadow_ = QImage(size, QImage::Format_ARGB32_Premultiplied);
  shadow_.fill(Qt::transparent);
  QPainter painter(&shadow_);
  painter.scale(scale, scale);
  // The outline is built around the head's centre, not around the corner of the picture.
  painter.translate(boundingRect().center());
  paintShadow(painter, shape, 4, 7, 0.18);
  paintShadow(painter, shape, 1.5, 2.5, 0.24);
  return shadow_;
}

void PinShape::paint(QPainter* painter) {
  const double across = std::clamp(diameter(), 8.0, 84.0);
  const double edge = std::clamp(rim(), 0.0, 4.0);
  const QPainterPath shape = buildPinPath(drop(), across / 2);
  if (shadowed()) {
    // The painter's scale gives the shadow as many pixels as the screen has.
    painter->drawImage(boundingRect(), shadowOf(shape, painter->deviceTransform().m11()));
  }
  painter->translate(boundingRect().center());
  // An edge too thin to see, or so wide that no colour would be left, is not drawn.
  if (edge > 0.01 && across > 2 * edge) {
    painter->fillPath(shape, Qt::white);
    // A diameter of 48 with a rim of 3 shrinks the coloured part to 42 / 48 = 0.875.
    const double inner = std::max((across - 2 * edge) / across, 0.1);
    painter->fillPath(QTransform::fromScale(inner, inner).map(shape), color());
  } else {
    painter->fillPath(shape, color());
  }
  if (across > 20) paintGloss(*painter, shape);
}

#include "moc_pin_shape.cpp"
