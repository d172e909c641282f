#pragma once

#include <QList>
#include <optional>

#include "light_values.h"
#include "rows.h"

// A named starting point of one of the lights' moving effects.
struct EffectPresetModel {
  QString id;
  // Keys of texts; a preset that the user named holds the name itself.
  QString titleKey;
  QString subtitleKey;
  EffectType effectType = EffectType::Candle;
  EffectVisualKind visualKind = EffectVisualKind::Candle;
  QRgb accentColor = 0xff000000;
  int defaultBrightness = 0;  // 0..255
  int defaultSpeed = 0;       // 1..12
  std::optional<PickedColor> defaultColor;
  std::optional<int> temperature;  // Kelvin.
  bool isCustomColorEntry = false;

  // The same preset, starting as the light plays now.
  EffectPresetModel withSelection(const EffectSelection& selection) const;

  bool operator==(const EffectPresetModel&) const = default;
};

struct EffectPresetSection {
  QString key;
  QString titleKey;
  QList<EffectPresetModel> presets;
};

// What every installation begins with, in the order of the list that ships.
const QList<db::EffectPreset>& builtInEffectPresets();
