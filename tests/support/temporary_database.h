#pragma once

#include <QTemporaryDir>

#include "app_database.h"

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
