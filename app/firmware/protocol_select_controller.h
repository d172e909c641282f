/*
 * Holds the choice on the protocol page: what the light speaks now, what is selected, and whether
 * a switch is being prepared. The current type is read once and stays fixed, while selected and
 * busy change and notify QML.
 */
#pragma once

#include "device_settings_controller.h"

// Which radio a light shall speak: the way there is another firmware.
class ProtocolSelectController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(bool isMatterCurrent READ isMatterCurrent CONSTANT)
  Q_PROPERTY(bool isZigbeeCurrent READ isZigbeeCurrent CONSTANT)
  Q_PROPERTY(bool selectsMatter READ selectsMatter NOTIFY selectedChanged)
  Q_PROPERTY(bool isCurrentSelected READ isCurrentSelected NOTIFY selectedChanged)
  OBSERVABLE(ProtocolSelectController, FirmwareType, selected, storeSelected)
  OBSERVABLE(ProtocolSelectController, bool, busy, storeBusy, false)

 public:
  ProtocolSelectController(std::shared_ptr<DeviceSettingsController> settings,
                           FirmwareRepository& firmwares, Notices& notices);

  // Not simply the opposite of isZigbeeCurrent(): with Boot as the current type both are false.
  bool isMatterCurrent() const { return current_ == FirmwareType::Matter; }
  bool isZigbeeCurrent() const { return current_ == FirmwareType::Zigbee; }
  bool selectsMatter() const { return selected() == FirmwareType::Matter; }
  bool isCurrentSelected() const { return selected() == current_; }

  Q_INVOKABLE void select(bool matter);
  // The person has confirmed it.
  Q_INVOKABLE void switchProtocol();

 private:
  QCoro::Task<void> executeForceSwitch(FirmwareType wanted);
  // Gives nothing when no firmware of that type fits the light's model, or when the model is
  // unknown and no option at hand matches.
  QCoro::Task<std::optional<FirmwareUpdateTarget>> findTarget(FirmwareType wanted);

  // Must stay declared before current_, which is initialized through it.
  const std::shared_ptr<DeviceSettingsController> settings_;
  FirmwareRepository& firmwares_;
  Notices& notices_;
  const FirmwareType current_;
};
