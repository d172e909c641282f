#pragma once

#include "firmware_flow_registry.h"
#include "firmware_update_controller.h"
#include "paired_light.h"

// What a person can do about the firmware of all lights: ask for it, and install it.
class FirmwareCenterController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(bool checking READ checking NOTIFY changed)
  Q_PROPERTY(bool checkFailed READ checkFailed NOTIFY changed)  // The last one.

 public:
  FirmwareCenterController(FirmwareUpdateController& checks, FirmwareFlowRegistry& updates);

  bool checking() const { return checks_.checking(); }
  bool checkFailed() const {
    return checks_.status() == FirmwareUpdateController::FirmwareCheckStatus::Error;
  }

  Q_INVOKABLE void check();
  // Nothing happens for a light that has nothing to install.
  Q_INVOKABLE void openUpdate(PairedLight* light);

 signals:
  void changed();

 protected:
  void openUpdate(const std::shared_ptr<BleDevice>& light);
  FirmwareUpdateController& checks() { return checks_; }

 private:
  FirmwareUpdateController& checks_;
  FirmwareFlowRegistry& updates_;
};
