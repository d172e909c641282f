#include "energy_axis.h"

#include <algorithm>
#include <cmath>

#include "locale_formats.h"

namespace {

// A third of the largest bar, rounded to a number that is easy to count in.
double roundStep(double third) {
  const double base = std::pow(10, std::floor(std::log10(third)));
  const double digit = third / base;
  const double round = digit <= 1.2 ? 1 : digit <= 2.5 ? 2 : digit <= 4 ? 3 : digit <= 7 ? 5 : 10;
  return round * base;
}

// Without the dust that adding up fractions leaves.
double cleaned(double tick) { return QString::number(tick, 'f', 8).toDouble(); }

}  // namespace

QString formatEnergyKwh(double kwh) {
  if (!isKnownEnergy(kwh)) return QStringLiteral("--");
  return formatNumber(kwh, kwh >= 100 ? 1 : kwh >= 1 ? 2 : kwh >= 0.01 ? 3 : 4);
}

EnergyAxisScale computeEnergyAxis(double largest) {
  if (!isKnownEnergy(largest) || largest == 0) return {};
  const double step = roundStep(largest / 3);
  double maximum = std::ceil(largest / step) * step;
  if (maximum - largest < 0.05 * step) maximum += step;  // The largest bar would touch the top.
  EnergyAxisScale axis{.maximum = maximum, .step = step, .ticks = {}};
  for (int i = 0; i * step <= maximum + 0.001 * step; ++i) axis.ticks << cleaned(i * step);
  return axis;
}

int axisLabelDecimals(double step) {
  return step >= 1 ? 0 : std::clamp(int(std::ceil(-std::log10(step))), 1, 6);
}
