#pragma once

#include <QHash>
#include <QString>
#include <QVariant>
#include <stdexcept>

struct sqlite3;
struct sqlite3_stmt;

// What SQLite complained about, in its own words, after the path of the file.
struct SqliteError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Unlike a full disk or a file that is locked, this doesn't pass.
struct DamagedFileError : SqliteError {
  using SqliteError::SqliteError;
};

// One open SQLite file. Values never become part of a statement's text: they stand for its question
// marks, in order. An invalid QVariant is NULL.
//   sqlite.execute("UPDATE devices SET name = ? WHERE id = ?", {name, id});
class Sqlite {
 public:
  // Creates the file when it is missing.
  explicit Sqlite(const QString& file);
  Sqlite(const Sqlite&) = delete;
  Sqlite& operator=(const Sqlite&) = delete;
  ~Sqlite();

  // Returns the number of changed rows.
  int execute(const QString& sql, const QVariantList& values = {});
  QList<QVariantList> select(const QString& sql, const QVariantList& values = {});

  // Reads the whole file, and throws DamagedFileError when it is one.
  void lookForDamage();

 private:
  // Runs a statement to its end and makes it ready for the next time.
  template <typename OnRow>
  void run(const QString& sql, const QVariantList& values, OnRow onRow);
  sqlite3_stmt* prepared(const QString& sql);
  [[noreturn]] void fail(int code) const;

  const std::string path_;
  sqlite3* file_ = nullptr;
  QHash<QString, sqlite3_stmt*> statements_;
};

// All or nothing: what is done while it lives is undone unless it is committed. One inside another
// is part of the outer one.
class Transaction {
 public:
  explicit Transaction(Sqlite& sqlite);
  Transaction(const Transaction&) = delete;
  Transaction& operator=(const Transaction&) = delete;
  ~Transaction();

  void commit();

 private:
  Sqlite& sqlite_;
  bool open_ = true;
};
