#include "color/plane.h"

#include <cmath>
#include <limits>

#include "color/rgb.h"

namespace hue_recovered {
namespace {

Xy Warp(const Xy& p, const Xy& center, std::span<const Xy> from, std::span<const Xy> to,
        double lowest_center_weight) {
  for (size_t i = 0; i < from.size(); ++i) {
    const size_t j = (i + 1) % from.size();
    const auto weights = WeightsInTriangle(p, from[i], from[j], center);
    if (!weights || !(weights->c >= lowest_center_weight)) continue;
    // Points on the border of two triangles must not fall between them.
    if (!(weights->a >= 0.0 && weights->b >= -1e-7)) continue;
    return {weights->a * to[i].x + weights->b * to[j].x + weights->c * center.x,
            weights->a * to[i].y + weights->b * to[j].y + weights->c * center.y};
  }
  return p;
}

}  // namespace

double SquaredDistance(const Xy& a, const Xy& b) {
  const double dx = a.x - b.x, dy = a.y - b.y;
  return dx * dx + dy * dy;
}

Xy ClosestPointOnSegment(const Xy& from, const Xy& to, const Xy& p) {
  const double dx = to.x - from.x, dy = to.y - from.y;
  const double squared_length = dx * dx + dy * dy;
  if (squared_length <= 1e-12) return from;
  const double t = Clamp01(((p.x - from.x) * dx + (p.y - from.y) * dy) / squared_length);
  return {from.x + t * dx, from.y + t * dy};
}

std::optional<BarycentricWeights> WeightsInTriangle(const Xy& p, const Xy& A, const Xy& B,
                                                    const Xy& C) {
  const double determinant = (B.y - C.y) * (A.x - C.x) + (C.x - B.x) * (A.y - C.y);
  if (std::fabs(determinant) <= 1e-12) return std::nullopt;
  const double a = ((B.y - C.y) * (p.x - C.x) + (C.x - B.x) * (p.y - C.y)) / determinant;
  const double b = ((C.y - A.y) * (p.x - C.x) + (A.x - C.x) * (p.y - C.y)) / determinant;
  return BarycentricWeights{a, b, 1.0 - a - b};
}

Xy TriangleFanWarp(const Xy& p, const Xy& center, std::span<const Xy> from,
                   std::span<const Xy> to) {
  // Saturated colours lie on the polygon itself, whose corners are rounded to eight digits. Without
  // this room half of them would count as outside, and a colour would leap at the rim of the wheel.
  return Warp(p, center, from, to, -1e-6);
}

Xy SectorWarp(const Xy& p, const Xy& center, std::span<const Xy> from, std::span<const Xy> to) {
  return Warp(p, center, from, to, -std::numeric_limits<double>::infinity());
}

}  // namespace hue_recovered
