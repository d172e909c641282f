#pragma once

#include "device_manager.h"

// The lights for which there is newer firmware, also while they take it.
class FirmwareOffers : public QObject {
  Q_OBJECT

 public:
  explicit FirmwareOffers(DeviceManager& devices);

  DeviceList lights() const;

 signals:
  // Other lights, other offers, other names, or an update has begun or ended.
  void changed();

 private:
  void follow();

  DeviceManager& devices_;
  std::unique_ptr<QObject> listener_;  // To the lights of now.
};
