#pragma once

#include <vector>

#include "reverse/records.h"

namespace hue_reverse {

// How much it counts that a bin is strong, bright, pure, pale or near a hue.
struct Taste {
  double strong = 0, bright = 0, pure = 0, pale = 0, near = 0;
  double hue = 0;
  double reach = 360;  // Where nearness ends, in degrees.

  double operator()(const Bin& bin) const;
};

// One colour that is looked for in a corridor. Hues are shares of its width.
struct CorridorStep {
  double from = -1e9, to = 1e9;
  double dimmer = 0;    // How much darker than the brightest colour it may be,
  double minValue = 0;  // as long as it is brighter than this.
  double minSaturation = 0, maxSaturation = 1e9;
  Taste taste;
};

// A family of neighbouring hues in which a palette finds new colours. A family that straddles red
// is no corridor: nothing is found in it.
class Corridor {
 public:
  Corridor(double firstHue, double lastHue, double brightest);

  // The hue at a share of the width.
  double At(double share) const { return first_ + share * width_; }
  // The place of the best bin that is not in `used`; -1 when there is none.
  int Find(const Bins& sources, const CorridorStep& step, const std::vector<int>& used) const;

 private:
  double first_, last_, width_;
  double brightest_;
};

}  // namespace hue_reverse
