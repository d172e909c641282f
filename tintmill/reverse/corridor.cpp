/*
 * Finds the best-liked source bin within a stretch of hues. A step gives its hue limits as shares
 * of the corridor, which become real hues here, and Taste ranks the bins that pass as a weighted
 * sum.
 */
#include "reverse/corridor.h"

#include <algorithm>

#include "reverse/hue_classes.h"

namespace hue_reverse {

double Taste::operator()(const Bin& bin) const {
  return strong * BaseBinScore(bin) + bright * bin.v + pure * bin.s + pale * (1 - bin.s) +
         near * HueCloseness(bin.h, hue, reach);
}

Corridor::Corridor(double firstHue, double lastHue, double brightest)
    : first_(firstHue),
      last_(lastHue),
      width_(std::max(lastHue - firstHue, 1.0 / 90)),
      brightest_(brightest) {}

int Corridor::Find(const Bins& sources, const CorridorStep& step,
                   const std::vector<int>& used) const {
  constexpr double kTolerance = 1.0 / 45;
  // The step may reach past either end by 8 degrees at most. From 0.10 to 0.20, a `from` of 0.5
  // starts at 0.15, and an open `to` ends at 0.222.
  const double minHue = std::max(first_ - kTolerance, At(step.from));
  const double maxHue = std::min(last_ + kTolerance, At(step.to));
  // A brightest value of 0.95 with `dimmer` 0.14 and `minValue` 0.80 asks for 0.81.
  const double minValue = std::max(brightest_ - step.dimmer, step.minValue);
  // A copy, because the step's own hue is a share and has to stay one.
  Taste taste = step.taste;
  taste.hue = At(taste.hue);
  return ArgmaxUnusedBin(
      sources,
      [&](const Bin& bin) {
        return bin.h >= minHue && bin.h <= maxHue && bin.v >= minValue &&
               bin.s >= step.minSaturation && bin.s <= step.maxSaturation;
      },
      taste, used);
}

}  // namespace hue_reverse
