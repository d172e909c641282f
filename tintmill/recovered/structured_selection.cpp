/*
 * Finds the best five colours by trying every set of five from a pool of at most 24 candidates.
 * The constructor of StructuredPicker prepares what the sets share: the Scene of all candidates,
 * one Member per pooled candidate and a table of distances. Pick then sums up each set as a Combo,
 * drops it if it breaks a rule, and otherwise rates it as gains less losses. The winner goes to
 * AssignPaletteRoles, and the ratings can be recorded on the way.
 */
#include "recovered/structured_selection.h"

#include <algorithm>
#include <array>
#include <limits>
#include <optional>

#include "color/rgb.h"
#include "recovered/color_scores.h"
#include "recovered/color_steps.h"
#include "recovered/environment.h"
#include "recovered/family_coverage.h"
#include "recovered/palette_roles.h"

namespace hue_recovered {
namespace {

// ForEachCombo spells out five nested loops and FiveBins has five slots, so this cannot change
// alone.
constexpr size_t kColors = 5;
// 42,504 sets. A pool has twelve candidates; without one there can be hundreds.
constexpr size_t kMostCandidates = 24;
constexpr size_t kRecordedCombos = 5;
// Fixed, unlike hardLowBaseThreshold, which starts at the same value but can be set from the
// environment.
constexpr double kLowBase = 0.12;

template <typename T>
using PerFamily = std::array<T, kHueFamilies>;

// A candidate with everything that a set asks of its members.
struct Member {
  // Points into the caller's candidates, which must stay in place while the picker works.
  const Bin* bin;
  int32_t index;
  double input;
  HueFamily family;
  double bridge, warm, cool;
  // Both stay 0 unless remapPredictivePicking is on.
  double blue, dampedBlue;
  double olive, violet, magenta;
  double substitute;  // How far it is behind the best of its family, if it is weak.

  size_t Family() const { return static_cast<size_t>(family); }
};

// What all candidates together offer.
struct Scene {
  bool isWarmAndCool = false;
  PerFamily<double> bestBase{}, bestInput{};
  double bestCoolInput = 0;
  // These stay 0 when the jump bonus is off or there is not exactly one jump component, and
  // JumpBase is then 0 too.
  double reconnectGain = 0, extentGate = 0, seamGate = 0;

  double JumpBase() const { return 0.32 * reconnectGain * extentGate * seamGate; }
};

// What five members come to.
struct Combo {
  // Point into the picker's members_, which no longer grows once the constructor is done.
  std::array<const Member*, kColors> members;
  FiveBins bins;
  double inputSum = 0;
  int lowBase = 0, hardLowBase = 0;
  double maxBridge = 0, maxWarm = 0, maxCool = 0, maxCoolInput = 0;
  double blueSum = 0, maxBlue = 0, dampedSum = 0, maxDamped = 0;
  double olive = 0, violet = 0, magenta = 0, substitute = 0;
  PerFamily<int> seats{};
  PerFamily<double> bestBase{};
  double maxPair = 0, avgMinNeighbor = 0, sameFamilyClose = 0;
  int duplicatePairs = 0;

  int Reds() const { return seats[static_cast<size_t>(HueFamily::kRed)]; }
  int Others() const { return seats[static_cast<size_t>(HueFamily::kOther)]; }
  int Cools() const {
    return seats[static_cast<size_t>(HueFamily::kCyan)] +
           seats[static_cast<size_t>(HueFamily::kBlue)];
  }
};

// Keeps references to its arguments, so they must outlive it; SelectStructured builds and uses it
// in one expression. Meant for a single Pick, since a second would append the same ratings to
// `combos` again.
class StructuredPicker {
 public:
  StructuredPicker(const Bins& candidates, const PathOwnership& paths, const StructuredInput& input,
                   const StructuredSettings& settings, std::vector<StructuredComboDebug>* combos)
      : candidates_(candidates), paths_(paths), settings_(settings), combos_(combos) {
    // The scene has to come first, because Describe compares a candidate with the best input of
    // its family. The distances come last, as they need the full list of members.
    LookAround(input);
    for (const int32_t index : IndicesWorthTrying()) {
      members_.push_back(Describe(index, input.score[index]));
    }
    MeasureDistances();
  }

