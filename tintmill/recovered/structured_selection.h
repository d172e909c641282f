#pragma once

#include <vector>

#include "recovered/extractor_records.h"
#include "recovered/structured_input.h"
#include "recovered/structured_scores.h"

namespace hue_recovered {

// What five colours together gain and lose, and which sets are out of the question.
struct StructuredSettings {
  double coverageBonusScale = 1;
  double tailCompletionBonusScale = 1;
  double warmRedundancyPenaltyScale = 1;
  double duplicatePenaltyScale = 1;
  double lowBaseTailPenaltyWeight = 0;
  double preferCoolAnchorBonusWeight = 0;
  double familyReplacementPenaltyWeight = 0;
  double familyReplacementPenaltyMargin = 0.05;
  double tailSubstitutePenaltyWeight = 1.15;
  double tailSubstituteGapMargin = 0.04;
  double coolAnchorRetentionPenaltyWeight = 0.75;
  double coolAnchorRetentionGapMargin = 0.03;
  double coolAnchorRetentionBonusWeight = 0.24;

  bool hardConstraints = false;
  double hardMinCoolAnchorStrength = 0.18;
  int32_t hardWarmFamilyMaxSeats = 3;
  int32_t hardCoolFamilyMinSeats = 2;
  double hardLowBaseThreshold = 0.12;
  int32_t hardLowBaseMaxSeats = 1;

  bool jumpContinuityBonus = false;
  bool remapPredictivePicking = false;
  DampenerSettings dampener;

  static StructuredSettings FromEnvironment();
};

// The five colours that look best together, with their roles; nothing for any other count or when
// no set will do. `combos` may be null and receives the five best sets, best first.
Selection SelectStructured(const Bins& candidates, int32_t count, const PathOwnership& paths,
                           const StructuredInput& input, const StructuredSettings& settings,
                           std::vector<StructuredComboDebug>* combos);

}  // namespace hue_recovered
