#include "devices_dao.h"

QList<db::Device> DevicesDao::selectAllOrdered() const {
  return database_.select<db::Device>(QStringLiteral("ORDER BY sort_order, id"));
}

void DevicesDao::upsertRecord(const db::Device& device) {
  const int known = database_.sqlite().execute(
      QStringLiteral("UPDATE devices SET name = ?, device_icon = ?, sort_order = ?, "
                     "protocol_version = ?, updated_at = ? WHERE id = ? COLLATE NOCASE"),
      {device.name, device.deviceIcon, device.sortOrder, toSql(device.protocolVersion),
       device.updatedAt, device.id});
  if (known == 0) database_.insert(device);
}

int DevicesDao::updateCapabilities(const db::Device& device) {
  return database_.sqlite().execute(
      QStringLiteral(
          "UPDATE devices SET protocol_version = ?, device_microphone_availability = ?, "
          "phone_microphone_rhythm_availability = ?, color_point_count = ?, "
          "device_type = ?, supports2_byte_brightness = ?, power_stats_availability = ?, "
          "light_strip_length_availability = ?, rhythm_segment_count = ?, "
          "updated_at = ? WHERE id = ? COLLATE NOCASE"),
      {toSql(device.protocolVersion), device.deviceMicrophoneAvailability,
       device.phoneMicrophoneRhythmAvailability, device.colorPointCount, toSql(device.deviceType),
       device.supports2ByteBrightness, device.powerStatsAvailability,
       device.lightStripLengthAvailability, device.rhythmSegmentCount, device.updatedAt,
       device.id});
}

void DevicesDao::writeSortOrders(const QList<std::pair<QString, int>>& positions) {
  const qint64 now = clock_.now().toMSecsSinceEpoch();
  Transaction transaction(database_.sqlite());
  for (const auto& [id, position] : positions) {
    database_.sqlite().execute(
        QStringLiteral(
            "UPDATE devices SET sort_order = ?, updated_at = ? WHERE id = ? COLLATE NOCASE"),
        {position, now, id});
  }
  transaction.commit();
}

void DevicesDao::deleteById(const QString& id) {
  database_.sqlite().execute(QStringLiteral("DELETE FROM devices WHERE id = ? COLLATE NOCASE"),
                             {id});
}
