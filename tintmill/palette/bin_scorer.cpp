/*
 * Rates a colour by separate terms. Saturation, value and frequency go through power curves, while
 * WhitePenalty measures how far the colour lies from the white of its own temperature. The terms
 * share nothing but the tuning and the wrap, which no method changes.
 */
#include "palette/bin_scorer.h"

#include <algorithm>
#include <cmath>

#include "color/mapper.h"
#include "color/rgb.h"
#include "color/temperature.h"

namespace hue_palette {

using namespace hue_recovered;

namespace {

// Maps 0 to the bias and 1 to 1. The share must not be negative, as a fractional power of it would
// be NaN.
double Raised(double share, double exponent, double bias) {
  return bias + (1 - bias) * std::pow(share, exponent);
}

double McCamyKelvin(const Xy& xy) {
  const double n = (xy.x - 0.332) / (0.1858 - xy.y);
  return ((449 * n + 3525) * n + 6823.3) * n + 5520.33;
}

double KelvinOf(const Xy& xy, WhiteLocus locus) {
  return locus == WhiteLocus::kCubic ? McCamyKelvin(xy) : ColorTemperature::CctFromXy(xy);
}

Xy WhiteOf(double kelvin, WhiteLocus locus) {
  switch (locus) {
    case WhiteLocus::kAnsiTable:
      return ColorTemperature::BblAnsiXyFromTemperature(kelvin);
    case WhiteLocus::kCubic:
      return PlanckianLocusPoint(kelvin);
    case WhiteLocus::kTable:
      break;
  }
  return ColorTemperature::BblXyFromTemperature(kelvin);
}

}  // namespace

double BinScorer::SaturationTerm(double saturation) const {
  return Raised(saturation, tuning_.saturationExponent, tuning_.saturationBias);
}

double BinScorer::ValueTerm(double value) const {
  return Raised(value, tuning_.valueExponent, tuning_.valueBias);
}

double BinScorer::OccurrenceScore(double occurrence) const {
  return std::pow(Clamp01(occurrence), tuning_.occurrenceExponent);
}

double BinScorer::WhitePenalty(const Rgb& color) const {
  const Xy xy = Warp2021RgbToXy(color, wrap_);
  const double kelvin =
      std::max(std::min(KelvinOf(xy, tuning_.locus), tuning_.maxKelvin), tuning_.minKelvin);
  const Xy white = WhiteOf(kelvin, tuning_.locus);
  const double distance = std::hypot(xy.x - white.x, xy.y - white.y);
  // This also covers a penaltyDistance of 0, which would divide below.
  if (distance >= tuning_.penaltyDistance) return tuning_.farPenalty;
  const double share = std::pow(distance / tuning_.penaltyDistance, tuning_.penaltyExponent);
  // With the default tuning, a distance of 0.025 gives a share of 0.574 and a factor of 0.617.
  return share * tuning_.farPenalty + (1 - share) * tuning_.nearPenalty;
}

}  // namespace hue_palette
