#pragma once

#include "device_status_service.h"
#include "devices_dao.h"
#include "program_schedules_dao.h"

using DeviceList = QList<std::shared_ptr<BleDevice>>;
QStringList idsOf(const DeviceList& lights);

// All lights that the user has added, in the user's order. What changes here is in the database
// before anybody hears of it; when it can't be written, nothing changes and the caller gets the
// SqliteError.
class DeviceManager : public QObject {
  Q_OBJECT

 public:
  DeviceManager(AppDatabase& database, LightServices& services, DeviceStatusService& status);

  void loadDevices();

  DeviceList devices() const { return devices_.value(); }
  // None when it is not registered.
  std::shared_ptr<BleDevice> findById(const QString& deviceId) const;
  // Grows with every light that comes or goes, and with every new order.
  int deviceListVersion() const { return deviceListVersion_.value(); }
  // A new number for each life of a light that somebody follows; never the same twice in a run.
  qint64 takeGeneration() { return generation_++; }

  // One that is known already takes the place of the old object.
  void addDevice(const std::shared_ptr<BleDevice>& device);
  // Saves a changed light. One that was removed meanwhile stays removed.
  void updateDevice(const std::shared_ptr<BleDevice>& device);
  // When the new name cannot be saved, the light keeps its old one, and the error goes on.
  void renameDevice(const std::shared_ptr<BleDevice>& device, const QString& name);
  void removeDevice(const std::shared_ptr<BleDevice>& light);
  // What a light showed before somebody has borrowed it, if it is lent. One that is removed gets it
  // back.
  std::function<std::optional<LightLook>(const QString& deviceId)> lookBelow = [](const QString&) {
    return std::nullopt;
  };
  void updateDeviceOrder(const DeviceList& devices);
  // Never throws: a light reports what it can do again with the next session.
  void persistCapabilities(const BleDevice& device);

  // Of the lights that have told theirs, and of those that wait for firmware.
  QStringList getAllModelNumbers() const;
  DeviceList connectedDevices() const;
  // Asks them anew what they show, after a time in the background.
  void refreshConnectedDevices();
  // Kept by whoever gives a light back what it showed before a try: the program ends after that.
  std::shared_ptr<void> beginRestoration() const { return services_.restorations.begin(); }
  // A person has changed them together: they leave their scene.
  void releaseFromScenes(const DeviceList& lights) const;
  // Whether a person can see the application.
  void setVisible(bool isVisible);
  // Not every light tells that a phone has put it out. Whoever dims all that shine would light it.
  void askWhoShines() const;

 signals:
  void devicesChanged();
  void deviceListVersionChanged();
  void modelNumbersChanged(const QStringList& modelNumbers);
  // Some light may want its link back, or no longer.
  void reconnectDemandChanged();

 private:
  std::shared_ptr<BleDevice> createFromRow(const db::Device& row, const DeviceList& loaded) const;
  int indexOf(const QString& deviceId) const;
  void replaceDevice(int index, const std::shared_ptr<BleDevice>& device);
  void saveDevice(const BleDevice& device, int sortOrder);
  void saveDeviceOrder(const DeviceList& devices);
  void addStateListeners(BleDevice& device);
  void removeStateListeners(BleDevice& device);
  void incrementDeviceListVersion();
  void logStateSnapshot() const;

  AppDatabase& database_;
  LightServices& services_;
  DeviceStatusService& status_;
  DevicesDao dao_;
  qint64 generation_ = 1;  // 0 is for those who follow no particular life.
  Q_OBJECT_BINDABLE_PROPERTY(DeviceManager, DeviceList, devices_, &DeviceManager::devicesChanged)
  Q_OBJECT_BINDABLE_PROPERTY_WITH_ARGS(DeviceManager, int, deviceListVersion_, 0,
                                       &DeviceManager::deviceListVersionChanged)
};
