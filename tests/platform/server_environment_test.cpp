#include "server_environment.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

using namespace std::chrono_literals;

namespace {

class ServerEnvironmentTest : public testing::Test {
 protected:
  // How many of the taps changed the server.
  int tap(int count, Clock::Milliseconds pause) {
    int changes = 0;
    for (int i = 0; i < count; ++i) {
      if (environment_.tap()) ++changes;
      clock_.advance(pause);
    }
    return changes;
  }

  QTemporaryDir folder_;
  SteppedClock clock_;
  Preferences preferences_{folder_.filePath("preferences.json")};
  ServerEnvironment environment_{preferences_, clock_};
};

TEST_F(ServerEnvironmentTest, TenQuickTapsChangeTheServer) {
  EXPECT_EQ(tap(9, 400ms), 0);
  EXPECT_EQ(environment_.tap(), QString("已切换到测试环境"));
  EXPECT_TRUE(environment_.isTest());
  EXPECT_EQ(environment_.environmentVersion(), 1);

  Preferences nextRun(folder_.filePath("preferences.json"));
  ServerEnvironment remembered(nextRun, clock_);
  remembered.load();
  EXPECT_TRUE(remembered.isTest());
}

TEST_F(ServerEnvironmentTest, TwentyQuickTapsEndWhereTheyBegan) {
  EXPECT_EQ(tap(20, 400ms), 2);
  EXPECT_FALSE(environment_.isTest());
}

TEST_F(ServerEnvironmentTest, AfterAPauseTheCountBeginsAnew) {
  tap(5, 400ms);
  clock_.advance(200ms);
  EXPECT_EQ(tap(9, 400ms), 0);
  EXPECT_EQ(tap(1, 400ms), 1);
}

TEST(Preferences, AHalfWrittenFileIsKeptAside) {
  const QTemporaryDir folder;
  const QString path = folder.filePath("preferences.json");
  const QByteArray half = R"({"KQAccountMgr_agreedPolicy": tr)";
  QFile file(path);
  ASSERT_TRUE(file.open(QIODevice::WriteOnly));
  file.write(half);
  file.close();

  Preferences preferences(path);
  EXPECT_FALSE(preferences.boolean("KQAccountMgr_agreedPolicy"));
  EXPECT_TRUE(preferences.set("KQAccountMgr_agreedPolicy", true));
  EXPECT_TRUE(Preferences(path).boolean("KQAccountMgr_agreedPolicy"));

  bool kept = false;
  for (const QFileInfo& info : QDir(folder.path()).entryInfoList(QDir::Files)) {
    QFile other(info.filePath());
    kept = kept || (other.open(QIODevice::ReadOnly) && other.readAll() == half);
  }
  EXPECT_TRUE(kept);
}

TEST(Preferences, AValueThatCouldNotBeSavedIsSavedNextTime) {
  const QTemporaryDir home;
  Preferences preferences(home.filePath("later/preferences.json"));
  EXPECT_FALSE(preferences.set("volume", 7));
  EXPECT_EQ(preferences.integer("volume"), 7);
  QDir(home.path()).mkdir("later");
  EXPECT_TRUE(preferences.set("volume", 7));
  EXPECT_EQ(Preferences(home.filePath("later/preferences.json")).integer("volume"), 7);
}

}  // namespace
