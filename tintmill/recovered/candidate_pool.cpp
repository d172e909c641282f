/*
 * Chooses from scored bins a smaller pool of candidates, with flags that tell why each was taken.
 * PoolBuilder ranks the bins by base score and keeps the strongest, then adds colours that would
 * otherwise be missing: uncovered hue windows, warm, cool and bridging seeds, a teal, a cool
 * colour among reds. What room is left goes to colours with a hue of their own or a special trait.
 * The steps share one pool and look at what earlier ones put there, so their order shapes the
 * result. Diagnostics are counted along the way.
 */
#include "recovered/candidate_pool.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "color/rgb.h"
#include "recovered/color_scores.h"
#include "recovered/color_steps.h"
#include "recovered/environment.h"
#include "recovered/family_coverage.h"

namespace hue_recovered {
namespace {

// The least cool or teal score with which a colour counts as cool.
constexpr double kCoolEnough = 0.16;
// The least membership with which a colour stands for a window.
constexpr double kCovered = 0.2;

// A region of hues that should not be missing.
struct HueWindow {
  double center, width;  // Degrees.
  double minSaturation, minValue;
};
constexpr HueWindow kCoverageWindows[] = {
    {178, 22, 0.18, 0.30}, {282, 26, 0.18, 0.30}, {334, 24, 0.16, 0.36}};

// How well a colour speaks for the window, 0..1.
double Membership(const Bin& bin, const HueWindow& window) {
  // Below either limit a colour does not count at all. Exactly at both limits the two factors give
  // 0.4 * 0.3 = 0.12, at full saturation and value they give 1; the bell then scales this by the
  // distance from the centre.
  if (bin.s < window.minSaturation || bin.v < window.minValue) return 0;
  const double distance = 360 * HueDistance(bin.h, window.center / 360);
  return (0.4 + 0.6 * Clamp01((bin.v - window.minValue) / (1 - window.minValue))) *
         (0.3 + 0.7 * Clamp01((bin.s - window.minSaturation) / (1 - window.minSaturation))) *
         HueBell(distance, 0, window.width);
}

double CoverageMembership(const Bin& bin) {
  double best = 0;
  for (const HueWindow& window : kCoverageWindows) best = std::max(best, Membership(bin, window));
  return best;
}

bool IsRed(const Bin& bin) { return HueFamilyOf(bin) == HueFamily::kRed; }
bool IsCoolEnough(const Bin& bin) {
  return CoolScore(bin) >= kCoolEnough || TealScore(bin) >= kCoolEnough;
}

// Compares colours, not places in the list: two bins with different indexes but the same colour
// count as one. The small tolerance absorbs rounding.
bool IsSameColor(const Bin& a, const Bin& b) {
  return HueDistance(a.h, b.h) <= 1e-6 && std::abs(a.s - b.s) <= 1e-6 &&
         std::abs(a.v - b.v) <= 1e-6;
}

// The index points into the candidates; what the score measures depends on the search that filled
// it.
struct Best {
  int32_t index;
  double score;
};

// Serves for one pool: Build moves the result out, so call it once. Candidates, parameters,
// settings and diagnostics are held by reference and must outlive the builder. The candidates must
// not be empty, since searches start from the first in rank.
class PoolBuilder {
 public:
  PoolBuilder(const Bins& candidates, int32_t count, const ExtractorParams& params,
              const PoolSettings& settings, PickDiagnostics& diagnostics)
      : candidates_(candidates),
        params_(params),
        settings_(settings),
        diagnostics_(diagnostics),
        order_(OrderByBaseScore(candidates)),
        size_(static_cast<int32_t>(candidates.size())),
        limit_(std::max(count, std::min(size_, params.poolLimit))) {
    // Leaves places for later steps. With 40 candidates, a count of 5 and a pool limit of 24, the
    // limit is 24 and the target 12, or 10 when windows are to be covered; the structure reserve
    // takes one more off, so 11 or 9 are kept by strength.
    const int32_t makeRoom = settings.keepCoverage ? 2 : 0;
    const int32_t target = std::min(size_, std::max(0, std::max(count, limit_ / 2) - makeRoom));
    baseKeepCount_ = std::max(0, target - (settings.reserveStructure ? 1 : 0));
    diagnostics.candidatePoolInputSize = size_;
    diagnostics.candidatePoolLimit = limit_;
    diagnostics.baseKeepTarget = target;
    FindFamilyBests();
  }

