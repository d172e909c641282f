#include "light_on_wheel.h"

#include <cmath>

namespace {

bool isWhiteProgram(const BleDevice& light) {
  const auto scene = light.shownScene();
  return light.lightMode() == LightMode::PreScene && scene && scene->isWhiteProgram();
}

}  // namespace

bool isOnColorSpectrum(const BleDevice& light) {
  if (colorSlotClassOfDevice(light) == 0) return false;
  const LightMode mode = light.lightMode().value_or(LightMode::Color);
  return mode == LightMode::Color || (mode == LightMode::PreScene && !isWhiteProgram(light));
}

bool showsColorTemperature(const BleDevice& light) {
  const std::optional<LightMode> mode = light.lightMode();
  if (mode == LightMode::Temperature) return true;
  if (colorSlotClassOfDevice(light) > 0) return isWhiteProgram(light);
  return mode != LightMode::Effect && !isFade(mode);
}

LightPointCache::Shown LightPointCache::shownBy(const BleDevice& light) {
  if (showsColorTemperature(light) && light.colorTemperature()) {
    return {.kelvin = light.colorTemperature(), .colors = {}};
  }
  return {.kelvin = {}, .colors = paletteSource(light).first(colorSlotClassOfDevice(light))};
}

QList<PointColor> LightPointCache::place(const Shown& shown, const WheelColors& wheel) {
  if (shown.kelvin) return {wheel.pointColorForWhite(*shown.kelvin)};
  QList<PointColor> points;
  for (const auto& color : wheel.layoutPaletteColors(shown.colors)) {
    points.append({*color.displayPoint, *color.color});
  }
  return points;
}

QList<PointColor> LightPointCache::pointsOf(const BleDevice& light, const WheelColors& wheel) {
  const Shown shown = shownBy(light);
  const auto known = known_.constFind(light.deviceId());
  if (known != known_.cend() && known->shown == shown) return known->points;
  const QList<PointColor> points = place(shown, wheel);
  known_.insert(light.deviceId(), {shown, points});
  return points;
}

QList<PickedColor> lightColorsWithPointsAt(const BleDevice& light, const WheelColors& wheel,
                                           PointMode mode, const QMap<int, QPointF>& moved) {
  const int count = std::max(1, colorSlotClassOfDevice(light));
  QList<PaletteColorPoint> points = wheel.layoutPaletteColors(paletteSource(light).first(count));
  bool isMoved = false;
  for (auto move = moved.begin(); move != moved.end(); ++move) {
    if (move.key() >= count) continue;
    // A pin that another one has joined lies where it was, and its light shows what it did.
    const QPointF way = *move - *points[move.key()].displayPoint;
    if (std::hypot(way.x(), way.y()) < 1e-3) continue;
    points[move.key()] = wheel.colorPointAtDisplayPoint(*move);
    isMoved = true;
  }
  if (isMoved) arrangePoints(points, mode, wheel);
  return toPickedColors(points);
}
