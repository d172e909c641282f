/*
 * Finds the direction of a point as an angle and wraps hues by one of two rules, chosen through
 * the environment.
 */
#include "color/hue.h"

#include <cmath>
#include <cstdlib>

namespace hue_recovered {

double TurnOf(double x, double y) {
  const double turn = std::atan2(y, x) / (2.0 * kPi);
  // Written as a negation so that NaN is returned as it is.
  if (!(turn < 0.0)) return turn;
  return turn + 1.0 < 1.0 ? turn + 1.0 : 0.0;
}

double RadiansOf(double x, double y) {
  const double angle = std::atan2(y, x);
  return angle < 0.0 ? angle + 2.0 * kPi : angle;
}

AngleWrap AngleWrapFromEnvironment() {
  const char* value = std::getenv("HUE_RECOVERED_USE_TRUNC_ANGLE_WRAP");
  // Unset, empty and anything that starts with '0' mean floor; "false" would ask for truncation.
  const bool truncate = value != nullptr && *value != '\0' && *value != '0';
  return truncate ? AngleWrap::kTruncate : AngleWrap::kFloor;
}

double WrapHueFraction(double turn, AngleWrap wrap) {
  // -0.25 stays -0.25 with truncation and becomes 0.75 with floor.
  return wrap == AngleWrap::kTruncate ? turn - std::trunc(turn) : WrapUnit(turn);
}

double WrapHueDelta(double turn, AngleWrap wrap) {
  const double fraction = WrapHueFraction(turn, wrap);
  return fraction > 0.5 ? fraction - 1.0 : fraction;
}

}  // namespace hue_recovered
