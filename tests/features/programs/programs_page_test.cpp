/*
 * Plays a person who sets alarms in the program's window while a simulated strip answers. start
 * builds the program on a folder that lasts for the whole test, so calling it again is a restart
 * that finds the saved lights and the memory of the lamp. Two kinds of time run side by side: the
 * program's clock moves when a test advances it, while pages and dialogs move in real time and are
 * awaited with happens. The tests read the texts of the page, the slots of the light or the frames
 * that the strip heard.
 */
#include <gmock/gmock.h>

#include <QAccessible>
#include <QTemporaryDir>

#include "app_in_window.h"
#include "light_frame.h"
#include "simulated_ble_plugin.h"
#include "time_zone.h"

using namespace std::chrono_literals;

namespace {

// A strip that is within reach, and somebody who clicks.
class ProgramsPageTest : public testing::Test {
 protected:
  void start(const char* time) {
    // The old program must be gone before the new one opens the same folder. Until makeLights has
    // run, lights points to nothing that may be used.
    app.reset();
    const auto makeLights = [this](Clock& clock, const Settings&) {
      const auto plugin = std::make_shared<SimulatedBlePlugin>(clock);
      // The lamp's memory lies in the folder of the test, so its programs outlast a restart as
      // they would in a real lamp.
      plugin->keepMemoryIn(home.filePath("lights"));
      lights = plugin.get();
      return plugin;
    };
    app = std::make_unique<AppInWindow>(QDir(home.path()), Settings(), makeLights,
                                        QDateTime::fromString(time, Qt::ISODate));
    AppContext& context = app->context;
    context.devices.loadDevices();
    // After a restart the strip is loaded from the folder and must not be added a second time.
    if (context.devices.devices().isEmpty()) {
      context.devices.addDevice(
          BleDevice::create(2, strip().address(), "Shelf strip", context.lightServices));
    }
    context.reconnects.onFirstFrameDisplayed();
    // These 20 seconds for connecting belong to the time of each test: after start("08:30:00") the
    // clock shows 08:30:20.
    app->clock().advance(20s);
    // Connected only now, so heard does not hold the talk of connecting. Each start makes a new
    // lamp, so each must connect anew.
    QObject::connect(&strip(), &SimulatedLight::bytesTravelled,
                     [this](bool toTheLight, const QByteArray& bytes) {
                       if (toTheLight) heard << bytes.toHex(' ').toUpper();
                     });
  }
  void openPrograms() {
    app->click("main.tab.1");
    app->clock().advance(1s);  // It asks the light for each of its nine slots.
  }
  void openEditor() {
    for (const char* name : {"programs.create", "program.function.wake", "program.light.0"}) {
      app->click(name);
    }
    app->clock().advance(1s);  // It asks the light again.
  }
  void createAt(const QString& digits) {
    openEditor();
    pickTime(digits);
  }
  // Needs an open editor. Types the digits into the dialog for the time, where a tab moves on from
  // hours to minutes, and confirms with Return.
  void pickTime(const QString& digits) {
    app->click("program.editor.start");
    app->find("program.time.hours");
    for (const QChar digit : digits) {
      // The codes of Qt for the keys 0 to 9 equal the characters, so the character serves as key.
      // Arabic digits have no such key and are known by the text of the event, which is why the
      // event is built by hand.
      const int key = digit == '\t' ? int(Qt::Key_Tab) : digit.unicode();
      QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier, digit);
      QCoreApplication::sendEvent(&app->view, &press);
    }
    QTest::keyClick(&app->view, Qt::Key_Return);
    // While the dialog is closing it may still cover the editor, so the next click has to wait.
    EXPECT_TRUE(happens([&] { return !app->shows("program.time.hours"); }));
  }
  // Waits up to 20 seconds of real time and handles events meanwhile. The program's clock does not
  // move unless the condition itself advances it.
  bool happens(const std::function<bool()>& holds) { return QTest::qWaitFor(holds, 20'000); }
  SimulatedLight& strip() { return lights->light(0); }

  // Fixes the local time zone, so the moments in the expected frames are the same on every
  // computer.
  const TimeZone utc{"UTC"};
  const QTemporaryDir home;
  SimulatedBlePlugin* lights = nullptr;  // Belongs to the application.
  std::unique_ptr<AppInWindow> app;
  QStringList heard;
};

}  // namespace

TEST_F(ProgramsPageTest, TheTimeTurnsWithTheMousesWheel) {
  start("2026-01-02T06:00:00");
  openPrograms();
  app->context.notices.toast("Saved");
  EXPECT_TRUE(happens([&] { return app->shows("toast"); }));
  // The toast must have come and gone before the wheel is turned, so this also checks that nothing
  // it leaves behind catches the wheel.
  EXPECT_TRUE(happens([&] { return !app->shows("toast"); }));
  openEditor();
  app->click("program.editor.start");
  QQuickItem* const hours = app->find("program.time.hours");
  ASSERT_TRUE(hours);
  app->placeAtRest(*hours);
  const int hour = hours->property("currentIndex").toInt();
  // One notch of a wheel is 120, so -240 are two notches and two hours on. The remainder lets 23
  // go on to 1.
  app->turnWheel(*hours, -240);
  EXPECT_TRUE(happens([&] { return hours->property("currentIndex") == (hour + 2) % 24; }));
}

TEST_F(ProgramsPageTest, APageThatIsPulledDownAsksTheLights) {
  start("2026-01-02T06:00:00");
  openPrograms();
  heard.clear();
  const QPoint place(200, 550);
  // The pull of 60 is too short and must ask nothing, which the check at the start of the second
  // round proves. The pull of 200 is long enough.
  for (const int way : {60, 200}) {
    EXPECT_THAT(heard, testing::IsEmpty());
    QTest::mousePress(&app->view, Qt::LeftButton, {}, place);
    // Twenty small moves with a pause after each, so that it is taken for a finger that drags and
    // not for a jump.
    for (int i = 1; i <= 20; ++i) QTest::mouseMove(&app->view, place + QPoint(0, way * i / 20), 20);
    QTest::mouseRelease(&app->view, Qt::LeftButton, {}, place + QPoint(0, way));
    app->clock().advance(1s);
  }
  // One question for each of the nine slots, and only from one of the two pulls.
  EXPECT_EQ(heard.filter("AE 00 0F 01").size(), 9);
}

TEST_F(ProgramsPageTest, SomebodyIsWokenThoughTheProgramIsClosed) {
  start("2026-05-04T22:00:00");
  openPrograms();
  createAt("0700");
  app->click("program.editor.save");
  EXPECT_TRUE(happens([&] {
    // The lamp's answer needs the program's clock and the page needs real time, so each look moves
    // the clock by a second.
    app->clock().advance(1s);
    return app->shows("program.Shelf strip.0");
  }));
  EXPECT_THAT(heard, testing::Contains("AE 00 0F 0A 69 F9 95 70 01 0A 01 00 01 00 B9"));

  // The program was closed at seven, so only the lamp can have rung. With the 20 seconds of start
  // it is now 07:05:00, five minutes into the waking, and the strip has reached half its
  // brightness.
  start("2026-05-05T07:04:40");
  EXPECT_NEAR(strip().glow().brightness, 0.5, 0.01);
  openPrograms();
  QQuickItem* const card = app->find("program.Shelf strip.0");
  ASSERT_TRUE(card);
  EXPECT_FALSE(card->property("active").toBool()) << "it has rung";
  heard.clear();
  app->click("program.Shelf strip.0.switch");
  app->clock().advance(1s);
  // The start is sent as seconds since 1970: 0x69FAE6F0 is the 0x69F99570 of the first frame plus
  // 86400, one day. The frame with the current time must come first, and ElementsAre allows no
  // other frames.
  EXPECT_THAT(heard, testing::ElementsAre("AE 00 10 04 69 F9 96 9D D2",
                                          "AE 00 0F 0A 69 FA E6 F0 01 0A 01 00 01 00 08"))
      << "what time it is, and to start at the same time tomorrow";
  openPrograms();
  EXPECT_EQ(heard.filter("AE 00 0F 01").size(), 9) << "a tap on the tab asks the light again";
}

// The name for screen readers tells the day. It must change by itself at midnight and lose the day
// once the alarm has rung.
TEST_F(ProgramsPageTest, AProgramStartsOnceAndSaysOnWhichDay) {
  start("2026-05-04T22:00:00");
  openPrograms();
  const auto save = [&] {
    app->click("program.editor.save");
    EXPECT_TRUE(happens([&] {
      app->clock().advance(1s);
      return app->shows("program.Shelf strip.0") && !app->shows("program.editor.save");
    }));
  };
  const auto name = [&] {
    QObject* const itsSwitch = app->find("program.Shelf strip.0.switch");
    return QAccessible::queryAccessibleInterface(itsSwitch)->text(QAccessible::Name);
  };
  const auto isOn = [&](const char* name) { return app->find(name)->property("on").toBool(); };
  createAt("0700");
  save();
  EXPECT_EQ(name(), "07:00, Wake Up, only tomorrow, Shelf strip");
  // From shortly after 22:00 this passes midnight, so tomorrow has become today without anybody
  // touching the program.
  app->clock().advance(2h);
  EXPECT_EQ(name(), "07:00, Wake Up, only today, Shelf strip");
  app->clock().advance(7h);
  EXPECT_EQ(name(), "07:00, Wake Up, Shelf strip") << "it has rung";
  EXPECT_FALSE(isOn("program.Shelf strip.0.switch"));

  // Four ways to come to an alarm that has rung. In each, the editor must show it as off, and
  // choosing even the same time must switch it on again.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"the light was not asked since", [] {}},
      {"the light says that it is off", [&] { openPrograms(); }},
      {"the program was started anew", [&] { start("2026-05-05T09:00:00"), openPrograms(); }},
      {"somebody has saved it as it was",
       [&] {
         app->click("program.Shelf strip.0");
         save();
       }},
  };
  for (const auto& [what, before] : cases) {
    SCOPED_TRACE(what);
    before();
    app->click("program.Shelf strip.0");
    EXPECT_FALSE(isOn("program.editor.enabled.switch"));
    EXPECT_EQ(app->find("program.editor.start")->property("value"), "off, 07:00");
    pickTime("0700");
    EXPECT_TRUE(isOn("program.editor.enabled.switch")) << "who gives it a time wants it to ring";
    // Leaves without saving, so that the next case finds the program switched off again.
    app->context.navigator.pop();
    EXPECT_TRUE(happens([&] { return !app->shows("program.editor.save"); }));
  }
}

