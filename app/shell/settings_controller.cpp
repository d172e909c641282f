#include "settings_controller.h"

#include "privacy_policy.h"
#include "translate.h"

void SettingsController::onInit() {
  connect(&devices_, &DeviceManager::devicesChanged, this, &SettingsController::followDevices);
  followDevices();
}

void SettingsController::followDevices() {
  followed_ = std::make_unique<QObject>();
  for (const auto& light : devices_.devices()) {
    connect(light.get(), &BleDevice::updateModelChanged, followed_.get(),
            [this] { countDevices(); });
  }
  countDevices();
}

void SettingsController::countDevices() {
  const DeviceList lights = devices_.devices();
  const auto updates = std::ranges::count_if(
      lights, [](const auto& light) { return light->updateModel().has_value(); });
  storeDevicesNote(
      updates > 0
          ? translateWithParams(QStringLiteral("device_management_updates_count"),
                                {{QStringLiteral("count"), QString::number(updates)}})
          : translateWithParams(QStringLiteral("device_management_count"),
                                {{QStringLiteral("count"), QString::number(lights.size())}}));
}

void SettingsController::openPrivacyPolicy() {
  ::openPrivacyPolicy(navigator_, notices_, translate(QStringLiteral("privacyPolicy")));
}

#include "moc_settings_controller.cpp"
