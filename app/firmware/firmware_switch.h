#pragma once

#include <QCoroTask>

#include "ble_adapter.h"
#include "container.h"
#include "device_manager.h"
#include "notices.h"

struct FirmwareSwitchServices {
  DeviceManager& devices;
  BleAdapterFactory& adapters;
  Container& container;
  Notices& notices;
};

// With firmware of another kind it is another light, and has to be found and added anew: forgets it
// everywhere, also in the system's Bluetooth, and tells the person what to do.
QCoro::Task<void> afterFirmwareSwitch(FirmwareSwitchServices services,
                                      std::shared_ptr<BleDevice> light);