  // If every set was turned away, best_ is empty and AssignPaletteRoles receives no bins.
  Selection Pick() {
    ForEachCombo([&](const std::array<size_t, kColors>& places) { Try(places); });
    if (combos_ != nullptr) KeepBestCombos();
    Bins bins;
    if (best_) {
      for (const size_t place : *best_) bins.push_back(*members_[place].bin);
    }
    return AssignPaletteRoles(std::move(bins));
  }

 private:
  // Covers all candidates, not just the pool, so the best of a family may be one that no set can
  // contain. `input.score` needs an entry for each candidate.
  void LookAround(const StructuredInput& input) {
    double warm = 0, cool = 0;
    for (size_t i = 0; i < candidates_.size(); ++i) {
      const Bin& bin = candidates_[i];
      const HueFamily family = HueFamilyOf(bin);
      const auto f = static_cast<size_t>(family);
      warm = std::max(warm, WarmScore(bin));
      cool = std::max(cool, CoolScore(bin));
      scene_.bestBase[f] = std::max(scene_.bestBase[f], bin.baseScore);
      scene_.bestInput[f] = std::max(scene_.bestInput[f], input.score[i]);
      if (IsCool(family)) scene_.bestCoolInput = std::max(scene_.bestCoolInput, input.score[i]);
    }
    scene_.isWarmAndCool = warm >= 0.18 && cool >= 0.18;
    if (!settings_.jumpContinuityBonus || paths_.jumpComponentCount != 1) return;
    // The jump component count is 1 here, so two components give 0.5 and three or more give 1.
    scene_.reconnectGain = Clamp01((paths_.componentCount - paths_.jumpComponentCount) * 0.5);
    scene_.extentGate = Clamp01((0.82 - paths_.jumpOwnedComponentExtent) / 0.26);
    scene_.seamGate = Clamp01((0.0065 - paths_.ownedComponentSeamRatio) / 0.0045);
  }

  // The cut follows the order by base score, even where the input scores differ. Sorting the rest
  // back by index makes the walk through the sets follow the candidates' own order, which decides
  // ties.
  std::vector<int32_t> IndicesWorthTrying() const {
    std::vector<int32_t> indices = OrderByBaseScore(candidates_);
    if (indices.size() > kMostCandidates) indices.resize(kMostCandidates);
    std::sort(indices.begin(), indices.end());
    return indices;
  }

  Member Describe(int32_t index, double input) const {
    const Bin& bin = candidates_[index];
    const double hue = HueDegrees(bin.h);
    const double colorfulness = (0.35 + 0.65 * bin.s) * bin.v;
    Member m{};
    m.bin = &bin;
    m.index = index;
    m.input = input;
    m.family = HueFamilyOf(bin);
    m.bridge = WarmCoolLiftBias(bin);
    m.warm = WarmScore(bin);
    m.cool = CoolScore(bin);
    if (settings_.remapPredictivePicking) {
      m.blue = RemapPredictiveBlue(bin);
      m.dampedBlue = m.blue * SelectiveSaturationDampener(bin, paths_, settings_.dampener);
    }
    // Darkness counts in full from a v of 0.38 down and saturation from an s of 0.54 up; at v 0.62
    // or s 0.26 nothing is left.
    m.olive =
        HueBell(hue, 94, 22) * Clamp01((0.62 - bin.v) / 0.24) * Clamp01((bin.s - 0.26) / 0.28);
    m.violet = VioletBell(bin) * colorfulness;
    m.magenta = hue >= 292 && hue < 344 ? HueBell(hue, 320, 24) * colorfulness : 0;
    // Applies even with hardConstraints off. With the default settings, an input of 0.1 in a
    // family whose best is 0.5 is 0.36 behind.
    if (input < settings_.hardLowBaseThreshold) {
      m.substitute =
          std::max(0.0, scene_.bestInput[m.Family()] - input - settings_.tailSubstituteGapMargin);
    }
    return m;
  }

  // A full pool needs 576 distances here; working them out per set would take ten for each of
  // 42,504 sets.
  void MeasureDistances() {
    const size_t size = members_.size();
    distances_.assign(size, std::vector<double>(size));
    for (size_t i = 0; i < size; ++i) {
      for (size_t j = 0; j < size; ++j) {
        distances_[i][j] = PaletteDistance(*members_[i].bin, *members_[j].bin);
      }
    }
  }

