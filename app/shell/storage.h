#pragma once

#include <QDir>
#include <QStringList>

// Where the program keeps its files. Tests hand in folders of their own.
class Storage {
 public:
  // The user's own folders.
  Storage();
  Storage(QString data, QString documents)
      : data_(std::move(data)), documents_(std::move(documents)) {}

  // Made when it is missing; throws std::runtime_error when that fails.
  QDir dataFolder() const;

  // Virus scanners and backups hold a file for a moment, and Windows then lets nobody else open it.
  bool isHeldByAnother() const;

  // Older versions kept their files in the user's documents. Copies what the data folder lacks;
  // never fails.
  void migrateLegacyFiles(const QStringList& names) const;

  // The database's file, with an older version's copied to its place first.
  QString databasePath() const;

 private:
  QDir documentsFolder() const;

  // Empty when the system names none.
  QString data_;
  QString documents_;
};
