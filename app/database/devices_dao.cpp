#include "devices_dao.h"

using db::Device;

namespace {
const QString sameId = QStringLiteral("WHERE id = ? COLLATE NOCASE");
}

QList<db::Device> DevicesDao::selectAllOrdered() const {
  return database_.select<db::Device>(QStringLiteral("ORDER BY sort_order, id"));
}

void DevicesDao::upsertRecord(const db::Device& device) {
  const auto changes = DevicesCompanion()
                           .with(&Device::name, device.name)
                           .with(&Device::deviceIcon, device.deviceIcon)
                           .with(&Device::sortOrder, device.sortOrder)
                           .with(&Device::protocolVersion, device.protocolVersion)
                           .with(&Device::updatedAt, device.updatedAt);
  const int known = database_.update(changes, sameId, {device.id});
  if (known == 0) database_.insert(device);
}

int DevicesDao::updateCapabilities(const db::Device& device) {
  // The light tells everything but these.
  const auto changes = DevicesCompanion(device)
                           .without(&Device::id)
                           .without(&Device::name)
                           .without(&Device::deviceIcon)
                           .without(&Device::areaId)
                           .without(&Device::sortOrder)
                           .without(&Device::createdAt);
  return database_.update(changes, sameId, {device.id});
}

void DevicesDao::writeSortOrders(const QList<std::pair<QString, int>>& positions) {
  const qint64 now = clock_.now().toMSecsSinceEpoch();
  Transaction transaction(database_.sqlite());
  for (const auto& [id, position] : positions) {
    const auto changes =
        DevicesCompanion().with(&Device::sortOrder, position).with(&Device::updatedAt, now);
    database_.update(changes, sameId, {id});
  }
  transaction.commit();
}

void DevicesDao::deleteById(const QString& id) {
  database_.sqlite().execute(QStringLiteral("DELETE FROM devices WHERE id = ? COLLATE NOCASE"),
                             {id});
}