  // Every set once, in lexicographic order.
  template <typename Visit>
  void ForEachCombo(Visit visit) const {
    const size_t size = members_.size();
    std::array<size_t, kColors> p;
    // Adding on the left instead of subtracting from `size` keeps the unsigned arithmetic from
    // wrapping when there are few members.
    for (p[0] = 0; p[0] + 4 < size; ++p[0]) {
      for (p[1] = p[0] + 1; p[1] + 3 < size; ++p[1]) {
        for (p[2] = p[1] + 1; p[2] + 2 < size; ++p[2]) {
          for (p[3] = p[2] + 1; p[3] + 1 < size; ++p[3]) {
            for (p[4] = p[3] + 1; p[4] < size; ++p[4]) visit(p);
          }
        }
      }
    }
  }

  void Try(const std::array<size_t, kColors>& places) {
    const Combo combo = Combine(places);
    if (IsOutOfTheQuestion(combo)) return;
    const StructuredComboDebug rating = Rate(combo);
    // Strictly greater, so of equal sets the first one visited wins, and a NaN score can never
    // win.
    if (rating.score > bestScore_) {
      bestScore_ = rating.score;
      best_ = places;
    }
    if (combos_ == nullptr) return;
    combos_->push_back(rating);
    for (const Member* member : combo.members) {
      combos_->back().candidateIndices.push_back(member->index);
    }
    // Bounds the memory used. A set with five better ones ahead of it cannot return to the top
    // five, so nothing needed is lost by cutting early.
    if (combos_->size() > 1000) KeepBestCombos();
  }

  // The stable sort keeps equal scores in the order they were visited. Entries that the caller's
  // vector already held are ranked and cut along with the new ones.
  void KeepBestCombos() {
    std::stable_sort(combos_->begin(), combos_->end(),
                     [](const auto& a, const auto& b) { return a.score > b.score; });
    if (combos_->size() > kRecordedCombos) combos_->resize(kRecordedCombos);
  }

  Combo Combine(const std::array<size_t, kColors>& places) const {
    Combo c;
    for (size_t i = 0; i < kColors; ++i) {
      const Member& m = members_[places[i]];
      c.members[i] = &m;
      c.bins[i] = m.bin;
      c.inputSum += m.input;
      // The comparison adds 1 or 0.
      c.lowBase += m.input < kLowBase;
      c.hardLowBase += m.input < settings_.hardLowBaseThreshold;
      c.maxBridge = std::max(c.maxBridge, m.bridge);
      c.maxWarm = std::max(c.maxWarm, m.warm);
      c.maxCool = std::max(c.maxCool, m.cool);
      c.blueSum += m.blue;
      c.maxBlue = std::max(c.maxBlue, m.blue);
      c.dampedSum += m.dampedBlue;
      c.maxDamped = std::max(c.maxDamped, m.dampedBlue);
      // Olive adds up, so each further olive costs more. Violet and magenta keep the strongest,
      // because one good member is enough to complete the tail.
      c.olive += m.olive;
      c.violet = std::max(c.violet, m.violet);
      c.magenta = std::max(c.magenta, m.magenta);
      c.substitute += m.substitute;
      ++c.seats[m.Family()];
      c.bestBase[m.Family()] = std::max(c.bestBase[m.Family()], m.bin->baseScore);
      if (IsCool(m.family)) c.maxCoolInput = std::max(c.maxCoolInput, m.input);
    }
    ComparePairs(places, c);
    return c;
  }

  // Goes through the ten pairs once and updates both ends of each, which leaves every member with
  // the distance to its nearest neighbour.
  void ComparePairs(const std::array<size_t, kColors>& places, Combo& c) const {
    std::array<double, kColors> nearest;
    nearest.fill(std::numeric_limits<double>::infinity());
    for (size_t i = 0; i < kColors; ++i) {
      for (size_t j = i + 1; j < kColors; ++j) {
        const double distance = distances_[places[i]][places[j]];
        c.maxPair = std::max(c.maxPair, distance);
        nearest[i] = std::min(nearest[i], distance);
        nearest[j] = std::min(nearest[j], distance);
        const double hueDistance = HueDistance(c.bins[i]->h, c.bins[j]->h);
        // Duplicates count across families. Two bins of one family with hues 0.04 apart are a
        // duplicate and also add 0.22 to sameFamilyClose; at 0.06 they only add the 0.22.
        c.duplicatePairs += hueDistance < 0.045;
        if (c.members[i]->family == c.members[j]->family && hueDistance < 0.065) {
          c.sameFamilyClose += 0.22;
        }
      }
    }
    for (const double distance : nearest) c.avgMinNeighbor += distance / kColors;
  }

