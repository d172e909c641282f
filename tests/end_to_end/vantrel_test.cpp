/*
 * Starts the whole program on the screen and judges it from outside: by its output, its picture,
 * the names that a screen reader finds, its files and database, and the record of packets to and
 * from the light. Each test has a temporary home, and all starts within one test share it, so a
 * later start finds what an earlier one has saved. Clicks wait for their target by themselves.
 * Expectations about packets move one common reading position forward, so they must stand in the
 * order in which the packets come.
 */
#include "vantrel.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <QJsonDocument>
#include <QJsonObject>
#include <QRasterWindow>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTest>

#include "filled_window.h"
#include "sound_server.h"

namespace {

class VantrelTest : public testing::Test {
 protected:
  // The program makes this folder below the XDG_DATA_HOME that it is given; the record of packets
  // lies beside it, not in it.
  QDir data() const { return QDir(home_.filePath("vantrel")); }

  // A missing file reads as an empty one.
  QByteArray read(const QString& name) const {
    QFile file(data().filePath(name));
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
  }

  void write(const QString& name, const QByteArray& content) const {
    // Makes the folder too, so that a test can lay out files before the first start.
    QDir().mkpath(data().path());
    QFile file(data().filePath(name));
    // Leaves only this function when it fails; the test itself goes on.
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

  // The first value that the database answers; null for none.
  QString text(const char* query) const {
    sqlite3* database = nullptr;
    // Read-only, so that a question never creates the database. If it can't be opened there is no
    // statement either, the step below yields no row, and the result stays null.
    sqlite3_open_v2(qPrintable(data().filePath("vantrel_app.db")), &database, SQLITE_OPEN_READONLY,
                    nullptr);
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(database, query, -1, &statement, nullptr);
    QString result;
    if (sqlite3_step(statement) == SQLITE_ROW) {
      // The characters belong to the statement, so they are copied before it is finalized.
      result = reinterpret_cast<const char*>(sqlite3_column_text(statement, 0));
    }
    sqlite3_finalize(statement);
    sqlite3_close(database);
    return result;
  }
  int number(const char* query) const {
    const QString result = text(query);
    // -1 tells "no answer" apart from a count of 0.
    return result.isNull() ? -1 : result.toInt();
  }

  // The tables must be there already, so the tests let the program start once before they call
  // this.
  void change(const char* statement) const {
    sqlite3* database = nullptr;
    sqlite3_open(qPrintable(data().filePath("vantrel_app.db")), &database);
    EXPECT_EQ(sqlite3_exec(database, statement, nullptr, nullptr, nullptr), SQLITE_OK)
        << sqlite3_errmsg(database);
    sqlite3_close(database);
  }

  // Waits until the light gets a packet that begins so: its command, a space, what comes with it;
  // ".*" stands for any bytes up to the last ones. What the light has got before counts once.
  bool lightGets(const QString& packet) { return travels("toLight", packet); }
  // Shares its reading position with lightGets(): while one of them looks for its packet, it also
  // passes over those of the other direction.
  bool lightSays(const QString& packet) { return travels("fromLight", packet); }

  const QTemporaryDir home_;

 private:
  bool travels(const QString& direction, const QString& packet) {
    // The packet is a pattern. "0009 00" fits whatever begins so, while "000e a51e.*01" must also
    // end with 01, because ".*" brings the "$" with it.
    const QRegularExpression wanted("^" + packet + (packet.contains(".*") ? "$" : ""));
    return soon([&] {
      QFile packets(home_.filePath("packets"));
      // Opened anew on each try. As long as the program has not made the file, this counts as "not
      // yet".
      if (!packets.open(QIODevice::ReadOnly) || !packets.seek(packetsRead_)) return false;
      // A line without its end is still being written. It is not counted as read, so the next try
      // gets it whole.
      for (QByteArray line; (line = packets.readLine()).endsWith('\n');) {
        // Moves on before the comparison, so that the same packet can't meet two expectations.
        packetsRead_ += line.size();
        const QJsonObject each = QJsonDocument::fromJson(line).object();
        const QString text = each["command"].toString() + ' ' + each["payload"].toString();
        if (each["direction"] == direction && wanted.match(text).hasMatch()) return true;
      }
      return false;
    });
  }

  // Kept from one start of the program to the next, so that packets of an earlier start don't
  // stand in for those of a later one.
  qint64 packetsRead_ = 0;
};

TEST_F(VantrelTest, AsksForConsentBeforeAnythingElse) {
  Vantrel vantrel(home_.path());
  EXPECT_TRUE(vantrel.prints("showing dialog"));
  EXPECT_TRUE(soon([] { return showsSomething(screenPicture()); }));
  EXPECT_EQ(vantrel.end(), 0);

  // Logging out while the question is open is no consent: the start went no further, and nothing
  // was stored.
  EXPECT_FALSE(log().contains("before_run_app"));
  EXPECT_FALSE(data().exists("preferences.json"));
}

TEST_F(VantrelTest, OpensItsWindowAndKeepsItsFiles) {
  agreeToThePolicy();
  Vantrel vantrel(home_.path());
  ASSERT_TRUE(vantrel.prints("post_first_frame_services_finished")) << qPrintable(vantrel.output());
  EXPECT_TRUE(soon([] { return showsSomething(screenPicture()); }));
  EXPECT_EQ(vantrel.end(), 0);

  // Without the multiline option "^" fits only the very beginning, so this looks at the first line
  // of the log.
  const QRegularExpression line(R"(^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3} \[debugPrint\] )");
  EXPECT_TRUE(line.match(log()).hasMatch());
  // Read after the end of the program, so it shows that the late lines have reached the file as
  // well.
  EXPECT_TRUE(log().contains("post_first_frame_services_finished")) << "down to the last second";
  EXPECT_EQ(number("PRAGMA user_version"), 8);
  EXPECT_EQ(
      number(
          "SELECT count(*) FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'"),
      7);
}

TEST_F(VantrelTest, TellsTheSupportHowTheStartWent) {
  agreeToThePolicy();
  Vantrel vantrel(home_.path());
  ASSERT_TRUE(vantrel.prints("post_first_frame_services_finished")) << qPrintable(vantrel.output());
  QStringList steps;
  // Takes the word behind each time: "[AppLaunch] ⏱️ [+5ms, total 20ms] qt_ready" gives
  // "qt_ready". Joined to one text, the steps fail the comparison when one is missing, doubled or
  // out of order.
  QRegularExpressionMatchIterator found =
      QRegularExpression(R"(\[AppLaunch\] ⏱️ \[\+\d+ms, total \d+ms\] (\w+))")
          .globalMatch(vantrel.output());
  while (found.hasNext()) steps << found.next().captured(1);
  EXPECT_EQ(steps.join(' ').toStdString(),
            "qt_ready log_utils_initialized flags_utils_ready translations_ready "
            "database_bootstrap_ready core_foundation_initialized device_manager_ready "
            "area_manager_ready scene_manager_ready device_and_scene_initialized before_run_app "
            "run_app_called my_app_build main_tab_init_state home_page_init_state main_tab_build "
            "home_page_build first_frame_rendered ble_reconnect_triggered "
            "post_first_frame_services_start post_first_frame_services_finished");
  EXPECT_TRUE(vantrel.output().contains("[AppLaunch] 🏁 TIME TO FIRST FRAME (TTFF): "));
}

TEST_F(VantrelTest, TheFirstFrameHasASwitchThatWorks) {
  agreeToThePolicy();
  // This Vantrel is a temporary and is killed at the end of the check, so the program no longer
  // runs when the database is changed below.
  EXPECT_TRUE(Vantrel(home_.path()).prints("first_frame_rendered")) << "and made its database";
  change(R"(INSERT INTO devices (id, name, device_icon, sort_order, created_at, updated_at)
            VALUES ('mock-lamp-01', 'Lamp', 1, 1, 0, 0))");
  Vantrel vantrel(home_.path());
  ASSERT_TRUE(vantrel.prints("first_frame_rendered"));
  // Taken before the screen reader is asked, which needs time, so that the picture is as near to
  // the first frame as possible.
  const QImage frame = screenPicture();
  const auto place = vantrel.screen().find("Lamp", "check box");
  ASSERT_TRUE(place);
  // Only the area of the switch is compared; the rest of the screen may change meanwhile. It must
  // look final in the first frame already, and different after the click.
  EXPECT_EQ(frame.copy(*place), screenPicture().copy(*place)) << "as it stays";
  EXPECT_TRUE(vantrel.screen().click("Lamp", "check box"));
  EXPECT_TRUE(soon([&] { return frame.copy(*place) != screenPicture().copy(*place); }));
}

TEST_F(VantrelTest, ALightIsFoundObeysAndIsThereAgainTomorrow) {
  const QString light = "Shelf strip", lastQuestion = "0031", off = "0009 00", on = "0009 01";
  const QString halfBright = "0002 13";  // 0x13.. of 10,000
  {
    // The consent is given by hand here, not by agreeToThePolicy(). The second start below doesn't
    // ask for it again, which shows that it was stored.
    Vantrel vantrel(home_.path());
    ScreenReader& screen = vantrel.screen();
    EXPECT_TRUE(screen.click("I have read and agree to vantrel Privacy Policy", "check box"));
    EXPECT_TRUE(screen.click("Agree"));
    EXPECT_TRUE(screen.click("Add light"));
    ASSERT_TRUE(screen.sees(light)) << qPrintable(screen.everything().join('\n'));
    EXPECT_TRUE(lightGets(lastQuestion));
    EXPECT_TRUE(screen.click("Done"));

    EXPECT_TRUE(screen.click("All lights", "check box"));
    EXPECT_TRUE(lightGets(off));
    EXPECT_TRUE(screen.click("All lights", "check box"));
    EXPECT_TRUE(lightGets(on));
    // The click goes to the middle of the slider. Only the first byte is compared, so 0x1300 to
    // 0x13ff, 4864 to 5119, will do, and a few pixels more or less don't matter.
    EXPECT_TRUE(screen.click("Brightness", "slider"));
    EXPECT_TRUE(lightGets(halfBright));
    EXPECT_EQ(vantrel.end(), 0);
  }
  Vantrel vantrel(home_.path());
  // The reading position stands behind the brightness packet, so the question from the first start
  // can't be found again here.
  EXPECT_TRUE(lightGets(lastQuestion)) << "it is connected again by itself";
  EXPECT_TRUE(vantrel.screen().click(light, "check box"));
  EXPECT_TRUE(lightGets(off));
  EXPECT_EQ(vantrel.end(), 0);
}

TEST_F(VantrelTest, ARoomBecomesAPictureAndACandle) {
  agreeToThePolicy();
  const QString scene = "Color burst", redFirst = "000e a51e", orangeFirst = "000e 9374",
                candle = "0011 0142";
  {
    Vantrel vantrel(home_.path());
    ScreenReader& screen = vantrel.screen();
    EXPECT_TRUE(screen.click("Add light"));
    ASSERT_TRUE(lightGets("0031")) << qPrintable(screen.everything().join('\n'));
    EXPECT_TRUE(screen.click("Done"));

    EXPECT_TRUE(screen.click("Scene Library"));
    EXPECT_TRUE(screen.click(scene));
    EXPECT_TRUE(lightGets(redFirst)) << "to look at";
    EXPECT_TRUE(screen.click("Shuffle colors")) << "on the card of this scene";
    // The shuffle puts another color first. The second start must send this order and not the one
    // from the library, which proves that the shuffled colors were saved.
    EXPECT_TRUE(lightGets(orangeFirst));
    EXPECT_TRUE(screen.click("Save to My Scenes"));
    EXPECT_TRUE(screen.sees("All lights")) << "back at home";
    EXPECT_EQ(vantrel.end(), 0);
  }
  Vantrel vantrel(home_.path());
  ScreenReader& screen = vantrel.screen();
  EXPECT_TRUE(lightGets("0031"));
  EXPECT_TRUE(screen.click(scene));
  EXPECT_TRUE(lightGets(orangeFirst)) << "it is there the next day";

  // The role picks the button, since the switch of the light has the same name.
  EXPECT_TRUE(screen.click("Shelf strip", "push button"));
  EXPECT_TRUE(screen.click("Effect"));
  EXPECT_TRUE(screen.click("Candle Light, Default"));
  EXPECT_TRUE(lightGets(candle));
  EXPECT_EQ(vantrel.end(), 0);
}

TEST_F(VantrelTest, WhatWasOnlyTriedIsTakenBackWhenTheUserLogsOut) {
  agreeToThePolicy();
  const QString colors = "000e a51e", white = "0004 0fa0";
  Vantrel vantrel(home_.path());
  ScreenReader& screen = vantrel.screen();
  EXPECT_TRUE(screen.click("Add light"));
  ASSERT_TRUE(lightGets("0031")) << qPrintable(screen.everything().join('\n'));
  EXPECT_TRUE(screen.click("Done"));
  EXPECT_TRUE(screen.click("Scene Library"));
  EXPECT_TRUE(screen.click("Color burst"));
  EXPECT_TRUE(lightGets(colors));
  EXPECT_EQ(vantrel.end(), 0);
  // Looked for after the program has ended: the packet has to go out on its way down, and the
  // record outlives it.
  EXPECT_TRUE(lightGets(white)) << "as it was before";
}

TEST_F(VantrelTest, ScenesMoveStopAndStandInTheOrderThatTheyWereGiven) {
  agreeToThePolicy();
  const QString scene = "Color burst", copy = "Color burst 2", colors = "000e a51e.*";
  // Gives the names in their stored order, separated by commas, such as "Color burst 2,Color
  // burst" after the copy was carried to the front.
  const auto names = [&] {
    return text("SELECT group_concat(name) FROM (SELECT name FROM scenes ORDER BY sort_order)");
  };
  Vantrel vantrel(home_.path());
  ScreenReader& screen = vantrel.screen();
  EXPECT_TRUE(screen.click("Add light"));
  ASSERT_TRUE(lightGets("0031")) << qPrintable(screen.everything().join('\n'));
  EXPECT_TRUE(screen.click("Done"));
  EXPECT_TRUE(screen.click("Scene Library"));
  EXPECT_TRUE(screen.click(scene));
  EXPECT_TRUE(screen.click("Save to My Scenes"));
  // find() takes the first thing with a name, so a click on the scene while the library is still
  // open could meet the entry there.
  EXPECT_TRUE(soon([&] { return !screen.find("Glowing grins"); })) << "the library has gone";

  EXPECT_TRUE(screen.click(scene));
  // The first color is the same both times; it is the last byte that tells moving from standing
  // still.
  EXPECT_TRUE(lightGets(colors + "01")) << "they move";
  EXPECT_TRUE(screen.click(scene));
  EXPECT_TRUE(lightGets(colors + "00")) << "and stand still";

  EXPECT_TRUE(screen.click("Copy / Delete"));
  EXPECT_TRUE(screen.click("Copy"));
  EXPECT_TRUE(screen.click("Save"));
  EXPECT_TRUE(screen.carry(copy, scene));
  // Asked until it fits, because the program may write the new order a moment after the mouse lets
  // go.
  EXPECT_TRUE(soon([&] { return names() == copy + ',' + scene; })) << qPrintable(names());
  EXPECT_EQ(vantrel.end(), 0);
}

TEST_F(VantrelTest, WhatIsChosenAndDeletedStaysAway) {
  agreeToThePolicy();
  const QString light = "Shelf strip";
  {
    Vantrel vantrel(home_.path());
    EXPECT_TRUE(vantrel.screen().click("Add light"));
    ASSERT_TRUE(lightGets("0031"));
    EXPECT_TRUE(vantrel.screen().click("Done"));
    EXPECT_EQ(vantrel.end(), 0);
  }
  // Written while the program is not running, so the next start finds two scenes that nobody had
  // to make by hand.
  change(R"(INSERT INTO scenes (id, name, scene_type, brightness, sort_order, preset_id,
                                color_temperature, created_at, updated_at)
            VALUES (100, 'Dawn', 'preset', 1, 1, 6, 2000, 0, 0),
                   (101, 'Dusk', 'preset', 1, 2, 7, 2000, 0, 0))");
  {
    Vantrel vantrel(home_.path());
    ScreenReader& screen = vantrel.screen();
    EXPECT_TRUE(screen.click("Edit Scene"));
    for (const QString& chosen : {QString("Dawn"), QString("Dusk"), light}) {
      EXPECT_TRUE(screen.click(chosen)) << qPrintable(chosen);
    }
    EXPECT_TRUE(screen.click("Delete"));
    // The question names the light before the scenes, although it was chosen last. The next click
    // on "Delete" confirms it.
    EXPECT_TRUE(screen.sees("Shelf strip, Dawn, Dusk"));
    EXPECT_TRUE(screen.click("Delete"));
    EXPECT_TRUE(screen.sees("No scenes yet"));
    EXPECT_EQ(vantrel.end(), 0);
  }
  // Taken after the program has ended, so the size is final. The start below must not add a single
  // packet.
  const qint64 packets = QFileInfo(home_.filePath("packets")).size();
  Vantrel vantrel(home_.path());
  EXPECT_TRUE(vantrel.screen().sees("No scenes yet"));
  EXPECT_TRUE(vantrel.screen().sees("Please add a light first"));
  EXPECT_EQ(vantrel.end(), 0);
  EXPECT_EQ(QFileInfo(home_.filePath("packets")).size(), packets) << "the light is left alone";
}

TEST_F(VantrelTest, ALightGetsNewFirmwareWithTwoClicks) {
  agreeToThePolicy();
  const QString offer = "Update available: 261", notice = "Attention",
                version261 = "0005 0501020105";
  {
    // The third argument sets VANTREL_SERVER; the other tests leave it unset.
    Vantrel vantrel(home_.path(), "simulated", "simulated");
    ScreenReader& screen = vantrel.screen();
    EXPECT_TRUE(screen.click("Add light"));
    ASSERT_TRUE(lightGets("0031")) << qPrintable(screen.everything().join('\n'));
    EXPECT_TRUE(screen.click("Done"));

    EXPECT_TRUE(screen.sees(notice));
    EXPECT_TRUE(screen.click(offer));
    EXPECT_TRUE(screen.click("Update Now"));
    EXPECT_TRUE(screen.sees("100%")) << qPrintable(screen.everything().join('\n'));
    // The light itself has to report the new version; that the window shows 100% is not enough.
    EXPECT_TRUE(lightSays(version261));
    EXPECT_TRUE(screen.sees("Firmware update succeeded"));
    EXPECT_TRUE(screen.click("Done"));
    EXPECT_TRUE(screen.sees("All lights"));
    EXPECT_FALSE(screen.find(offer) || screen.find(notice));
    EXPECT_EQ(vantrel.end(), 0);
  }
  Vantrel vantrel(home_.path(), "simulated", "simulated");
  EXPECT_TRUE(lightSays(version261));
  // find() doesn't wait. Without the page being there first, the check below would also pass on a
  // screen that is still empty.
  EXPECT_TRUE(vantrel.screen().sees("All lights"));
  EXPECT_FALSE(vantrel.screen().find(offer) || vantrel.screen().find(notice));
  EXPECT_EQ(vantrel.end(), 0);
}

TEST_F(VantrelTest, ALightFollowsAWindowAndTheMusic) {
  agreeToThePolicy();
  // Server and window are declared before the program, so they are there when it starts and are
  // destroyed after it.
  const SoundServer soundServer;
  FilledWindow window(0xFF8000, 900, 100, 300, 200);
  // One frame is the command and ten equal segments: 12 hex digits each, 120 together.
  const auto musicFrame = [](const QString& segment) { return "0029 " + segment.repeated(10); };
  const QString orange = musicFrame("ff009494644a"), blue = musicFrame("ff0027440dee");
  Vantrel vantrel(home_.path());
  ScreenReader& screen = vantrel.screen();
  EXPECT_TRUE(screen.click("Add light"));
  ASSERT_TRUE(lightGets("0031")) << qPrintable(screen.everything().join('\n'));
  EXPECT_TRUE(screen.click("Done"));

  ASSERT_TRUE(screen.click("Music")) << qPrintable(screen.everything().join('\n'));
  EXPECT_TRUE(screen.click("Music Rhythm, 0 lights"));
  EXPECT_TRUE(screen.click("Shelf strip"));
  EXPECT_TRUE(screen.click("Save selection"));
  EXPECT_TRUE(screen.sees("Music Rhythm, 1 lights"));
  EXPECT_TRUE(screen.click("Game", "radio button"));
  EXPECT_TRUE(screen.click("Select Window or Screen"));
  EXPECT_TRUE(screen.click("Orchard"));
  EXPECT_TRUE(screen.click("Audio-Visual Enhancement", "check box"));
  EXPECT_TRUE(screen.click("Start Game Rhythm"));
  EXPECT_TRUE(lightGets(orange));
  window.Fill(0x0000FF);
  EXPECT_TRUE(lightGets(blue));
  EXPECT_TRUE(screen.click("Stop Game Rhythm"));
  // Waits until the stop has taken effect; only then does the window turn orange again, which must
  // no longer reach the light.
  EXPECT_TRUE(screen.sees("Start Game Rhythm"));
  window.Fill(0xFF8000);

  EXPECT_TRUE(screen.click("Music", "radio button"));
  EXPECT_TRUE(screen.click("Start Music Rhythm"));
  const PlayedTone tone(100, 0.5f);
  EXPECT_TRUE(lightGets("0029 ff"));
  EXPECT_EQ(vantrel.end(), 0);
  // 0x2710 is 10,000, the whole of the scale.
  EXPECT_TRUE(lightGets("0002 2710")) << "as bright as before the music";
  QFile packets(home_.filePath("packets"));
  ASSERT_TRUE(packets.open(QIODevice::ReadOnly));
  const QByteArray heard = packets.readAll();
  // Both colors were seen above, so neither search comes back empty. If the light had still
  // followed the window, an orange frame would stand behind the last blue one. mid(5) takes off
  // "0029 ", because the record keeps command and payload apart.
  EXPECT_LT(heard.lastIndexOf(orange.mid(5).toLatin1()), heard.lastIndexOf(blue.mid(5).toLatin1()))
      << "nothing after the stop";
}

TEST_F(VantrelTest, ASecondStartBringsTheFirstForward) {
  agreeToThePolicy();
  Vantrel first(home_.path());
  ASSERT_TRUE(first.prints("first_frame_rendered"));

  QRasterWindow other;
  other.setGeometry(0, 0, 1280, 1024);
  other.show();
  // Nothing is painted in the other window, so the picture has few colors as long as it is on top.
  // soon() handles events meanwhile, without which this window would not appear.
  ASSERT_TRUE(soon([] { return !showsSomething(screenPicture()); })) << "it covers the first";
  // The second program has to end by itself, without end(), and with success.
  EXPECT_EQ(Vantrel(home_.path()).exitCode(), 0);
  EXPECT_TRUE(soon([] { return showsSomething(screenPicture()); }));
  EXPECT_EQ(first.end(), 0);
}

TEST_F(VantrelTest, WaitsForFilesThatAnotherProgramHolds) {
  agreeToThePolicy();
  EXPECT_TRUE(Vantrel(home_.path()).prints("first_frame_rendered")) << "and made its database";
  for (const QString name : {"preferences.json", "vantrel_app.db"}) {
    // Nobody can open a folder as a file.
    ASSERT_TRUE(data().rename(name, "held") && data().mkdir(name));
    Vantrel vantrel(home_.path());
    EXPECT_TRUE(vantrel.prints("holds our files"));
    // The file comes back while the program runs, and the same process must go on from there
    // without a new start.
    ASSERT_TRUE(data().rmdir(name) && data().rename("held", name));
    EXPECT_TRUE(vantrel.prints("first_frame_rendered")) << qPrintable(vantrel.output());
    EXPECT_EQ(vantrel.end(), 0);
  }
}

TEST_F(VantrelTest, SaysThatItCannotStart) {
  agreeToThePolicy();
  QDir().mkpath(data().filePath("vantrel_app.db"));  // A folder in its place.
  Vantrel vantrel(home_.path());
  EXPECT_TRUE(vantrel.prints("CRITICAL CRASH IN MAIN"));
  EXPECT_TRUE(soon([] { return showsSomething(screenPicture()); }));
  // Even after the failed start it ends in the normal way when it is told to.
  EXPECT_EQ(vantrel.end(), 0);
}

TEST_F(VantrelTest, StartsWithoutADamagedDatabaseAndKeepsIt) {
  agreeToThePolicy();
  const QByteArray damaged = "These are not the lights that you are looking for.";
  write("vantrel_app.db", damaged);
  Vantrel vantrel(home_.path());
  EXPECT_TRUE(vantrel.prints("first_frame_rendered"));
  EXPECT_EQ(vantrel.end(), 0);
  // The damaged file is moved aside byte for byte, not thrown away.
  EXPECT_EQ(read("vantrel_app.db.broken"), damaged);
}

TEST_F(VantrelTest, RestsWhileNothingHappens) {
  agreeToThePolicy();
  Vantrel vantrel(home_.path());
  ASSERT_TRUE(vantrel.prints("post_first_frame_services_finished"));
  QTest::qWait(2000);  // What the start set off has come to its end.
  const double before = vantrel.processorTime();
  QTest::qWait(2000);
  // A tenth of a second within two is 5% of one processor.
  EXPECT_LT(vantrel.processorTime() - before, 0.1);
}

}  // namespace
