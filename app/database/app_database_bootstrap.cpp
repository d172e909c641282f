#include "app_database_bootstrap.h"

#include "sqlite.h"

void AppDatabaseBootstrap::run() {
  const int version = sqlite_.select(QStringLiteral("PRAGMA user_version;"))[0][0].toInt();
  if (version != schemaVersion) {
    Transaction transaction(sqlite_);
    if (version == 0) {
      createAllTables();
    } else {
      upgradeSchema(version);
    }
    sqlite_.execute(QStringLiteral("PRAGMA user_version = %1;").arg(schemaVersion));
    transaction.commit();
  }
  // A change takes a tenth of the time. Not earlier: it writes into the file, and one that turns
  // out to be damaged must stay as it is.
  sqlite_.select(QStringLiteral("PRAGMA journal_mode = WAL;"));
  // What a person has added survives a power cut. That costs 4 ms a change.
  sqlite_.execute(QStringLiteral("PRAGMA synchronous = FULL;"));
  // Inside a transaction this would do nothing, without a word.
  sqlite_.execute(QStringLiteral("PRAGMA foreign_keys = ON;"));
}

void AppDatabaseBootstrap::createAllTables() {
  for (const TableDefinition* table : db::allTables()) sqlite_.execute(table->createSql());
}

void AppDatabaseBootstrap::upgradeSchema(int fromVersion) {
  const TableDefinition& devices = db::tableOf<db::Device>();
  const TableDefinition& placements = db::tableOf<db::DesktopRhythmLayoutPlacement>();
  if (fromVersion < 2) addColumnsIfMissing(db::tableOf<db::Scene>(), {"active_device_ids"});
  if (fromVersion < 3) addColumnsIfMissing(devices, {"protocol_version"});
  if (fromVersion < 4) {
    addColumnsIfMissing(devices,
                        {"device_microphone_availability", "phone_microphone_rhythm_availability",
                         "color_point_count", "device_type", "supports2_byte_brightness",
                         "power_stats_availability", "light_strip_length_availability"});
  }
  if (fromVersion < 5) {
    sqlite_.execute(db::tableOf<db::Area>().createSql());
    addColumnsIfMissing(devices, {"area_id"});
  }
  if (fromVersion < 6) sqlite_.execute(placements.createSql());
  if (fromVersion < 7) addColumnsIfMissing(devices, {"rhythm_segment_count"});
  if (fromVersion < 8) addColumnsIfMissing(placements, {"channel_locations_json"});
}

void AppDatabaseBootstrap::addColumnsIfMissing(const TableDefinition& table,
                                               const QStringList& names) {
  QStringList present;
  const QString info = QStringLiteral("PRAGMA table_info(%1);").arg(quoted(table.name));
  for (const QVariantList& column : sqlite_.select(info)) present << column[1].toString();
  for (const ColumnDefinition& column : table.columns) {
    if (!names.contains(column.name)) continue;
    // SQLite takes "Name" and "name" for one column.
    if (present.contains(column.name, Qt::CaseInsensitive)) continue;
    sqlite_.execute(table.addColumnSql(column));
  }
}
