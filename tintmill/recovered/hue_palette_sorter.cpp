/*
 * Reorders the palette by the indices that SortPath returns for a copy of its colours, moving
 * whole entries so that they keep their roles and weights.
 */
#include "recovered/hue_palette_sorter.h"

#include "palette/path_sorter.h"

namespace hue_recovered {

Status HuePaletteSorter::Sort(Palette* palette) const {
  if (palette == nullptr) return Status::Failed("palette is null");
  const std::vector<WeightedRgb> colors(palette->begin(), palette->end());
  Palette sorted;
  sorted.reserve(palette->size());
  for (const int index : hue_palette::SortPath(colors, {}).order) {
    sorted.push_back((*palette)[index]);
  }
  *palette = std::move(sorted);
  return Status::Ok();
}

}  // namespace hue_recovered
