#include "app_database.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QScopeGuard>

#include "app_database_bootstrap.h"
#include "log.h"
#include "rescue.h"

namespace {

// What both know stays as it is here.
void takeOverOlderFile(const QString& older, Sqlite& sqlite) {
  if (!QFile::exists(older)) return;
  try {
    {
      Sqlite file(older);
      AppDatabaseBootstrap(file).run();
    }
    const bool hasScenes = !sqlite.select(QStringLiteral("SELECT id FROM scenes")).isEmpty();
    sqlite.execute(QStringLiteral("ATTACH ? AS older"), {older});
    const auto detach = qScopeGuard([&sqlite] { sqlite.execute(QStringLiteral("DETACH older")); });
    Transaction transaction(sqlite);
    for (const TableDefinition* table : db::allTables()) {
      // Scenes are numbered: those of one file would get the colours of the other's.
      if (hasScenes && table->name.startsWith(QStringLiteral("scene"))) continue;
      QStringList names;
      for (const ColumnDefinition& column : table->columns) names << column.name;
      sqlite.execute(QStringLiteral("INSERT OR IGNORE INTO main.%1 (%2) SELECT %2 FROM older.%1")
                         .arg(quoted(table->name), quoted(names)));
    }
    transaction.commit();
  } catch (const SqliteError& error) {
    // The next start tries again.
    return appLog(QStringLiteral("[Database] ") + error.what());
  }
  QFile::remove(older);
}

void verify(const TableDefinition& table, const std::map<int, QVariant>& values, bool forInsert) {
  const QStringList failures = verifyRowValues(table, values, forInsert);
  if (failures.isEmpty()) return;
  QStringList given;
  for (const auto& [column, value] : values) {
    given << table.columns[column].jsonKey() + QLatin1String(": ") + textOf(value);
  }
  throw InvalidRowDataError(
      QStringLiteral("%1(%2)").arg(table.name, given.join(QLatin1String(", "))), failures);
}

}  // namespace

AppDatabase::AppDatabase(std::function<QString()> fileLocation)
    : fileLocation_(std::move(fileLocation)) {}

Sqlite& AppDatabase::sqlite() {
  if (failure_) std::rethrow_exception(failure_);
  if (!sqlite_) open();
  return *sqlite_;
}

void AppDatabase::open() {
  if (file_.isEmpty()) once([this] { file_ = fileLocation_(); });
  QDir().mkpath(QFileInfo(file_).path());
  // What keeps a file from opening may be over soon, so the next statement tries again.
  auto sqlite = std::make_unique<Sqlite>(file_);
  once([&] {
    try {
      sqlite->lookForDamage();
      AppDatabaseBootstrap(*sqlite).run();
    } catch (const DamagedFileError& error) {
      appLog(QStringLiteral("[Database] ") + error.what());
      sqlite.reset();
      replaceDamagedFile(file_);
      sqlite = std::make_unique<Sqlite>(file_);
      AppDatabaseBootstrap(*sqlite).run();
    }
  });
  takeOverOlderFile(file_ + AppDatabaseBootstrap::olderFileEnding, *sqlite);
  sqlite_ = std::move(sqlite);
}

void AppDatabase::once(const std::function<void()>& step) {
  try {
    step();
  } catch (...) {
    failure_ = std::current_exception();
    throw;
  }
}

QString AppDatabase::selectSql(const TableDefinition& table) {
  QStringList names;
  for (const ColumnDefinition& column : table.columns) names << column.name;
  return QStringLiteral("SELECT %1 FROM %2 ").arg(quoted(names), quoted(table.name));
}

void AppDatabase::insertValues(const TableDefinition& table, const Values& values, bool replaces) {
  verify(table, values, true);
  QStringList names, changes;
  QVariantList given;
  for (const auto& [column, value] : values) {
    names << table.columns[column].name;
    changes << QStringLiteral("%1 = excluded.%1").arg(quoted(names.last()));
    given << value;
  }
  const QStringList marks(names.size(), QStringLiteral("?"));
  QString sql = QStringLiteral("INSERT INTO %1 (%2) VALUES (%3)")
                    .arg(quoted(table.name), quoted(names), marks.join(QLatin1String(", ")));
  if (replaces) {
    sql += QStringLiteral(" ON CONFLICT (%1) DO UPDATE SET %2")
               .arg(quoted(table.primaryKey), changes.join(QLatin1String(", ")));
  }
  sqlite().execute(sql, given);
}

int AppDatabase::updateValues(const TableDefinition& table, const Values& values,
                              const QString& rest, const QVariantList& restValues) {
  if (values.empty()) return 0;
  verify(table, values, false);
  QStringList changes;
  QVariantList given;
  for (const auto& [column, value] : values) {
    changes << quoted(table.columns[column].name) + QStringLiteral(" = ?");
    given << value;
  }
  return sqlite().execute(QStringLiteral("UPDATE %1 SET %2 %3")
                              .arg(quoted(table.name), changes.join(QLatin1String(", ")), rest),
                          given + restValues);
}