  bool IsOutOfTheQuestion(const Combo& c) const {
    // The limit is a little below the 0.18 that makes a scene warm and cool, so a set may do with
    // a slightly weaker colour than the best. If no pooled candidate reaches 0.16 on one side, all
    // sets fail.
    if (scene_.isWarmAndCool && (c.maxCool < 0.16 || c.maxWarm < 0.16)) return true;
    if (settings_.hardConstraints) {
      const bool lacksCool =
          scene_.isWarmAndCool && c.maxCool < settings_.hardMinCoolAnchorStrength;
      if (lacksCool || c.Reds() > settings_.hardWarmFamilyMaxSeats ||
          c.Cools() < settings_.hardCoolFamilyMinSeats ||
          c.hardLowBase > settings_.hardLowBaseMaxSeats) {
        return true;
      }
    }
    // Three hues that are all close to each other make three pairs and are out, while two separate
    // pairs still pass and pay for it in Losses.
    return c.duplicatePairs >= 3;
  }

  // Fills the record even when nobody collects it, because Gains and Losses read their terms from
  // it. The score therefore has to be worked out last.
  StructuredComboDebug Rate(const Combo& c) const {
    StructuredComboDebug r;
    r.sumBase = c.inputSum;
    r.maxPairDistance = c.maxPair;
    r.avgMinNeighbor = c.avgMinNeighbor;
    // A bias of 1 is neutral, so only the part above it counts.
    r.bridgeBonus = std::max(0.0, c.maxBridge - 1);
    r.mixedBonus = scene_.isWarmAndCool ? c.maxCool * c.maxWarm : 0;
    RateJumpContinuity(c, r);
    if (settings_.remapPredictivePicking) {
      r.remapPredictiveBlueSum = c.dampedSum;
      r.remapPredictiveBestBlue = c.maxDamped;
      // The strongest blue counts in the sum and again by itself: a lone damped blue of 0.5 gives
      // 0.65 times the factor.
      r.remapPredictiveBonus =
          RemapPredictiveFactor(c.bins) * (0.58 * c.dampedSum + 0.72 * c.maxDamped);
      // What the dampener took away. Losses charges it on top of its absence from the bonus.
      r.selectiveSaturationPenalty =
          0.72 * (c.maxBlue - c.maxDamped) + 0.58 * (c.blueSum - c.dampedSum);
    }
    r.coolLadderRedundancyPenalty = CoolLadderRedundancyPenalty(c.bins);
    r.dustyBridgePenalty =
        DustyBridgePenalty(c.bins, paths_, {c.maxBridge, c.avgMinNeighbor, c.maxPair});
    // Recorded as a plain count and amount; Losses takes the same values from the Combo and
    // applies the weights.
    r.duplicatePenalty = c.duplicatePairs;
    r.olivePenalty = c.olive;
    r.score = Gains(c, r) - Losses(c, r);
    return r;
  }

  void RateJumpContinuity(const Combo& c, StructuredComboDebug& r) const {
    if (!settings_.jumpContinuityBonus || paths_.jumpComponentCount != 1) return;
    r.jumpContinuityReconnectGain = scene_.reconnectGain;
    r.jumpContinuityExtentGate = scene_.extentGate;
    r.jumpContinuitySeamGate = scene_.seamGate;
    // A mean nearest distance of 0.3 gives 0.275 and a widest pair of 1.16 gives 0.45, together
    // 0.725.
    r.jumpContinuityComboAlignment = Clamp01(0.55 * Clamp01((c.avgMinNeighbor - 0.24) / 0.12) +
                                             0.45 * Clamp01((c.maxPair - 1) / 0.16));
    r.jumpContinuityBonus = scene_.JumpBase() * r.jumpContinuityComboAlignment;
  }

