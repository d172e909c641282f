/*
 * Wraps one SQLite connection: execute() and select() both go through run(), which takes a
 * statement from the cache, binds the values, steps through the rows and resets it. Error codes
 * that run(), prepared() and the constructor pass to fail() become exceptions, with damage told
 * apart from the rest. Transaction builds on execute() with savepoints, which, unlike BEGIN, can
 * be nested.
 */
#include "sqlite.h"

#include <sqlite3.h>

#include <QScopeGuard>

namespace {

void bind(sqlite3_stmt* statement, int position, const QVariant& value) {
  switch (value.typeId()) {
    case QMetaType::UnknownType:
      sqlite3_bind_null(statement, position);
      break;
    case QMetaType::Bool:
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::LongLong:
      sqlite3_bind_int64(statement, position, value.toLongLong());
      break;
    case QMetaType::Double:
      sqlite3_bind_double(statement, position, value.toDouble());
      break;
    default: {
      const QByteArray text = value.toString().toUtf8();
      // SQLITE_TRANSIENT makes SQLite copy the bytes, since text is gone before the statement
      // runs.
      sqlite3_bind_text(statement, position, text.constData(), int(text.size()), SQLITE_TRANSIENT);
    }
  }
}

QVariant read(sqlite3_stmt* statement, int column) {
  switch (sqlite3_column_type(statement, column)) {
    case SQLITE_NULL:
      return {};
    case SQLITE_INTEGER:
      return qint64(sqlite3_column_int64(statement, column));
    case SQLITE_FLOAT:
      return sqlite3_column_double(statement, column);
    default: {
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
      return QString::fromUtf8(text, sqlite3_column_bytes(statement, column));
    }
  }
}

}  // namespace

Sqlite::Sqlite(const QString& file) : path_(file.toStdString()) {
  const auto open = [&] {
    return sqlite3_open_v2(path_.c_str(), &file_, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE,
                           nullptr);
  };
  const auto ask = [this](const char* sql) {
    return sqlite3_exec(file_, sql, nullptr, nullptr, nullptr);
  };
  int code = open();
  // The destructor doesn't run when a constructor throws, so this closes the file instead. It
  // looks at file_ only then, and so closes the second handle after a reopening.
  auto close = qScopeGuard([this] { sqlite3_close_v2(file_); });
  // So that others could read along, SQLite needs some room beside the file. Where the disk is
  // full, it must do without them.
  if (code == SQLITE_OK && ask("PRAGMA user_version;") == SQLITE_IOERR) {
    sqlite3_close_v2(file_);
    code = open();
    ask("PRAGMA locking_mode = EXCLUSIVE;");
  }
  if (code != SQLITE_OK) fail(code);
  // A file that can't be written opens all the same, and would fail at the first change.
  if (sqlite3_db_readonly(file_, "main") == 1) fail(SQLITE_READONLY);
  sqlite3_busy_timeout(file_, 1000);
  close.dismiss();
}

Sqlite::~Sqlite() {
  for (sqlite3_stmt* statement : statements_) sqlite3_finalize(statement);
  sqlite3_close_v2(file_);
}

int Sqlite::execute(const QString& sql, const QVariantList& values) {
  // The difference of totals is 0 for a statement that changes nothing, where sqlite3_changes()
  // would still give the count of an earlier one.
  const int before = sqlite3_total_changes(file_);
  run(sql, values, [](sqlite3_stmt*) {});
  return sqlite3_total_changes(file_) - before;
}

QList<QVariantList> Sqlite::select(const QString& sql, const QVariantList& values) {
  QList<QVariantList> rows;
  run(sql, values, [&rows](sqlite3_stmt* statement) {
    QVariantList row;
    for (int i = 0; i < sqlite3_column_count(statement); ++i) row.append(read(statement, i));
    rows.append(row);
  });
  return rows;
}

void Sqlite::lookForDamage() {
  // Damage can also make the query itself fail; then fail() throws the same DamagedFileError.
  const QString found = select(QStringLiteral("PRAGMA quick_check(1);"))[0][0].toString();
  if (found != QLatin1String("ok")) throw DamagedFileError(path_ + ": " + found.toStdString());
}

template <typename OnRow>
void Sqlite::run(const QString& sql, const QVariantList& values, OnRow onRow) {
  sqlite3_stmt* statement = prepared(sql);
  // Runs after an exception too. A statement left unreset could keep its locks, and old bindings
  // would live on in the cache.
  const auto reset = qScopeGuard([statement] {
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
  });
  Q_ASSERT(values.size() == sqlite3_bind_parameter_count(statement));
  // SQLite counts parameters from 1.
  for (int i = 0; i < values.size(); ++i) bind(statement, i + 1, values[i]);
  int code;
  while ((code = sqlite3_step(statement)) == SQLITE_ROW) onRow(statement);
  if (code != SQLITE_DONE) fail(code);
}

sqlite3_stmt* Sqlite::prepared(const QString& sql) {
  if (sqlite3_stmt* known = statements_.value(sql)) return known;
  sqlite3_stmt* statement = nullptr;
  const QByteArray text = sql.toUtf8();
  const int code = sqlite3_prepare_v3(file_, text.constData(), int(text.size()),
                                      SQLITE_PREPARE_PERSISTENT, &statement, nullptr);
  if (code != SQLITE_OK) fail(code);
  // Only a statement that compiled is kept; the destructor finalizes it.
  return *statements_.insert(sql, statement);
}

void Sqlite::fail(int code) const {
  // sqlite3_errmsg() tells of the connection's latest error. For a code that didn't come from
  // there, such as the constructor's SQLITE_READONLY, the general text is taken.
  const bool isLast = file_ && sqlite3_errcode(file_) == code;
  const std::string text = path_ + ": " + (isLast ? sqlite3_errmsg(file_) : sqlite3_errstr(code));
  if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB) throw DamagedFileError(text);
  throw SqliteError(text);
}

Transaction::Transaction(Sqlite& sqlite) : sqlite_(sqlite) {
  sqlite_.execute(QStringLiteral("SAVEPOINT step"));
}

Transaction::~Transaction() {
  if (!open_) return;
  try {
    // ROLLBACK TO undoes the changes but leaves the savepoint open, hence the RELEASE. With nested
    // ones of the same name, SQLite takes the innermost.
    sqlite_.execute(QStringLiteral("ROLLBACK TO step"));
    sqlite_.execute(QStringLiteral("RELEASE step"));
  } catch (const SqliteError&) {
    // SQLite has already undone everything, as it does when the disk is full.
  }
}

void Transaction::commit() {
  sqlite_.execute(QStringLiteral("RELEASE step"));
  // Comes after the RELEASE: if that throws, the destructor still rolls back.
  open_ = false;
}
