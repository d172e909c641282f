/*
 * Clicks through the settings pages of a simulated light strip in a real window and compares what
 * the pages show with what the light and the program hold. Two kinds of time are at work:
 * app.clock() moves the program's simulated time, while QTest::qWaitFor() runs the event loop in
 * real time until dialogs have come or gone. Items are found by their object names, so a renamed
 * item breaks the tests. The last test needs no window and compares the controller's properties
 * with the text of the pages.
 */
#include "device_settings_controller.h"

#include <gtest/gtest.h>

#include <QDirIterator>
#include <QRegularExpression>
#include <QSignalSpy>
#include <QTemporaryDir>

#include "app_in_window.h"
#include "command_requests.h"
#include "simulated_ble_plugin.h"

using namespace std::chrono_literals;

namespace {

// The settings of a light strip, in the program's window.
class DeviceSettingsTest : public testing::Test {
 protected:
  DeviceSettingsTest() {
    app.context.navigator.setHasView(true);
    app.context.bluetoothGate.start();
    const auto light =
        BleDevice::create(2, strip().address(), "Shelf strip", app.context.lightServices);
    app.context.devices.addDevice(light);
    app.context.reconnects.onFirstFrameDisplayed();
    app.clock().advance(30s);
    app.context.navigator.push("/device-setting", {QVariant::fromValue(light)});
  }
  // Lets waits that a test has left behind, such as a slow write, run out before the members are
  // destroyed.
  ~DeviceSettingsTest() override { app.clock().advance(60s); }

