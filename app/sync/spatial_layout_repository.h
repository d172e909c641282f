#pragma once

#include "app_database.h"
#include "clock.h"
#include "spatial_layout_record.h"

// Keeps the room: where each light stands, and how.
class SpatialLayoutRepository {
 public:
  SpatialLayoutRepository(AppDatabase& database, const Clock& clock)
      : database_(database), clock_(clock) {}

  // This room takes the place of the one before, all of it or, when it fails, nothing.
  void save(const SpatialLayoutRecord& layout);

  // A light whose place can't be read is left out.
  SpatialLayoutRecord loadDefaultDesktopRhythmLayout() const;

 private:
  AppDatabase& database_;
  const Clock& clock_;
};
