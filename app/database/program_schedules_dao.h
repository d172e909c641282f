#pragma once

#include "app_database.h"

// The wake-up and sleep programs that each light last reported.
class ProgramSchedulesDao {
 public:
  explicit ProgramSchedulesDao(AppDatabase& database) : database_(database) {}

  // By slot.
  QList<db::ProgramSchedule> selectDeviceRows(const QString& deviceId) const;
  void replaceDeviceRows(const QString& deviceId, const QList<db::ProgramSchedule>& rows);

 private:
  AppDatabase& database_;
};
