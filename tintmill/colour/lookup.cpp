/*
 * Reads values between the points of a table: open curves that stay level beyond their ends,
 * circular ones that join the last row to the first, and a fixed table of 65 even steps. The first
 * two need rows with ascending inputs.
 */
#include "colour/lookup.h"

#include <algorithm>
#include <cmath>

#include "colour/rgb.h"

namespace hue_recovered {
namespace {

double Lookup(std::span<const CurvePoint> curve, double x, double (*ease)(double)) {
  if (curve.empty()) return 0.0;
  // The negated comparison also sends NaN to the first point.
  if (curve.size() == 1 || !(x > curve.front().input)) return curve.front().output;
  for (size_t i = 0; i + 1 < curve.size(); ++i) {
    const CurvePoint from = curve[i], to = curve[i + 1];
    if (x > to.input) continue;
    const double length = to.input - from.input;
    // Two points at one input form a step, which must not be divided by.
    if (length <= 1e-12) return from.output;
    return from.output + (to.output - from.output) * ease((x - from.input) / length);
  }
  return curve.back().output;
}

}  // namespace

double LinearCurveLookup(std::span<const CurvePoint> curve, double x) {
  return Lookup(curve, x, [](double t) { return t; });
}

double SmoothCurveLookup(std::span<const CurvePoint> curve, double x) {
  // The ease keeps 0 and 1 and flattens the curve at each point: 0.25 becomes 0.15625.
  return Lookup(curve, x, [](double t) { return t * t * (3.0 - 2.0 * t); });
}

double CircularLookup(std::span<const CurvePoint> table, double turn, AngleWrap wrap) {
  if (table.empty()) return 0.0;
  const double x = WrapHueFraction(turn, wrap);
  size_t next = 0;
  while (next < table.size() && table[next].input <= x) ++next;
  // Before the first row the circle continues from the last one; likewise the row after the last
  // is the first.
  const CurvePoint from = table[next == 0 ? table.size() - 1 : next - 1];
  // Rounding must not lead away from a point of the table: a primary maps to a primary.
  if (std::fabs(x - from.input) <= 1e-12) return from.output;
  const CurvePoint to = table[next == table.size() ? 0 : next];
  if (std::fabs(x - to.input) <= 1e-12) return to.output;
  const double span = WrapHueDelta(to.input - from.input, wrap);
  const double t = std::fabs(span) <= 1e-12 ? 0.0 : WrapHueDelta(x - from.input, wrap) / span;
  return WrapHueFraction(from.output + t * WrapHueDelta(to.output - from.output, wrap), wrap);
}

double Lut65Lookup(std::span<const double, 65> table, double x) {
  const double position = 64.0 * Clamp01(x);
  const size_t i = static_cast<size_t>(position);
  // At x = 1 the position is 64, the last entry, and there is no entry 65 to read.
  const size_t next = std::min<size_t>(i + 1, 64);
  return table[i] + (table[next] - table[i]) * (position - static_cast<double>(i));
}

}  // namespace hue_recovered
