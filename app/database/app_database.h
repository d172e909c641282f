#pragma once

#include <exception>
#include <functional>
#include <memory>

#include "companion.h"
#include "sqlite.h"

// The file that holds everything the application remembers. It is found, opened and brought up to
// date by the first statement, not before, so that a start without need of it touches no file.
class AppDatabase {
 public:
  // `fileLocation` is asked once, and may still put an older file there.
  explicit AppDatabase(std::function<QString()> fileLocation);

  // Throws SqliteError when the file can't be opened or written. A damaged one is kept aside, and
  // all that can still be read of it goes into a new one.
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

  // These throw InvalidRowDataError when a column is missing that has no default.
  template <typename Row>
  void insert(const Companion<Row>& row) {
    insertValues(db::tableOf<Row>(), row.values(), false);
  }
  template <typename Row>
  void insert(const Row& row) {
    insert(Companion<Row>(row));
  }

  // Inserts the row, or gives its values to the one that has its key already.
  template <typename Row>
  void upsert(const Row& row) {
    insertValues(db::tableOf<Row>(), Companion<Row>(row).values(), true);
  }

  // Returns the number of changed rows. `rest` says which: "WHERE id = ?".
  template <typename Row>
  int update(const Companion<Row>& changes, const QString& rest, const QVariantList& values) {
    return updateValues(db::tableOf<Row>(), changes.values(), rest, values);
  }

 private:
  static QString selectSql(const TableDefinition& table);
  using Values = std::map<int, QVariant>;
  void insertValues(const TableDefinition& table, const Values& values, bool replaces);
  int updateValues(const TableDefinition& table, const Values& values, const QString& rest,
                   const QVariantList& restValues);
  void open();
  // Keeps a failure: nobody repairs the file while the program runs.
  void once(const std::function<void()>& step);

  std::function<QString()> fileLocation_;
  QString file_;
  std::unique_ptr<Sqlite> sqlite_;
  std::exception_ptr failure_;
};
