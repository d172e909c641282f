#include <gmock/gmock.h>

#include <QQuickItem>
#include <QTemporaryDir>
#include <QTest>

#include "app_view.h"
#include "simulated_ble_plugin.h"
#include "translation_store.h"

using namespace std::chrono_literals;

namespace {

QQuickItem* findItem(QQuickItem* root, const QString& name) {
  if (root->objectName() == name && root->isVisible()) return root;
  for (QQuickItem* child : root->childItems()) {
    if (QQuickItem* found = findItem(child, name)) return found;
  }
  return nullptr;
}

// The window of the application, with simulated lights and a clock that tests move.
class AddLightPageTest : public testing::Test {
 protected:
  AddLightPageTest() {
    initTranslations();
    showApp(context, view);
    context.bluetoothGate.start();
  }

  QQuickItem* item(const QString& name) {
    QQuickItem* found = nullptr;
    const bool isThere = QTest::qWaitFor(
        [&] { return (found = findItem(view.contentItem(), name)) != nullptr; }, 10'000);
    return isThere ? found : nullptr;
  }
  void click(const QString& name, int times = 1) {
    QQuickItem* const target = item(name);
    ASSERT_TRUE(target) << qPrintable(name);
    QTest::qWait(400);  // Until everything stands where it stays.
    const QPointF middle(target->width() / 2, target->height() / 2);
    const QPoint place = target->mapToScene(middle).toPoint();
    for (int i = 0; i < times; ++i) {
      QTest::mouseClick(&view, Qt::LeftButton, {}, place);
      QTest::qWait(50);
    }
  }
  SimulatedLight& lamp() { return plugin->light(0); }

  QTemporaryDir folder;
  SteppedClock* clock = new SteppedClock;  // The context's own.
  std::shared_ptr<SimulatedBlePlugin> plugin = std::make_shared<SimulatedBlePlugin>(*clock);
  AppContext context{Storage(folder.path(), folder.path()),
                     [this](Clock&, const Settings&) { return plugin; }, Settings(),
                     std::unique_ptr<Clock>(clock)};
  QQuickView view;
};

TEST_F(AddLightPageTest, AddsALightAndGoesHome) {
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(item("scan.title"));
  EXPECT_FALSE(findItem(view.contentItem(), "scan.rescan"));
  clock->advance(5200ms);
  ASSERT_TRUE(item("scan.done"));
  EXPECT_FALSE(item("scan.done")->isEnabled()) << "while a light is let in";
  clock->advance(15s);
  EXPECT_TRUE(item("scan.candidate." + lamp().address()));
  EXPECT_TRUE(item("scan.rescan"));
  click("scan.done");
  EXPECT_TRUE(QTest::qWaitFor([this] { return context.navigator.topName() == "/"; }));
  ASSERT_EQ(context.devices.devices().size(), 1);
  EXPECT_TRUE(context.devices.devices()[0]->isAuthorized()) << "it stays connected";
}

TEST_F(AddLightPageTest, ALongListDoesNotHideTheNextSearch) {
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(item("scan.title"));
  clock->advance(20s);
  const auto rescanIsBesideDone = [this] {
    return item("scan.rescan")->mapToScene({}).y() == item("scan.done")->mapToScene({}).y();
  };
  for (const int height : {780, 400, 780}) {  // With one light, a low window does the same.
    view.resize(420, height);
    EXPECT_TRUE(QTest::qWaitFor([&] { return rescanIsBesideDone() == (height < 500); })) << height;
  }
}

TEST_F(AddLightPageTest, ALowWindowShowsWhatASearchHasFound) {
  view.resize(420, 432);
  context.navigator.open(QStringLiteral("/scan"));
  for (const int found : {0, 1}) {
    ASSERT_TRUE(item("scan.title"));
    clock->advance(20s);
    QQuickItem* const card = item("scan.candidate." + plugin->light(found).address());
    ASSERT_TRUE(card);
    EXPECT_TRUE(QTest::qWaitFor([&] {
      return card->mapToScene({0, card->height()}).y() <= item("scan.done")->mapToScene({}).y();
    }));
    click("scan.rescan", 2);
    EXPECT_EQ(context.navigator.topName(), "/scan") << "\"Done\" stays where it is";
  }
}

TEST_F(AddLightPageTest, ADoubleClickBeginsASearchAndDoesNotEndIt) {
  for (const auto& light : plugin->lights()) light->unplug();
  view.resize(420, 432);
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(item("scan.title"));
  clock->advance(31s);
  QTest::qWait(400);  // Until everything stands where it stays.
  const QPointF middle(item("scan.rescan")->width() / 2, item("scan.rescan")->height() / 2);
  const QPoint place = item("scan.rescan")->mapToScene(middle).toPoint();
  click("scan.rescan");
  QTest::qWait(50);  // "Done" takes its place.
  QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval;
  QTest::mouseClick(&view, Qt::LeftButton, {}, place);
  EXPECT_EQ(context.navigator.topName(), "/scan");
}

TEST_F(AddLightPageTest, ASecondEnterDoesNotEndTheSearch) {
  for (const auto& light : plugin->lights()) light->unplug();
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(item("scan.title"));
  clock->advance(31s);
  item("scan.rescan")->forceActiveFocus(Qt::TabFocusReason);
  QTest::keyClick(&view, Qt::Key_Return);
  QTest::qWait(50);                         // Whatever takes the keyboard then has it.
  QTest::keyClick(&view, Qt::Key_Control);  // Also for a slow hand.
  QTest::keyClick(&view, Qt::Key_Return);
  EXPECT_EQ(context.navigator.topName(), "/scan");
}

TEST_F(AddLightPageTest, SaysWhatKeepsLightsAway) {
  plugin->setAvailability(BleAvailability::PoweredOff);
  clock->advance(100ms);
  click("bluetooth.continue");
  context.navigator.open(QStringLiteral("/scan"));
  QTest::qWait(100);
  clock->advance(100ms);
  EXPECT_TRUE(item("scan.settings"));
  plugin->setAvailability(BleAvailability::PoweredOn);
  for (const auto& light : plugin->lights()) light->unplug();
  clock->advance(100ms);
  EXPECT_TRUE(item("scan.title")) << "it goes on by itself";
  clock->advance(31s);
  EXPECT_TRUE(item("scan.nothing_found"));
  lamp().plugIn();
  click("scan.rescan");
  clock->advance(20s);
  EXPECT_TRUE(item("scan.candidate." + lamp().address()));
}

TEST_F(AddLightPageTest, TheKeyboardAloneIsEnough) {
  const auto press = [this](Qt::Key key) { QTest::keyClick(&view, key); };
  const auto focused = [this] { return view.activeFocusItem()->objectName(); };
  view.requestActivate();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&view));
  plugin->setAvailability(BleAvailability::PoweredOff);
  clock->advance(100ms);
  ASSERT_TRUE(item("bluetooth.turn_on"));
  EXPECT_EQ(focused(), "bluetooth.turn_on");
  press(Qt::Key_Tab);
  EXPECT_EQ(focused(), "bluetooth.continue");
  press(Qt::Key_Tab);
  EXPECT_EQ(focused(), "bluetooth.turn_on") << "nothing behind the gate";
  press(Qt::Key_Backtab);
  press(Qt::Key_Space);
  EXPECT_FALSE(context.bluetoothGate.isClosed());

  plugin->setAvailability(BleAvailability::PoweredOn);
  context.navigator.open(QStringLiteral("/scan"));
  ASSERT_TRUE(item("scan.done"));
  clock->advance(20s);
  QStringList visited;
  for (int i = 0; i < 4; ++i) {
    press(Qt::Key_Tab);
    visited << focused();
  }
  EXPECT_THAT(visited, testing::IsSupersetOf({"page.back", "scan.rescan", "scan.done"}));
  press(Qt::Key_Escape);
  EXPECT_TRUE(QTest::qWaitFor([this] { return context.navigator.topName() == "/"; }));
}

}  // namespace
