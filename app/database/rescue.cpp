#include "rescue.h"

#include <QFile>
#include <algorithm>

#include "app_database_bootstrap.h"
#include "log.h"
#include "sqlite.h"

namespace {

// SQLite keeps the newest changes in a file beside the database.
const QString journalEnding = QStringLiteral("-wal");

void copyReadableRows(const TableDefinition& table, Sqlite& damaged, Sqlite& whole) {
  // A file of an earlier version lacks some columns.
  const QList<QVariantList> known =
      damaged.select(QStringLiteral("SELECT name FROM pragma_table_info(?)"), {table.name});
  QStringList names;
  for (const ColumnDefinition& column : table.columns) {
    if (known.contains(QVariantList{column.name})) names << column.name;
  }
  if (names.isEmpty()) return;
  const QString nextRow =
      QStringLiteral("SELECT rowid, %1 FROM %2 WHERE rowid >= ? ORDER BY rowid LIMIT 1")
          .arg(quoted(names), quoted(table.name));
  const QStringList marks(names.size(), QStringLiteral("?"));
  const QString insert = QStringLiteral("INSERT OR IGNORE INTO %1 (%2) VALUES (%3)")
                             .arg(quoted(table.name), quoted(names), marks.join(u','));
  // One by one: the numbers of rows that are lost fail, and those behind them follow.
  int failures = 0;
  for (qint64 number = 0; failures < 10'000; ++number) {
    ++failures;
    try {
      const QList<QVariantList> found = damaged.select(nextRow, {number});
      if (found.isEmpty()) return;
      number = std::max(number, found[0][0].toLongLong());  // A damaged page may lead back.
      if (whole.execute(insert, found[0].mid(1)) > 0) failures = 0;
    } catch (const DamagedFileError&) {
    }
  }
}

void copyReadableRows(const QString& file, Sqlite& whole) {
  Sqlite damaged(file);
  // Without this, nothing is read of a file that was cut off.
  damaged.execute(QStringLiteral("PRAGMA writable_schema = ON;"));
  whole.execute(QStringLiteral("PRAGMA foreign_keys = OFF;"));
  Transaction transaction(whole);
  for (const TableDefinition* table : db::allTables()) copyReadableRows(*table, damaged, whole);
  whole.execute(QStringLiteral(
      "UPDATE devices SET area_id = NULL WHERE area_id NOT IN (SELECT id FROM areas)"));
  whole.execute(
      QStringLiteral("DELETE FROM scene_colors WHERE scene_id NOT IN (SELECT id FROM scenes)"));
  transaction.commit();
}

// An earlier one stays.
QString nameForBroken(const QString& file) {
  QString name = file + QStringLiteral(".broken");
  for (int i = 2; QFile::exists(name); ++i) name = file + QStringLiteral(".broken%1").arg(i);
  return name;
}

void renameFile(const QString& from, const QString& to) {
  QFile file(from);
  if (!file.rename(to)) throw SqliteError((from + ": " + file.errorString()).toStdString());
}

}  // namespace

void replaceDamagedFile(const QString& file) {
  const QString whole = file + QStringLiteral(".whole");
  for (const QString& ending : {QString(), journalEnding}) QFile::remove(whole + ending);
  {
    Sqlite sqlite(whole);
    AppDatabaseBootstrap(sqlite).run();
    try {
      copyReadableRows(file, sqlite);
    } catch (const DamagedFileError&) {
      appLog(QStringLiteral("[Database] Nothing in it can be read"));
    }
  }
  const QString broken = nameForBroken(file);
  // First of all: the new database must never meet it.
  if (QFile::exists(file + journalEnding)) renameFile(file + journalEnding, broken + journalEnding);
  renameFile(file, broken);
  renameFile(whole, file);
  appLog(QStringLiteral("[Database] The damaged file is kept as ") + broken);
}
