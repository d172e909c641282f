#pragma once

#include <cmath>

// Hues and directions are circles measured in turns: from 0.9 to 0.1 is a step of 0.2, not of -0.8.
namespace hue_recovered {

constexpr double kPi = 3.14159265358979323846;

// The same place between 0 and 1, 1 excluded. NaN stays NaN. In the header because pictures wrap
// millions of turns, nearly all of which are between 0 and 1 already.
inline double WrapUnit(double turn) {
  if (turn >= 0.0 && turn < 1.0) return turn;
  const double fraction = turn - std::floor(turn);
  return fraction >= 1.0 ? 0.0 : fraction;  // A tiny negative turn rounds up to a whole one.
}

// The shorter way from one place to another, above -0.5 and up to 0.5.
inline double SignedTurnDelta(double from, double to) {
  const double delta = WrapUnit(to - from);
  return delta > 0.5 ? delta - 1.0 : delta;
}

// The place that lies `t` of the shorter way from one place to another.
inline double LerpTurn(double from, double to, double t) {
  return WrapUnit(from + SignedTurnDelta(from, to) * t);
}

// The direction of (x, y), anticlockwise from +x where y points up; 0 for the origin.
double TurnOf(double x, double y);
// The same in radians, 0 to 2 pi.
double RadiansOf(double x, double y);

// How the hue warps of the mappers wrap. An environment variable can ask for truncation, which
// keeps the sign; it is read once for each call of the library, by `AngleWrapFromEnvironment`.
enum class AngleWrap { kFloor, kTruncate };
AngleWrap AngleWrapFromEnvironment();

double WrapHueFraction(double turn, AngleWrap wrap);
double WrapHueDelta(double turn, AngleWrap wrap);

}  // namespace hue_recovered
