#pragma once

#include "lights_watch.h"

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
  DeviceManager& devices_;
  LightsWatch watch_{{.look = {&BleDevice::updateModelChanged,
                               &BleDevice::activeFirmwareUpdateChanged, &BleDevice::nameChanged}},
                     [this] { emit changed(); }};
};
