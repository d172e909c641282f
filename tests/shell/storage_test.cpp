/*
 * Checks where Storage keeps its files and how it takes over the database that an older version
 * left in the documents folder. Asking for databasePath() sets off the takeover, so a test puts
 * the old file in place, asks for the path and reads what lies there. Each test has its own
 * temporary folders.
 */
#include "storage.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>

#include "app_database.h"

namespace {

class StorageTest : public testing::Test {
 protected:
  static void write(const QString& path, const QByteArray& content) {
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(content);
  }
  static QByteArray read(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
  }

  QTemporaryDir home_;
  QTemporaryDir documents_;
  // Must stay below the two folders: members are set up in the order of their declaration, and
  // this one needs both paths.
  Storage storage_{home_.filePath("vantrel"), documents_.path()};
};

TEST_F(StorageTest, TakesOverAnOlderVersionsDatabaseOnce) {
  write(documents_.filePath("vantrel_app.db"), "old lights");
  EXPECT_EQ(read(storage_.databasePath()), "old lights");

  // The old file is still there, but a database that exists already must not be overwritten by it.
  write(storage_.databasePath(), "new lights");
  EXPECT_EQ(read(storage_.databasePath()), "new lights");
  EXPECT_EQ(read(documents_.filePath("vantrel_app.db")), "old lights");
}

TEST_F(StorageTest, WhatCouldNotBeReadIsTakenOverAtTheNextStart) {
  {
    // The block closes this database before its file is moved away below.
    AppDatabase older([this] { return documents_.filePath("vantrel_app.db"); });
    for (const char* id : {"old", "both"}) older.insert(db::Device{.id = id, .name = "old"});
    older.insert(db::Scene{.id = 100, .name = "Dusk"});
  }
  const auto lights = [this] {
    // A new AppDatabase for each call plays the part of another start of the program.
    AppDatabase database([this] { return storage_.databasePath(); });
    QStringList found;
    for (const db::Device& light : database.select<db::Device>("ORDER BY id")) {
      found << light.id + ' ' + light.name;
    }
    return found;
  };
  // Somebody else holds the file: a folder can't be copied either.
  const QString file = documents_.filePath("vantrel_app.db");
  ASSERT_TRUE(QFile::rename(file, file + "-away"));
  ASSERT_TRUE(QDir().mkpath(file));
  EXPECT_EQ(lights(), QStringList());
  AppDatabase(([this] {
    return storage_.databasePath();
  })).insert(db::Device{.id = "both", .name = "new"});
  ASSERT_TRUE(QDir().rmdir(file));
  ASSERT_TRUE(QFile::rename(file + "-away", file));
  // The late takeover merges: “both” keeps its newer name and only the missing “old” is added.
  EXPECT_EQ(lights(), QStringList({"both new", "old old"}));

  // The old file still holds both lights, so an empty table must not set off another takeover.
  AppDatabase([this] { return storage_.databasePath(); }).sqlite().execute("DELETE FROM devices");
  EXPECT_EQ(lights(), QStringList()) << "removed is removed";
}

TEST_F(StorageTest, ACopyCutShortIsMadeAgain) {
  write(documents_.filePath("vantrel_app.db"), "old lights");
  // A leftover under the name of an unfinished copy must neither pass for the database nor block a
  // new copy.
  write(storage_.dataFolder().filePath("vantrel_app.db.copying"), "old li");
  EXPECT_EQ(read(storage_.databasePath()), "old lights");
}

TEST_F(StorageTest, SaysWhenThereIsNoPlaceForItsFiles) {
  write(home_.filePath("vantrel"), "a file where the folder should be");
  EXPECT_THROW(storage_.dataFolder(), std::runtime_error);
  storage_.migrateLegacyFiles({"notes.json"});  // Never fails.
  EXPECT_THROW(Storage("", documents_.path()).dataFolder(), std::runtime_error);
}

TEST_F(StorageTest, TakesNothingFromTheFolderItWasStartedIn) {
  const QString before = QDir::currentPath();
  QDir::setCurrent(documents_.path());
  write("vantrel_app.db", "somebody else's lights");
  EXPECT_FALSE(QFile::exists(Storage(home_.path(), "").databasePath()));
  // The current folder belongs to the whole process, so later tests would inherit the change.
  QDir::setCurrent(before);
}

}  // namespace
