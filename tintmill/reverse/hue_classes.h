#pragma once

#include <algorithm>
#include <initializer_list>
#include <limits>
#include <vector>

#include "reverse/records.h"

// Hue arithmetic and the families of colours that the refinements speak of.
namespace hue_reverse {

double HueDegrees(double hue);

// 1 for equal hues, 0 from `widthDegrees` on. Red is an edge: 359 and 1 degrees are far apart.
double HueCloseness(double a, double b, double widthDegrees);

// From magenta over red to yellow-green. The other hues are cool.
bool IsWarmHue(double hue);
// Sorts warm bins from magenta to yellow-green, without a jump at red.
double WarmHueKey(const Bin& bin);

bool IsPaleWarmBin(const Bin& bin);
bool IsCreamBin(const Bin& bin);
bool IsPaleYellowGreenBin(const Bin& bin);
bool IsYellowGreenBin(const Bin& bin);
bool IsLimeBin(const Bin& bin);
bool IsYellowBin(const Bin& bin);
bool IsYellowTailBin(const Bin& bin);
bool IsCoolBlueBin(const Bin& bin);
bool IsVividBlueBin(const Bin& bin);
bool IsSoftRedBin(const Bin& bin);
bool IsStrongOrangeBin(const Bin& bin);
bool IsYellowGreenFamilyHue(const Bin& bin);

bool ContainsPaleWarmBin(const Bins& bins);

// The place of the bin with the highest score among those that pass the filter and are not in
// `used`: the earliest of equal ones, -1 when there is none.
template <typename Filter, typename Score>
int ArgmaxUnusedBin(const Bins& bins, Filter filter, Score score,
                    const std::vector<int>& used = {}) {
  int best = -1;
  double bestScore = -std::numeric_limits<double>::infinity();
  for (int i = 0; i < static_cast<int>(bins.size()); ++i) {
    if (std::find(used.begin(), used.end(), i) != used.end() || !filter(bins[i])) continue;
    const double binScore = score(bins[i]);
    if (binScore > bestScore) {
      best = i;
      bestScore = binScore;
    }
  }
  return best;
}

}  // namespace hue_reverse
