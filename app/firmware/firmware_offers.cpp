#include "firmware_offers.h"

FirmwareOffers::FirmwareOffers(DeviceManager& devices) : devices_(devices) {
  watch_.followAll(devices);
}

DeviceList FirmwareOffers::lights() const {
  DeviceList lights = devices_.devices();
  lights.removeIf([](const std::shared_ptr<BleDevice>& light) { return !light->updateModel(); });
  return lights;
}

#include "moc_firmware_offers.cpp"
