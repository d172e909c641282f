#include "app_database.h"

#include <QDir>
#include <QFileInfo>

#include "app_database_bootstrap.h"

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
  once([&sqlite] { AppDatabaseBootstrap(*sqlite).run(); });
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

QString AppDatabase::insertSql(const TableDefinition& table) {
  QStringList names;
  for (const ColumnDefinition& column : table.columns) names << column.name;
  const QStringList marks(names.size(), QStringLiteral("?"));
  return QStringLiteral("INSERT INTO %1 (%2) VALUES (%3)")
      .arg(quoted(table.name), quoted(names), marks.join(QLatin1String(", ")));
}

QString AppDatabase::onConflictSql(const TableDefinition& table, const QStringList& updated) {
  QStringList changes;
  for (const ColumnDefinition& column : table.columns) {
    const bool wanted =
        updated.isEmpty() ? !table.primaryKey.contains(column.name) : updated.contains(column.name);
    if (wanted) changes << QStringLiteral("%1 = excluded.%1").arg(quoted(column.name));
  }
  return QStringLiteral(" ON CONFLICT (%1) DO UPDATE SET %2")
      .arg(quoted(table.primaryKey), changes.join(QLatin1String(", ")));
}
