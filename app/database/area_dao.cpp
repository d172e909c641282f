#include "area_dao.h"

QList<db::Area> AreaDao::listAreas() const {
  return database_.select<db::Area>(QStringLiteral("ORDER BY sort_order"));
}

QList<db::Device> AreaDao::listAreaDevices(const QString& areaId) const {
  return database_.select<db::Device>(QStringLiteral("WHERE area_id = ? ORDER BY sort_order"),
                                      {areaId});
}

void AreaDao::upsertArea(const db::Area& area) { database_.upsert(area); }

void AreaDao::assignDevicesToArea(const std::optional<QString>& areaId,
                                  const QStringList& deviceIds) {
  const qint64 now = clock_.now().toMSecsSinceEpoch();
  Transaction transaction(database_.sqlite());
  const auto changes =
      DevicesCompanion().with(&db::Device::areaId, areaId).with(&db::Device::updatedAt, now);
  for (const QString& id : deviceIds) {
    database_.update(changes, QStringLiteral("WHERE id = ? COLLATE NOCASE"), {id});
  }
  transaction.commit();
}

void AreaDao::saveAreaWithDevices(const db::Area& area, const QStringList& deviceIds) {
  Transaction transaction(database_.sqlite());
  upsertArea(area);
  QStringList leaving;
  for (const db::Device& device : listAreaDevices(area.id)) {
    if (!deviceIds.contains(device.id, Qt::CaseInsensitive)) leaving << device.id;
  }
  assignDevicesToArea(std::nullopt, leaving);
  assignDevicesToArea(area.id, deviceIds);
  transaction.commit();
}
