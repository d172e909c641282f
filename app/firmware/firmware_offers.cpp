#include "firmware_offers.h"

FirmwareOffers::FirmwareOffers(DeviceManager& devices) : devices_(devices) {
  connect(&devices, &DeviceManager::devicesChanged, this, [this] {
    follow();
    emit changed();
  });
  follow();
}

void FirmwareOffers::follow() {
  listener_ = std::make_unique<QObject>();
  for (const std::shared_ptr<BleDevice>& light : devices_.devices()) {
    for (const auto news : {&BleDevice::updateModelChanged, &BleDevice::activeFirmwareUpdateChanged,
                            &BleDevice::nameChanged}) {
      connect(light.get(), news, listener_.get(), [this] { emit changed(); });
    }
  }
}

DeviceList FirmwareOffers::lights() const {
  DeviceList lights = devices_.devices();
  lights.removeIf([](const std::shared_ptr<BleDevice>& light) { return !light->updateModel(); });
  return lights;
}

#include "moc_firmware_offers.cpp"
