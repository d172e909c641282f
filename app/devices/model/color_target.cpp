#include "color_target.h"

#include <stdexcept>

#include "light_identity.h"

namespace {

// Rounding may lift the sum of a pure colour a little above 1.
constexpr double mostOfXAndY = 1 + 1e-9;

}  // namespace

KelvinTemperature::KelvinTemperature(int kelvin) : kelvin_(kelvin) {
  if (kelvin > 0) return;
  throw std::invalid_argument("Invalid argument (kelvin): must be positive: " +
                              std::to_string(kelvin));
}

ColorTemperatureRange::ColorTemperatureRange(KelvinTemperature min, KelvinTemperature max)
    : min_(min), max_(max) {
  if (max < min) throw std::invalid_argument("Reversed temperature range");
}

Chromaticity::Chromaticity(double x, double y)
    : x_(requireUnitInterval("x", x)), y_(requireUnitInterval("y", y)) {
  if (x + y > mostOfXAndY) throw std::invalid_argument("CIE x+y must be <= 1");
}

std::optional<Chromaticity> tryChromaticity(double x, double y) {
  if (!(x >= 0 && x <= 1 && y >= 0 && y <= 1 && x + y <= mostOfXAndY)) return std::nullopt;
  return Chromaticity(x, y);
}

GradientColorTarget::GradientColorTarget(QMap<int, Chromaticity> colors)
    : colors_(std::move(colors)) {
  if (colors_.isEmpty()) throw std::invalid_argument("Gradient colors cannot be empty");
  requireNonNegative(colors_.firstKey(), "slot");
}

EffectColorTarget::EffectColorTarget(const QString& effectKey, std::optional<Chromaticity> color)
    : effectKey_(requireIdentity(effectKey, "effectKey")), color_(color) {}
