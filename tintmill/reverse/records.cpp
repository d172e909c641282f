/*
 * Scores bins, turns an HSV colour into a palette entry and compares selections.
 */
#include "reverse/records.h"

#include <algorithm>
#include <cmath>

#include "color/rgb.h"

namespace hue_reverse {

double BaseBinScore(const Bin& bin) {
  return bin.weightedOccurrence * bin.importance * bin.penalty;
}

// 0 when there are no bins.
double LargestBaseScore(const Bins& bins) {
  double largest = 0;
  for (const Bin& bin : bins) largest = std::max(largest, BaseBinScore(bin));
  return largest;
}

WeightedRgb PaletteColorOf(const Hsv& color) { return {hue_recovered::HsvToRgb(color), 0}; }

bool SameBinSelection(const Bins& a, const Bins& b) {
  constexpr double kEqual = 1e-9;
  // Selections of different length are never equal. Hues are not wrapped, so 0 and 1 count as
  // different.
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](const Bin& x, const Bin& y) {
    return std::abs(x.h - y.h) <= kEqual && std::abs(x.s - y.s) <= kEqual &&
           std::abs(x.v - y.v) <= kEqual && x.count == y.count;
  });
}

}  // namespace hue_reverse
