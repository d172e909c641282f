#pragma once

#include <span>
#include <vector>

#include "color/values.h"
#include "picker/standard_palette.h"

// Places on the standard wheel for colours that are known by their chromaticity and their look,
// which seldom fit together exactly.
namespace hue_recovered {

struct SceneTarget {
  Xy xy;
  Rgb color;
};

struct SceneInverseOptions {
  // The search around the first guess: its radius in cells, and the cells across the wheel.
  int local_radius = 14, local_resolution = 220;
  double xy_weight = 1.0, hue_weight = 0.2, radius_weight = 0.15;
  // A search over the whole wheel: its cells across the wheel, and how many of the best to refine.
  int grid_size = 0, grid_refine_count = 0;
};

struct SceneCandidate {
  // The numbers are part of the C interface.
  enum Kind { kFromXy = 0, kSeed = 2, kRefinedSeed = 5, kGrid = 6, kRefinedGrid = 7 };

  Kind kind = kSeed;
  int index = 0;
  Point2d point;  // y upwards.
  Xy xy;
  Rgb color;
  double score = 0;  // Lower is better.
  double color_error = 0, xy_error = 0;
};

// At most 16. The first guess, the place of the colour, is always there and comes first.
std::vector<SceneCandidate> FindSceneCandidates(const StandardVisualPaletteModel& model,
                                                const SceneTarget& target,
                                                const SceneInverseOptions& options);
const SceneCandidate& BestOf(std::span<const SceneCandidate> candidates);

// Moves points apart until no two are nearer than `distance`, and none leaves the wheel.
void SpreadApart(std::span<Point2d> points, double distance);

}  // namespace hue_recovered