  // The strongest go in first, since the next steps ask what the pool still lacks. Filling up
  // comes after the special picks, so that it does not take their places, and the warm colours are
  // counted once the pool is final.
  std::vector<CandidatePoolEntry> Build() {
    KeepStrongest();
    if (settings_.keepCoverage) CoverWindows();
    AddSeeds();
    AddTealBetweenBluesAndOranges();
    if (settings_.reserveStructure) AddStructureReserve();
    if (settings_.injectCoolIntoReds) InjectCoolIntoReds();
    FillUp();
    CountWarm();
    return std::move(pool_);
  }

 private:
  const Bin& At(int32_t index) const { return candidates_[index]; }
  bool IsFull() const { return static_cast<int32_t>(pool_.size()) >= limit_; }
  bool IsInPool(int32_t index) const {
    return std::any_of(pool_.begin(), pool_.end(),
                       [&](const CandidatePoolEntry& entry) { return entry.sourceIndex == index; });
  }

  // The best by `score`, the first in order of strength when equal.
  template <typename Score>
  Best FindBest(Score score) const {
    // Starting at -1 lets a score of 0 win, so there is an index even if nothing fits. Callers
    // have to test the score before they use it.
    Best best{order_.front(), -1};
    for (const int32_t index : order_) {
      const double own = score(At(index));
      if (own > best.score) best = {index, own};
    }
    return best;
  }

  // A colour that is there already only gets the flags. True when the pool has grown.
  bool Add(int32_t index, const PoolFlags& flags) {
    // A colour chosen for several reasons thus collects its flags in one entry. The limit is not
    // looked at here; steps that care about it ask IsFull themselves.
    for (CandidatePoolEntry& entry : pool_) {
      if (!IsSameColor(entry.bin, At(index))) continue;
      entry.flags |= flags;
      ++diagnostics_.candidatePoolDuplicateRejects;
      return false;
    }
    pool_.push_back({At(index), index, flags});
    return true;
  }

  void FindFamilyBests() {
    // A family without a positive base score keeps index of the first in rank and a score of 0.
    familyBests_.fill({order_.front(), 0});
    for (const int32_t index : order_) {
      Best& best = familyBests_[static_cast<int>(HueFamilyOf(At(index)))];
      if (At(index).baseScore > best.score) best = {index, At(index).baseScore};
    }
  }
  const Best& FamilyBestOf(const Bin& bin) const {
    return familyBests_[static_cast<int>(HueFamilyOf(bin))];
  }
  bool IsWeakInItsFamily(const Bin& bin) const {
    // Both must hold. A score of 0.10 is weak beside a best of 0.20, but not beside 0.15; a score
    // of 0.12 or more is never weak.
    return bin.baseScore < 0.12 && FamilyBestOf(bin).score - bin.baseScore > 0.08;
  }

  void KeepStrongest() {
    for (int32_t k = 0; k < baseKeepCount_; ++k) {
      int32_t index = order_[k];
      if (settings_.replaceWeakHeads && IsWeakInItsFamily(At(index))) {
        const int32_t better = BetterOfTheFamily(At(index));
        // The fallback of the search may be no stronger than the bin itself; then the bin stays.
        if (At(better).baseScore > At(index).baseScore + 1e-10) index = better;
      }
      Add(index, {.baseKeep = true});
    }
    // Can be less than the number of ranks visited, because equal colours and repeated
    // replacements share an entry.
    diagnostics_.baseKeepRetained = static_cast<int32_t>(pool_.size());
  }

  // Looks for the first in rank of the same family that is at least 0.08 stronger and not in the
  // pool yet. If there is none, it returns the family's best, which may be in the pool already;
  // adding that one only sets a flag.
  int32_t BetterOfTheFamily(const Bin& weak) const {
    for (const int32_t index : order_) {
      const bool isBetter = HueFamilyOf(At(index)) == HueFamilyOf(weak) &&
                            At(index).baseScore + 1e-10 >= weak.baseScore + 0.08;
      if (isBetter && !IsInPool(index)) return index;
    }
    return FamilyBestOf(weak).index;
  }

