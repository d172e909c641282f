#pragma once

#include "ble_device.h"
#include "program_schedules_dao.h"

// Remembers the programs of every light, so that they can be seen before it answers, and while it
// is out of reach.
class ProgramCacheRepository {
 public:
  ProgramCacheRepository(AppDatabase& database, const Clock& clock)
      : dao_(database), clock_(clock) {}

  // Only for a light that has told nothing yet: it knows best.
  void hydrateDevice(BleDevice& device) const;
  void persistDeviceSlots(const BleDevice& device);

 private:
  ProgramSlots loadDeviceSlots(const QString& deviceId) const;

  ProgramSchedulesDao dao_;
  const Clock& clock_;
};
