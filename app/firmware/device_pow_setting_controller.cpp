/*
 * Holds the chosen power-on behaviour until it is saved through the shared settings controller,
 * whose `saved` signal it passes on.
 */
#include "device_pow_setting_controller.h"

DevicePowSettingController::DevicePowSettingController(
    std::shared_ptr<DeviceSettingsController> settings)
    : settings_(std::move(settings)) {
  BleDevice* const light = settings_->device().get();
  // Chosen before the connections are made, so the starting value is not reported as a change.
  choose(light->powerOnSettings().option);
  connect(this, &DevicePowSettingController::optionChanged, this,
          &DevicePowSettingController::changed);
  // hasChanges compares with the light, so news from the light can alter it too.
  connect(light, &BleDevice::powerOnSettingsChanged, this, &DevicePowSettingController::changed);
  connect(settings_.get(), &DeviceSettingsController::saved, this,
          &DevicePowSettingController::saved);
}

void DevicePowSettingController::saveSettings() {
  // With nothing to send, the page still gets its `saved` and can go on as usual.
  if (!hasChanges()) return emit saved();
  settings_->savePowerOnSettings({.option = option(), .brightness = 255, .colorTemp = 6500});
}

#include "moc_device_pow_setting_controller.cpp"