  // Finds a speaker for each uncovered window before adding any, so that the windows are judged
  // against the same pool. At most two are taken, the same number of places the constructor sets
  // aside.
  void CoverWindows() {
    std::vector<Best> speakers;
    for (const HueWindow& window : kCoverageWindows) {
      const bool isCovered = std::any_of(pool_.begin(), pool_.end(), [&](const auto& entry) {
        return Membership(entry.bin, window) >= kCovered;
      });
      if (isCovered) continue;
      // Fitting the window matters more than strength: a membership of 0.5 with a base score of
      // 0.6 gives 0.5 * 0.86 = 0.43.
      const Best best = FindBest(
          [&](const Bin& bin) { return Membership(bin, window) * (0.65 + 0.35 * bin.baseScore); });
      if (best.score > 0) speakers.push_back(best);
    }
    // The index breaks ties, so equal scores give the same order each time.
    std::sort(speakers.begin(), speakers.end(), [](const Best& a, const Best& b) {
      return a.score != b.score ? a.score > b.score : a.index < b.index;
    });
    if (speakers.size() > 2) speakers.resize(2);
    for (const Best& speaker : speakers) {
      // Add tells whether the pool has grown, which counts as 1 or 0. One colour that speaks for
      // two windows is counted once.
      diagnostics_.coverageRepresentativesKept +=
          Add(speaker.index, {.coverageRepresentative = true});
    }
  }

  void AddSeeds() {
    // The searches cover the whole list of candidates. A seed that was already kept for its
    // strength gets the flag but is not counted as new.
    const Best warm = FindBest(WarmScore);
    const Best cool = FindBest(CoolScore);
    const Best bridge = FindBest(WarmCoolLiftBias);
    if (warm.score >= 0.16) diagnostics_.warmSeedKept += Add(warm.index, {.warmSeed = true});
    // Among many reds the cool colour takes the place of one of them, once all seeds are there.
    const bool waits = settings_.injectCoolIntoReds && IsCrowdedWithReds();
    if (cool.score >= kCoolEnough && !waits) {
      diagnostics_.coolSeedKept += Add(cool.index, {.coolSeed = true});
    }
    if (bridge.score >= 1.12) {
      diagnostics_.bridgeSeedKept += Add(bridge.index, {.bridgeSeed = true});
    }
  }

  void AddTealBetweenBluesAndOranges() {
    int blues = 0, oranges = 0;
    double teal = 0;
    for (const CandidatePoolEntry& entry : pool_) {
      const Bin& bin = entry.bin;
      const double hue = HueDegrees(bin.h);
      blues += hue >= 232 && hue <= 270 && bin.s >= 0.48;
      oranges += hue >= 18 && hue <= 34 && bin.s >= 0.70 && bin.v >= 0.64;
      teal = std::max(teal, TealScore(bin));
    }
    // Acts only when the pool holds at least two strong blues and one strong orange and no colour
    // in it reaches a teal score of 0.2.
    if (blues < 2 || oranges < 1 || teal >= 0.2) return;
    // The weights add up to 1, so the teal score is an upper limit for colours with s and v up to
    // 1. With s 0.6, v 0.5 and a teal score of 0.3 it comes to 0.68 * 0.3 = 0.204, enough for the
    // 0.16 below.
    const Best best = FindBest(
        [](const Bin& bin) { return (0.25 + 0.55 * bin.s + 0.2 * bin.v) * TealScore(bin); });
    if (best.score < 0.16) return;
    diagnostics_.coverageRepresentativesKept +=
        Add(best.index, {.coverageRepresentative = true, .structureKeep = true});
  }

