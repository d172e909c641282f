// The page of the sync as a person has it, with a capture that the test plays.
#include <gtest/gtest.h>

#include <private/qguiapplication_p.h>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>
#include <QTemporaryDir>

#include "app_in_window.h"
#include "fake_capture.h"

namespace {

// Holds the app with two lights, of which only the strip is chosen for the sync, and a capture
// that answers on the app's own plugin channels.
struct SyncPageTest : testing::Test {
  SyncPageTest() {
    for (const char* id : {"mock-strip", "mock-bulb"}) {
      app.context.devices.addDevice(BleDevice::create(2, id, id, app.context.lightServices));
    }
    app.context.preferences.set("music_sync_desktop_device_ids", QStringList{"mock-strip"});
  }
  ~SyncPageTest() override {
    // The page goes before the context that it is bound to. Members are destroyed in reverse, the
    // capture first, so the app has to be closed here.
    app.view.setSource({});
    app.context.close();  // Before the capture goes.
  }

  // The button's name tells whether a sync runs, so the tests wait for it to change.
  QString startText() { return spoken("sync.start")->text(QAccessible::Name); }
  QAccessibleInterface* spoken(const QString& name) {
    return QAccessible::queryAccessibleInterface(app.find(name));
  }
  bool isChosen(const QString& name) { return spoken(name)->state().checked; }

  QTemporaryDir home;
  AppInWindow app{QDir(home.path())};
  FakeCapture capture{app.context.plugins};
};

}  // namespace

TEST_F(SyncPageTest, WhoPressesTwiceStartsOnce) {
  app.click("main.tab.2");
  QTest::qWait(500);  // The page comes to rest.
  const QQuickItem* const start = app.find("sync.start");
  // Taken after the pause, since a point measured while the page moves would miss the button.
  const QPoint middle = start->mapToScene({start->width() / 2, start->height() / 2}).toPoint();
  QTest::mouseDClick(&app.view, Qt::LeftButton, {}, middle);
  // Leaves time for a second start or a stop to show up, if the second press had counted.
  QTest::qWait(100);
  EXPECT_EQ(startText(), "Stop Music Rhythm");
  EXPECT_EQ(capture.methods.count("startCapture"), 1);
  EXPECT_FALSE(capture.methods.contains("stopCapture"));

  app.find("sync.start")->forceActiveFocus(Qt::TabFocusReason);
  // The sync is running here. If both presses counted, the first would stop it and the second
  // start it again, and the text would say "Stop".
  for (int i = 0; i < 2; ++i) QTest::keyClick(&app.view, Qt::Key_Return);
  QTest::qWait(100);
  EXPECT_EQ(startText(), "Start Music Rhythm");
}

// Controls tell their own state when they are made, if somebody listens, and when somebody begins.
TEST_F(SyncPageTest, WhatIsChosenIsReadOut) {
  QPlatformAccessibility* const listeners =
      QGuiApplicationPrivate::platformIntegration()->accessibility();
  // The first of each pair is what a fresh app has chosen.
  const struct {
    QString chosen, other;
  } cases[] = {{"sync.mode.music", "sync.mode.game"},
               {"sync.sensitivity.2", "sync.sensitivity.4"},
               {"sync.palette.preset_sunset", "sync.palette.preset_aurora"}};
  for (const bool isLate : {true, false}) {
    // In the first round nobody listens while the page is made, and listening begins afterwards;
    // in the second it is on from the start. Both have to report the same.
    listeners->setActive(!isLate);
    app.context.navigator.open("/music-sync");
    // Becomes null when the page is destroyed. Waiting for that at the end makes sure that the
    // next round looks at a new page and not at the old one.
    const QPointer<QQuickItem> page = app.find("sync.start");
    listeners->setActive(true);
    for (const auto& [chosen, other] : cases) {
      EXPECT_TRUE(isChosen(chosen)) << qPrintable(chosen) << isLate;
      EXPECT_FALSE(isChosen(other)) << qPrintable(other) << isLate;
      app.click(other);
      EXPECT_TRUE(isChosen(other) && !isChosen(chosen)) << qPrintable(other) << isLate;
      // Goes back to the first choice, so the next round begins with the same state.
      app.click(chosen);
      EXPECT_TRUE(isChosen(chosen) && !isChosen(other)) << qPrintable(chosen) << isLate;
    }
    app.context.navigator.pop();
    EXPECT_TRUE(QTest::qWaitFor([&] { return page.isNull(); }));
  }
}

TEST_F(SyncPageTest, AnotherModeSaysWhatHasToStopBefore) {
  app.click("main.tab.2");
  app.click("sync.start");
  ASSERT_TRUE(QTest::qWaitFor([&] { return startText() == "Stop Music Rhythm"; }));
  // Read anew each time: it names the obstacle while the sync runs and is empty after it has
  // stopped.
  const auto hint = [&] { return spoken("sync.mode.game")->text(QAccessible::Description); };
  EXPECT_EQ(hint(), "Stop Music Rhythm first");
  // The click must change nothing but open the tip that explains why.
  app.click("sync.mode.game");
  EXPECT_TRUE(isChosen("sync.mode.music") && !isChosen("sync.mode.game"));
  const QObject* const tip = app.find("sync.mode.game")->findChild<QObject*>("sync.obstacle");
  EXPECT_TRUE(QTest::qWaitFor([&] { return tip->property("opened").toBool(); }));
  app.click("sync.start");
  ASSERT_TRUE(QTest::qWaitFor([&] { return startText() == "Start Music Rhythm"; }));
  EXPECT_EQ(hint(), "");
  app.click("sync.mode.game");
  EXPECT_TRUE(isChosen("sync.mode.game"));
}

TEST_F(SyncPageTest, AnEndedCaptureIsNotCalledRunning) {
  app.click("main.tab.2");
  app.click("sync.mode.game");
  app.click("sync.start");
  ASSERT_TRUE(QTest::qWaitFor([&] { return startText() == "Stop Game Rhythm"; }));
  // One red picture gives the running capture something to report.
  capture.show(qRgb(255, 0, 0));
  const QQuickItem* const stats = app.find("sync.stats");
  const auto text = [&] { return stats->property("text").toString(); };
  EXPECT_TRUE(QTest::qWaitFor([&] { return text().startsWith("Capturing"); }));
  app.click("sync.start");
  // Only the beginning is compared, here as above, so whatever follows it is free to change.
  EXPECT_TRUE(QTest::qWaitFor([&] { return text().startsWith("Not capturing"); }));
}
