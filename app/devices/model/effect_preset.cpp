#include "effect_preset.h"

EffectPresetModel EffectPresetModel::withSelection(const EffectSelection& selection) const {
  EffectPresetModel changed = *this;
  changed.accentColor = selection.color.point.rgbValue;
  changed.defaultColor = selection.color;
  changed.defaultBrightness = selection.brightness;
  changed.defaultSpeed = selection.speed;
  changed.temperature.reset();
  return changed;
}

namespace {

db::EffectPreset candle(const char* id, const char* variant, int place, QRgb accent) {
  return {.id = id,
          .sectionKey = "candle",
          .sectionTitleKey = "effect_row_candle",
          .sectionSortOrder = 1,
          .titleKey = "candleLight",
          .subtitleKey = variant,
          .effectTypeValue = int(EffectType::Candle),
          .visualKind = enumName(EffectVisualKind::Candle),
          .accentColorValue = accent,
          .defaultBrightness = 66,
          .defaultSpeed = 12,
          .itemSortOrder = place};
}

db::EffectPreset fireplace(const char* id, const char* variant, int place, QRgb accent) {
  return {.id = id,
          .sectionKey = "fireplace",
          .sectionTitleKey = "effect_row_fireplace",
          .sectionSortOrder = 2,
          .titleKey = "fireplaceLight",
          .subtitleKey = variant,
          .effectTypeValue = int(EffectType::Fireplace),
          .visualKind = enumName(EffectVisualKind::Fireplace),
          .accentColorValue = accent,
          .defaultBrightness = 214,
          .defaultSpeed = 12,
          .itemSortOrder = place};
}

db::EffectPreset colored(db::EffectPreset preset, double x, double y) {
  preset.defaultColorRgbValue = preset.accentColorValue;
  preset.defaultColorX = x;
  preset.defaultColorY = y;
  return preset;
}

db::EffectPreset white(db::EffectPreset preset, int kelvin) {
  preset.temperature = kelvin;
  return preset;
}

// Not a flame yet: it asks for a colour first.
db::EffectPreset customColor(db::EffectPreset preset) {
  preset.titleKey = "effect_custom_color";
  preset.visualKind = enumName(EffectVisualKind::CustomColor);
  preset.isCustomColorEntry = true;
  return preset;
}

}  // namespace

const QList<db::EffectPreset>& builtInEffectPresets() {
  static const QList<db::EffectPreset> presets{
      colored(candle("candle-default", "defaultLight", 1, 0xFFF1BA64), 0.49, 0.41),
      colored(candle("candle-orange", "effect_variant_orange", 2, 0xFFFFA743), 0.58, 0.41),
      white(candle("candle-warm-white", "effect_variant_warm_white", 3, 0xFFFFF0C4), 6500),
      colored(fireplace("fireplace-default", "defaultLight", 4, 0xFFFF7B3A), 0.59, 0.38),
      colored(fireplace("fireplace-purple", "effect_variant_purple", 5, 0xFF7C53FF), 0.17, 0.06),
      colored(fireplace("fireplace-green", "effect_variant_green", 6, 0xFF5EE7C9), 0.16, 0.39),
      customColor(fireplace("fireplace-custom", "", 1, 0xFF8D8F96))};
  return presets;
}
