#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QProcess>
#include <QThread>

#include "area_dao.h"
#include "devices_dao.h"
#include "temporary_database.h"

namespace {

constexpr int lights = 40;

// The lights go round in a ring, whichever comes first.
void expectWholeOrder(const QList<db::Device>& rows) {
  ASSERT_EQ(rows.size(), lights);
  for (int i = 0; i < lights; ++i) {
    ASSERT_EQ(rows[i].sortOrder, i + 1);
    ASSERT_EQ(rows[i].id.toInt(), (rows[0].id.toInt() + i) % lights);
  }
}

// Half of the lights move from room to room together.
void expectFriendsTogether(const AreaDao& areas) {
  QList<qsizetype> members;
  for (const db::Area& area : areas.listAreas()) members << areas.listAreaDevices(area.id).size();
  std::sort(members.begin(), members.end());
  if (members.isEmpty()) return;
  EXPECT_EQ(members.takeLast(), lights / 2);
  EXPECT_EQ(members.value(0), 0);
}

void expectWholeNames(const QList<db::Device>& rows) {
  for (const db::Device& row : rows) {
    if (row.name.isEmpty()) continue;
    EXPECT_EQ(row.name.count(row.name.front()), 2000);
  }
}

TEST(SuddenEnd, LeavesTheOldStateOrTheNewOne) {
  TemporaryDatabase database;
  SteppedClock clock;
  DevicesDao devices(*database, clock);
  for (int i = 0; i < lights; ++i) {
    devices.upsertRecord({.id = QString::number(i), .name = "", .sortOrder = i + 1});
  }
  QSet<QString> firstLights;
  for (int kill = 0; kill < 12; ++kill) {
    QProcess user;
    user.start(QCoreApplication::applicationDirPath() + "/restless_user", {database.file()});
    while (!user.readAllStandardOutput().contains("busy")) {
      ASSERT_TRUE(user.waitForReadyRead())
          << qPrintable(user.errorString()) << ", code " << user.exitCode() << ": "
          << user.readAllStandardError().constData();
    }
    QThread::usleep(1000 + 1700 * kill);
    user.kill();
    ASSERT_TRUE(user.waitForFinished());
    ASSERT_EQ(user.exitStatus(), QProcess::CrashExit);

    database.reopen();
    const QList<db::Device> rows = DevicesDao(*database, clock).selectAllOrdered();
    expectWholeOrder(rows);
    expectFriendsTogether(AreaDao(*database, clock));
    expectWholeNames(rows);
    firstLights << rows[0].id;
  }
  EXPECT_GT(firstLights.size(), 3) << "it did nothing";
}

}  // namespace
