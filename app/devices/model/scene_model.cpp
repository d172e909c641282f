#include "scene_model.h"

#include <array>
#include <numeric>

#include "device_capabilities.h"

std::optional<QList<int>> sceneSlotOrder(const SceneModel& scene, int count) {
  if (!scene.slotOrder || scene.slotOrder->size() != count) return std::nullopt;
  QList<int> sorted = *scene.slotOrder;
  std::sort(sorted.begin(), sorted.end());
  for (const int first : {0, 1}) {
    QList<int> complete(count);
    std::iota(complete.begin(), complete.end(), first);
    if (sorted != complete) continue;
    QList<int> order = *scene.slotOrder;
    for (int& position : order) position -= first;
    return order;
  }
  return std::nullopt;
}

QList<PickedColor> SceneModel::colorPointEntries() const {
  const int count = int(colors.size());
  const auto order = sceneSlotOrder(*this, count);
  QList<PickedColor> entries;
  for (int i = 0; i < count; ++i) entries.append({colors[order ? (*order)[i] : i]});
  return entries;
}

QList<PickedColor> SceneModel::colorsForLight() const {
  const QList<PickedColor> entries = colorPointEntries();
  const bool isFew = !entries.isEmpty() && entries.size() < kLightColors;
  return isFew ? QList<PickedColor>(kLightColors, entries.first()) : entries;
}

bool SceneModel::isWhiteProgram() const {
  const int program = presetId.value_or(0);
  return sceneType == SceneType::Preset && program >= 1 && program <= 9 && program != 5 &&
         program != 6;
}

QList<QColor> SceneModel::orderedColors() const {
  QList<QColor> result;
  for (const PickedColor& entry : colorPointEntries()) result.append(entry.color());
  return result;
}

std::chrono::seconds sceneColorCycleDuration(int speed, int colorCount) {
  // How long the lights themselves stay with one colour, so that the screen keeps their pace.
  constexpr std::array secondsPerColor{270, 134, 79, 66, 43, 33, 21, 16, 5, 4, 2, 1};
  const int level = speed >= 1 && speed <= 12 ? speed : 9;
  return std::chrono::seconds(secondsPerColor[size_t(level - 1)] * std::max(colorCount, 1));
}
