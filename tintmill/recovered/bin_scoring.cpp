/*
 * Turns collected bins into scored colours and sorts out the rare ones. ScoreBins finds the
 * heaviest weight first, then visits the bins once: it settles the mean colour, compares the bin's
 * share of that weight with a threshold for its hue, and multiplies frequency, importance and
 * distance from white into the base score. Bins change in place and are copied into the result at
 * two moments, so the raw copies are taken before the final scores exist. When a hue's threshold
 * depends on its regime, the slots in `result` must have been filled before the call.
 */
#include "recovered/bin_scoring.h"

#include <algorithm>

#include "color/rgb.h"
#include "palette/bin_scorer.h"
#include "recovered/color_scores.h"
#include "recovered/small_bin_merge.h"

namespace hue_recovered {
namespace {

hue_palette::ScoreTuning ScoreTuningOf(const ExtractorParams& params, const BinSettings& settings) {
  return {.saturationExponent = params.impSatExp,
          .saturationBias = params.impSatBias,
          .valueExponent = params.impValExp,
          .valueBias = params.impValBias,
          .occurrenceExponent = params.occurrenceExp,
          .locus = settings.ansiLocus ? hue_palette::WhiteLocus::kAnsiTable
                                      : hue_palette::WhiteLocus::kTable,
          .minKelvin = params.bbMinKelvin,
          .maxKelvin = params.bbMaxKelvin,
          .nearPenalty = params.bbMinPenalty,
          .farPenalty = params.bbMaxPenalty,
          .penaltyDistance = params.bbDistanceLimit,
          .penaltyExponent = params.bbDistanceExp};
}

// In the usual way only pixels weigh.
double WeightOf(const Bin& bin, const BinSettings& settings) {
  // With 80 pixels and a support of 20 a bin weighs 80 in the strict way and 100 otherwise.
  return settings.strict ? bin.count : bin.count + bin.continuitySupport;
}

double HeaviestWeight(const Bins& bins, const BinSettings& settings) {
  double heaviest = 0;
  for (const Bin& bin : bins) {
    // Support alone does not make a bin count here. If no bin has pixels the answer is 0, which
    // ScoreBins checks before it divides.
    if (bin.count > 0) heaviest = std::max(heaviest, WeightOf(bin, settings));
  }
  return heaviest;
}

template <typename Regime>
double ThresholdOf(Regime regime, const ThresholdByRegime& thresholds) {
  // Takes the regimes of both kinds of slots by their number: 1 is the middle, 2 the most
  // disorderly, any other value counts as orderly.
  switch (static_cast<int32_t>(regime)) {
    case 1:
      return thresholds.between;
    case 2:
      return thresholds.disorderly;
    default:
      return thresholds.orderly;
  }
}

// A hue of several shades keeps only its frequent ones, the more so the more orderly it is.
double OccurrenceThreshold(const Bin& bin, int32_t hueSlot, const HueSlots& slots,
                           const ExtractorParams& params, const BinSettings& settings,
                           const BinsResult& result) {
  double threshold = params.minOccurrence;
  // A hue with a single filled bin keeps the general threshold. When both kinds of regime are
  // switched on, the component structure wins.
  if (!settings.strict && !settings.regionGrowing && slots.nonEmptyBins[hueSlot] >= 2) {
    if (settings.componentStructure) {
      threshold =
          ThresholdOf(result.componentStructureSlots[hueSlot].regime, settings.componentThresholds);
    } else if (settings.splitPressure) {
      threshold = ThresholdOf(result.splitPressureSlots[hueSlot].regime, settings.splitThresholds);
    }
  }
  const double hue = HueDegrees(bin.h);
  const bool isCoolAnchor = hue >= 176 && hue < 292 && bin.s >= 0.42 && bin.v >= 0.28;
  // The scale can only lower the threshold: 0.5 turns 0.12 into 0.06, while a scale above 1
  // changes nothing.
  return isCoolAnchor && settings.coolAnchorScale < 1 ? threshold * settings.coolAnchorScale
                                                      : threshold;
}

// Leans towards vivid reds and blues and away from dull greens.
double SelectionBias(const Bin& bin) {
  const double hue = HueDegrees(bin.h);
  const double vividness = bin.s < 0.35 ? 0.55 : 1.25;
  // Both factors must be above zero, so bright or pale greens lose nothing. A hue of 80 with value
  // 0.46 and saturation 0.44 gives 0.5 * 0.5 = 0.25, which costs 0.34 * 0.25 = 8.5 percent of the
  // bias.
  const double olive =
      hue >= 58 && hue <= 118 ? Clamp01((0.58 - bin.v) / 0.24) * Clamp01((bin.s - 0.3) / 0.28) : 0;
  return (1 - 0.34 * olive) * vividness * HueBandBias(bin) * WarmCoolLiftBias(bin);
}

}  // namespace

void ScoreBins(Bins& bins, const HueSlots& slots, const ExtractorParams& params,
               const BinSettings& settings, bool mayDropRareBins, BinsResult& result) {
  const hue_palette::BinScorer scorer(ScoreTuningOf(params, settings));
  const double heaviest = HeaviestWeight(bins, settings);
  for (size_t i = 0; i < bins.size(); ++i) {
    Bin& bin = bins[i];
    if (bin.count == 0) continue;
    // The colour has to be settled first, since the terms, the threshold and the penalty below
    // read it.
    if (!settings.regionGrowing) {
      const Hsv mean = MeanColor(bin, settings.rawHueAverage);
      bin.h = mean.h;
      bin.s = mean.s;
      bin.v = mean.v;
    }
    if (bin.gradientSamples > 0) {
      bin.gradientMean = bin.gradientSum / bin.gradientSamples;
      bin.lowGradientShare = double(bin.lowGradientSamples) / bin.gradientSamples;
    }
    // The heaviest bin gets 1, the others their share of it.
    bin.occurrenceNorm = heaviest > 0 ? WeightOf(bin, settings) / heaviest : 0;
    bin.importanceValueTerm = scorer.ValueTerm(bin.v);
    bin.importanceSatTerm = scorer.SaturationTerm(bin.s);
    result.rawBins.push_back(bin);

    const double threshold =
        OccurrenceThreshold(bin, slots.ofBin[i], slots, params, settings, result);
    // A share equal to the threshold passes. A rare bin that may not be dropped is scored like the
    // others and only counted; a dropped one stays in the raw list.
    if (threshold > bin.occurrenceNorm) {
      if (mayDropRareBins) continue;
      ++result.pathOwnership.mergePermissionThresholdPreservedBins;
    }
    bin.importance = bin.importanceSatTerm * bin.importanceValueTerm;
    bin.occurrenceScore = scorer.OccurrenceScore(bin.occurrenceNorm);
    bin.bblPenalty = scorer.WhitePenalty(HsvToRgb(bin.Color()));
    // A product, so one factor near zero is enough to sink a colour.
    bin.baseScore = bin.occurrenceScore * bin.importance * bin.bblPenalty *
                    (settings.selectionBias ? SelectionBias(bin) : 1);
    result.filteredBins.push_back(bin);
  }
}

}  // namespace hue_recovered
