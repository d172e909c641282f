#include "firmware_center_controller.h"

FirmwareCenterController::FirmwareCenterController(FirmwareUpdateController& checks,
                                                   FirmwareFlowRegistry& updates)
    : checks_(checks), updates_(updates) {
  connect(&checks, &FirmwareUpdateController::checkingChanged, this,
          &FirmwareCenterController::changed);
  connect(&checks, &FirmwareUpdateController::statusChanged, this,
          &FirmwareCenterController::changed);
}

void FirmwareCenterController::check() {
  spawn(checks_.checkAllUpdates(true), "[FirmwareUpdateController]");
}

void FirmwareCenterController::openUpdate(PairedLight* light) { openUpdate(light->device()); }

void FirmwareCenterController::openUpdate(const std::shared_ptr<BleDevice>& light) {
  spawn(updates_.openFirmwareUpdatePage(light), "[FirmwareUpdatePage]");
}

#include "moc_firmware_center_controller.cpp"
