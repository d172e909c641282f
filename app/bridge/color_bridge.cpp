#include "color_bridge.h"

#include <QQmlEngine>

#include "color_maths.h"
#include "picker_gradient.h"

namespace {
constexpr char bridgeProperty[] = "vantrelColorBridge";
}

QColor ColorBridge::colorOfKelvin(int kelvin) {
  try {
    return temperatures.kelvinToDisplayColor(kelvin);
  } catch (const std::exception&) {
    return xyToColor(kelvinToXy(kelvin));
  }
}

PickedColor ColorBridge::colorOfXy(XyPoint xy) {
  try {
    return mapper.pickedColorFromXy(xy);
  } catch (const std::exception&) {
    const XyPoint shown = clampToGamutTriangle(xy);
    return PickedColor::create(shown, {0, 0}, xyToColor(shown));
  }
}

ColorBridge* ColorBridge::behind(const QObject* item) {
  const QQmlEngine* engine = qmlEngine(item);
  if (!engine) return nullptr;
  return static_cast<ColorBridge*>(engine->property(bridgeProperty).value<void*>());
}

WheelGradient ColorBridge::gradientFor(const QObject* item) {
  ColorBridge* bridge = behind(item);
  if (!bridge) return {};
  return [bridge](const QList<QColor>& colors, int count) {
    return buildNativePickerGradient(bridge->mapper, bridge->paths, colors, count);
  };
}

void ColorBridge::attachTo(QQmlEngine& engine) {
  engine.setProperty(bridgeProperty, QVariant::fromValue(static_cast<void*>(this)));
}
