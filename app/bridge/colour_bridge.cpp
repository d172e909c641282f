/*
 * Lends the colour library to two sides. `serve` fills in two functions of the light services that
 * answer with built-in formulas when the library throws, and `attachTo` leaves a pointer to the
 * bridge in a QML engine, where items find it again to draw their gradients. Both sides keep bare
 * pointers, so the bridge must outlive them.
 */
#include "colour_bridge.h"

#include <QQmlEngine>

#include "colour_maths.h"
#include "light_services.h"
#include "picker_gradient.h"

namespace {
constexpr char bridgeProperty[] = "vantrelColourBridge";
}

void ColourBridge::serve(LightServices& services) {
  services.kelvinToColor = [this](int kelvin) {
    try {
      return temperatures.kelvinToDisplayColor(kelvin);
    } catch (const std::exception&) {
      return xyToColor(kelvinToXy(kelvin));
    }
  };
  services.pickedColorFromXy = [this](XyPoint xy) {
    try {
      return mapper.pickedColorFromXy(xy);
    } catch (const std::exception&) {
      // Clamped once, so that the chromaticity and the colour made from it agree.
      const XyPoint shown = clampToGamutTriangle(xy);
      return PickedColor::create(shown, {0, 0}, xyToColor(shown));
    }
  };
}

ColourBridge* ColourBridge::behind(const QObject* item) {
  const QQmlEngine* engine = qmlEngine(item);
  if (!engine) return nullptr;
  return static_cast<ColourBridge*>(engine->property(bridgeProperty).value<void*>());
}

WheelGradient ColourBridge::gradientFor(const QObject* item) {
  ColourBridge* bridge = behind(item);
  if (!bridge) return {};
  return [bridge](const QList<QColor>& colors, int count) {
    return buildNativePickerGradient(bridge->mapper, bridge->paths, colors, count);
  };
}

void ColourBridge::attachTo(QQmlEngine& engine) {
  engine.setProperty(bridgeProperty, QVariant::fromValue(static_cast<void*>(this)));
}
