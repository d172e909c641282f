#pragma once

#include "app_database.h"

// Where the lights stand in the room, for effects that move through it.
class DesktopRhythmLayoutPlacementsDao {
 public:
  explicit DesktopRhythmLayoutPlacementsDao(AppDatabase& database) : database_(database) {}

  // By light.
  QList<db::DesktopRhythmLayoutPlacement> selectSessionRows(const QString& sessionId) const;
  void replaceSessionRows(const QString& sessionId,
                          const QList<db::DesktopRhythmLayoutPlacement>& rows);

 private:
  AppDatabase& database_;
};
