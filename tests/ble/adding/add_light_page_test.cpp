/*
 * Drives the real window through the search for lights by mouse and keyboard, against simulated
 * lights. Two kinds of time are in play: the stepped clock moves searches and connections, while
 * qWait and qWaitFor let the window lay itself out and change pages in real time. A test therefore
 * advances the clock to get a result and waits to see it settle on the screen. Several tests guard
 * against one mishap, that a repeated click or key meant for a new search hits "Done" and leaves
 * the page.
 */
#include <gmock/gmock.h>

#include <QQuickItem>
#include <QTemporaryDir>
#include <QTest>

#include "app_view.h"
#include "simulated_ble_plugin.h"
#include "translation_store.h"
#include "window_user.h"

using namespace std::chrono_literals;

namespace {

// The window of the application, with simulated lights and a clock that tests move.
class AddLightPageTest : public testing::Test, public WindowUser {
 protected:
  AddLightPageTest() {
    initTranslations();
    showApp(context, view);
    context.bluetoothGate.start();
  }

  QQuickWindow& window() override { return view; }
  // Equal heights in the scene mean that both buttons share a row.
  bool isRescanBesideDone() {
    return find("scan.rescan")->mapToScene({}).y() == find("scan.done")->mapToScene({}).y();
  }
  SimulatedLight& lamp() { return plugin->light(0); }

