#pragma once

#include "color/hue.h"
#include "color/values.h"

namespace hue_palette {

// Which curve of whites a colour is compared with.
enum class WhiteLocus {
  kTable,      // Robertson's isotherms.
  kAnsiTable,  // The same, a little greener, as lamps are built.
  kCubic,      // McCamy's temperature and the cubic approximation of the curve.
};

struct ScoreTuning {
  double saturationExponent = 0.8;
  double saturationBias = 0.001;  // The least that a grey counts.
  double valueExponent = 1.5;
  double valueBias = 0.0001;
  double occurrenceExponent = 0.3;

  WhiteLocus locus = WhiteLocus::kTable;
  double minKelvin = 2400, maxKelvin = 6500;  // The whites in question.
  double nearPenalty = 0.1;                   // The factor of a white,
  double farPenalty = 1.0;                    // and of a colour that is at least so far from it.
  double penaltyDistance = 0.05;
  double penaltyExponent = 0.8;
};

// What makes a colour of a picture worth picking: that it is vivid, bright and frequent, and no
// tint of white, which a light can show anyway.
class BinScorer {
 public:
  explicit BinScorer(const ScoreTuning& tuning,
                     hue_recovered::AngleWrap wrap = hue_recovered::AngleWrapFromEnvironment())
      : tuning_(tuning), wrap_(wrap) {}

  double SaturationTerm(double saturation) const;
  double ValueTerm(double value) const;
  // `occurrence` is relative to the most frequent colour, 0..1.
  double OccurrenceScore(double occurrence) const;
  // A factor.
  double WhitePenalty(const hue_recovered::Rgb& color) const;

 private:
  ScoreTuning tuning_;
  hue_recovered::AngleWrap wrap_;
};

}  // namespace hue_palette
