// Apart from `color_bridge.cpp`, so that whoever shows no page needs no QML.
#include <QQmlEngine>

#include "color_bridge.h"
#include "picker_gradient.h"

namespace {
constexpr char bridgeProperty[] = "vantrelColorBridge";
}

ColorBridge* ColorBridge::behind(const QObject* item) {
  const QQmlEngine* engine = qmlEngine(item);
  if (!engine) return nullptr;
  return static_cast<ColorBridge*>(engine->property(bridgeProperty).value<void*>());
}

WheelGradient ColorBridge::gradientFor(const QObject* item) {
  ColorBridge* bridge = behind(item);
  if (!bridge) return {};
  // The function keeps a bare pointer to the bridge, so it must not be called after the bridge is
  // gone.
  return [bridge](const QList<QColor>& colors, int count) {
    return buildNativePickerGradient(bridge->mapper, bridge->paths, colors, count);
  };
}

void ColorBridge::attachTo(QQmlEngine& engine) {
  // The cast to void* has to match the one in `behind`, and the engine only borrows the pointer:
  // it neither owns nor deletes the bridge.
  engine.setProperty(bridgeProperty, QVariant::fromValue(static_cast<void*>(this)));
}