TEST_F(ProgramsPageTest, TheEditorFollowsTheClock) {
  start("2026-05-04T08:30:00");
  openPrograms();
  const auto starts = [&] { return app->find("program.editor.start")->property("value"); };
  const auto save = [&] {
    app->click("program.editor.save");
    app->clock().advance(1s);
    EXPECT_TRUE(happens([&] { return !app->shows("program.editor.save"); }));
  };
  createAt("0831");
  EXPECT_EQ(starts(), "only today, 08:31");
  // The clock now shows 08:31:22, as start and the pages have used 22 seconds. 08:31 is past, and
  // the open editor must say so by itself.
  app->clock().advance(1min);
  EXPECT_EQ(starts(), "only tomorrow, 08:31") << "it is too late for today";
  pickTime("0833");
  save();

  app->click("program.Shelf strip.0");
  EXPECT_EQ(starts(), "only today, 08:33");
  app->clock().advance(2min);
  EXPECT_EQ(starts(), "off, 08:33") << "it has rung";
  // The alarm was switched off by the clock and not by a person, so there is nothing unsaved to
  // ask about.
  EXPECT_TRUE(app->view.close()) << "nobody has changed it";
  app->view.show();
  pickTime("0834");
  EXPECT_EQ(starts(), "only today, 08:34");
  save();

  app->click("program.Shelf strip.0");
  pickTime("0840");
  // At 08:35 the saved alarm of 08:34 has rung, which switches that one off. The 08:40 that was
  // chosen but not yet saved must survive it.
  app->clock().advance(2min);
  EXPECT_EQ(starts(), "only today, 08:40") << "it rings once more";
}

