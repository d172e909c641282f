#pragma once

#include "effect_preset.h"

struct ColorBridge;

// How a light begins to play a preset.
EffectSelection effectSelectionFromPreset(const EffectPresetModel& preset, ColorBridge& colors);
