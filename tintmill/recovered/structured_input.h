#pragma once

#include <vector>

#include "recovered/extractor_records.h"

namespace hue_recovered {

// By what the pick of five colours ranks each candidate.
struct StructuredInput {
  std::vector<double> score;
  std::vector<double> delta;              // Against the base score.
  std::vector<double> spatialPeakEnergy;  // Of the hues around it.
};

// Where the picture is one path of colours and `redistribute` is on, candidates in dense runs of
// hues gain from lonely ones. Otherwise the base scores stay.
StructuredInput ComputeStructuredInput(const Bins& candidates, const PathOwnership& paths,
                                       bool redistribute);

}  // namespace hue_recovered
