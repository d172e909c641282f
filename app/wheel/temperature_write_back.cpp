#include "temperature_write_back.h"

#include "command_requests.h"
#include "light_session.h"

using namespace std::chrono_literals;

TemperatureWriteBack::~TemperatureWriteBack() {
  for (const auto& [light, _] : std::exchange(waiting_, {})) {
    emit services_.changeRefused(light->deviceId());
  }
}

void TemperatureWriteBack::writeTemperature(const std::shared_ptr<BleDevice>& light, int kelvin,
                                            bool isFinal) {
  write({light}, kelvin, isFinal, [&services = services_](BleDevice& light) {
    emit services.sceneRuntimeReleaseHook({light.deviceId()});
  });
}

void TemperatureWriteBack::writeTemperatureGroup(const DeviceList& lights, int kelvin,
                                                 bool isFinal) {
  int lowest = 0;
  int highest = 100000;
  for (const auto& light : lights) {
    if (!entryOf(lights_, *light)) continue;
    lowest = std::max(lowest, light->temperatureMinimum().value_or(1000));
    highest = std::min(highest, light->temperatureMaximum().value_or(6500));
  }
  if (lowest <= highest) kelvin = std::clamp(kelvin, lowest, highest);
  write(lights, kelvin, isFinal, {});
}

void TemperatureWriteBack::write(const DeviceList& lights, int kelvin, bool isFinal,
                                 const std::function<void(BleDevice&)>& afterwards) {
  const auto plan = [&registry = lights_, kelvin](const DeviceList& lights) {
    Plan plan{.kind = LightingStep::Temperature, .value = KelvinTemperature(kelvin)};
    for (const auto& light : lights) {
      const std::optional<LightEntry> entry = entryOf(registry, *light);
      if (!entry) continue;
      const VersionedLightIdentity& identity = entry->state.identity;
      plan.targets << VersionedColorSlot({identity.light(), 0}, identity.generation());
    }
    return plan;
  };
  const auto shows = [kelvin](const BleDevice& light) -> LookChange {
    return [kelvin = light.withinTemperatureRange(kelvin)](LightLook& look) {
      look.showTemperature(kelvin);
      look.power = true;
    };
  };
  const auto record = [shows, afterwards](BleDevice& light) {
    light.learn(shows(light));
    light.confirmLightMode(LightMode::Temperature);
    if (afterwards) afterwards(light);
  };
  const auto refused = [&services = services_](const BleDevice& light) {
    emit services.changeRefused(light.deviceId());
  };
  DeviceList told = writable(lights);
  for (const auto& light : DeviceList(told)) {
    waiting_.erase(light);
    if (light->temperatureMaximum()) continue;
    told.removeOne(light);
    askForWhites(light);
    if (isFinal) writeOnceKnown(light, kelvin, afterwards);
  }
  announce(services_, told, shows);
  start({.lights = told,
         .plan = plan,
         .shows = shows,
         .record = record,
         .refused = refused,
         .isFinal = isFinal});
}

void TemperatureWriteBack::askForWhites(const std::shared_ptr<BleDevice>& light) {
  if (asked_.contains(light)) return;
  asked_ << light;
  const auto ask = [](std::shared_ptr<BleDevice> light) -> QCoro::Task<void> {
    co_await light->session().send(readRequest(CommandType::ColorTemperature));
  };
  spawn(ask(light), "[TemperatureWriteBack]");
}

void TemperatureWriteBack::writeOnceKnown(const std::shared_ptr<BleDevice>& light, int kelvin,
                                          const std::function<void(BleDevice&)>& afterwards) {
  const auto overtaken = [this, light, kelvin](const HandChange& news) {
    if (news.deviceId != light->deviceId()) return;
    LightLook next = light->look();
    news.change(next);
    if (next.mode != LightMode::Temperature || next.colorTemperature != kelvin) {
      waiting_.erase(light);
    }
  };
  const auto giveUp = [this, light] {
    waiting_.erase(light);
    asked_.removeOne(light);
    emit services_.changeRefused(light->deviceId());
  };
  const auto goOn = [this, light, kelvin, afterwards] {
    write({light}, light->withinTemperatureRange(kelvin), true, afterwards);
  };
  Waiting& waiting = waiting_.try_emplace(light, services_.clock).first->second;
  waiting.wish = light->wish([kelvin](LightLook& look) { look.showTemperature(kelvin); });
  QObject::connect(&services_, &LightServices::deviceControlHook, &waiting.listener, overtaken);
  waiting.limit.start(3s, giveUp);
  // The rest of the light's answer counts, too.
  QObject::connect(light.get(), &BleDevice::temperatureMaximumChanged, &waiting.listener, goOn,
                   Qt::QueuedConnection);
}
