#include "vantrel.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTest>
#include <QWindow>

namespace {

class VantrelTest : public testing::Test {
 protected:
  QDir data() const { return QDir(home_.filePath("vantrel")); }

  QByteArray read(const QString& name) const {
    QFile file(data().filePath(name));
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
  }

  void write(const QString& name, const QByteArray& content) const {
    QDir().mkpath(data().path());
    QFile file(data().filePath(name));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(content);
  }

  // As after the first start.
  void agreeToThePolicy() const {
    write("preferences.json", R"({"KQAccountMgr_agreedPolicy": true})");
  }

  QString log() const {
    return QString::fromUtf8(read("logs/" + QDate::currentDate().toString("yyyy-MM-dd") + ".log"));
  }

  int number(const char* query) const {
    sqlite3* database = nullptr;
    sqlite3_open_v2(qPrintable(data().filePath("vantrel_app.db")), &database, SQLITE_OPEN_READONLY,
                    nullptr);
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(database, query, -1, &statement, nullptr);
    const int result =
        sqlite3_step(statement) == SQLITE_ROW ? sqlite3_column_int(statement, 0) : -1;
    sqlite3_finalize(statement);
    sqlite3_close(database);
    return result;
  }

  // Waits until the light gets this command, and answers what came with it. What it got before
  // counts once.
  std::optional<QByteArray> lightGets(const QString& command) {
    std::optional<QByteArray> payload;
    soon([&] {
      QFile packets(home_.filePath("packets"));
      if (!packets.open(QIODevice::ReadOnly) || !packets.seek(packetsRead_)) return false;
      while (!payload && packets.canReadLine()) {
        const QJsonObject packet = QJsonDocument::fromJson(packets.readLine()).object();
        if (packet["direction"] == "toLight" && packet["command"] == command) {
          payload = packet["payload"].toString().toLatin1();
        }
        packetsRead_ = packets.pos();
      }
      return payload.has_value();
    });
    return payload;
  }

  const QTemporaryDir home_;

 private:
  qint64 packetsRead_ = 0;
};

TEST_F(VantrelTest, AsksForConsentBeforeAnythingElse) {
  Vantrel vantrel(home_.path());
  EXPECT_TRUE(vantrel.prints("showing dialog"));
  EXPECT_TRUE(soon([] { return showsSomething(screenPicture()); }));
  EXPECT_EQ(vantrel.end(), 0);

  EXPECT_FALSE(log().contains("before_run_app"));
  EXPECT_FALSE(data().exists("preferences.json"));
}

TEST_F(VantrelTest, OpensItsWindowAndKeepsItsFiles) {
  agreeToThePolicy();
  Vantrel vantrel(home_.path());
  ASSERT_TRUE(vantrel.prints("post_first_frame_services_finished")) << qPrintable(vantrel.output());
  EXPECT_TRUE(soon([] { return showsSomething(screenPicture()); }));
  EXPECT_EQ(vantrel.end(), 0);

  const QRegularExpression line(R"(^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3} \[debugPrint\] )");
  EXPECT_TRUE(line.match(log()).hasMatch());
  EXPECT_TRUE(log().contains("post_first_frame_services_finished")) << "down to the last second";
  EXPECT_EQ(number("PRAGMA user_version"), 8);
  EXPECT_EQ(number("SELECT count(*) FROM sqlite_master WHERE type = 'table'"), 7);
}

TEST_F(VantrelTest, ALightIsFoundObeysAndIsThereAgainTomorrow) {
  const QString light = "vantrel (1A2B)", power = "0009", brightness = "0002";
  const auto switchOff = [&](ScreenReader& screen, const QString& name) {
    lightGets("0031");  // The last of its greetings.
    EXPECT_TRUE(screen.click(name, "check box")) << qPrintable(screen.everything().join('\n'));
    EXPECT_EQ(lightGets(power), "00");
  };
  {
    Vantrel vantrel(home_.path());
    ScreenReader& screen = vantrel.screen();
    EXPECT_TRUE(screen.click("I have read and agree to vantrel Privacy Policy", "check box"));
    EXPECT_TRUE(screen.click("Agree"));
    EXPECT_TRUE(screen.click("Add"));
    EXPECT_TRUE(screen.click("Add light"));
    ASSERT_TRUE(screen.sees(light)) << qPrintable(screen.everything().join('\n'));
    EXPECT_TRUE(screen.click("Done"));

    switchOff(screen, "All lights");
    EXPECT_TRUE(screen.click("All lights", "check box"));
    EXPECT_EQ(lightGets(power).value_or(""), "") << "asks whether it is off";
    EXPECT_EQ(lightGets(power), "01");
    EXPECT_TRUE(screen.click("Brightness", "slider"));
    EXPECT_NEAR(lightGets(brightness).value_or("").toInt(nullptr, 16), 5000, 200) << "of 10000";
    EXPECT_EQ(vantrel.end(), 0);
  }
  Vantrel vantrel(home_.path());
  switchOff(vantrel.screen(), light);
  EXPECT_EQ(vantrel.end(), 0);
}

TEST_F(VantrelTest, ASecondStartBringsTheFirstForward) {
  agreeToThePolicy();
  Vantrel first(home_.path());
  ASSERT_TRUE(first.prints("first_frame_rendered"));

  QWindow other;
  other.setGeometry(0, 0, 1280, 1024);
  other.show();
  ASSERT_TRUE(soon([] { return !showsSomething(screenPicture()); })) << "it covers the first";
  EXPECT_EQ(Vantrel(home_.path()).exitCode(), 0);
  EXPECT_TRUE(soon([] { return showsSomething(screenPicture()); }));
  EXPECT_EQ(first.end(), 0);
}

TEST_F(VantrelTest, SaysThatItCannotStartAndLeavesABrokenDatabaseAlone) {
  agreeToThePolicy();
  write("vantrel_app.db", "These are not the lights that you are looking for.");
  const QByteArray before = read("vantrel_app.db");
  Vantrel vantrel(home_.path());
  EXPECT_TRUE(vantrel.prints("CRITICAL CRASH IN MAIN"));
  EXPECT_TRUE(soon([] { return showsSomething(screenPicture()); }));
  EXPECT_EQ(vantrel.end(), 0);
  EXPECT_EQ(read("vantrel_app.db"), before);
}

TEST_F(VantrelTest, RestsWhileNothingHappens) {
  agreeToThePolicy();
  Vantrel vantrel(home_.path());
  ASSERT_TRUE(vantrel.prints("post_first_frame_services_finished"));
  QTest::qWait(2000);  // What the start set off has come to its end.
  const double before = vantrel.processorTime();
  QTest::qWait(2000);
  EXPECT_LT(vantrel.processorTime() - before, 0.1);
}

}  // namespace
