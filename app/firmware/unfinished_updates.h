#pragma once

#include "device_manager.h"
#include "firmware_update_target.h"

class Preferences;

// Lights that somebody has begun to update, and that have not been heard of since. Half updated, a
// light waits for the rest and answers nobody else, so only this tells which firmware it needs: it
// is offered again at every start, until the light shines again.
class UnfinishedUpdates : public QObject {
 public:
  UnfinishedUpdates(Preferences& preferences, LightServices& services, DeviceManager& devices);

  void keep(const BleDevice& light, const FirmwareUpdateTarget& target);
  void forget(const QString& deviceId);
  bool contains(const QString& deviceId) const;
  void removeLight(const std::shared_ptr<BleDevice>& light) { devices_.removeDevice(light); }

 private:
  void offer();

  Preferences& preferences_;
  DeviceManager& devices_;
  Subscription versionReplies_;
};
