#include "wheel_colors.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "log.h"

namespace {

bool isOnTheDisc(const std::optional<QPointF>& point) {
  return point && std::hypot(point->x(), point->y()) <= 1.000001;
}

bool isAtTheCentre(QPointF point) {
  return std::abs(point.x()) < 0.01 && std::abs(point.y()) < 0.01;
}

// Pushes points apart until none is nearer to another than the distance. Those that are locked
// stay.
void spreadPoints(QList<QPointF>& points, const QList<bool>& locked, double minDistance) {
  const int count = int(points.size());
  for (int pass = 0; pass < 8; ++pass) {
    QList<QPointF> offsets(count);
    bool isPushed = false;
    for (int i = 0; i < count; ++i) {
      for (int j = i + 1; j < count; ++j) {
        const QPointF way = points[j] - points[i];
        const double distance = std::hypot(way.x(), way.y());
        if (distance >= minDistance || (locked[i] && locked[j])) continue;
        // Those in one place part in different directions.
        const double angle = distance > 1e-6 ? std::atan2(way.y(), way.x())
                                             : j * std::numbers::pi / count + i * 2.399963229728653;
        const QPointF push =
            QPointF(std::cos(angle), std::sin(angle)) * ((minDistance - distance) * 0.55);
        if (!locked[i]) offsets[i] -= push;
        if (!locked[j]) offsets[j] += push;
        isPushed = true;
      }
    }
    if (!isPushed) return;
    for (int i = 0; i < count; ++i) {
      if (locked[i]) continue;
      points[i] += offsets[i];
      const double radius = std::hypot(points[i].x(), points[i].y());
      if (std::isfinite(radius) && radius > 0.96) points[i] *= 0.96 / radius;
    }
  }
}

}  // namespace

bool isUsableColor(const std::optional<QColor>& color) {
  return color && color->redF() + color->greenF() + color->blueF() > 0.01;
}

bool WheelColors::setPalette(const std::optional<PaletteAnchorSet>& palette) {
  session_ = nullptr;
  if (kind_ == WheelKind::Standard || !palette) return isReady();
  try {
    session_ = &bridge_.sessions.specialSessionFor(palette->key, palette->anchors);
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[ColorWheel] no special wheel: ") + QString::fromUtf8(error.what()));
  }
  return isReady();
}

const NativeSpecialPaletteSession& WheelColors::session(const char* question) const {
  if (session_) return *session_;
  throw std::runtime_error(std::string("Missing special palette session for ") + question);
}

QString WheelColors::mappingKey() const {
  if (kind_ == WheelKind::Standard) return QStringLiteral("standard");
  return session_ ? session_->token() : QStringLiteral("special");
}

QColor WheelColors::colorAtPoint(QPointF displayPoint) const {
  return kind_ == WheelKind::Standard
             ? bridge_.mapper.pickerDisplayPointToDisplayColor(displayPoint)
             : session("point->color").displayPointToColor(displayPoint);
}

PaletteColorPoint WheelColors::colorPointAtDisplayPoint(QPointF displayPoint) const {
  const QColor color = colorAtPoint(displayPoint);
  const XyPoint xy = kind_ == WheelKind::Standard
                         ? bridge_.mapper.pickerDisplayPointToXy(displayPoint)
                         : session("point->xy").displayPointToXy(displayPoint);
  return {clampToGamutTriangle(xy), displayPoint, color, PalettePointSource::Interaction,
          mappingKey()};
}

PointColor WheelColors::pointColorForColor(XyPoint xy, const std::optional<QColor>& color) const {
  const bool hasColor = isUsableColor(color);
  if (kind_ == WheelKind::Special) {
    const NativeSpecialPaletteSession& wheel = session("xy->point");
    const QPointF point = hasColor ? wheel.colorToDisplayPoint(*color) : wheel.xyToDisplayPoint(xy);
    return {point, wheel.displayPointToColor(point)};
  }
  if (!hasColor) {
    const QPointF point = bridge_.mapper.pickerXyToDisplayPoint(xy);
    return {point, colorAtPoint(point)};
  }
  const QPointF point = bridge_.mapper.pickerDisplayColorToPoint(*color);
  // The library puts what it can't place into the middle.
  return {isAtTheCentre(point) ? bridge_.standardInverse.search(xy, *color) : point, *color};
}

