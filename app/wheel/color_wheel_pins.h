#pragma once

#include <QPolygonF>

#include "lights_watch.h"
#include "wheel_layout.h"
#include "wheel_pin_model.h"

// The pins on one of the picker's wheels: shows where the colours of all lights lie, and makes taps
// and drags on them changes of the lights.
class ColorWheelPins : public WheelPinModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with the colour picker")
  // The line through the points of the selected light.
  OBSERVABLE(ColorWheelPins, QList<QPolygonF>, path, storePath)

 public:
  ColorWheelPins(std::shared_ptr<ColorWheelController> wheel,
                 std::shared_ptr<ColorPickerCoordinator> picker, DeviceManager& devices,
                 DeviceStatusService& status);

 private:
  void followLights();
  void layOut();
  std::shared_ptr<BleDevice> lightOf(const ColorPickerElementId& point) const;
  QPointF toWheel(QPointF place) const;

  bool mayDragPin(const HuxElementGroup& pin) const;
  bool mayMergeWith(const HuxElementGroup& target) const;
  void onPinsSelected(const PointIds& points, PinSelectionSource source);
  void takeOut(const ColorPickerElementId& point);
  void chooseLights(const PointIds& points);
  void onDragStarted(const PointIds& points);
  void onDropped(QPointF place, const PointIds& target);
  void onDragCancelled();
  void goOnWith(std::optional<int> slot);

  const std::shared_ptr<ColorWheelController> wheel_;
  const std::shared_ptr<ColorPickerCoordinator> picker_;
  DeviceManager& devices_;
  DeviceStatusService& status_;
  WheelLayout shown_;
  std::optional<int> heldSlot_;  // Of the active light, while a pin is in hand.
  Coalesced refresh_{[this] { layOut(); }};
  LightsWatch watch_{{.look = {&BleDevice::pickedColorsChanged, &BleDevice::powerChanged,
                               &BleDevice::lightModeChanged, &BleDevice::colorTemperatureChanged,
                               &BleDevice::currentSceneChanged, &BleDevice::deviceInfoChanged,
                               &BleDevice::nameChanged},
                      .links = &status_},
                     [this] { refresh_.request(); }};
};
