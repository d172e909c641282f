#pragma once

#include "device_manager.h"

// What somebody wants to hear of a light.
struct LightNews {
  QList<void (BleDevice::*)()> look = {};
  QList<void (DeviceCapabilities::*)()> abilities = {};
  DeviceStatusService* links = nullptr;  // Whether it can be reached.
};

// Hears of several lights, whichever these are by then:
//   LightsWatch watch_{{.look = {&BleDevice::powerChanged}}, [this] { refresh(); }};
//   watch_.followAll(devices);
class LightsWatch {
 public:
  LightsWatch(LightNews news, std::function<void()> heard)
      : news_(std::move(news)), heard_(std::move(heard)) {}

  // These and no others. That they are others is no news.
  void follow(const DeviceList& lights);
  // All that the user has. News now, and whenever one comes or goes.
  void followAll(DeviceManager& devices);

 private:
  const LightNews news_;
  const std::function<void()> heard_;
  // Connections end with these.
  std::unique_ptr<QObject> toLights_;
  std::unique_ptr<QObject> toList_;
};
