#include "program_schedules_dao.h"

QList<db::ProgramSchedule> ProgramSchedulesDao::selectDeviceRows(const QString& deviceId) const {
  return database_.select<db::ProgramSchedule>(
      QStringLiteral("WHERE device_id = ? ORDER BY slot_index"), {deviceId});
}

void ProgramSchedulesDao::replaceDeviceRows(const QString& deviceId,
                                            const QList<db::ProgramSchedule>& rows) {
  Transaction transaction(database_.sqlite());
  database_.sqlite().execute(QStringLiteral("DELETE FROM program_schedules WHERE device_id = ?"),
                             {deviceId});
  for (const db::ProgramSchedule& row : rows) database_.insert(row);
  transaction.commit();
}
