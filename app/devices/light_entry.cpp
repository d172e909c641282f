/*
 * Translates the raw reports of a live light into the values that planners of colours and scenes
 * compare, and pairs and indexes those values by identity. The readers keep no state: each call
 * looks at the device afresh, and a missing or impossible report becomes an empty optional,
 * Unknown or NoColorTarget. The colour readers build on each other: the mode picks the colour
 * list, the temperature or the effect, while the fallback ignores the mode. Mismatched or
 * duplicate identities throw instead.
 */
#include "light_entry.h"

#include <stdexcept>

LightEntry::LightEntry(LightState state, LightCapabilities capabilities,
                       LightAvailability availability)
    : state(std::move(state)),
      capabilities(std::move(capabilities)),
      availability(std::move(availability)) {
  // Needs this->, because the plain names mean the parameters, which have been moved from by now.
  if (this->state.identity.light() == this->capabilities.identity) return;
  throw std::invalid_argument("State and capabilities belong to different lights");
}

QHash<LightIdentity, LightEntry> indexLightsByIdentity(const QList<LightEntry>& entries) {
  QHash<LightIdentity, LightEntry> lights;
  for (const LightEntry& entry : entries) {
    const LightIdentity& light = entry.state.identity.light();
    if (lights.contains(light)) throw std::invalid_argument("Duplicate light identity");
    lights.insert(light, entry);
  }
  return lights;
}

bool isLight(const BleDevice& device) {
  const std::optional<int> type =
      device.deviceInfo() ? device.deviceInfo()->deviceType : device.capabilities().deviceType();
  // A device that has not told its type counts as a light until it does.
  if (!type) return true;
  const DeviceKind kind = deviceKindOfType(*type);
  return kind != DeviceKind::Socket && kind != DeviceKind::SwitchDevice;
}

LightCapabilities deriveCapabilities(const BleDevice& device, const LightIdentity& identity,
                                     qint64 revision) {
  // Without knowledge the second argument is ignored. Brightness and temperature pass true for it,
  // so they are Supported or Unknown, but not Unsupported.
  const auto when = [](bool known, bool able) {
    if (!known) return CapabilitySupport::Unknown;
    return able ? CapabilitySupport::Supported : CapabilitySupport::Unsupported;
  };
  const bool hasTold =
      device.deviceInfo() && deviceKindOfType(device.deviceInfo()->deviceType) == DeviceKind::Light;
  const int colors = device.colorSlots();
  const bool hasEncoding =
      device.capabilities().brightnessEncoding() != BrightnessEncoding::Unknown;
  const auto range = deviceTemperatureRange(device);
  // One sign is enough. A known light without colour slots counts too, even before it reports a
  // temperature or a range.
  const bool hasTemperature =
      device.colorTemperature().value_or(0) >= 1 || range || (hasTold && colors == 0) ||
      device.capabilities().temperatureRangeSupport() == CapabilitySupport::Supported;

  LightCapabilities can{.identity = identity,
                        .revision = revision,
                        .brightness = when(hasEncoding, true),
                        .color = when(hasTold, colors > 0),
                        .temperature = when(hasTemperature, true),
                        .gradient = when(hasTold, colors == kLightColors),
                        .temperatureRange = range};
  if (hasTold) {
    can.editableColorSlots.emplace();
    // At least slot 0 is editable, also without colours: 3 colours give {0, 1, 2}, and 0 give {0}.
    for (int slot = 0; slot < std::max(colors, 1); ++slot) can.editableColorSlots->insert(slot);
  }
  return can;
}

ColorTarget primaryColorTarget(const BleDevice& device) {
  if (!device.lightMode()) return NoColorTarget{};
  switch (*device.lightMode()) {
    case LightMode::Color:
      // No step to the temperature here when the list is unusable; fallbackColorTarget does that.
      return colorListTarget(device).value_or(NoColorTarget{});
    case LightMode::Temperature:
      return kelvinTarget(device).value_or(NoColorTarget{});
    case LightMode::Effect: {
      if (!device.currentEffect()) return NoColorTarget{};
      const EffectSelection effect = *device.currentEffect();
      // The number in the id is the enum's value, so Underwater gives "ble.effect.5".
      return EffectColorTarget(QStringLiteral("ble.effect.%1").arg(int(effect.effectType)),
                               tryChromaticity(effect.color.point.cieX, effect.color.point.cieY));
    }
    default:
      return NoColorTarget{};
  }
}

std::optional<ColorTarget> colorListTarget(const BleDevice& device) {
  QMap<int, Chromaticity> colors;
  for (const PickedColor& picked : device.pickedColors().value_or(QList<PickedColor>())) {
    const auto color = tryChromaticity(picked.point.cieX, picked.point.cieY);
    // One bad point discards the whole list, since leaving it out would shift the later colours to
    // other slots.
    if (!color) return std::nullopt;
    colors.insert(int(colors.size()), *color);
  }
  if (colors.isEmpty()) return std::nullopt;
  if (colors.size() == 1) return XyColorTarget{colors.first()};
  return GradientColorTarget(colors);
}

std::optional<ColorTarget> kelvinTarget(const BleDevice& device) {
  const int kelvin = device.colorTemperature().value_or(0);
  if (kelvin <= 0) return std::nullopt;
  return TemperatureColorTarget{KelvinTemperature(kelvin)};
}

std::optional<ColorTarget> fallbackColorTarget(const BleDevice& device) {
  const auto colors = colorListTarget(device);
  // Colours win over a temperature when both are known.
  return colors ? colors : kelvinTarget(device);
}

std::optional<double> deviceBrightnessOrNull(const BleDevice& device) {
  const double brightness = device.brightness();
  // NaN fails both comparisons and so comes out as unknown as well.
  return brightness >= 0 && brightness <= 1 ? std::optional(brightness) : std::nullopt;
}

std::optional<ColorTemperatureRange> deviceTemperatureRange(const BleDevice& device) {
  const int min = device.temperatureMinimum().value_or(0);
  const int max = device.temperatureMaximum().value_or(0);
  // Equal ends pass as a range of one temperature; a missing end counts as 0 and yields none.
  if (min <= 0 || max < min) return std::nullopt;
  return ColorTemperatureRange(KelvinTemperature(min), KelvinTemperature(max));
}