TEST_F(ProgramsPageTest, ANewProgramReplacesNoneThatAnotherAppHasSetMeanwhile) {
  start("2026-05-04T22:00:00");
  openPrograms();
  const QByteArray atSeven = QByteArray::fromHex("69F99570010A01000100");
  // Puts a program into the first slot of the lamp directly, past the program under test, as
  // another app would.
  strip().operate({light_command::Timer, atSeven});
  app->clock().advance(1s);
  BleDevice& light = *app->context.devices.devices()[0];
  // Now the program takes all slots for free. Only if it asks the lamp again when the editor opens
  // can it see that slot 0 is taken and choose 1; otherwise it would overwrite the foreign alarm.
  light.storeProgramSlots({});  // Not every light tells such news by itself.
  createAt("0630");
  app->click("program.editor.save");
  app->clock().advance(1s);
  EXPECT_EQ(light.programSlots().keys(), QList<int>({0, 1}));
}

TEST_F(ProgramsPageTest, EnterPressesOnlyWhatIsInSight) {
  start("2026-05-04T22:00:00");
  openPrograms();
  AppContext& context = app->context;
  const auto wallSwitch =
      BleDevice::create(7, lights->light(3).address(), "Wall switch", context.lightServices);
  context.devices.addDevice(wallSwitch);
  // Puts the wall switch first in the list of lights. It cannot have programs, so the first light
  // to choose must still be the strip, and Return must not press something that is not shown.
  context.devices.updateDeviceOrder({wallSwitch, context.devices.devices().first()});
  app->clock().advance(20s);
  ASSERT_TRUE(wallSwitch->capabilities().hasSwitchType());

  for (const char* name : {"programs.create", "program.function.wake"}) app->click(name);
  ASSERT_TRUE(app->find("program.light.0"));
  QTest::keyClick(&app->view, Qt::Key_Return);
  ASSERT_TRUE(app->find("program.editor.save")) << "a wall switch stands first, but not here";
  app->click("program.editor.save");
  app->clock().advance(1s);
  // The program must have landed on the strip, although another device leads the list.
  EXPECT_EQ(context.devices.findById(strip().address())->programSlots().size(), 1);
  ASSERT_TRUE(happens([&] { return context.navigator.topName() == "/"; }));
  QTest::keyClick(&app->view, Qt::Key_Control);  // Or the next key counts as pressed twice.
  QTest::keyClick(&app->view, Qt::Key_Return);
  QTest::qWait(100);
  // A Return on the page with the list must open nothing, so the top page stays the main one.
  EXPECT_EQ(context.navigator.topName(), "/") << "there is no button for the first program now";
}

