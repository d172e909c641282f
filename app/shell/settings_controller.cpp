/*
 * Words the note about the lights on the settings tab and opens the privacy policy.
 */
#include "settings_controller.h"

#include "privacy_policy.h"
#include "translate.h"

void SettingsController::countDevices() {
  const DeviceList lights = devices_.devices();
  const auto updates = std::ranges::count_if(
      lights, [](const auto& light) { return light->updateModel().has_value(); });
  // Waiting updates come before the total: of five lights with two updates the note counts 2,
  // without updates it counts 5.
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