  double Gains(const Combo& c, const StructuredComboDebug& r) const {
    // The tail bonus builds on the coverage bonus, so a violet or magenta earns it only in a set
    // that already has both warm and cool.
    const bool isCovered = c.maxWarm >= 0.22 && c.maxCool >= 0.2;
    const bool hasTail = isCovered && (c.violet >= 0.18 || c.magenta >= 0.18);
    // The first cyan or blue earns nothing by its seat; three of them earn 0.32.
    double gains = 0.6 * r.maxPairDistance + r.sumBase + 0.42 * r.avgMinNeighbor +
                   0.36 * r.bridgeBonus + 0.85 * r.mixedBonus + r.jumpContinuityBonus +
                   r.remapPredictiveBonus + 0.16 * std::max(0, c.Cools() - 1);
    if (isCovered) gains += 0.22 * settings_.coverageBonusScale;
    if (hasTail) gains += 0.26 * settings_.tailCompletionBonusScale;
    // By default preferCoolAnchorBonusWeight is 0, so the best cool input decides: 0.25 is halfway
    // up the ramp and earns 0.12.
    if (scene_.isWarmAndCool) {
      gains += c.maxCool * settings_.preferCoolAnchorBonusWeight +
               settings_.coolAnchorRetentionBonusWeight * Clamp01((c.maxCoolInput - 0.16) / 0.18);
    }
    return gains;
  }

  double Losses(const Combo& c, const StructuredComboDebug& r) const {
    // The weights for low bases and for family replacement default to 0, so these two terms have
    // no effect until the environment sets them.
    double losses =
        0.92 * r.selectiveSaturationPenalty + r.coolLadderRedundancyPenalty + r.dustyBridgePenalty +
        Crowding(c) + c.sameFamilyClose +
        0.58 * c.duplicatePairs * settings_.duplicatePenaltyScale +
        c.lowBase * settings_.lowBaseTailPenaltyWeight * (scene_.isWarmAndCool ? 1.2 : 1) +
        c.substitute * settings_.tailSubstitutePenaltyWeight + 0.34 * c.olive +
        FamilyReplacement(c) * settings_.familyReplacementPenaltyWeight;
    // Charges a set for leaving out the best cool candidate. With the defaults, a best input of
    // 0.5 against 0.3 in the set costs (0.2 - 0.03) * 0.75 = 0.1275.
    if (scene_.isWarmAndCool) {
      losses += settings_.coolAnchorRetentionPenaltyWeight *
                std::max(0.0, scene_.bestCoolInput - c.maxCoolInput -
                                  settings_.coolAnchorRetentionGapMargin);
    }
    return losses;
  }

  // Too many reds, or too many greens and pinks.
  double Crowding(const Combo& c) const {
    const auto over = [](int seats, int limit) { return std::max(0, seats - limit); };
    const int reds = over(c.Reds(), 2), others = over(c.Others(), 2);
    // The squared part makes each extra seat dearer. At a scale of 1, three reds cost 0.78 and
    // four cost 2.22; three others cost 0.44.
    return (reds * reds * 0.42 + over(c.Reds(), 1) * 0.18) * settings_.warmRedundancyPenaltyScale +
           others * others * 0.24 + over(c.Others(), 1) * 0.1;
  }

  // How far its best members are behind the best of their families.
  double FamilyReplacement(const Combo& c) const {
    double sum = 0;
    for (size_t f = 0; f < kHueFamilies; ++f) {
      // A family without a seat in the set is skipped, so leaving it out costs nothing here.
      if (c.bestBase[f] <= 0) continue;
      sum += std::max(
          0.0, scene_.bestBase[f] - c.bestBase[f] - settings_.familyReplacementPenaltyMargin);
    }
    return sum;
  }