  QTemporaryDir folder;
  // A plain pointer, because the context takes ownership below while tests go on moving the clock.
  // It stands before the plugin and the context, as members are initialised in this order and both
  // need it.
  SteppedClock* clock = new SteppedClock;  // The context's own.
  std::shared_ptr<SimulatedBlePlugin> plugin = std::make_shared<SimulatedBlePlugin>(*clock);
  AppContext context{Storage(folder.path(), folder.path()),
                     [this](Clock&, const Settings&) { return plugin; }, Settings(),
                     std::unique_ptr<Clock>(clock)};
  // Last, so that the window is destroyed before the context that it shows.
  QQuickView view;
};

TEST_F(AddLightPageTest, AddsALightAndGoesHome) {
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(find("scan.title"));
  EXPECT_FALSE(shows("scan.rescan"));
  // Long enough to find a light, but not to finish connecting to it.
  clock->advance(5200ms);
  ASSERT_TRUE(find("scan.done"));
  EXPECT_FALSE(find("scan.done")->isEnabled()) << "while a light is let in";
  clock->advance(15s);
  EXPECT_TRUE(find("scan.candidate." + lamp().address()));
  EXPECT_TRUE(find("scan.rescan"));
  click("scan.done");
  EXPECT_TRUE(QTest::qWaitFor([this] { return context.navigator.topName() == "/"; }));
  ASSERT_EQ(context.devices.devices().size(), 1);
  EXPECT_TRUE(context.devices.devices()[0]->isAuthorized()) << "it stays connected";
}

TEST_F(AddLightPageTest, ALongListDoesNotHideTheNextSearch) {
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(find("scan.title"));
  clock->advance(20s);
  // The window goes low and high again, so the layout must follow in both directions: beside
  // "Done" at 400, apart from it at 780.
  for (const int height : {780, 400, 780}) {  // With one light, a low window does the same.
    view.resize(420, height);
    EXPECT_TRUE(QTest::qWaitFor([&] { return isRescanBesideDone() == (height < 500); })) << height;
  }
}

TEST_F(AddLightPageTest, ALowWindowShowsWhatASearchHasFound) {
  view.resize(420, 432);
  context.navigator.open(QStringLiteral("/scan"));
  // The clicks at the end of the first round begin the search that must find the second light in
  // the next.
  for (const int found : {0, 1}) {
    ASSERT_TRUE(find("scan.title"));
    clock->advance(20s);
    QQuickItem* const card = find("scan.candidate." + plugin->light(found).address());
    ASSERT_TRUE(card);
    EXPECT_TRUE(QTest::qWaitFor([&] {
      // The lower edge of the card must not reach below the top of "Done", or the button would
      // cover the light just found.
      return card->mapToScene({0, card->height()}).y() <= find("scan.done")->mapToScene({}).y();
    }));
    // Taken once, so that both clicks land on the same spot even if the buttons move after the
    // first.
    const QPoint rescan = placeAtRest(*find("scan.rescan"));
    for (int i = 0; i < 2; ++i) {
      QTest::mouseClick(&view, Qt::LeftButton, {}, rescan);
      QTest::qWait(50);
    }
    EXPECT_EQ(context.navigator.topName(), "/scan") << "\"Done\" stays where it is";
  }
}

TEST_F(AddLightPageTest, SaysThatASearchHasFoundNoOtherLight) {
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(find("scan.title"));
  clock->advance(20s);
  ASSERT_TRUE(find("scan.rescan"));
  EXPECT_FALSE(shows("scan.nothing_found"));
  // Nobody advertises any more, so the second search must end empty, while the light from the
  // first stays on the list.
  for (const auto& light : plugin->lights()) light->unplug();
  click("scan.rescan");
  // Too early to say so: the search has only begun.
  EXPECT_FALSE(shows("scan.nothing_found"));
  clock->advance(31s);
  EXPECT_TRUE(find("scan.nothing_found"));
  EXPECT_TRUE(shows("scan.candidate." + lamp().address()));
}

TEST_F(AddLightPageTest, ADoubleClickBeginsASearchAndDoesNotEndIt) {
  for (const auto& light : plugin->lights()) light->unplug();
  view.resize(420, 432);
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(find("scan.title"));
  clock->advance(31s);
  ASSERT_TRUE(QTest::qWaitFor([&] { return isRescanBesideDone(); }));
  const QPoint place = placeAtRest(*find("scan.rescan"));
  QTest::mouseClick(&view, Qt::LeftButton, {}, place);
  QTest::qWait(50);  // "Done" takes its place.
  // QTest moves its time stamp on after a click to keep clicks apart. Taking that back makes the
  // next one count as the second half of a double click.
  QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval;
  QTest::mouseClick(&view, Qt::LeftButton, {}, place);
  EXPECT_EQ(context.navigator.topName(), "/scan");
}

TEST_F(AddLightPageTest, ASecondEnterDoesNotEndTheSearch) {
  for (const auto& light : plugin->lights()) light->unplug();
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(find("scan.title"));
  clock->advance(31s);
  // The first Return needs the focus on this button. The second goes to whatever has the focus by
  // then.
  find("scan.rescan")->forceActiveFocus(Qt::TabFocusReason);
  QTest::keyClick(&view, Qt::Key_Return);
  QTest::qWait(50);                         // Whatever takes the keyboard then has it.
  QTest::keyClick(&view, Qt::Key_Control);  // Also for a slow hand.
  QTest::keyClick(&view, Qt::Key_Return);
  EXPECT_EQ(context.navigator.topName(), "/scan");
}

TEST_F(AddLightPageTest, SaysWhatKeepsLightsAway) {
  plugin->setAvailability(BleAvailability::PoweredOff);
  clock->advance(100ms);
  // Passes the gate without Bluetooth, so that the page itself has to say what is wrong.
  click("bluetooth.continue");
  context.navigator.open(QStringLiteral("/scan"));
  QTest::qWait(100);
  clock->advance(100ms);
  EXPECT_TRUE(find("scan.settings"));
  plugin->setAvailability(BleAvailability::PoweredOn);
  // Before the clock moves, so that the search which starts by itself finds nothing.
  for (const auto& light : plugin->lights()) light->unplug();
  clock->advance(100ms);
  EXPECT_TRUE(find("scan.title")) << "it goes on by itself";
  clock->advance(31s);
  EXPECT_TRUE(find("scan.nothing_found"));
  // Just this one gets power again, and a new search must find it after the empty one.
  lamp().plugIn();
  click("scan.rescan");
  clock->advance(20s);
  EXPECT_TRUE(find("scan.candidate." + lamp().address()));
}

TEST_F(AddLightPageTest, TheKeyboardAloneIsEnough) {
  const auto press = [this](Qt::Key key) { QTest::keyClick(&view, key); };
  const auto focused = [this] { return view.activeFocusItem()->objectName(); };
  view.requestActivate();
  // Items have active focus only in an active window, and focused() relies on there being one.
  ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
  plugin->setAvailability(BleAvailability::PoweredOff);
  clock->advance(100ms);
  ASSERT_TRUE(find("bluetooth.turn_on"));
  EXPECT_EQ(focused(), "bluetooth.turn_on");
  press(Qt::Key_Tab);
  EXPECT_EQ(focused(), "bluetooth.continue");
  // From the second button Tab wraps to the first, so the focus stays within the gate.
  press(Qt::Key_Tab);
  EXPECT_EQ(focused(), "bluetooth.turn_on") << "nothing behind the gate";
  // Back from "turn on" to "continue", which Space then presses.
  press(Qt::Key_Backtab);
  press(Qt::Key_Space);
  EXPECT_FALSE(context.bluetoothGate.isClosed());

  plugin->setAvailability(BleAvailability::PoweredOn);
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(find("scan.done"));
  clock->advance(20s);
  QStringList visited;
  for (int i = 0; i < 4; ++i) {
    press(Qt::Key_Tab);
    visited << focused();
  }
  // Neither the order nor the fourth stop matters, only that Tab reaches these three.
  EXPECT_THAT(visited, testing::IsSupersetOf({"page.back", "scan.rescan", "scan.done"}));
  press(Qt::Key_Escape);
  EXPECT_TRUE(QTest::qWaitFor([this] { return context.navigator.topName() == "/"; }));
}

}  // namespace
