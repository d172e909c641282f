#pragma once

#include "recovered/palette_pipeline.h"

namespace hue_recovered {

// Orders a palette so that neighbours look alike, the heavier end first.
class HuePaletteSorter : public IPaletteSorter {
 public:
  Status Sort(Palette* palette) const override;
};

}  // namespace hue_recovered
