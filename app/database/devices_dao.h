#pragma once

#include "app_database.h"
#include "clock.h"

// What is remembered of each light.
class DevicesDao {
 public:
  DevicesDao(AppDatabase& database, const Clock& clock) : database_(database), clock_(clock) {}

  QList<db::Device> selectAllOrdered() const;

  // Writes a new light whole. One that is known gets its name, icon, place in the list and protocol
  // version; it stays in its room and keeps what it can do.
  void upsertRecord(const db::Device& device);
  // Writes what the light can do, if it is known. Returns the number of changed rows.
  int updateCapabilities(const db::Device& device);
  // Other lights keep their places.
  void writeSortOrders(const QList<std::pair<QString, int>>& positions);
  void deleteById(const QString& id);

 private:
  AppDatabase& database_;
  const Clock& clock_;
};
