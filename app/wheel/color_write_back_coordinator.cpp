#include "color_write_back_coordinator.h"

#include <algorithm>

#include "palette_colors.h"

namespace {

using ColorsByLight = QHash<const BleDevice*, QList<PickedColor>>;

// As many as the light has room for. A light that has not told takes them all.
QList<PickedColor> fitting(const QList<PickedColor>& colors, const LightCapabilities& can) {
  const qsizetype room = can.editableColorSlots ? can.editableColorSlots->size() : 0;
  return room > 0 ? colors.first(std::min(room, colors.size())) : colors;
}

// A scene's own wheel does not have every colour. A pin there may only come near what its light
// shows, which stays as it is until somebody moves the pin.
QList<PickedColor> asShownBefore(QList<PickedColor> picked, const BleDevice& light) {
  const QList<PickedColor> before = light.pickedColors().value_or(QList<PickedColor>());
  for (PickedColor& color : picked) {
    const auto same = std::ranges::find(before, color.xy(), &PickedColor::xy);
    if (same == before.end() || !isUsableColor(same->color())) continue;
    color.point.rgbValue = same->point.rgbValue;
  }
  return picked;
}

}  // namespace

void ColorWriteBackCoordinator::writeDevices(const LightColors& colors, bool isFinal) {
  DeviceList colored;
  ColorsByLight wanted;
  for (const auto& [light, picked] : colors) {
    if (picked.isEmpty()) continue;
    colored << light;
    wanted.insert(light.get(), asShownBefore(picked, *light));
  }
  const auto plan = [&registry = lights_, wanted](const DeviceList& lights) {
    Plan plan{.kind = LightingStep::Color};
    SlotColors slotColors;
    for (const auto& light : lights) {
      const std::optional<LightEntry> entry = entryOf(registry, *light);
      if (!entry) continue;
      int slot = 0;
      for (const PickedColor& color : fitting(wanted[light.get()], entry->capabilities)) {
        const VersionedColorSlot target({entry->state.identity.light(), slot++},
                                        entry->state.identity.generation());
        plan.targets << target;
        slotColors.insert(target, Chromaticity(color.point.cieX, color.point.cieY));
      }
    }
    plan.value = slotColors;
    return plan;
  };
  const auto shows = [&registry = lights_, wanted](const BleDevice& light) -> LookChange {
    const std::optional<LightEntry> entry = entryOf(registry, light);
    const QList<PickedColor> picked = wanted[&light];
    return [colors = entry ? fitting(picked, entry->capabilities) : picked](LightLook& look) {
      look.showColors(colors);
    };
  };
  const auto isShown = [&registry = lights_, wanted](const BleDevice& light) {
    const std::optional<LightEntry> entry = entryOf(registry, light);
    return entry && light.power() &&
           light.pickedColors() == fitting(wanted[&light], entry->capabilities);
  };
  const DeviceList lights = writable(colored);
  start({.lights = lights,
         .plan = plan,
         .shows = shows,
         .isFinal = isFinal,
         .leaving = isFinal ? lights : DeviceList(),  // A drag may still be given up.
         .isShown = isShown});
}
