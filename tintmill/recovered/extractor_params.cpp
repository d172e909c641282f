/*
 * Starts from the default parameters of the extractor and replaces those for which an environment
 * variable holds a usable value. A variable that is unset, or a number that cannot be read, leaves
 * the default as it is. Only the pool limit and the smallest hue distance are forced into a range
 * here.
 */
#include "recovered/extractor_params.h"

#include <algorithm>

#include "recovered/environment.h"

namespace hue_recovered {
namespace {

void Override(double& value, const char* variable) { value = NumberOr(variable, value); }

// An unset variable keeps the default, while one that is set but empty switches off, as
// IsSwitchedOn wants a first character other than 0.
void Override(bool& value, const char* variable) {
  if (std::getenv(variable) != nullptr) value = IsSwitchedOn(variable);
}

}  // namespace

ExtractorParams ExtractorParams::FromEnvironment() {
  ExtractorParams p;
  Override(p.impValExp, "HUE_RECOVERED_IMPORTANCE_VAL_EXP");
  Override(p.impSatExp, "HUE_RECOVERED_IMPORTANCE_SAT_EXP");
  Override(p.impValBias, "HUE_RECOVERED_IMPORTANCE_VAL_BIAS");
  Override(p.impSatBias, "HUE_RECOVERED_IMPORTANCE_SAT_BIAS");
  Override(p.occurrenceExp, "HUE_RECOVERED_OCCURRENCE_EXP");
  Override(p.diffHueScale, "HUE_RECOVERED_DIFF_HUE_SCALE");
  Override(p.diffHueExp, "HUE_RECOVERED_DIFF_HUE_EXP");
  Override(p.diffSvExp, "HUE_RECOVERED_DIFF_SV_EXP");
  Override(p.diffSatWeight, "HUE_RECOVERED_DIFF_SAT_WEIGHT");
  Override(p.bbMinPenalty, "HUE_RECOVERED_BLACKBODY_MIN_PENALTY");
  Override(p.bbMaxPenalty, "HUE_RECOVERED_BLACKBODY_MAX_PENALTY");
  Override(p.bbDistanceLimit, "HUE_RECOVERED_BLACKBODY_DISTANCE_LIMIT");
  Override(p.bbDistanceExp, "HUE_RECOVERED_BLACKBODY_DISTANCE_EXP");
  // Integers are read directly, since neither overload of Override takes an int32_t.
  p.hueBinsOverride =
      hue_palette::ReadInteger("HUE_RECOVERED_HUE_BINS_OVERRIDE").value_or(p.hueBinsOverride);
  Override(p.continuity, "HUE_RECOVERED_ENABLE_CONTINUITY_WEIGHTING");
  Override(p.contWeightScale, "HUE_RECOVERED_CONTINUITY_WEIGHT_SCALE");
  Override(p.contHueDist, "HUE_RECOVERED_CONTINUITY_HUE_DISTANCE");
  Override(p.contSatDist, "HUE_RECOVERED_CONTINUITY_SAT_DISTANCE");
  Override(p.contValDist, "HUE_RECOVERED_CONTINUITY_VAL_DISTANCE");
  Override(p.regionGrowing, "HUE_RECOVERED_ENABLE_REGION_GROWING_BINS");
  Override(p.regionMergeThreshold, "HUE_RECOVERED_REGION_GROWING_MERGE_THRESHOLD");
  // At least one candidate has to fit: 0 or -3 becomes 1.
  p.poolLimit = std::max(
      1, hue_palette::ReadInteger("HUE_RECOVERED_CANDIDATE_POOL_LIMIT").value_or(p.poolLimit));
  Override(p.minHueDist, "HUE_RECOVERED_CANDIDATE_MIN_HUE_DISTANCE");
  // Written as a negation so that NaN becomes 0 as well as negative numbers.
  if (!(p.minHueDist >= 0)) p.minHueDist = 0;
  return p;
}

}  // namespace hue_recovered
