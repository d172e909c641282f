/*
 * Puts a scene's colours in the order of its slots, or leaves them as stored when the scene has no
 * usable order.
 */
#include "scene_model.h"

#include <numeric>

std::optional<QList<int>> sceneSlotOrder(const SceneModel& scene, int count) {
  if (!scene.slotOrder || scene.slotOrder->size() != count) return std::nullopt;
  QList<int> sorted = *scene.slotOrder;
  std::sort(sorted.begin(), sorted.end());
  // Positions may count from 0 or from 1: {2, 3, 1} matches 1, 2, 3 and becomes {1, 2, 0}. Gaps
  // and duplicates match neither, so every index returned is within the colours.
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

QList<QColor> SceneModel::orderedColors() const {
  QList<QColor> result;
  for (const PickedColor& entry : colorPointEntries()) result.append(entry.color());
  return result;
}
