#pragma once

#include "firmware_center_controller.h"
#include "firmware_offers.h"

// The list of all lights: what they can be updated to, and the ways to other pages.
class DeviceManagementController : public FirmwareCenterController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  // Of the lights with newer firmware, separated by dots.
  OBSERVABLE(DeviceManagementController, QString, updateNames, storeUpdateNames)
  OBSERVABLE(DeviceManagementController, bool, canUpdate, storeCanUpdate)  // The first of them.

 public:
  DeviceManagementController(FirmwareUpdateController& checks, FirmwareFlowRegistry& updates,
                             DeviceManager& devices, Navigator& navigator)
      : FirmwareCenterController(checks, updates), offers_(devices), navigator_(navigator) {}

  Q_INVOKABLE void updateFirst();
  Q_INVOKABLE void addLight();
  Q_INVOKABLE void openSettings(PairedLight* light);

 protected:
  void onInit() override;

 private:
  void refresh();
  // What was added or changed there may have newer firmware.
  QCoro::Task<void> checkAfter(QFuture<QVariant> page);

  const FirmwareOffers offers_;
  Navigator& navigator_;
};
