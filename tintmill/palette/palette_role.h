#pragma once

#include <cstdint>

namespace hue_palette {

// What a colour does in the row of five: two ends, a step beside each, the middle, and one that
// stands out. The codes are written to the debug files.
enum class PaletteRole : uint8_t {
  None = 0,
  FirstEnd = 1,
  FirstStep = 2,
  Middle = 3,
  Accent = 4,
  LastStep = 5,
  LastEnd = 6
};

}  // namespace hue_palette
