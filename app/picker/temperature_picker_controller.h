#pragma once

#include "color_picker_coordinator.h"
#include "temperature_write_back.h"

// Which white the selected lights show, and the drag that changes it. Warm whites lie at the top of
// their disc, cold ones at the bottom; from left to right nothing changes.
class TemperaturePickerController : public PageController {
  Q_OBJECT
  // On the disc, from 0 to 1 each.
  OBSERVABLE(TemperaturePickerController, QPointF, position, storePosition, 0.5, 0.5)
  // False while nobody knows which white the light shows.
  OBSERVABLE(TemperaturePickerController, bool, hasValue, storeHasValue, true)

 public:
  TemperaturePickerController(std::shared_ptr<ColorPickerCoordinator> picker,
                              std::shared_ptr<ColorWriteSession> session, LightRegistry& lights,
                              DeviceStatusService& status, LightServices& services);

  ColorPickerCoordinator& picker() const { return *picker_; }
  bool isActiveDeviceControllable() const;

  // Until the end of a drag, news of the light doesn't move the pin. False when the light can't be
  // told anything now.
  bool beginDrag();
  bool isDragging() const { return dragging_; }
  void drag(QPointF position);
  // Tells the last white once more, so that it arrives.
  void endDrag();
  // Gives the drag up. Whites that are under way still arrive.
  void cancelPickerInteraction();

  double positionOfKelvin(int kelvin) const;  // In the range of the active light.
  bool isInRange(int kelvin) const;

 signals:
  void interactionCancelled();

 protected:
  void onInit() override;
  void onClose() override;

 private:
  void bindLight();
  void showTemperature();
  void showLastWord();
  void commitTemperature(bool isFinal);

  const std::shared_ptr<ColorPickerCoordinator> picker_;
  DeviceStatusService& status_;
  TemperatureWriteBack writeBack_;
  std::shared_ptr<BleDevice> light_;
  QHash<QString, int> kelvinByDevice_;  // The last that was known, for lights that tell none.
  bool dragging_ = false;
  Subscription cancels_;
};

// A scale of whites that is even to the eye: 0 is the warmest, 1 the coldest.
double kelvinToPickerPosition(int kelvin, int minimum, int maximum);
int kelvinFromPickerPosition(double position, int minimum, int maximum);
