#pragma once

#include <QList>
#include <QString>

// Each figure of a light may be unknown, which shows as "--".
inline bool isKnownEnergy(double kwh) { return kwh >= 0 && kwh < 1e300; }

// The smaller a value, the more digits it has: 123.5, 5.00, 0.500, 0.0040.
QString formatEnergyKwh(double kwh);

// The upright scale of a chart, in round steps that people can count in.
struct EnergyAxisScale {
  double maximum = 0.1;  // Always above the largest bar.
  double step = 0.05;
  QList<double> ticks = {0, 0.05, 0.1};
};
EnergyAxisScale computeEnergyAxis(double largest);
int axisLabelDecimals(double step);
