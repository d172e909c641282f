#pragma once

#include <QList>
#include <QStringList>
#include <algorithm>
#include <chrono>
#include <optional>

#include "color_values.h"
#include "scene_enums.h"

// Scenes know 1000 to 6500 K; what is outside comes to the nearer end. None given: 4000 K.
constexpr int clampSceneKelvin(std::optional<int> kelvin) {
  return std::clamp(kelvin.value_or(4000), 1000, 6500);
}

// A colour temperature that can't leave the range of the scenes.
class SceneKelvin {
 public:
  constexpr SceneKelvin() = default;
  constexpr SceneKelvin(int kelvin) : value_(clampSceneKelvin(kelvin)) {}
  constexpr operator int() const { return value_; }

 private:
  int value_ = clampSceneKelvin(std::nullopt);
};

// A mood for some or all lights: saved by the user, built in, or a preview that is never stored.
//   SceneModel{.id = 100, .name = "Sunset", .colors = colors, .sceneType = SceneType::Gradient}
struct SceneModel {
  // Built-in scenes are 1 to 9, those of the user begin at 100.
  static constexpr int previewId = -999999;

  int id = 0;
  QString name;
  QList<SceneColorPoint> colors;
  SceneKelvin colorTemperature;
  double brightness = 1;  // 0..1
  int sortOrder = 0;
  QString iconKey;  // Of its thumbnail. Empty: it has none of its own.
  int speed = 0;
  bool autoPlay = false;
  std::optional<QList<int>> slotOrder;  // Which colour comes first, second, ... on a light.
  SceneType sceneType = SceneType::Preset;
  std::optional<int> presetId;                 // The program of the lights that plays it.
  std::optional<QStringList> activeDeviceIds;  // None: all lights.

  // The colours as they follow each other on a light.
  QList<PickedColor> colorPointEntries() const;
  // What a light is told of them: with fewer than it has room for, the first one alone.
  QList<PickedColor> colorsForLight() const;
  QList<QColor> orderedColors() const;

  // Two of the lights' own programs are made of colours; the others are white.
  bool isWhiteProgram() const;
  bool isMultiColor() const { return sceneType != SceneType::Preset && colors.size() >= 2; }

  bool operator==(const SceneModel&) const = default;
};

// The positions of `count` colours in the scene's slot order, counted from 0. None unless the order
// names every colour once; it may count them from 0 or from 1.
std::optional<QList<int>> sceneSlotOrder(const SceneModel& scene, int count);

// How long a scene that moves takes through all its colours. Speeds are 1 to 12; others count as 9.
std::chrono::seconds sceneColorCycleDuration(int speed, int colorCount);