  // Adds at most one colour, the strongest that is not red and is either cool or speaks for a
  // window. It uses the place that the constructor took off the base count.
  void AddStructureReserve() {
    if (IsFull()) return;
    for (const int32_t index : order_) {
      const Bin& bin = At(index);
      const bool speaksForWindow = CoverageMembership(bin) >= kCovered;
      if (IsInPool(index) || IsRed(bin) || (!IsCoolEnough(bin) && !speaksForWindow)) continue;
      const PoolFlags flags{.coverageRepresentative = speaksForWindow,
                            .coolSeed = IsCoolEnough(bin),
                            .structureKeep = true};
      // The same colour may be in the pool under another index; then the search goes on.
      if (!Add(index, flags)) continue;
      diagnostics_.coolSeedKept += flags.coolSeed;
      diagnostics_.coverageRepresentativesKept += flags.coverageRepresentative;
      return;
    }
  }

  bool IsCrowdedWithReds() const {
    const auto count = [&](bool (*test)(const Bin&)) {
      return std::count_if(pool_.begin(), pool_.end(),
                           [&](const CandidatePoolEntry& entry) { return test(entry.bin); });
    };
    // Three reds or more and not a single cool or teal colour.
    return count(IsRed) >= 3 && count(IsCoolEnough) == 0;
  }

  void InjectCoolIntoReds() {
    const Best cool = FindBest(CoolScore);
    // The test is made again because the seeds and steps since then may have brought a cool colour
    // in. Teals are tried only when a good enough cool colour exists but did not get in.
    if (!IsCrowdedWithReds() || cool.score < kCoolEnough || Inject(cool.index)) return;
    for (const int32_t index : order_) {
      if (!IsInPool(index) && TealScore(At(index)) >= kCoolEnough && Inject(index)) return;
    }
  }

  bool Inject(int32_t index) {
    if (IsInPool(index)) return false;
    // Taken before a red is dropped, so a swap in a full pool counts as a gain: 24, then 23, then
    // 24 again.
    const size_t before = pool_.size();
    if (IsFull()) DropWeakestRed();
    const bool speaksForWindow = CoverageMembership(At(index)) >= kCovered;
    Add(index,
        {.coverageRepresentative = speaksForWindow, .coolSeed = true, .structureKeep = true});
    if (pool_.size() >= before) {
      ++diagnostics_.coolSeedKept;
      diagnostics_.coverageRepresentativesKept += speaksForWindow;
    }
    return IsInPool(index);
  }

  // Reds that serve as warm or bridge seed are spared; one kept for its strength can go. If no
  // other red is there, nothing is dropped.
  void DropWeakestRed() {
    auto weakest = pool_.end();
    for (auto entry = pool_.begin(); entry != pool_.end(); ++entry) {
      if (!IsRed(entry->bin) || entry->flags.warmSeed || entry->flags.bridgeSeed) continue;
      if (weakest == pool_.end() || entry->bin.baseScore < weakest->bin.baseScore) weakest = entry;
    }
    if (weakest != pool_.end()) pool_.erase(weakest);
  }

  // The rest by strength, as long as each has a hue of its own or something special.
  void FillUp() {
    // Begins after the ranks that KeepStrongest has dealt with, so a weak colour it replaced does
    // not get a second chance here.
    for (int32_t k = baseKeepCount_; k < size_; ++k) {
      const Bin& bin = At(order_[k]);
      const double hue = HueDegrees(bin.h);
      const bool isTailHue = hue >= 236 && hue < 344;
      // The loop goes on when the pool is full, so that the blocked tail hues are still counted.
      if (IsFull()) {
        diagnostics_.tailCandidatesBlockedByFullPool += isTailHue;
        continue;
      }
      const bool isDistinct = std::all_of(pool_.begin(), pool_.end(), [&](const auto& entry) {
        return HueDistance(entry.bin.h, bin.h) >= params_.minHueDist;
      });
      // Called for distinct colours too, because it also feeds the counters.
      const bool isSpecial = CountSpecials(bin);
      diagnostics_.tailCandidatesStructureFalse += isTailHue && !isSpecial;
      // A hue close to one in the pool gets in only with a special trait, and between 236 and 344
      // degrees it must also not be weak in its family.
      if (!isDistinct && (!isSpecial || (isTailHue && IsWeakInItsFamily(bin)))) {
        ++diagnostics_.candidatePoolHueDistanceRejects;
        continue;
      }
      if (!Add(order_[k], {.diversityKeep = isDistinct, .structureKeep = isSpecial})) continue;
      // An entry may carry both flags but raises one counter; being distinct goes first.
      ++(isDistinct ? diagnostics_.candidatePoolDiversityKept : diagnostics_.keepForStructureKept);
    }
  }

