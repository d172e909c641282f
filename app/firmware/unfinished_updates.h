#pragma once

#include "device_manager.h"
#include "firmware_update_target.h"

class Preferences;

// Lights that somebody has begun to update, and that have not been heard of since. Half updated, a
// light waits for the rest and answers nobody else, so only this tells which firmware it needs. It
// is offered until the light shines again, also after a new start, and to a light that was removed
// and is found again.
class UnfinishedUpdates : public QObject {
 public:
  UnfinishedUpdates(Preferences& preferences, LightServices& services, DeviceManager& devices);

  void keep(const BleDevice& light, const FirmwareUpdateTarget& target);
  void forget(const QString& deviceId);
  bool contains(const QString& deviceId) const;
  std::optional<FirmwareUpdateTarget> find(const QString& deviceId) const;
  // To all of them, but for those that are being updated.
  void offer();

 private:
  Preferences& preferences_;
  DeviceManager& devices_;
};
