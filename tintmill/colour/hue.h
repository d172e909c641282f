#pragma once

// Hues and directions are circles measured in turns: from 0.9 to 0.1 is a step of 0.2, not of -0.8.
namespace hue_recovered {

constexpr double kPi = 3.14159265358979323846;

// The same place between 0 and 1, 1 excluded. NaN stays NaN.
double WrapUnit(double turn);
// The shorter way from one place to another, above -0.5 and up to 0.5.
double SignedTurnDelta(double from, double to);
// The place that lies `t` of the shorter way from one place to another.
double LerpTurn(double from, double to, double t);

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
