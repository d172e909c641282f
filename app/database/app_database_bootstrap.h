#pragma once

#include "rows.h"

class Sqlite;

// Makes an opened file one that the application can work with: creates the tables in a new file and
// adds what a file of an earlier version lacks. A start that is cut off leaves the file as it was.
class AppDatabaseBootstrap {
 public:
  static constexpr int schemaVersion = 8;
  // A file with this ending beside the database is an older version's that was found too late. Its
  // rows are taken over, and it goes.
  inline static const QString olderFileEnding = QStringLiteral(".older");

  explicit AppDatabaseBootstrap(Sqlite& sqlite) : sqlite_(sqlite) {}

  void run();

 private:
  void createAllTables();
  void upgradeSchema(int fromVersion);
  void addColumnsIfMissing(const TableDefinition& table, const QStringList& names);

  Sqlite& sqlite_;
};
