/*
 * Keeps a stored copy of each device's program slots and hands it back to a device object that has
 * none yet. Reading turns database rows into slot data keyed by slot index and leaves out the
 * empty ones. Writing goes the other way and passes on the full set of rows, so the stored copy
 * follows the light as a whole and not slot by slot. Both directions find their rows by the device
 * id.
 */
#include "program_cache_repository.h"

#include "log.h"
#include "program_slots.h"

void ProgramCacheRepository::hydrateDevice(BleDevice& device) const {
  if (!device.programSlots().isEmpty()) return;
  const ProgramSlots programs = loadDeviceSlots(device.deviceId());
  if (programs.isEmpty()) return;
  device.storeProgramSlots(programs);
  appLog(QStringLiteral("[ProgramCacheRepository] hydrated %1 slots for %2")
             .arg(programs.size())
             .arg(device.deviceId()));
}

ProgramSlots ProgramCacheRepository::loadDeviceSlots(const QString& deviceId) const {
  ProgramSlots programs;
  for (const db::ProgramSchedule& row : dao_.selectDeviceRows(deviceId)) {
    const ProgramScheduleData slot{.timestamp = row.timestamp,
                                   .wakeOrSleep = enumFromValue(row.wakeOrSleep, WakeOrSleep::Wake),
                                   .fadeTime = enumFromValue(row.fadeTime, FadeTime::TenMinutes),
                                   .style = enumFromValue(row.style, TimerStyle::Sunrise),
                                   .reserved = row.reserved,
                                   .enabled = row.enabled,
                                   .index = row.slotIndex};
    // The slot's own index is the key, so the order in which the rows arrive does not matter.
    if (!slot.isEmpty()) programs.insert(slot.index, slot);
  }
  return programs;
}

void ProgramCacheRepository::persistDeviceSlots(const BleDevice& device) {
  QList<db::ProgramSchedule> rows;
  for (const ProgramScheduleData& slot : device.programSlots()) {
    rows << db::ProgramSchedule{.deviceId = device.deviceId(),
                                .slotIndex = slot.index,
                                .timestamp = slot.timestamp,
                                .wakeOrSleep = int(slot.wakeOrSleep),
                                .fadeTime = int(slot.fadeTime),
                                .style = int(slot.style),
                                .enabled = slot.enabled,
                                .reserved = slot.reserved,
                                .updatedAt = clock_.now().toMSecsSinceEpoch()};
  }
  // The list is handed over even when it is empty, so that a light whose last program is gone can
  // have its old rows replaced too.
  dao_.replaceDeviceRows(device.deviceId(), rows);
}