TEST_F(ProgramsPageTest, APageThatLeavesTakesNoClicks) {
  start("2026-05-04T22:00:00");
  app->context.navigator.setHasView(true);  // Pages take their time to leave.
  openPrograms();
  // The page leaves once without saving and once by saving. A late click that got through would
  // leave one program in the first case and two in the second.
  for (const bool isSaved : {false, true}) {
    openEditor();
    QQuickItem* const button = app->find("program.editor.save");
    // The place is taken while the page still stands. Afterwards the click goes to that point of
    // the window, not to the button by its name.
    const QPoint place = button->mapToScene({button->width() / 2, button->height() / 2}).toPoint();
    if (isSaved) {
      app->click("program.editor.save");
      app->clock().advance(1s);
    } else {
      app->context.navigator.pop();
    }
    QTest::mouseClick(&app->view, Qt::LeftButton, {}, place);
    app->clock().advance(1s);
    EXPECT_EQ(app->context.devices.devices()[0]->programSlots().size(), isSaved ? 1 : 0);
    app->context.navigator.popUntil([](const QString& name) { return name == "/"; });
    EXPECT_TRUE(happens([&] { return !app->shows("program.editor.save"); }));
  }
}

TEST_F(ProgramsPageTest, AnAlarmHasRungWhenTheComputerWakes) {
  start("2026-05-04T22:00:00");
  openPrograms();
  createAt("0700");
  app->click("program.editor.save");
  app->clock().advance(1s);
  QQuickItem* const card = app->find("program.Shelf strip.0");
  ASSERT_TRUE(card);
  EXPECT_TRUE(card->property("active").toBool());
  // The date jumps to the next evening while just five seconds are advanced, as after a long
  // sleep. The alarm at seven lies in between and must count as rung.
  app->clock().setDate(QDateTime({2026, 5, 5}, {19, 0, 10}));
  app->clock().advance(5s);
  EXPECT_FALSE(card->property("active").toBool());
  // Back before the alarm: the card must follow and not hold on to its earlier conclusion.
  app->clock().setDate(QDateTime({2026, 5, 4}, {22, 1}));
  app->clock().advance(1min);
  EXPECT_TRUE(card->property("active").toBool())
      << "the clock was wrong, and the lamp knows better";
}

