/*
 * Gives each bin its weights in one pass, from that bin's own fields and the parameters alone. A
 * single scorer turns saturation, value, occurrence and colour into separate terms, and an
 * importance is the product of a saturation term and a value term, so either of them at 0 brings
 * it to 0. ColorImportance repeats that product for one bin without storing anything.
 */
#include "reverse/bin_values.h"

#include <cstdlib>

#include "color/rgb.h"
#include "palette/bin_scorer.h"
#include "reverse/luv.h"

namespace hue_reverse {
namespace {

using hue_palette::BinScorer;
using hue_palette::WhiteLocus;

BinScorer ScorerOf(const ExtractorParams& params, WhiteLocus locus) {
  hue_palette::ScoreTuning tuning;
  tuning.saturationExponent = params.saturationExponent;
  tuning.saturationBias = params.saturationBias;
  tuning.valueExponent = params.valueExponent;
  tuning.valueBias = params.valueBias;
  tuning.occurrenceExponent = params.occurrenceExponent;
  tuning.locus = locus;
  tuning.minKelvin = params.penaltyCctMin;
  tuning.maxKelvin = params.penaltyCctMax;
  tuning.nearPenalty = params.penaltyNearLocus;
  tuning.farPenalty = params.penaltyFarFromLocus;
  tuning.penaltyDistance = params.penaltyDistance;
  tuning.penaltyExponent = params.penaltyExponent;
  return BinScorer(tuning, hue_recovered::AngleWrap::kFloor);
}

}  // namespace

void CalcBinValues(Bins& bins, const ExtractorParams& params, bool salient) {
  // Set at all, even to nothing or to 0.
  const bool robertson = std::getenv("HUE_NATIVE_REVERSE_BBL_ROBERTSON") != nullptr;
  // One scorer serves the whole loop, so all bins of a call are measured against the same locus
  // even if the environment changes meanwhile.
  const BinScorer scorer = ScorerOf(params, robertson ? WhiteLocus::kTable : WhiteLocus::kCubic);
  for (Bin& bin : bins) {
    bin.importanceSatTerm = scorer.SaturationTerm(bin.s);
    bin.importanceValueTerm = scorer.ValueTerm(bin.v);
    bin.importance = bin.importanceSatTerm * bin.importanceValueTerm;
    // When `salient` is false these three fields keep whatever they held before.
    if (salient) {
      bin.salientImportanceSatTerm = scorer.SaturationTerm(bin.peakS);
      bin.salientImportanceValueTerm = scorer.ValueTerm(bin.peakV);
      bin.salientImportance = bin.salientImportanceSatTerm * bin.salientImportanceValueTerm;
    }
    bin.weightedOccurrence = scorer.OccurrenceScore(bin.occurrence);
    // The penalty and the Luv hue both start from this one conversion.
    const hue_recovered::Rgb color = hue_recovered::HsvToRgb(bin.Color());
    bin.penalty = scorer.WhitePenalty(color);
    bin.luvHue = RgbToLuv(color).Hue();
  }
}

// Uses the cubic locus whatever the environment says, unlike CalcBinValues.
double ColorImportance(const Bin& bin, const ExtractorParams& params) {
  const BinScorer scorer = ScorerOf(params, WhiteLocus::kCubic);
  return scorer.SaturationTerm(bin.s) * scorer.ValueTerm(bin.v);
}

}  // namespace hue_reverse
