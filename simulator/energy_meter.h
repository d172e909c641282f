#pragma once

#include <QDate>
#include <QDateTime>
#include <QMap>

class Clock;

// What a light has used, day by day.
class EnergyMeter {
 public:
  explicit EnergyMeter(Clock& clock);

  // From now on.
  void draw(double watts);
  double watts() const { return watts_; }

  // In kilowatt hours.
  double usedDaysAgo(int days) const;
  double usedInAll() const;
  void clear() { remember({}); }

  QMap<QDate, double> usedByDay() const;
  void remember(const QMap<QDate, double>& days);

 private:
  Clock& clock_;
  double watts_ = 0;
  QDateTime since_;
  QMap<QDate, double> days_;
};