  SimulatedLight& strip() { return radio->light(0); }
  QString textOf(const char* name) { return app.find(name)->property("text").toString(); }
  QString valueOf(const char* row) { return app.find(row)->property("value").toString(); }
  void chooseOneShorter() {
    app.click("device_setting_strip_length");
    ASSERT_TRUE(app.find("strip_length_wheel"));
    QTest::keyClick(&app.view, Qt::Key_Up);
    app.click("strip_length_confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !app.shows("strip_length_wheel"); }));
  }

  const QTemporaryDir home;
  // app's factory fills this, so it has to be declared before app. home comes earlier still,
  // because its directory is deleted on destruction and app must be gone by then.
  std::shared_ptr<SimulatedBlePlugin> radio;
  AppInWindow app{QDir(home.path()), {}, [this](Clock& clock, const Settings&) {
                    return radio = std::make_shared<SimulatedBlePlugin>(clock);
                  }};
};

TEST_F(DeviceSettingsTest, AStripIsAsLongAsThePersonSays) {
  const char* const row = "device_setting_strip_length";
  EXPECT_EQ(valueOf(row), "125.0 cm");
  // One byte with the value 20 makes 250.0 cm, so a unit is 12.5 cm and one step on the wheel
  // leads to 237.5 cm.
  strip().operate({light_command::StripLength, QByteArray(1, 20)});
  app.clock().advance(1s);
  EXPECT_EQ(valueOf(row), "250.0 cm") << "the page follows the light";

  chooseOneShorter();
  // The clock has not moved since the choice: the page shows the new length before the light has
  // confirmed it.
  EXPECT_EQ(valueOf(row), "237.5 cm");
  app.clock().advance(1s);
  EXPECT_EQ(valueOf(row), "237.5 cm");

  strip().faults.writeTime = 20s;  // Longer than anybody waits.
  chooseOneShorter();
  EXPECT_EQ(valueOf(row), "225.0 cm");
  app.clock().advance(60s);
  EXPECT_EQ(valueOf(row), "237.5 cm") << "what the light does not take springs back";
}

TEST_F(DeviceSettingsTest, AResetLightIsNotSaidToBeUntouched) {
  // The trigger makes the database refuse to delete the device, so the reset gets as far as the
  // removal and fails there. The notice must speak of the removal alone.
  app.context.database.sqlite().execute(
      "CREATE TRIGGER full BEFORE DELETE ON devices BEGIN SELECT RAISE(ABORT, 'disk full'); END");
  const QSignalSpy notices(&app.context.notices, &Notices::noticeRequested);
  app.find("device_setting_reset")->forceActiveFocus(Qt::TabFocusReason);  // It scrolls there.
  app.click("device_setting_reset");
  app.click("confirm.action");
  ASSERT_TRUE(QTest::qWaitFor([&] {
    app.clock().advance(100ms);
    return !notices.isEmpty();
  }));
  EXPECT_EQ(notices.first().at(1), "Could not remove the device. Try again.");
}

TEST_F(DeviceSettingsTest, WhoClicksOnceMoreSinceNothingSeemsToHappenResetsNoLight) {
  app.view.resize(420, 576);
  app.placeAtRest(*app.find("device_setting_delete_button"));
  app.find("device_setting_delete_button")->forceActiveFocus(Qt::TabFocusReason);  // It scrolls.
  const QPoint place = app.placeAtRest(*app.find("device_setting_reset"));
  const auto click = [&] { QTest::mouseClick(&app.view, Qt::LeftButton, {}, place); };
  click();
  // The point of the test depends on this: a second click at the same place has to land on the
  // confirming button, which the small window brings there.
  ASSERT_LT((app.placeAtRest(*app.find("confirm.action")) - place).manhattanLength(), 20);
  const auto isAnswered = [&](int milliseconds) {
    // QTest itself moves its timestamp on by the double-click interval after a release. Taking
    // that off makes the next click come the given number of milliseconds after the last: 1000 is
    // too soon to count, 3000 more is not.
    QTest::lastMouseTimestamp += milliseconds - QTest::mouseDoubleClickInterval;
    click();
    return QTest::qWaitFor([&] { return !app.shows("confirm.action"); }, 1000);
  };
  EXPECT_FALSE(isAnswered(1000));
  EXPECT_TRUE(isAnswered(3000)) << "who has read it";
}

// A lamp would light up at night, after the next power cut.
TEST_F(DeviceSettingsTest, WhoChoosesWhatAPowerCutDoesDoesNotLeaveWithoutKeepingIt) {
  const auto chooses = [&](PowerOnOption option, const char* answer) {
    app.context.navigator.push("/device-pow-setting");
    app.click(QStringLiteral("power_on_%1").arg(int(option)));
    QTest::keyClick(&app.view, Qt::Key_Escape);
    app.click(answer);
  };
  // Cancelling the question returns to the page with the choice intact, and done then keeps it.
  // The second time the question is confirmed, which leaves the page and drops LastUsed, so
  // PowerRecovery must remain.
  chooses(PowerOnOption::PowerRecovery, "confirm.cancel");
  ASSERT_TRUE(QTest::qWaitFor([&] { return !app.shows("confirm.cancel"); }));
  app.click("power_on_done");
  EXPECT_TRUE(QTest::qWaitFor([&] {
    app.clock().advance(100ms);
    return !app.shows("power_on_1");
  }));
  chooses(PowerOnOption::LastUsed, "confirm.action");
  EXPECT_TRUE(
      QTest::qWaitFor([&] { return app.context.navigator.topName() == "/device-setting"; }));
  EXPECT_EQ(app.context.devices.devices()[0]->powerOnSettings().option,
            PowerOnOption::PowerRecovery);
}

// Somebody may rely on them, also when another app has set them.
TEST_F(DeviceSettingsTest, WhoRemovesALightReadsWhatBecomesOfItsPrograms) {
  const auto note = [&] {
    app.find("device_setting_delete_button")->forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(&app.view, Qt::Key_Space);
    app.find("confirm.cancel");
    app.clock().advance(2s);  // The light says which it has.
    const QString text = app.shows("confirm.note") ? textOf("confirm.note") : QString();
    QTest::keyClick(&app.view, Qt::Key_Escape);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !app.shows("confirm.cancel"); }));
    return text;
  };
  EXPECT_EQ(note(), "");
  const qint64 tomorrow = app.clock().now().addDays(1).toSecsSinceEpoch();
  strip().operate(
      {light_command::Timer,
       setTimerRequest({.timestamp = tomorrow, .enabled = true, .index = 2}).payload()});
  EXPECT_TRUE(note().contains("switched off"));
  strip().unplug();
  app.clock().advance(30s);
  EXPECT_TRUE(note().contains("out of reach"));
}

TEST(DeviceSettings, ShowAllThatTheirControllerTells) {
  QString pages;
  for (QDirIterator files(":/qt/qml/Vantrel/firmware", {"*.qml"}); files.hasNext();) {
    QFile page(files.next());
    ASSERT_TRUE(page.open(QIODevice::ReadOnly));
    pages += QString::fromUtf8(page.readAll());
  }
  const QMetaObject& controller = DeviceSettingsController::staticMetaObject;
  // Starts at propertyOffset() to pass over the properties inherited from base classes.
  for (int i = controller.propertyOffset(); i < controller.propertyCount(); ++i) {
    const QString name = controller.property(i).name();
    // The closing word boundary keeps a property from being taken as shown when a page merely uses
    // a longer name that begins with it.
    EXPECT_TRUE(pages.contains(QRegularExpression("controller\\." + name + "\\b")))
        << name.toStdString() << " has no place on a page";
  }
}

}  // namespace
