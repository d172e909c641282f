/*
 * Reads values from sorted tables, between whose points it interpolates in straight lines,
 * smoothly, round a circle or over 65 even steps.
 */
#include "color/lookup.h"

#include <algorithm>
#include <cmath>

#include "color/rgb.h"

namespace hue_recovered {
namespace {

// The segment in which x lies; x must be beyond the first point.
size_t SegmentOf(std::span<const CurvePoint> curve, double x) {
  // Stops at the last segment, so i + 1 is valid as long as the curve has two points. The callers
  // have returned before for fewer.
  size_t i = 0;
  while (i + 2 < curve.size() && x > curve[i + 1].input) ++i;
  return i;
}

double SlopeOf(std::span<const CurvePoint> curve, size_t segment) {
  const CurvePoint from = curve[segment], to = curve[segment + 1];
  return (to.output - from.output) / (to.input - from.input);
}

}  // namespace

double LinearCurveLookup(std::span<const CurvePoint> curve, double x) {
  if (curve.empty()) return 0.0;
  // The negation sends NaN to the first point too.
  if (!(x > curve.front().input)) return curve.front().output;
  if (x >= curve.back().input) return curve.back().output;
  const size_t i = SegmentOf(curve, x);
  return curve[i].output + (x - curve[i].input) * SlopeOf(curve, i);
}

double SmoothCurveLookup(std::span<const CurvePoint> curve, double x) {
  if (curve.empty()) return 0.0;
  if (!(x > curve.front().input)) return curve.front().output;
  if (x >= curve.back().input) return curve.back().output;
  const CurvePoint *const from = &curve[SegmentOf(curve, x)], *const to = from + 1;
  const double t = (x - from->input) / (to->input - from->input);
  // The weight is flat at both ends: a quarter of the way gives 0.0625 * 2.5 = 0.156 of the rise,
  // half of it exactly 0.5.
  return from->output + t * t * (3.0 - 2.0 * t) * (to->output - from->output);
}

double CircularLookup(std::span<const CurvePoint> table, double turn, AngleWrap wrap) {
  if (table.empty()) return 0.0;
  const double x = WrapHueFraction(turn, wrap);
  // Ends at the first point beyond x. Before the first and after the last point, the neighbours
  // are the last and the first: with points at 0.1 and 0.9, an x of 0.95 lies a quarter of the way
  // from 0.9 to 0.1.
  size_t next = 0;
  while (next < table.size() && table[next].input <= x) ++next;
  const CurvePoint from = table[next == 0 ? table.size() - 1 : next - 1];
  // Rounding must not lead away from a point of the table: a primary maps to a primary.
  if (std::fabs(x - from.input) <= 1e-12) return from.output;
  const CurvePoint to = table[next == table.size() ? 0 : next];
  if (std::fabs(x - to.input) <= 1e-12) return to.output;
  const double span = WrapHueDelta(to.input - from.input, wrap);
  // A table of one point has itself as its neighbour and a span of 0; it gives its output without
  // a division.
  const double t = std::fabs(span) <= 1e-12 ? 0.0 : WrapHueDelta(x - from.input, wrap) / span;
  return WrapHueFraction(from.output + t * WrapHueDelta(to.output - from.output, wrap), wrap);
}

double Lut65Lookup(std::span<const double, 65> table, double x) {
  const double position = 64.0 * Clamp01(x);
  const size_t i = static_cast<size_t>(position);
  // At x = 1 the position is 64, the last entry, which then is its own neighbour.
  const size_t next = std::min<size_t>(i + 1, 64);
  return table[i] + (table[next] - table[i]) * (position - static_cast<double>(i));
}

}  // namespace hue_recovered
