#include "temperature_write_back.h"

#include <algorithm>

void TemperatureWriteBack::writeTemperature(const std::shared_ptr<BleDevice>& light, int kelvin,
                                            bool isFinal) {
  write({light}, kelvin, isFinal, {light});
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
                                 const DeviceList& leaving) {
  const DeviceList told = writable(lights);
  const bool areWhitesKnown = std::ranges::all_of(
      told, [](const auto& light) { return light->temperatureMaximum().has_value(); });
  const auto plan = [&registry = lights_, kelvin, areWhitesKnown](const DeviceList& lights) {
    Plan plan{.kind = LightingStep::Temperature, .value = KelvinTemperature(kelvin)};
    if (!areWhitesKnown) {  // By now they may be.
      plan.value = KelvinTemperature(lights.first()->withinTemperatureRange(kelvin));
    }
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
    };
  };
  for (const auto& light : told) {
    if (light->temperatureMaximum() || asked_.contains(light)) continue;
    asked_ << light;
    light->readBack(CommandType::ColorTemperature);
  }
  start({.lights = told, .plan = plan, .shows = shows, .isFinal = isFinal, .leaving = leaving});
}
