#pragma once

#include <optional>

#include "light_services.h"
#include "tasks.h"

// Asks a light what it has used. Its answers for single days don't say which day they are of, so
// one day is asked after the other, and after a silence no further one: a late answer must not
// count for the next day.
class EnergyReader {
 public:
  EnergyReader(BleDevice& device, LightServices& services) : device_(device), services_(services) {}

  // Several callers share one run. What the light doesn't tell stays unknown; nothing is thrown.
  QCoro::Task<void> fetchPowerStats();
  QCoro::Task<void> fetchCurrentPower();
  QCoro::Task<void> clearEnergyStats();

  // The light has told what it used on the day that was asked for.
  void hearDay(double kwh);

 private:
  QCoro::Task<void> refresh();
  QCoro::Task<void> readTotals();
  QCoro::Task<void> readDays(QList<double>& history);

  BleDevice& device_;
  LightServices& services_;
  std::optional<QFuture<void>> refresh_;
  std::optional<Deferred<double>> pendingDay_;
};
