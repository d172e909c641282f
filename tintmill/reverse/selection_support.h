#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "reverse/records.h"

// A selection is an ordered list of bins, one for each colour of a palette. The source bins are all
// that were on offer.
namespace hue_reverse {

// How much of the picture's colour a selection covers, and how well the ends and the middle of its
// hue order stand on colours that the picture has. The names are the keys of the trace line.
struct SelectionSupport {
  double significant_total = 0;
  double covered = 0;
  double missing = 0;
  double left_endpoint = 0;
  double right_endpoint = 0;
  double bridge = 0;
  double endpoint_validity = 0;
  double bridge_validity = 0;
  double source_hue_span = 0;
  int32_t significant_regions = 0;

  // 0 when the picture has no significant colour.
  double CoveredShare() const { return significant_total > 0 ? covered / significant_total : 0; }
  double MissingShare() const { return significant_total > 0 ? missing / significant_total : 0; }
};

// The source bins and what they say together. It is worked out once and serves every selection.
// The bins must outlive it.
class SourceSummary {
 public:
  struct Significant {
    const Bin* bin;
    double score;
  };

  explicit SourceSummary(const Bins& bins);

  const Bins& AllBins() const { return bins_; }
  // The bins that carry the picture, in their order.
  const std::vector<Significant>& SignificantBins() const { return significant_; }
  double SignificantScore() const { return threshold_; }
  double HueSpan() const { return hueSpan_; }
  // The eighths of the hue circle that hold much of the picture.
  int32_t Regions() const { return regions_; }
  // Nearly all of the picture has one hue.
  bool IsNarrow() const { return regions_ <= 1 && hueSpan_ < 0.1; }

 private:
  const Bins& bins_;
  std::vector<Significant> significant_;
  double threshold_ = 0;
  double hueSpan_ = 0;
  int32_t regions_ = 0;
};

SelectionSupport ComputeSelectionSupport(const Bins& selection, const SourceSummary& sources);

int HueOctant(double hue);
// The scores of the bins in each eighth of the hue circle.
std::array<double, 8> HueOctantMasses(const Bins& bins);
// How much of the hue circle lies between the bins that score at least `threshold`.
double SourceHueSpan(const Bins& bins, double threshold);

}  // namespace hue_reverse
