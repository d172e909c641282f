#pragma once

#include <QtQml/qqmlregistration.h>

#include "device_manager.h"
#include "firmware_flow_registry.h"
#include "firmware_repository.h"
#include "notices.h"

class ScanController;

// A firmware that makes another kind of light of this one.
struct ForceSwitchOption {
  QString label;
  FirmwareUpdateTarget target;

  bool operator==(const ForceSwitchOption&) const = default;
};

// One light as its settings show it, and what a person changes there. What the light does not take
// springs back, and the person is told.
class DeviceSettingsController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QString name READ name NOTIFY changed)
  Q_PROPERTY(int iconNumber READ iconNumber CONSTANT)
  Q_PROPERTY(bool operable READ operable NOTIFY changed)  // The light can be told something.
  Q_PROPERTY(bool editable READ editable NOTIFY changed)  // The same for its entry here.
  Q_PROPERTY(bool updating READ updating NOTIFY changed)
  // What becomes of its programs. Empty when it has none. Another app may have set some since:
  // askForPrograms() brings them in.
  Q_PROPERTY(QString noteOnRemoval READ noteOnRemoval NOTIFY changed)

  Q_PROPERTY(int turnOnFadeTime READ turnOnFadeTime NOTIFY changed)  // In seconds.
  Q_PROPERTY(int turnOffFadeTime READ turnOffFadeTime NOTIFY changed)
  Q_PROPERTY(bool hasSwitchType READ hasSwitchType NOTIFY changed)
  Q_PROPERTY(light_enums::SwitchType switchType READ switchType NOTIFY changed)
  Q_PROPERTY(bool hasStripLength READ hasStripLength NOTIFY changed)
  Q_PROPERTY(int stripLength READ stripLength NOTIFY changed)  // In units of 12.5 cm.
  Q_PROPERTY(bool hasPowerStats READ hasPowerStats NOTIFY changed)

  // "--" for what the light has not told.
  Q_PROPERTY(QString modelNumber READ modelNumber NOTIFY changed)
  Q_PROPERTY(QString hardwareVersion READ hardwareVersion NOTIFY changed)
  Q_PROPERTY(QString bootVersion READ bootVersion NOTIFY changed)
  Q_PROPERTY(QString softwareVersion READ softwareVersion NOTIFY changed)
  Q_PROPERTY(QString firmwareType READ firmwareType NOTIFY changed)

  Q_PROPERTY(bool speaksMatter READ speaksMatter NOTIFY changed)
  Q_PROPERTY(QString zigbeeSerialNumber READ zigbeeSerialNumber NOTIFY changed)
  Q_PROPERTY(QString matterPairingCode READ matterPairingCode NOTIFY changed)
  Q_PROPERTY(QString matterQrCode READ matterQrCode NOTIFY changed)
  Q_PROPERTY(bool canSwitchFirmware READ canSwitchFirmware NOTIFY changed)
  Q_PROPERTY(QStringList switchLabels READ switchLabels NOTIFY changed)
  OBSERVABLE(DeviceSettingsController, bool, busy, storeBusy, false)

 public:
  struct Services {
    DeviceManager& devices;
    DeviceStatusService& status;
    FirmwareRepository& firmwares;
    FirmwareFlowRegistry& updates;
    Navigator& navigator;
    Notices& notices;
  };
  DeviceSettingsController(Services services, std::shared_ptr<BleDevice> device, QString returnTo);

  const std::shared_ptr<BleDevice>& device() const { return device_; }
  const QList<ForceSwitchOption>& forceSwitchOptions() const { return forceSwitchOptions_; }

  QString name() const { return device_->name(); }
  int iconNumber() const { return device_->iconCode(); }
  bool operable() const { return editable() && services_.status.isDeviceReady(*device_); }
  bool editable() const { return !updating() && !busy(); }
  bool updating() const { return device_->activeFirmwareUpdate().has_value(); }
  QString noteOnRemoval() const;
  Q_INVOKABLE void askForPrograms() { device_->askForPrograms(); }
  int turnOnFadeTime() const { return device_->turnOnFadeTime(); }
  int turnOffFadeTime() const { return device_->secondFadeTime(); }
  bool hasSwitchType() const { return device_->switchType().has_value(); }
  SwitchType switchType() const { return device_->switchType().value_or(SwitchType::RockerSwitch); }
  bool hasStripLength() const { return can(&DeviceCapabilities::lightStripLengthSupport); }
  int stripLength() const { return device_->lightStripLength(); }
  bool hasPowerStats() const { return can(&DeviceCapabilities::powerStatsSupport); }
  QString modelNumber() const;
  QString hardwareVersion() const;
  QString bootVersion() const;
  QString softwareVersion() const;
  QString firmwareType() const;
  bool speaksMatter() const;
  QString zigbeeSerialNumber() const { return device_->zigbeeSerialNumber().value_or(QString()); }
  QString matterPairingCode() const { return device_->matterPairingCode().value_or(QString()); }
  QString matterQrCode() const { return device_->matterQrCode().value_or(QString()); }
  bool canSwitchFirmware() const { return device_->deviceInfo().has_value(); }
  QStringList switchLabels() const;

  // False when it could not be saved: then the light keeps its old name.
  Q_INVOKABLE bool rename(const QString& name);
  Q_INVOKABLE void saveFadeTimes(int whenTurnedOn, int whenTurnedOff) {
    save(device_->saveFadeTimes(whenTurnedOn, whenTurnedOff));
  }
  Q_INVOKABLE void saveSwitchType(light_enums::SwitchType type) {
    save(device_->updateSwitchType(type));
  }
  Q_INVOKABLE void saveStripLength(int length) { save(device_->setLightStripTotalLength(length)); }
  void savePowerOnSettings(const PowerOnSettings& settings) {
    save(device_->setPowerOnSettings(settings));
  }

  Q_INVOKABLE void openPage(const QString& route);
  Q_INVOKABLE void remove();
  Q_INVOKABLE void factoryReset();

  // What the person is asked before the light becomes another one.
  Q_INVOKABLE QString switchQuestion(int option) const;
  Q_INVOKABLE void switchFirmware(int option);
  void switchFirmware(const FirmwareUpdateTarget& target);

  // The firmware of another model that suits the light best.
  static std::optional<FirmwareUpdateTarget> findTargetFirmware(const DeviceInfo& light,
                                                                const OtaFirmwareList& list,
                                                                const QString& model);

 signals:
  void changed();
  void saved();  // The light has taken the change.

 protected:
  void onInit() override;

 private:
  bool can(CapabilitySupport (DeviceCapabilities::*what)() const) const {
    return (device_->capabilities().*what)() == CapabilitySupport::Supported;
  }
  void followAll(const QObject& values);
  void initDevice();
  void onDevicesChanged();
  QCoro::Task<void> loadAllFirmwareUpdates();
  void storeForceSwitchOptions(const OtaFirmwareList& list);
  void save(QCoro::Task<void> change);
  QCoro::Task<void> tellWhenSaved(QCoro::Task<void> change);
  QCoro::Task<bool> runMaintenance(std::function<QCoro::Task<void>()> action, const char* problem);
  QCoro::Task<void> resetAndRemove();
  QCoro::Task<void> resetLight();
  void exitSettings();

  const Services services_;
  const std::shared_ptr<BleDevice> device_;
  const QString returnTo_;
  QList<ForceSwitchOption> forceSwitchOptions_;
};
