#pragma once

#include "app_database.h"
#include "clock.h"

// The rooms, and which lights are in them.
class AreaDao {
 public:
  AreaDao(AppDatabase& database, const Clock& clock) : database_(database), clock_(clock) {}

  QList<db::Area> listAreas() const;
  QList<db::Device> listAreaDevices(const QString& areaId) const;

  void upsertArea(const db::Area& area);
  // Puts these lights into the room; what else is there stays. Without a room they are in none.
  void assignDevicesToArea(const std::optional<QString>& areaId, const QStringList& deviceIds);
  // Writes the room, and makes these its only lights.
  void saveAreaWithDevices(const db::Area& area, const QStringList& deviceIds);

 private:
  AppDatabase& database_;
  const Clock& clock_;
};
