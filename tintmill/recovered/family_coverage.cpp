/*
 * Picks five colours one at a time, and tests whether a picture has the mix of warm, pink and
 * violet colours that suits this. The picker goes through the candidates by base score in three
 * stages that share one list of picks, so a later stage adds only what is not there yet. The
 * finished list then gets its palette roles.
 */
#include "recovered/family_coverage.h"

#include <algorithm>
#include <numeric>

#include "recovered/color_scores.h"
#include "recovered/color_steps.h"
#include "recovered/palette_roles.h"

namespace hue_recovered {
namespace {

constexpr size_t kColors = 5;

// Gives 0 for an empty list or when no score is positive, which is below the thresholds used here.
double Largest(const Bins& bins, double (*score)(const Bin&)) {
  double largest = 0;
  for (const Bin& bin : bins) largest = std::max(largest, score(bin));
  return largest;
}

class FamilyPicker {
 public:
  FamilyPicker(const Bins& candidates, std::vector<FamilyCoveragePickDebug>* decisions)
      : candidates_(candidates), decisions_(decisions), order_(OrderByBaseScore(candidates)) {}

  Bins Pick() {
    PickWarmAndCool();
    PickWithOwnHues();
    PickStrongest();
    Bins bins;
    for (const int32_t index : picked_) bins.push_back(candidates_[index]);
    return bins;
  }

 private:
  // Adds at most two colours. Violet may be a little weaker than cyan: 0.30 against 0.35 wins, as
  // 0.82 * 0.35 is 0.287, but 0.25 loses and cyan is picked.
  void PickWarmAndCool() {
    const double violet = Largest(candidates_, VioletBell);
    const double cyan = Largest(candidates_, CyanBell);
    if (Largest(candidates_, WarmScore) >= 0.18) PickBest(WarmScore);
    if (violet >= 0.22 && violet >= 0.82 * cyan) {
      PickBest(VioletBell);
    } else if (cyan >= 0.18) {
      PickBest(CyanBell);
    }
  }

  void PickBest(double (*score)(const Bin&)) {
    int32_t best = -1;
    for (const int32_t index : order_) {
      const double own = score(candidates_[index]);
      if (IsPicked(index) || own < 0.18) continue;
      // Only a higher score replaces the best, so of equal ones the first in base score order
      // stays.
      if (best < 0 || own > score(candidates_[best])) best = index;
    }
    if (best >= 0) Add(best, score(candidates_[best]), 0);
  }

  void PickWithOwnHues() {
    for (const int32_t index : order_) {
      if (picked_.size() == kColors) return;
      if (IsPicked(index)) continue;
      // The warm and cool picks count here too. Beside a pick of hue 0.10, a hue of 0.13 is taken,
      // while 0.15 is free.
      const bool isTaken = std::any_of(picked_.begin(), picked_.end(), [&](int32_t other) {
        return HueDistance(candidates_[index].h, candidates_[other].h) < 0.045;
      });
      if (isTaken) {
        // A colour passed over here can still be picked in the next stage and then appears twice
        // among the decisions.
        Note({index, 0, 1, true});
      } else {
        Add(index, candidates_[index].baseScore, 1);
      }
    }
  }

  // Fills the places left over, now without regard to hue. As the caller makes sure of five
  // candidates, this always ends with five picks.
  void PickStrongest() {
    for (const int32_t index : order_) {
      if (picked_.size() == kColors) return;
      if (!IsPicked(index)) Add(index, candidates_[index].baseScore, 2);
    }
  }

  bool IsPicked(int32_t index) const {
    return std::find(picked_.begin(), picked_.end(), index) != picked_.end();
  }
  void Add(int32_t index, double score, int32_t stage) {
    picked_.push_back(index);
    Note({index, score, stage, false});
  }
  void Note(const FamilyCoveragePickDebug& decision) {
    if (decisions_ != nullptr) decisions_->push_back(decision);
  }

  const Bins& candidates_;
  std::vector<FamilyCoveragePickDebug>* decisions_;
  const std::vector<int32_t> order_;
  std::vector<int32_t> picked_;
};

}  // namespace

bool IsWarmSpectrumBypass(const Bins& candidates, const PathOwnership& paths) {
  if (candidates.size() < kColors || paths.ownedComponentPixels > 64 ||
      paths.ownedComponentCoverage > 0.0001 || paths.ownedComponentExtent > 0.22) {
    return false;
  }
  int brightReds = 0, paleOranges = 0, paleMagentas = 0, violets = 0, pinkReds = 0;
  double cyanStrength = 0;
  for (const Bin& bin : candidates) {
    const double hue = HueDegrees(bin.h);
    const double s = bin.s, v = bin.v;
    // Red lies on both sides of 0 degrees, hence the "or". The groups overlap: hue 345 with
    // saturation 0.65 and value 0.8 is both a bright red and a pink red.
    brightReds += (hue >= 344 || hue <= 14) && s >= 0.48 && v >= 0.75;
    paleOranges += hue >= 12 && hue <= 30 && s >= 0.32 && s <= 0.58 && v >= 0.9;
    paleMagentas += hue >= 312 && hue <= 338 && s >= 0.38 && s <= 0.58 && v >= 0.82;
    violets += hue >= 250 && hue <= 280 && s >= 0.45 && v >= 0.72;
    pinkReds += hue >= 336 && hue <= 352 && s >= 0.62 && v >= 0.72 && v <= 0.86;
    if (hue >= 176 && hue <= 210) cyanStrength = std::max(cyanStrength, s * v);
  }
  // Cyan is ruled out in two ways. A colour of hue 190 with saturation 0.6 and value 0.8 has a
  // strength of 0.48 and is enough to refuse.
  return brightReds >= 2 && paleOranges > 0 && paleMagentas > 0 && violets > 0 && pinkReds > 0 &&
         Largest(candidates, CyanBell) < 0.18 && cyanStrength < 0.44;
}

Selection SelectByFamilyCoverage(const Bins& candidates, int32_t count,
                                 std::vector<FamilyCoveragePickDebug>* decisions) {
  if (count != static_cast<int32_t>(kColors) || candidates.size() < kColors) return {};
  return AssignPaletteRoles(FamilyPicker(candidates, decisions).Pick());
}

// Sorts indices and leaves the candidates in place, so picks and decisions can refer to them. Base
// scores 0.5, 0.7, 0.5 with frequencies 0.2, 0.1, 0.9 give the order 1, 2, 0; full ties keep their
// original order.
std::vector<int32_t> OrderByBaseScore(const Bins& candidates) {
  std::vector<int32_t> order(candidates.size());
  std::iota(order.begin(), order.end(), 0);
  std::stable_sort(order.begin(), order.end(), [&](int32_t i, int32_t j) {
    const Bin &a = candidates[i], &b = candidates[j];
    return a.baseScore != b.baseScore ? a.baseScore > b.baseScore
                                      : a.occurrenceNorm > b.occurrenceNorm;
  });
  return order;
}

}  // namespace hue_recovered
