#pragma once

#include <exception>
#include <functional>
#include <memory>

#include "rows.h"
#include "sqlite.h"

// The file that holds everything the application remembers. It is found, opened and brought up to
// date by the first statement, not before, so that a start without need of it touches no file.
class AppDatabase {
 public:
  // `fileLocation` is asked once, and may still put an older file there.
  explicit AppDatabase(std::function<QString()> fileLocation);

  // Throws SqliteError when the file is damaged or can't be written. It is then left as it is.
  Sqlite& sqlite();

  // `rest` follows the name of the table: "WHERE area_id = ? ORDER BY sort_order".
  template <typename Row>
  QList<Row> select(const QString& rest = {}, const QVariantList& values = {}) {
    const Table<Row>& table = db::tableOf<Row>();
    QList<Row> rows;
    for (const QVariantList& found : sqlite().select(selectSql(table) + rest, values)) {
      rows.append(table.fromValues(found));
    }
    return rows;
  }

  template <typename Row>
  void insert(const Row& row) {
    const Table<Row>& table = db::tableOf<Row>();
    sqlite().execute(insertSql(table), table.toValues(row));
  }

  // Inserts the row, or gives its values to the one that has its key already.
  template <typename Row>
  void upsert(const Row& row) {
    const Table<Row>& table = db::tableOf<Row>();
    sqlite().execute(insertSql(table) + onConflictSql(table), table.toValues(row));
  }

 private:
  static QString selectSql(const TableDefinition& table);
  static QString insertSql(const TableDefinition& table);
  static QString onConflictSql(const TableDefinition& table);
  void open();
  // Keeps a failure: nobody repairs the file while the program runs.
  void once(const std::function<void()>& step);

  std::function<QString()> fileLocation_;
  QString file_;
  std::unique_ptr<Sqlite> sqlite_;
  std::exception_ptr failure_;
};
