#include "effect_selection.h"

#include "color_bridge.h"
#include "effect_preset_catalogue.h"
#include "translate.h"

namespace {

PickedColor presetDefaultColorPoint(const EffectPresetModel& preset, ColorBridge& colors) {
  if (preset.defaultColor) return *preset.defaultColor;
  const QColor color =
      preset.temperature ? colors.colorOfKelvin(*preset.temperature) : QColor(preset.accentColor);
  // As the light will tell it: none glows grey.
  return colors.colorOfXy(colors.mapper.colorToColorPoint(color).xy());
}

}  // namespace

EffectSelection effectSelectionFromPreset(const EffectPresetModel& preset, ColorBridge& colors) {
  return {.effectType = preset.effectType,
          .brightness = preset.defaultBrightness,
          .speed = preset.defaultSpeed,
          .playing = true,
          .color = presetDefaultColorPoint(preset, colors)};
}

QString effectTitle(const EffectPresetModel& preset, const EffectPresetCatalogue& presets) {
  return presets.isBuiltIn(preset.id) ? translate(preset.titleKey) : preset.titleKey;
}