PointColor WheelColors::pointColorForWhite(int kelvin) const {
  const QColor white = bridge_.temperatures.kelvinToDisplayColor(kelvin);
  return pointColorForColor(rgbToXy(RgbColor::of(white)), white);
}

PickerFrame WheelColors::frameThrough(const QList<QPointF>& displayPoints) const {
  std::optional<QString> token;
  if (kind_ == WheelKind::Special) token = session("path").token();
  if (auto frame = bridge_.paths.pickerFrame(displayPoints, token)) return *frame;
  PickerFrame frame{bridge_.paths.buildPickerPath(displayPoints), {}, {}};
  const auto sampleAt = [this](QPointF point) {
    const PaletteColorPoint under = colorPointAtDisplayPoint(point);
    return PickerFrameSample{point, *under.color, under.xy};
  };
  std::ranges::transform(frame.path.inputs, std::back_inserter(frame.inputSamples), sampleAt);
  std::ranges::transform(frame.path.controls, std::back_inserter(frame.controlSamples), sampleAt);
  return frame;
}

bool WheelColors::isLockedPaletteEntry(const PaletteColorPoint& entry) const {
  if (!isOnTheDisc(entry.displayPoint)) return false;
  return entry.mappingKey == mappingKey() ||
         (kind_ == WheelKind::Standard && entry.mappingKey.isEmpty());
}

std::optional<QPointF> WheelColors::placeAmongAllColors(const PaletteColorPoint& entry) const {
  if (isLockedPaletteEntry(entry)) return entry.displayPoint;
  if (entry.mappingKey.isEmpty() || entry.mappingKey == mappingKey()) return std::nullopt;
  // The wheel of a scene paints colours in its own way. What counts is how they shine.
  return bridge_.mapper.pickerXyToDisplayPoint(clampToGamutTriangle(entry.xy));
}

PointColor WheelColors::resolvePaletteEntry(const PaletteColorPoint& entry, qsizetype index) const {
  if (kind_ == WheelKind::Standard) {
    const std::optional<QPointF> point = placeAmongAllColors(entry);
    if (!point) return pointColorForColor(entry.xy, entry.color);
    return {*point, isUsableColor(entry.color) ? *entry.color : colorAtPoint(*point)};
  }
  const NativeSpecialPaletteSession& wheel = session("xy->point");
  QPointF point = entry.displayPoint.value_or(QPointF());
  if (!isLockedPaletteEntry(entry)) {
    try {
      point = wheel.xyToDisplayPoint(entry.xy);
    } catch (const std::exception&) {
      if (index < wheel.anchors().size()) point = wheel.anchors()[index].displayPoint;
    }
  }
  return {point, wheel.displayPointToColor(point)};
}

QList<PaletteColorPoint> WheelColors::layoutPaletteColors(
    const QList<PaletteColorPoint>& colors) const {
  QList<PaletteColorPoint> placed = colors;
  for (qsizetype i = 0; i < placed.size(); ++i) {
    const PointColor place = resolvePaletteEntry(colors[i], i);
    placed[i].displayPoint = place.displayPoint;
    placed[i].color = place.color;
    placed[i].mappingKey = mappingKey();
  }
  return placed;
}

QList<PaletteColorPoint> WheelColors::scatterPaletteColors(const QList<PaletteColorPoint>& colors,
                                                           double wheelRadius) const {
  if (kind_ == WheelKind::Special || colors.size() < 2) return layoutPaletteColors(colors);
  const double minDistance = std::clamp(wheelRadius > 0 ? 45 / wheelRadius : 0.16, 0.02, 0.45);
  QList<XyPoint> xys;
  QList<std::optional<QColor>> shown;
  QList<bool> locked;
  for (const PaletteColorPoint& entry : colors) {
    xys.append(entry.xy);
    shown.append(entry.color);
    locked.append(isLockedPaletteEntry(entry));
  }
  QList<QPointF> points = bridge_.mapper.discreteColorsToDisplayPoints(xys, shown, minDistance);
  for (qsizetype i = 0; i < colors.size(); ++i) {
    points[i] = placeAmongAllColors(colors[i]).value_or(points[i]);
  }
  spreadPoints(points, locked, minDistance);

  QList<PaletteColorPoint> placed = colors;
  for (qsizetype i = 0; i < placed.size(); ++i) {
    placed[i].displayPoint = points[i];
    if (!isUsableColor(placed[i].color)) placed[i].color = colorAtPoint(points[i]);
    placed[i].mappingKey = mappingKey();
  }
  return placed;
}
