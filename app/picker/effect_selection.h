#pragma once

#include "effect_preset.h"

struct ColorBridge;
class EffectPresetCatalogue;

// How a light begins to play a preset.
EffectSelection effectSelectionFromPreset(const EffectPresetModel& preset, ColorBridge& colors);

// What people read. A name that a person gave is no key of a text, even when it looks like one.
QString effectTitle(const EffectPresetModel& preset, const EffectPresetCatalogue& presets);