  const Bins& candidates_;
  const PathOwnership& paths_;
  const StructuredSettings& settings_;
  std::vector<StructuredComboDebug>* combos_;
  Scene scene_;
  std::vector<Member> members_;
  std::vector<std::vector<double>> distances_;
  // Places in members_, not candidate indices.
  std::optional<std::array<size_t, kColors>> best_;
  double bestScore_ = -std::numeric_limits<double>::infinity();
};

// A set has five seats, so limits beyond 0 to 5 are pulled back into that range.
int32_t SeatsOr(const char* variable, int32_t fallback) {
  return std::clamp(hue_palette::ReadInteger(variable).value_or(fallback), 0, 5);
}

}  // namespace

StructuredSettings StructuredSettings::FromEnvironment() {
  StructuredSettings s;
  // Holds references to the fields of `s`, so the loop below writes straight into them, with each
  // field's default as the fallback.
  const struct {
    double& value;
    const char* variable;
  } numbers[] = {
      {s.coverageBonusScale, "HUE_RECOVERED_STRUCTURED_COVERAGE_BONUS_SCALE"},
      {s.tailCompletionBonusScale, "HUE_RECOVERED_STRUCTURED_TAIL_COMPLETION_BONUS_SCALE"},
      {s.warmRedundancyPenaltyScale, "HUE_RECOVERED_STRUCTURED_WARM_REDUNDANCY_PENALTY_SCALE"},
      {s.duplicatePenaltyScale, "HUE_RECOVERED_STRUCTURED_DUPLICATE_PENALTY_SCALE"},
      {s.lowBaseTailPenaltyWeight, "HUE_RECOVERED_STRUCTURED_LOW_BASE_TAIL_PENALTY_WEIGHT"},
      {s.preferCoolAnchorBonusWeight, "HUE_RECOVERED_STRUCTURED_PREFER_COOL_ANCHOR_BONUS_WEIGHT"},
      {s.familyReplacementPenaltyWeight,
       "HUE_RECOVERED_STRUCTURED_FAMILY_REPLACEMENT_PENALTY_WEIGHT"},
      {s.familyReplacementPenaltyMargin,
       "HUE_RECOVERED_STRUCTURED_FAMILY_REPLACEMENT_PENALTY_MARGIN"},
      {s.tailSubstitutePenaltyWeight, "HUE_RECOVERED_STRUCTURED_TAIL_SUBSTITUTE_PENALTY_WEIGHT"},
      {s.tailSubstituteGapMargin, "HUE_RECOVERED_STRUCTURED_TAIL_SUBSTITUTE_GAP_MARGIN"},
      {s.coolAnchorRetentionPenaltyWeight,
       "HUE_RECOVERED_STRUCTURED_COOL_ANCHOR_RETENTION_PENALTY_WEIGHT"},
      {s.coolAnchorRetentionGapMargin, "HUE_RECOVERED_STRUCTURED_COOL_ANCHOR_RETENTION_GAP_MARGIN"},
      {s.coolAnchorRetentionBonusWeight,
       "HUE_RECOVERED_STRUCTURED_COOL_ANCHOR_RETENTION_BONUS_WEIGHT"},
      {s.hardLowBaseThreshold, "HUE_RECOVERED_STRUCTURED_HARD_LOW_BASE_THRESHOLD"},
  };
  for (const auto& number : numbers) number.value = PositiveNumberOr(number.variable, number.value);

  // The limits below are read even when this is off, but IsOutOfTheQuestion then ignores them.
  s.hardConstraints = IsSwitchedOn("HUE_RECOVERED_ENABLE_STRUCTURED_HARD_CONSTRAINTS");
  // The fallbacks here and for the seats repeat the defaults in the struct, so both places have to
  // change together.
  s.hardMinCoolAnchorStrength =
      Clamp01(NumberOr("HUE_RECOVERED_STRUCTURED_HARD_MIN_COOL_ANCHOR_STRENGTH", 0.18));
  s.hardWarmFamilyMaxSeats = SeatsOr("HUE_RECOVERED_STRUCTURED_HARD_WARM_FAMILY_MAX_SEATS", 3);
  s.hardCoolFamilyMinSeats = SeatsOr("HUE_RECOVERED_STRUCTURED_HARD_COOL_FAMILY_MIN_SEATS", 2);
  s.hardLowBaseMaxSeats = SeatsOr("HUE_RECOVERED_STRUCTURED_HARD_LOW_BASE_MAX_SEATS", 1);
  s.jumpContinuityBonus = IsSwitchedOn("HUE_RECOVERED_ENABLE_JUMP_CONTINUITY_STRUCTURED_BONUS");
  s.remapPredictivePicking = IsSwitchedOn("HUE_RECOVERED_ENABLE_REMAP_PREDICTIVE_PICKING");
  s.dampener = DampenerSettings::FromEnvironment();
  return s;
}

Selection SelectStructured(const Bins& candidates, int32_t count, const PathOwnership& paths,
                           const StructuredInput& input, const StructuredSettings& settings,
                           std::vector<StructuredComboDebug>* combos) {
  // Leaves `combos` untouched when it returns here.
  if (count != static_cast<int32_t>(kColors) || candidates.size() < kColors) return {};
  return StructuredPicker(candidates, paths, input, settings, combos).Pick();
}

}  // namespace hue_recovered
