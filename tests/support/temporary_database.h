#pragma once

#include <QTemporaryDir>
#include <ostream>

#include "app_database.h"

namespace db {

// What a failed comparison of rows shows.
template <typename Row>
requires std::is_aggregate_v<Row>
void PrintTo(const Row& row, std::ostream* out) {
  *out << tableOf<Row>().toText(row).toStdString();
}

}  // namespace db

// An empty database in a folder of its own.
class TemporaryDatabase {
 public:
  AppDatabase& operator*() { return *database_; }
  AppDatabase* operator->() { return database_.get(); }
  QString file() const { return folder_.filePath(QStringLiteral("vantrel_app.db")); }

  // As after the next start of the program.
  void reopen() { database_ = open(); }

 private:
  std::unique_ptr<AppDatabase> open() {
    return std::make_unique<AppDatabase>([this] { return file(); });
  }

  QTemporaryDir folder_;
  std::unique_ptr<AppDatabase> database_ = open();
};