  // Each trait has its own counter, so one colour can raise up to three of them.
  bool CountSpecials(const Bin& bin) {
    const bool isBridge = WarmCoolLiftBias(bin) >= 1.12;
    const bool isMainHue = HueBandBias(bin) >= 1.18;
    const bool isPale = bin.s <= 0.42;
    diagnostics_.bridgeBiasHits += isBridge;
    diagnostics_.familyBiasHits += isMainHue;
    diagnostics_.lowSatHits += isPale;
    return isBridge || isMainHue || isPale;
  }

  void CountWarm() {
    // Pointers into the pool hold here because nothing is added or removed any more.
    std::vector<const CandidatePoolEntry*> warm;
    for (const CandidatePoolEntry& entry : pool_) {
      if (IsRed(entry.bin)) warm.push_back(&entry);
    }
    diagnostics_.candidatePoolWarmCount = static_cast<int32_t>(warm.size());
    for (size_t i = 0; i < warm.size(); ++i) {
      const PoolFlags& flags = warm[i]->flags;
      diagnostics_.candidatePoolWarmBaseKeepCount += flags.baseKeep;
      diagnostics_.candidatePoolWarmDiversityKeepCount += flags.diversityKeep;
      diagnostics_.candidatePoolWarmStructureKeepCount += flags.structureKeep;
      diagnostics_.candidatePoolWarmSeedCount += flags.warmSeed;
      diagnostics_.candidatePoolWarmCoverageCount += flags.coverageRepresentative;
      // Visits each pair once. Hues run from 0 to 1, so 0.045 is a gap of 16.2 degrees.
      for (size_t j = 0; j < i; ++j) {
        diagnostics_.candidatePoolWarmSmallGapPairs +=
            HueDistance(warm[i]->bin.h, warm[j]->bin.h) < 0.045;
      }
    }
  }

  const Bins& candidates_;
  const ExtractorParams& params_;
  const PoolSettings& settings_;
  PickDiagnostics& diagnostics_;
  // Members are initialised in the order they are declared, and the limit is worked out from the
  // size, so the size has to stay before it.
  const std::vector<int32_t> order_;
  const int32_t size_;
  const int32_t limit_;
  int32_t baseKeepCount_ = 0;
  std::array<Best, kHueFamilies> familyBests_;
  std::vector<CandidatePoolEntry> pool_;
};

}  // namespace

PoolSettings PoolSettings::FromEnvironment() {
  return {.keepCoverage = IsSwitchedOn("HUE_RECOVERED_USE_COVERAGE_PRESERVING_CANDIDATE_POOL"),
          .reserveStructure = IsSwitchedOn("HUE_RECOVERED_ENABLE_BASE_KEEP_STRUCTURE_RESERVE"),
          .replaceWeakHeads = IsSwitchedOn("HUE_RECOVERED_ENABLE_HEAD_REPLACEABLE_FILTER"),
          .injectCoolIntoReds = IsSwitchedOn("HUE_RECOVERED_ENABLE_WARM_OVERDENSE_COOL_INJECTION")};
}

std::vector<CandidatePoolEntry> BuildCandidatePool(const Bins& candidates, int32_t count,
                                                   const ExtractorParams& params,
                                                   const PoolSettings& settings,
                                                   PickDiagnostics* diagnostics) {
  // The builder reads the first in rank at once, so an empty list must not reach it.
  if (candidates.empty()) return {};
  // Takes the counts when the caller wants none, which spares the builder a null test at each
  // counter.
  PickDiagnostics ignored;
  return PoolBuilder(candidates, count, params, settings,
                     diagnostics != nullptr ? *diagnostics : ignored)
      .Build();
}

}  // namespace hue_recovered
