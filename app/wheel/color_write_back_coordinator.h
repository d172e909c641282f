#pragma once

#include "draft_write_back.h"

// Brings the colours of a wheel to its lights. One for each wheel.
class ColorWriteBackCoordinator : public DraftWriteBack {
 public:
  // In the order in which the lights are to be told.
  using LightColors = QList<std::pair<std::shared_ptr<BleDevice>, QList<PickedColor>>>;

  ColorWriteBackCoordinator(std::shared_ptr<ColorWriteSession> session, LightRegistry& lights,
                            DeviceStatusService& status, LightServices& services)
      : DraftWriteBack(std::move(session), lights, status, services) {}

  // Lights that can't be told anything now are left out, and colours that a light has no room for.
  // `isFinal` ends a gesture: this colour arrives, whatever happens to the page.
  void writeDevices(const LightColors& colors, bool isFinal);
};
