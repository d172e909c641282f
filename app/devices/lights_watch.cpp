#include "lights_watch.h"

void LightsWatch::follow(const DeviceList& lights) {
  toLights_ = std::make_unique<QObject>();
  const auto listen = [this](const auto& sender, const auto news) {
    QObject::connect(&sender, news, toLights_.get(), heard_);
  };
  for (const auto& light : lights) {
    for (const auto news : news_.look) listen(*light, news);
    for (const auto news : news_.abilities) listen(light->capabilities(), news);
    if (news_.links) listen(news_.links->watchPresence(*light), &DeviceStatus::linkStateChanged);
  }
}

void LightsWatch::followAll(DeviceManager& devices) {
  const auto start = [this, &devices] {
    follow(devices.devices());
    heard_();
  };
  toList_ = std::make_unique<QObject>();
  QObject::connect(&devices, &DeviceManager::devicesChanged, toList_.get(), start);
  start();
}
