#include "preferences.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>

TEST(Preferences, AFileThatAnotherProgramHoldsLosesNothing) {
  const QTemporaryDir folder;
  const QString path = folder.filePath("preferences.json");
  const QString held = folder.filePath("held");
  {
    Preferences before(path);
    before.set("consent", true);
    before.set("palette", QStringList{"red", "blue"});
    before.set("note", "old");
  }
  // Even an administrator can't read a folder as a file.
  ASSERT_TRUE(QFile::rename(path, held) && QDir().mkdir(path));
  Preferences preferences(path);
  EXPECT_FALSE(preferences.boolean("consent"));
  EXPECT_FALSE(preferences.remove("note"));
  EXPECT_FALSE(preferences.set("language", "de"));
  EXPECT_EQ(preferences.text("language"), "de") << "in this run it holds";

  ASSERT_TRUE(QDir().rmdir(path) && QFile::rename(held, path));
  EXPECT_TRUE(preferences.boolean("consent")) << "known as soon as it can be read";
  const Preferences next(path);
  EXPECT_EQ(next.keys(), QStringList({"consent", "language", "palette"}));
  EXPECT_EQ(next.texts("palette"), QStringList({"red", "blue"}));
}

TEST(Preferences, WhatCouldNotBeWrittenIsWrittenAtTheEnd) {
  const QTemporaryDir folder;
  const QString path = folder.filePath("preferences.json");
  const QString held = folder.filePath("held");
  {
    Preferences preferences(path);
    preferences.set("sensitivity", 1);
    ASSERT_TRUE(QFile::rename(path, held) && QDir().mkdir(path));
    EXPECT_FALSE(preferences.set("sensitivity", 3));
    ASSERT_TRUE(QDir().rmdir(path) && QFile::rename(held, path));
  }
  EXPECT_EQ(Preferences(path).integer("sensitivity"), 3);
}
