#pragma once

#include <span>

#include "color/hue.h"

namespace hue_recovered {

struct CurvePoint {
  double input, output;
};

// All tables are sorted by their input, and no two inputs are equal.

// Straight lines between the points; beyond them the curve stays level. An empty curve is 0.
double LinearCurveLookup(std::span<const CurvePoint> curve, double x);
// The same without corners: it leaves each point level and arrives level at the next.
double SmoothCurveLookup(std::span<const CurvePoint> curve, double x);
// Both columns are places on a circle in turns, and values go the shorter way round.
double CircularLookup(std::span<const CurvePoint> table, double turn,
                      AngleWrap wrap = AngleWrap::kFloor);
// A curve sampled at 0, 1/64, 2/64 ... 1.
double Lut65Lookup(std::span<const double, 65> table, double x);

}  // namespace hue_recovered
