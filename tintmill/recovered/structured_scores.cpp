/*
 * Rates colour patterns by windows and ramps over hue, saturation, brightness and gradients, for
 * single bins and for sets of five. Ramps are multiplied, so that one at 0 cancels an effect,
 * while std::max lets either of two conditions carry it. The functions share no state and depend
 * on their arguments alone, apart from the settings read from the environment. Those that take a
 * set dereference its five pointers, so none may be null.
 */
#include "recovered/structured_scores.h"

#include <algorithm>

#include "color/rgb.h"
#include "recovered/color_scores.h"
#include "recovered/environment.h"

namespace hue_recovered {
namespace {

bool IsWithin(double value, double lowest, double highest) {
  return value >= lowest && value <= highest;
}

template <typename Test>
int Count(const FiveBins& bins, Test test) {
  return static_cast<int>(
      std::count_if(bins.begin(), bins.end(), [&](const Bin* bin) { return test(*bin); }));
}

bool IsDustyBlueWindow(const Bin& bin) {
  return IsWithin(HueDegrees(bin.h), 196, 238) && IsWithin(bin.s, 0.18, 0.52) &&
         IsWithin(bin.v, 0.72, 0.92) && WarmCoolLiftBias(bin) >= 1.02 &&
         (CyanBell(bin) >= 0.38 || VioletBell(bin) >= 0.22);
}

}  // namespace

DampenerSettings DampenerSettings::FromEnvironment() {
  DampenerSettings s;
  // The spans are divisors. The floor of 0.01 keeps a setting of 0 or less from dividing by zero
  // or turning the ramp round.
  s.gradientSpan =
      std::max(0.01, NumberOr("HUE_RECOVERED_SELECTIVE_SAT_GRADIENT_SPAN", s.gradientSpan));
  s.gradientThreshold =
      NumberOr("HUE_RECOVERED_SELECTIVE_SAT_GRADIENT_THRESHOLD", s.gradientThreshold);
  s.shareThreshold =
      Clamp01(NumberOr("HUE_RECOVERED_SELECTIVE_SAT_SHARE_THRESHOLD", s.shareThreshold));
  s.shareSpan = std::max(0.01, NumberOr("HUE_RECOVERED_SELECTIVE_SAT_SHARE_SPAN", s.shareSpan));
  return s;
}

double SelectiveSaturationDampener(const Bin& bin, const PathOwnership& paths,
                                   const DampenerSettings& settings) {
  if (!IsDustyBlueWindow(bin)) return 1;
  // With the default settings a gradient mean of 0.06 or less gives 1, 0.085 gives 0.5 and 0.11
  // gives 0.
  const double smooth =
      Clamp01((settings.gradientThreshold - bin.gradientMean) / settings.gradientSpan);
  const double share =
      Clamp01((bin.lowGradientShare - settings.shareThreshold) / settings.shareSpan);
  const double dull = Clamp01((0.54 - bin.s) / 0.2);
  // Fades out towards both ends of the brightness window, so that the factor does not jump there.
  // A v of 0.8 gives 0.75 * 0.8 = 0.6.
  const double band = Clamp01((0.92 - bin.v) / 0.16) * Clamp01((bin.v - 0.72) / 0.1);
  const double bridge = Clamp01((WarmCoolLiftBias(bin) - 1.02) / 0.18);
  // Either a small owned extent, worth 0.65 at most, or a low seam ratio is enough.
  const double owner = std::max(0.65 * Clamp01((1 - paths.ownedComponentExtent) / 0.42),
                                Clamp01((0.01 - paths.ownedComponentSeamRatio) / 0.01));
  // `smooth` also multiplies the whole, so a high share has no effect on a bin that is not smooth.
  // With the other factors at 1, smoothness without share leaves 0.631, and both together leave
  // 0.18.
  return 1 - 0.82 * Clamp01(std::max(0.45 * smooth, share) * smooth * dull * band * bridge * owner);
}

// Measures how far v lies below a target of 0.82 to 0.98, so a blue that is already bright enough
// gains 0. With a bell of 1, s 0.74 and v 0.44, the target is capped at 0.98 and the gain is about
// 0.93.
double RemapPredictiveBlue(const Bin& bin) {
  const double blue = CyanBell(bin);
  if (blue < 0.28) return 0;
  const double vivid = Clamp01((bin.s - 0.32) / 0.42);
  const double dark = Clamp01((0.86 - bin.v) / 0.42);
  const double target = std::clamp(0.82 + 0.13 * blue + 0.05 * dark + 0.03 * vivid, 0.82, 0.98);
  const double lift = Clamp01((target - bin.v) / 0.55);
  return blue * 0.95 * lift * (0.35 + 0.65 * vivid);
}

double RemapPredictiveFactor(const FiveBins& bins) {
  const int oranges = Count(bins, [](const Bin& bin) {
    return IsWithin(HueDegrees(bin.h), 18, 34) && bin.s >= 0.7 && bin.v >= 0.8;
  });
  const int blues = Count(
      bins, [](const Bin& bin) { return IsWithin(HueDegrees(bin.h), 228, 266) && bin.s >= 0.46; });
  double cyan = 0;
  for (const Bin* bin : bins) {
    const double hue = HueDegrees(bin->h);
    if (!IsWithin(hue, 176, 198)) continue;
    cyan = std::max(cyan, HueBell(hue, 186, 16) * Clamp01((bin->s - 0.52) / 0.3) *
                              Clamp01((bin->v - 0.38) / 0.3));
  }
  // All three parts of the pattern must be there. With a cyan of 0.4, three blues give 0.61 and
  // four give 0.22.
  if (oranges == 0 || blues < 3 || cyan < 0.18) return 1;
  return 1 - 0.78 * Clamp01((blues - 2) * 0.5) * Clamp01((cyan - 0.18) / 0.22);
}

double CoolLadderRedundancyPenalty(const FiveBins& bins) {
  int ladder = 0;
  // Starts inside out so that the first ladder colour sets both ends. The early return below keeps
  // these start values from being used.
  double lowestHue = 360, highestHue = 0;
  for (const Bin* bin : bins) {
    const bool isBlue = CyanBell(*bin) >= 0.3 || VioletBell(*bin) >= 0.3;
    if (!isBlue || bin->s < 0.6 || bin->v < 0.88) continue;
    ++ladder;
    lowestHue = std::min(lowestHue, HueDegrees(bin->h));
    highestHue = std::max(highestHue, HueDegrees(bin->h));
  }
  const int pale = Count(bins, [](const Bin& bin) {
    return IsWithin(HueDegrees(bin.h), 204, 224) && IsWithin(bin.s, 0.28, 0.4) &&
           IsWithin(bin.v, 0.78, 0.84);
  });
  // Ladder colours need a v of 0.88 and pale ones end at 0.84, so no bin is both, and beside three
  // ladder colours there is room for two pale ones. Each costs 0.02275 up to a hue span of 40
  // degrees, rising to 0.035 at 80.
  if (pale == 0 || ladder <= 2) return 0;
  return (0.65 + 0.35 * Clamp01((highestHue - lowestHue - 40) / 40)) * 0.035 * pale;
}

double DustyBridgePenalty(const FiveBins& bins, const PathOwnership& paths,
                          const ComboShape& shape) {
  if (shape.maxBridge <= 1.04) return 0;
  const double seam = Clamp01((paths.ownedComponentSeamRatio - 0.00012) / 0.0011);
  // Tight sets weigh up to 1, reached at a mean of 0.22; loose ones level off at 0.55. `reach`
  // treats the widest pair in the same way.
  const double spacing = std::max(0.55 * Clamp01((shape.avgMinNeighbor - 0.22) / 0.18),
                                  Clamp01((0.44 - shape.avgMinNeighbor) / 0.22));
  const double reach = std::max(0.45 * Clamp01((shape.maxPair - 0.88) / 0.28),
                                Clamp01((1.22 - shape.maxPair) / 0.26));
  if (seam == 0 || spacing == 0 || reach == 0) return 0;

  const int brightCools = Count(bins, [](const Bin& bin) {
    return (CyanBell(bin) >= 0.4 || VioletBell(bin) >= 0.44) && bin.s >= 0.52 && bin.v >= 0.76;
  });
  const int violets = Count(bins, [](const Bin& bin) {
    return VioletBell(bin) >= 0.34 ||
           (IsWithin(HueDegrees(bin.h), 292, 342) && bin.s >= 0.34 && bin.v >= 0.62);
  });
  const int pinks = Count(bins, [](const Bin& bin) {
    return IsWithin(HueDegrees(bin.h), 304, 356) && bin.s >= 0.34 && bin.v >= 0.6;
  });
  const int brightCyans = Count(bins, [](const Bin& bin) {
    return IsWithin(HueDegrees(bin.h), 176, 198) && bin.s >= 0.52 && bin.v >= 0.8;
  });
  const int warms = Count(bins, [](const Bin& bin) { return WarmScore(bin) >= 0.18; });
  // The whole cool mix must be present, with one warm colour at most. A bin may pass several
  // tests: hue 310 with s 0.5 and v 0.7 is both violet and pink.
  if (brightCools == 0 || violets == 0 || brightCyans == 0 || pinks == 0 || warms > 1) return 0;

  const int dustyBlues = Count(bins, [](const Bin& bin) {
    return IsWithin(HueDegrees(bin.h), 196, 228) && WarmCoolLiftBias(bin) >= 1.02 &&
           IsWithin(bin.s, 0.18, 0.5) && IsWithin(bin.v, 0.72, 0.9);
  });
  // This window overlaps the one for dusty blues. Hue 200 with s 0.45, v 0.85 and a bias of 1.02
  // counts in both and pays both rates.
  const int dustyCyans = Count(bins, [](const Bin& bin) {
    return IsWithin(HueDegrees(bin.h), 184, 210) && WarmCoolLiftBias(bin) >= 1 &&
           IsWithin(bin.s, 0.4, 0.58) && IsWithin(bin.v, 0.8, 0.89);
  });
  const double crowded =
      Clamp01((1.1 - shape.maxPair) / 0.22) * Clamp01((0.34 - shape.avgMinNeighbor) / 0.12);
  // Cyans weigh by crowding or seam, whichever is larger, while blues weigh by seam and reach.
  return dustyCyans * 0.82 * std::max(crowded, seam) * spacing +
         dustyBlues * 1.34 * seam * spacing * reach;
}

}  // namespace hue_recovered
