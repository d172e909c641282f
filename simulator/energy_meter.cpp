/*
 * Works out energy from power and elapsed time, but only when asked: days_ holds what is settled,
 * and usedByDay() adds the stretch from since_ until now at watts_.
 */
#include "energy_meter.h"

#include <QTimeZone>
#include <numeric>

#include "clock.h"

namespace {

QDateTime midnightAfter(const QDateTime& time) {
  return {time.date().addDays(1), {0, 0}, QTimeZone(time.offsetFromUtc())};
}

}  // namespace

EnergyMeter::EnergyMeter(Clock& clock) : clock_(clock), since_(clock.timestamp()) {}

void EnergyMeter::draw(double watts) {
  // Settles the past at the old power; with watts_ changed first, that stretch would count at the
  // new one.
  days_ = usedByDay();
  since_ = clock_.timestamp();
  watts_ = watts;
}

double EnergyMeter::usedDaysAgo(int days) const {
  return usedByDay().value(clock_.timestamp().date().addDays(-days));
}

double EnergyMeter::usedInAll() const {
  const auto days = usedByDay();
  return std::accumulate(days.begin(), days.end(), 0.0);
}

void EnergyMeter::remember(const QMap<QDate, double>& days) {
  days_ = days;
  since_ = clock_.timestamp();
}

QMap<QDate, double> EnergyMeter::usedByDay() const {
  constexpr double kMillisecondsPerKilowattHour = 3.6e9;
  QMap<QDate, double> days = days_;
  const QDateTime now = clock_.timestamp();
  // Splits at midnight: 100 W from 23:00 to 01:00 adds 0.1 kWh to each day.
  for (QDateTime start = since_; start < now;) {
    const QDateTime end = std::min(now, midnightAfter(start));
    days[start.date()] += watts_ * double(start.msecsTo(end)) / kMillisecondsPerKilowattHour;
    start = end;
  }
  return days;
}