TEST_F(ProgramsPageTest, WhatTheLightRefusesSpringsBack) {
  start("2026-05-04T22:00:00");
  openPrograms();
  createAt("0700");
  // A write now takes longer than the 12 seconds that pass below, by which time the program has
  // given up on it.
  strip().faults.writeTime = 1min;
  app->click("program.editor.save");
  app->clock().advance(12s);
  EXPECT_TRUE(happens([&] { return app->toast().startsWith("The light didn't take"); }));
  EXPECT_TRUE(app->shows("program.editor.save")) << "for another try";
  EXPECT_TRUE(app->context.devices.devices()[0]->programSlots().isEmpty());

  strip().faults = {};
  // With the fault gone, these minutes let the connection recover before the same editor saves
  // again.
  app->clock().advance(5min);
  app->click("program.editor.save");
  app->clock().advance(1s);
  QQuickItem* const card = app->find("program.Shelf strip.0");
  ASSERT_TRUE(card);
  strip().faults.writeTime = 1min;
  app->click("program.Shelf strip.0.switch");
  // The switch shows the new state at once, before the lamp has answered. When the write fails it
  // must go back on, since the lamp still has the alarm.
  EXPECT_FALSE(card->property("active").toBool());
  app->clock().advance(12s);
  EXPECT_TRUE(card->property("active").toBool());
}

TEST_F(ProgramsPageTest, ATimeIsTypedAsItIsRead) {
  start("2026-05-04T22:00:00");
  openPrograms();
  // 23:59 differs from all cases below, so no case can pass by finding the time already there.
  createAt("2359");
  const std::pair<QString, QString> cases[] = {
      {"0700", "07:00"},   {"730", "07:30"},   {"245", "02:45"},  {"٠٦١٥", "06:15"},
      {"08\t30", "08:30"}, {"9\t45", "09:45"}, {"1\t20", "01:20"}};
  // The hours end as soon as another digit would make no hour: 7 cannot begin one, so "730" is
  // 07:30, and 24 is none, so "245" is 02:45. A tab ends them early, as in "1\t20". It is past
  // 22:00, so each of these times is tomorrow.
  for (const auto& [typed, start] : cases) {
    pickTime(typed);
    EXPECT_EQ(app->find("program.editor.start")->property("value"), "only tomorrow, " + start);
  }
}

TEST_F(ProgramsPageTest, NoAlarmIsLostUnasked) {
  start("2026-05-04T22:00:00");
  openPrograms();
  openEditor();
  // Waits until the question has gone, or the next click would still meet it.
  const auto answer = [this](const char* button) {
    app->click(button);
    EXPECT_TRUE(happens([&] { return !app->shows(button); }));
  };
  // close answers false when the window refuses and asks instead. A new program counts as unsaved
  // even before anything is changed.
  EXPECT_FALSE(app->view.close()) << "the program is new";
  answer("confirm.cancel");
  pickTime("0630");
  app->click("page.back");
  answer("confirm.cancel");
  app->click("program.editor.save");
  app->clock().advance(1s);

  app->click("program.Shelf strip.0");
  ASSERT_TRUE(app->find("program.editor.save"));
  EXPECT_TRUE(app->view.close()) << "it is as it was";
  app->view.show();
  pickTime("0730");
  app->click("page.back");
  // Kept to tell the first question from a second: when the window is closed while the page is
  // already asking, the old question must give way, so that one answer is enough.
  const QQuickItem* const asked = app->find("confirm.cancel");
  EXPECT_FALSE(app->view.close());
  EXPECT_TRUE(happens([&] { return !asked->isVisible(); })) << "once is enough";
  answer("confirm.cancel");
  app->click("page.back");
  answer("confirm.action");
  EXPECT_TRUE(happens([&] { return !app->shows("program.editor.save"); }));
  // The change was given up on purpose, so nothing is left to ask about.
  EXPECT_TRUE(app->view.close());
}
