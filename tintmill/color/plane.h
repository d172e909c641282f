#pragma once

#include <optional>
#include <span>

#include "color/values.h"

// Geometry in the chromaticity plane.
namespace hue_recovered {

double SquaredDistance(const Xy& a, const Xy& b);

// Also the answer for a point that is no number: the start of the segment.
Xy ClosestPointOnSegment(const Xy& from, const Xy& to, const Xy& p);

// p = a * A + b * B + c * C with a + b + c = 1. None for a triangle without area.
struct BarycentricWeights {
  double a, b, c;
};
std::optional<BarycentricWeights> WeightsInTriangle(const Xy& p, const Xy& A, const Xy& B,
                                                    const Xy& C);

// Bends the plane so that one polygon becomes the other; both have the same number of corners and
// `center` stays in place. What lies outside the polygon stays where it is.
Xy TriangleFanWarp(const Xy& p, const Xy& center, std::span<const Xy> from, std::span<const Xy> to);
// The same, but what lies outside moves along.
Xy SectorWarp(const Xy& p, const Xy& center, std::span<const Xy> from, std::span<const Xy> to);

}  // namespace hue_recovered
