#pragma once

#include <QList>

#include "observable.h"

// What a light has used. -1 means that it has not told yet.
class EnergyStats : public QObject {
  Q_OBJECT
  OBSERVABLE(EnergyStats, double, currentPowerW, setCurrentPowerW, -1)
  OBSERVABLE(EnergyStats, double, todayEnergyKwh, setTodayEnergyKwh, -1)
  OBSERVABLE(EnergyStats, double, totalEnergyKwh, setTotalEnergyKwh, -1)
  OBSERVABLE(EnergyStats, QList<double>, dailyEnergyKwh, setDailyEnergyKwh, days, -1)

 public:
  static constexpr int days = 30;

  void forget() {
    setCurrentPowerW(-1);
    setTodayEnergyKwh(-1);
    setTotalEnergyKwh(-1);
    setDailyEnergyKwh(QList<double>(days, -1));
  }
};
