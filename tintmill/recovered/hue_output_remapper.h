#pragma once

#include "recovered/palette_pipeline.h"

namespace hue_recovered {

// Makes a palette fit for lights: a dark or dull scene is lifted, blues most of all, which lights
// show darker than screens. A bright and colourful scene stays as it is.
class HueOutputRemapper : public IOutputRemapper {
 public:
  Status Remap(Palette* palette) const override;
};

}  // namespace hue_recovered
