#pragma once

#include "device_settings_controller.h"

// What a light shall do when its power comes back, until the person has chosen.
class DevicePowSettingController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(bool hasChanges READ hasChanges NOTIFY changed)
  OBSERVABLE(DevicePowSettingController, light_enums::PowerOnOption, option, choose)

 public:
  explicit DevicePowSettingController(std::shared_ptr<DeviceSettingsController> settings);

  bool hasChanges() const { return option() != settings_->device()->powerOnSettings().option; }
  Q_INVOKABLE void choose(int option) { choose(PowerOnOption(option)); }
  Q_INVOKABLE void saveSettings();

 signals:
  void changed();
  void saved();

 private:
  const std::shared_ptr<DeviceSettingsController> settings_;
};
