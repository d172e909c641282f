#include <gmock/gmock.h>

#include <QTemporaryDir>

#include "app_in_window.h"
#include "contrast.h"
#include "home_scene_controller.h"
#include "simulated_ble_plugin.h"
#include "ui_prefs_in_qml.h"

using testing::Each;
using testing::Ge;

namespace {

// The window as it is after the start, with lights that are always there and one that is not.
class HomePageTest : public testing::Test {
 protected:
  void open(int lights, bool withOneAway = false) {
    addLights(lights);
    if (withOneAway) addLight("AA:BB", "Away");
    app.open();
  }
  // More than the window can show: nine scenes, four lights and two rooms.
  void openFull(QSize size = {420, 780}) {
    addScenes(9);
    addLights(4);
    context.areas.saveArea("Attic", "Attic", "sofa", {light(0).deviceId()});
    context.areas.saveArea("Cellar", "Cellar", "sofa", {light(1).deviceId()});
    app.open();
    view.resize(size);
    app.placeAtRest(*find("main.tab.0"));
  }
  void addScenes(int count) {
    for (int i = 1; i <= count; ++i) {
      context.scenes.createCustomScene({.name = QStringLiteral("Scene %1").arg(i),
                                        .colors = {{.cieX = 0.3, .cieY = 0.3}},
                                        .speed = 9});
    }
  }
  void addLights(int count) {
    for (int i = 1; i <= count; ++i) {
      const QString id = QStringLiteral("mock-lamp-%1").arg(i, 2, 10, QLatin1Char('0'));
      addLight(id, QStringLiteral("Lamp %1").arg(i));
    }
  }
  void addLight(const QString& id, const QString& name) {
    context.devices.addDevice(BleDevice::create(1, id, name, context.lightServices));
  }
  BleDevice& light(int index) { return *context.devices.devices().at(index); }

  QQuickItem* find(const QString& name) { return findBelow(view.contentItem(), name); }
  static QQuickItem* findBelow(QQuickItem* item, const QString& name) {
    if (item->objectName() == name) return item;
    for (QQuickItem* child : item->childItems()) {
      if (QQuickItem* found = findBelow(child, name)) return found;
    }
    return nullptr;
  }
  // A point of an item in the window; shares of its size.
  QPoint in(const QString& name, double x = 0.5, double y = 0.5) {
    QQuickItem* item = find(name);
    if (!item) throw std::runtime_error("There is no " + name.toStdString());
    return item->mapToScene({item->width() * x, item->height() * y}).toPoint();
  }
  void click(QPoint point) { QTest::mouseClick(&view, Qt::LeftButton, {}, point); }
  // As the second one of a double click, which may be a slow one.
  void clickAgain(QPoint point, int milliseconds = 0) {
    QTest::lastMouseTimestamp += milliseconds - QTest::mouseDoubleClickInterval;
    click(point);
  }
  void drag(QPoint from, QPoint way, int steps = 20) {
    QTest::mousePress(&view, Qt::LeftButton, {}, from);
    for (int i = 1; i <= steps; ++i) QTest::mouseMove(&view, from + way * i / steps, 20);
  }
  void turnWheel(QPointF point, int notches) {
    QWheelEvent event(point, view.mapToGlobal(point), {}, {0, 120 * notches}, Qt::NoButton, {},
                      Qt::NoScrollPhase, false);
    event.setTimestamp(QDateTime::currentMSecsSinceEpoch());  // Pages tell the speed by it.
    QCoreApplication::sendEvent(&view, &event);
  }
  void release(QPoint point) { QTest::mouseRelease(&view, Qt::LeftButton, {}, point); }
  // What scrolls the whole page with this item.
  QQuickItem* pageOf(const QString& name) {
    QQuickItem* outermost = nullptr;
    for (QQuickItem* item = find(name); item; item = item->parentItem()) {
      if (item->property("contentY").isValid()) outermost = item;
    }
    return outermost;
  }
  // Between the header and the tabs, where they can be clicked.
  bool isInSight(const QString& name) {
    const QQuickItem* item = find(name);
    const QRectF place = item->mapRectToScene({0, 0, item->width(), item->height()});
    const double top = find("home.header.panel")->height();
    return QRectF(0, top, view.width(), in("main.tab.0", 0, 0).y() - top).contains(place);
  }
  bool draws(int frames, int within) {
    const auto left =
        std::make_shared<int>(frames);  // Another thread's news may come after the end.
    const auto count =
        QObject::connect(&view, &QQuickWindow::frameSwapped, &view, [left] { --*left; });
    const bool isDone = QTest::qWaitFor([&] { return *left <= 0; }, within);
    QObject::disconnect(count);
    return isDone;
  }
  bool moves() { return draws(4, 10'000); }
  bool comesToRest() {
    return QTest::qWaitFor([&] { return !draws(1, 1000); }, 10'000);
  }

  QTemporaryDir home;
  AppAtHome app{QDir(home.path()), {}, [](Clock& clock, const Settings&) {
                  return std::make_shared<SimulatedBlePlugin>(clock);
                }};
  AppContext& context = app.context;
  QQuickView& view = app.view;
};

TEST_F(HomePageTest, StandsWhereItWasDrawn) {
  open(2);
  EXPECT_EQ(find("home.header.panel")->height(), 148);
  for (const char* card : {"device.card.mock-lamp-01", "device.card.mock-lamp-02"}) {
    EXPECT_NEAR(find(card)->width(), 102.333, 1e-3);
    EXPECT_EQ(find(card)->height(), 160);
  }
  EXPECT_EQ(in("device.card.mock-lamp-02", 0).x() - in("device.card.mock-lamp-01", 1).x(), 12);
}

TEST_F(HomePageTest, ALowWindowShowsTheSwitchesOfTheLights) {
  open(2);
  const QString lamp = "device.card.mock-lamp-01";
  const struct {
    const char* what;
    QSize size;
    int rooms = 0;
    const char* notice = "";
  } cases[] = {{"as it opens", {420, 780}},
               {"a laptop's screen at 150 %", {420, 641}},
               {"a small one at 150 %", {420, 432}},
               {"large again", {420, 780}},
               {"with a notice", {420, 780}, 0, "An update is available for all lights. Tap here."},
               {"with a room", {420, 780}, 1},
               {"with two, side by side", {1280, 641}, 2}};
  for (const auto& c : cases) {
    QQuickItem& notice = *find("firmware_update_notice");
    notice.setProperty("message", c.notice);
    for (int i = 0; i < c.rooms; ++i) {
      context.areas.saveArea(QString::number(i), "Den", "sofa", {light(i).deviceId()});
    }
    view.resize(c.size);
    EXPECT_TRUE(QTest::qWaitFor([&] {
      return view.contentItem()->size() == c.size && notice.opacity() == (*c.notice ? 1 : 0) &&
             in(lamp + ".card.switch", 0, 1).y() <= in("main.tab.0", 0, 0).y();
    })) << c.what;
  }
}

TEST_F(HomePageTest, ALowWindowShowsTheWayToTheFirstLight) {
  open(0);
  for (const int height : {312, 432, 639, 641, 720, 780}) {
    view.resize(420, height);
    EXPECT_TRUE(QTest::qWaitFor([&] {
      return view.contentItem()->height() == height &&
             in("home.lights.add", 0, 1).y() < in("main.tab.0", 0, 0).y();
    })) << height;
  }
}

TEST_F(HomePageTest, WhoChoosesASecondLightQuicklyDeletesNone) {
  open(3);
  view.resize(420, 432);  // Where the bar that deletes them rises close to them.
  app.click("home.header.edit");
  const QString second = "home.edit.light.mock-lamp-02";
  ASSERT_TRUE(app.find(second));
  turnWheel(in("home.header.panel", 0.5, 1.5), -10);
  app.placeAtRest(*find("home.edit.all_lights"));
  const QPoint mark = in(second, 0.5, 0.75);
  click(in("home.edit.light.mock-lamp-01", 0.5, 0.75));
  ASSERT_TRUE(app.find("home.edit.delete"));
  app.placeAtRest(*find("home.edit.delete"));
  click(mark);
  EXPECT_EQ(context.devices.devices().size(), 3);
  EXPECT_TRUE(find(second)->property("selected").toBool());
  click(in("home.edit.delete"));
  app.click("confirm.action");
  EXPECT_TRUE(QTest::qWaitFor([&] { return context.devices.devices().size() == 1; }));
  EXPECT_TRUE(QTest::qWaitFor([&] { return app.toast() == "Light deleted"; }));
}

TEST_F(HomePageTest, WhoDeletesALightThatWakesSomebodyIsAsked) {
  open(2);
  const qint64 rings = context.clock->now().addDays(1).toSecsSinceEpoch();
  context.devices.devices().first()->storeProgramSlots(
      {{0, {.timestamp = rings, .enabled = true}}, {1, {.timestamp = 1, .enabled = true}}});
  context.devices.devices().last()->storeProgramSlots({{0, {.timestamp = 1, .enabled = true}}});
  const auto deleteLight = [this](const QString& name) {
    app.click("home.header.edit");
    app.click("home.edit.light." + name);
    app.click("home.edit.delete");
  };
  deleteLight("mock-lamp-01");
  EXPECT_TRUE(app.find("confirm.note"));
  QTest::keyClick(&view, Qt::Key_Escape);
  EXPECT_EQ(context.devices.devices().size(), 2);
  ASSERT_TRUE(QTest::qWaitFor([&] { return !app.shows("confirm.cancel"); }));
  app.click("home.edit.delete");
  app.click("confirm.action");
  EXPECT_TRUE(QTest::qWaitFor([&] { return context.devices.devices().size() == 1; }));
  app.click("home.header.edit_done");
  deleteLight("mock-lamp-02");
  ASSERT_TRUE(app.find("confirm.action"));
  EXPECT_FALSE(app.shows("confirm.note")) << "it wakes nobody";
}

TEST_F(HomePageTest, StaysWhereItWasScrolledBehindAnotherPage) {
  open(1);
  view.resize(420, 500);
  const QString card = "device.card.mock-lamp-01";
  QQuickItem* const list = pageOf(card);
  ASSERT_TRUE(list);
  list->setProperty("contentY", list->property("contentHeight").toDouble() - list->height());
  const int place = in(card, 0, 0).y();
  context.navigator.push("/firmware-updates");
  EXPECT_TRUE(QTest::qWaitFor([&] { return !find(card)->isVisible(); }));
  context.navigator.pop();
  EXPECT_TRUE(QTest::qWaitFor([&] { return find(card)->isVisible(); }));
  EXPECT_EQ(in(card, 0, 0).y(), place);
}

TEST_F(HomePageTest, TheLibraryWaitsForALight) {
  open(0);
  const QQuickItem& library = *app.find("home.scene_library.open");
  EXPECT_FALSE(library.isEnabled());
  addLights(1);
  EXPECT_TRUE(QTest::qWaitFor([&] { return library.isEnabled(); }));
}

TEST_F(HomePageTest, ADoubleClickOpensWhatAClickOpens) {
  open(1);
  const struct {
    const char* what;
    int milliseconds;  // Between the clicks.
    const char* clicked;
    const char* opened;
  } cases[] = {{"a sheet, which stays", 0, "home.header.add", "home.add.room"},
               {"a sheet, by a slow hand", 600, "home.header.add", "home.add.room"},
               {"a page, and none of its scenes", 0, "home.scene_library.open", "page.back"}};
  for (const auto& c : cases) {
    const QPoint place = app.placeAtRest(*find(c.clicked));
    click(place);
    ASSERT_TRUE(app.find(c.opened)) << c.what;
    clickAgain(place, c.milliseconds);
    EXPECT_LT(app.placeAtRest(*find(c.opened)).y(), view.height()) << c.what;
    EXPECT_FALSE(app.shows("scene_gallery.preview.dialog")) << c.what;
    QTest::keyClick(&view, Qt::Key_Escape);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !app.shows(c.opened); })) << c.what;
  }
}

TEST_F(HomePageTest, ADoubleClickOpensThePageThatRisesBelowIt) {
  open(1);
  click(in("device.card.mock-lamp-01", 0.5, 0.3));
  const QPoint place = app.placeAtRest(*app.find("color_picker.top.more"));
  click(place);
  ASSERT_TRUE(app.find("device_setting_rename"));
  clickAgain(place, 250);
  QTest::qWait(400);  // It would be gone by then.
  EXPECT_EQ(context.navigator.topName(), "/device-setting");
}

TEST_F(HomePageTest, ADoubleClickReachesNothingThatHasComeInBetween) {
  open(1);
  view.resize(420, 432);
  const auto isOn = [this] {
    return find("home.header.power_toggle")->property("checked").toBool();
  };
  const bool wasOn = isOn();
  app.click("home.header.edit");
  const QPoint place = app.placeAtRest(*app.find("home.header.edit_done"));
  click(place);
  ASSERT_TRUE(QTest::qWaitFor([&] { return app.shows("home.header.power_toggle"); }));
  clickAgain(place, 300);
  EXPECT_EQ(isOn(), wasOn);

  for (const char* page : {"/settings", "/contact-us"}) context.navigator.push(page);
  const QPoint back = app.placeAtRest(*app.find("page.back"));
  click(back);
  QTest::qWait(300);
  clickAgain(back, 300);
  EXPECT_TRUE(QTest::qWaitFor([&] { return context.navigator.topName() == "/"; }))
      << "who clicks \"Back\" twice goes back twice";
}

TEST_F(HomePageTest, ADoubleClickThatClosesASheetReachesNothingBelowIt) {
  addScenes(1);
  open(1);
  const auto isOn = [this] {
    return find("home.header.power_toggle")->property("checked").toBool();
  };
  const bool wasOn = isOn();
  const QPoint power = app.placeAtRest(*app.find("home.header.power_toggle"));
  app.click("scene.item.100");
  for (const int milliseconds : {20, 120, 300}) {
    app.click("scene.more.100");
    app.placeAtRest(*app.find("scene.delete"));
    click(power);  // Beside the sheet.
    QTest::qWait(milliseconds);
    clickAgain(power, milliseconds);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !app.shows("scene.delete"); }));
    EXPECT_EQ(isOn(), wasOn) << milliseconds;
  }
  app.click("scene.more.100");
  app.click("scene.delete");
  const QPoint place = app.placeAtRest(*app.find("confirm.action"));
  QTest::lastMouseTimestamp += 2000;
  click(place);
  ASSERT_TRUE(QTest::qWaitFor([&] { return context.scenes.scenes().isEmpty(); }));
  clickAgain(place, 300);
  EXPECT_TRUE(app.shows("home.header.add")) << "and not the tab that lies there";
}

TEST_F(HomePageTest, AShakyHandAnswersNoQuestionUnread) {
  addScenes(1);
  open(1);
  app.click("scene.item.100");
  app.click("scene.more.100");
  const QPoint place = app.placeAtRest(*app.find("scene.delete"));
  clickAgain(place, 150);
  QTest::qWait(100);
  EXPECT_FALSE(app.shows("confirm.action"));
  QTest::lastMouseTimestamp += 1000;
  click(place);
  EXPECT_TRUE(app.find("confirm.action"));
  EXPECT_EQ(context.scenes.scenes().size(), 1);
}

TEST_F(HomePageTest, NoClickGoesThroughTheHeader) {
  openFull({420, 432});
  const QString scene = "scene.item.100";
  pageOf(scene)->setProperty("contentY", in(scene).y() - 30);  // Beside the header's title.
  const QPoint place = in(scene, 0.9, 0.5);
  ASSERT_EQ(place.y(), 30);
  click(place);
  QTest::qWait(100);
  EXPECT_FALSE(context.sceneRuntime.currentState().sessionOn(homeAllScope()));
}

TEST_F(HomePageTest, ADoubleClickOnASceneShowsItAndNoMore) {
  addLights(1);
  context.scenes.createCustomScene(
      {.name = "Sea", .colors = {{0.2, 0.2, 0xFF0000FF}, {0.3, 0.5, 0xFF00FF00}}, .speed = 9});
  app.open();
  const QPoint place = app.placeAtRest(*app.find("scene.item.100"));
  const auto session = [this] {
    return context.sceneRuntime.currentState().sessionOn(homeAllScope());
  };
  click(place);
  ASSERT_TRUE(QTest::qWaitFor([&] { return session(); }));
  clickAgain(place);
  EXPECT_EQ(session()->status(), ScenePlaybackStatus::Active);
}

TEST_F(HomePageTest, TheSceneOfTheLightsStaysInSightWhenThereIsLessRoom) {
  addScenes(30);
  addLights(1);
  const int scene = context.scenes.scenes()[20].id;
  spawn(context.sceneRuntime.makeSceneCurrentOnAllLights(scene), "[Test]");
  app.open();
  const QQuickItem* const tile = app.find(QStringLiteral("scene.item.%1").arg(scene));
  ASSERT_TRUE(tile);
  app.placeAtRest(*tile);
  view.resize(420, 600);  // One line of scenes instead of two.
  app.placeAtRest(*tile);
  const QRectF place = tile->mapRectToScene(tile->boundingRect());
  EXPECT_TRUE(QRectF({}, view.size()).contains(place)) << place.left();
}

// The row slides below the pointer: the chosen one comes into its middle.
TEST_F(HomePageTest, ADoubleClickOnAnEffectLetsItBurn) {
  uiPrefsOf(*view.engine()).setReducedMotion(true);
  context.effectPresets.syncBuiltIns();
  context.effectPresets.reload();
  open(1);
  context.navigator.push("/color-picker",
                         {.value = QVariant::fromValue(context.devices.devices()[0])});
  app.click("color_picker.mode.effect");
  for (const QString effect :
       {"fireplace-purple", "fireplace-green", "fireplace-default", "candle-orange"}) {
    const QPoint place = app.placeAtRest(*app.find("effect.card." + effect));
    click(place);
    QTest::qWait(100);
    clickAgain(place, 100);
    EXPECT_TRUE(app.find("effect.edit." + effect)) << qPrintable(effect);
    EXPECT_EQ(context.navigator.topName(), "/color-picker");
    app.click("effect.card.candle-warm-white");
  }
}

TEST_F(HomePageTest, ASceneWhoseLampIsGoneTakesTheNewOne) {
  addLights(2);
  context.scenes.createCustomScene({.name = "Bedside",
                                    .colors = {{.cieX = 0.3, .cieY = 0.3}},
                                    .speed = 9,
                                    .activeDeviceIds = QStringList("a broken lamp")});
  app.open();
  app.click("scene.item.100");
  app.click("scene.edit.100");
  const QQuickItem* const lamp = app.find("scene.edit.light.mock-lamp-02");
  ASSERT_TRUE(lamp);
  app.placeAtRest(*lamp);
  click(in("scene.edit.light.mock-lamp-02", 0.5, 0.82));
  app.click("scene.edit.save");
  ASSERT_TRUE(QTest::qWaitFor([&] { return context.sceneRuntime.currentSceneId() == 100; }));
  EXPECT_EQ(context.scenes.findById(100)->activeDeviceIds, QStringList("mock-lamp-02"));
}

TEST_F(HomePageTest, ARightClickEditsASceneWithoutPlayingItOnLampsThatAreOff) {
  addLights(2);
  addScenes(2);
  light(0).storePower(false);
  app.open();
  const auto edits = [&] {
    return QTest::qWaitFor([&] { return context.navigator.topName() == "/finish-create-scene"; });
  };
  const QPoint place = app.placeAtRest(*app.find("scene.item.101"));
  QTest::mouseClick(&view, Qt::RightButton, {}, place);
  EXPECT_TRUE(edits());
  context.navigator.pop();
  app.placeAtRest(*app.find("scene.item.101"));
  app.find("scene.item.101")->forceActiveFocus(Qt::TabFocusReason);
  QTest::keyClick(&view, Qt::Key_F2);
  EXPECT_TRUE(edits());
  EXPECT_FALSE(light(0).power());
  EXPECT_EQ(context.sceneRuntime.currentSceneId(), std::nullopt);
}

TEST(HomePage, MayEndBeforeItsLastCardsAreMade) {
  const QTemporaryDir home;
  {
    AppAtHome app{QDir(home.path()), {}, [](Clock& clock, const Settings&) {
                    return std::make_shared<SimulatedBlePlugin>(clock);
                  }};
    for (int i = 0; i < 400; ++i) {
      app.context.scenes.createCustomScene({.name = "Scene", .colors = {{}}, .speed = 9});
    }
    app.open();
    ASSERT_TRUE(app.find("scene.item.100"));
    EXPECT_FALSE(app.shows("scene.item.499"));
  }
  QCoreApplication::processEvents();  // Whoever waited for Bluetooth still has the page.
}

TEST_F(HomePageTest, AClickOnACardOpensItsColorsWhenTheLightIsThere) {
  open(1, true);
  QStringList told;
  QObject::connect(&context.notices, &Notices::toastRequested,
                   [&](const QString& message) { told << message; });
  click(in("device.card.AA:BB", 0.5, 0.3));
  EXPECT_EQ(context.navigator.topName(), "/");
  EXPECT_TRUE(told.join(QString()).contains("wall switch"));
  click(in("device.card.mock-lamp-01", 0.5, 0.3));
  EXPECT_EQ(context.navigator.topName(), "/color-picker");
}

// On the header and on rooms, however bright their lights are.
TEST_F(HomePageTest, WhatStandsOnTheColorsOfLightsCanBeRead) {
  uiPrefsOf(*view.engine()).setReducedMotion(true);
  openFull({420, 1000});
  const struct {
    const char* what;
    QList<QColor> attic, cellar;
  } cases[] = {{"blue and yellow", {0x3C3CFF, 0xFFEB3C}, {0x3C3CFF, 0x3CA0FF}},
               {"white beside violet", {0xFF64C8, 0xFFF8EC, 0x8C3CFF}, {0x8C3CFF, 0xFF3CFF}},
               {"warm and white", {0xFFD23C, 0xFF9A28}, {0xFFF8EC}},
               {"red and green", {0xFF3214, 0xFF3C78}, {0x3CFF3C, 0xFF3214}}};
  for (const auto& c : cases) {
    light(0).storeDisplayColors(c.attic);
    light(1).storeDisplayColors(c.cellar);
    for (int i : {2, 3}) light(i).storePower(false);
    for (const double level : {1.0, 0.41, 0.3, 0.01}) {
      for (int i : {0, 1}) light(i).storeBrightness(level);
      QTest::qWait(50);
      QList<QQuickItem*> names, signs;
      for (const char* pane : {"home.header.panel", "area.card.Attic", "area.card.Cellar"}) {
        for (auto* item : find(pane)->findChildren<QQuickItem*>()) {
          if (!item->isVisible()) continue;
          if (item->inherits("QQuickText")) names << item;
          if (item->inherits("Icon")) signs << item;
        }
      }
      for (const char* slider :
           {"home.header.brightness_slider", "area.brightness.Attic", "area.brightness.Cellar"}) {
        // The line alone.
        find(slider)->property("handle").value<QQuickItem*>()->setVisible(false);
        auto* const groove = find(slider)->property("background").value<QQuickItem*>();
        groove->setProperty("color", QColor(Qt::transparent));
        signs << groove->childItems().first();
      }
      ASSERT_EQ(names.size(), 6);
      ASSERT_EQ(signs.size(), 2 + 2 + 3);
      const std::vector<double> ofNames = contrastsOf(view, names),
                                ofSigns = contrastsOf(view, signs);
      EXPECT_THAT(ofNames, Each(Ge(4.5))) << c.what << " at " << level;
      EXPECT_THAT(ofSigns, Each(Ge(3))) << c.what << " at " << level;
    }
  }
}

TEST_F(HomePageTest, TheMouseWheelBringsFurtherCardsIntoSight) {
  open(9);
  const QPointF point = in("device.card.mock-lamp-02");
  const int before = in("device.card.mock-lamp-04").x();
  turnWheel(point, -1);
  turnWheel(point, -1);
  EXPECT_TRUE(QTest::qWaitFor([&] { return in("device.card.mock-lamp-04").x() <= before - 239; }));
  turnWheel(point, 5);
  EXPECT_TRUE(QTest::qWaitFor([&] { return in("device.card.mock-lamp-04").x() == before; }))
      << "and stops at the first";
}

TEST_F(HomePageTest, TheWheelReachesAllOfThePage) {
  openFull();
  const QString scene = "scene.item.102", lamp = "device.card.mock-lamp-02";
  const auto turnTenTimes = [&](QPoint pointer, int notches) {
    for (int i = 0; i < 10; ++i) QTest::qWait(50), turnWheel(pointer, notches);
  };
  const QPoint start = in(scene);
  ASSERT_FALSE(isInSight(lamp));
  turnTenTimes(start, -1);
  EXPECT_TRUE(QTest::qWaitFor([&] { return isInSight(lamp); }));
  turnTenTimes(in(lamp), 1);
  EXPECT_TRUE(QTest::qWaitFor([&] { return in(scene).y() == start.y(); }));
}

// The page still moves then, and could take the click for a hand that stops it.
TEST_F(HomePageTest, AClickRightAfterTheWheelReachesWhatItIsMeantFor) {
  open(40);
  context.navigator.push("/device-management");
  ASSERT_TRUE(app.find("mock-lamp-01"));
  const QPoint pointer = view.contentItem()->boundingRect().center().toPoint();
  for (int i = 0; i < 4; ++i) QTest::qWait(30), turnWheel(pointer, -1);
  click(pointer);
  EXPECT_EQ(context.navigator.topName(), "/device-setting");
}

TEST_F(HomePageTest, TheKeyboardReachesAllOfThePage) {
  uiPrefsOf(*view.engine()).setReducedMotion(true);
  openFull();
  const struct {
    const char* locale;
    QSize window;
  } cases[] = {{"en", {420, 780}}, {"ar", {420, 780}}, {"en", {1280, 720}}};
  for (const auto& c : cases) {
    translationStore().setLocale({c.locale, {}});
    view.resize(c.window);
    QTest::qWait(100);
    find("home.header.brightness_slider")->forceActiveFocus(Qt::TabFocusReason);
    QSet<QString> reached;
    QTest::keyClick(&view, Qt::Key_Tab);
    for (QString name; (name = view.activeFocusItem()->objectName()) != "main.tab.0";) {
      ASSERT_FALSE(reached.contains(name)) << name.toStdString();
      reached << name;
      EXPECT_TRUE(QTest::qWaitFor([&] { return isInSight(name); }, 1000))
          << name.toStdString() << " in " << c.locale;
      QTest::keyClick(&view, Qt::Key_Tab);
    }
    // Nine scenes, two ways to new ones, four lights with a switch and two rooms with a slider,
    // too.
    EXPECT_EQ(reached.size(), 9 + 2 + 4 * 2 + 2 * 3);
  }
}

TEST(HomePage, TheKeyboardMovesNoRowThatIsAllInSight) {
  for (const char* language : {"en", "ar"}) {
    const QTemporaryDir home;
    AppAtHome app{QDir(home.path()), {}, {}, QDateTime::currentDateTime(), language};
    app.context.devices.addDevice(
        BleDevice::create(1, "mock-lamp", "Lamp", app.context.lightServices));
    app.open();
    const QQuickItem& card = *app.find("device.card.mock-lamp");
    const QPoint place = app.placeAtRest(card);
    app.find("home.header.brightness_slider")->forceActiveFocus(Qt::TabFocusReason);
    while (!app.view.activeFocusItem()->objectName().startsWith("device.card")) {
      QTest::keyClick(&app.view, Qt::Key_Tab);
    }
    QTest::qWait(400);
    EXPECT_EQ(app.placeAtRest(card), place) << language;
  }
}

TEST_F(HomePageTest, ADragOnACardDimsOrScrollsAsItBegins) {
  openFull();
  const struct {
    const char* what;
    QPoint way;
    int steps;
    double brightness;
    bool scrolls;
  } cases[] = {
      {"up", {0, -60}, 20, 0.7, false},
      {"up, with a shaking hand", {8, -60}, 20, 0.7, false},
      {"up, in a hurry", {0, -60}, 3, 0.65, false},
      {"sideways", {-60, 0}, 20, 0.4, true},
      {"back and a little down", {60, 30}, 20, 0.4, true},
  };
  const auto showsLights = [&, pointer = in("scene.item.102")] {
    turnWheel(pointer, -1);
    return QTest::qWait(50), isInSight("device.card.mock-lamp-02");
  };
  ASSERT_TRUE(QTest::qWaitFor(showsLights));
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    light(1).setBrightness(0.4);
    const QPoint start = app.placeAtRest(*find("device.card.mock-lamp-02"));
    drag(start, c.way, c.steps);
    EXPECT_NEAR(light(1).brightness(), c.brightness, 0.07);
    const QPoint moved = in("device.card.mock-lamp-02") - start;
    EXPECT_EQ(moved.y(), 0) << "the page stands still";
    EXPECT_EQ(std::abs(moved.x()) > 20, c.scrolls);
    release(start + c.way);
  }
}

// Only cards near the window cost memory and time, and nobody may notice: not even while a list
// leaps to its end, with no moment in between.
TEST_F(HomePageTest, CardsInSightAreDrawnHoweverFarTheListLeaps) {
  constexpr int count = 60;
  addScenes(count);
  addLights(count);
  open(0);
  const QAbstractItemModel& scenes = *context.container.find<HomeSceneController>()->scenes();
  ASSERT_TRUE(QTest::qWaitFor([&] { return scenes.rowCount() == count; }));
  const auto isSeen = [&](QQuickItem* card) {
    double opacity = 1;
    for (QQuickItem* item = card; item; item = item->parentItem()) opacity *= item->opacity();
    const QRectF box = card->mapRectToScene({0, 0, card->width(), card->height()});
    return opacity == 1 && box.right() > 0 && box.left() < view.width();
  };
  const struct {
    const char* card;
    int first;
    int fitting;
  } lists[] = {{"scene.item.%1", 100, 6}, {"device.card.mock-lamp-%1", 1, 4}};
  for (const auto& list : lists) {
    const auto cardOf = [&](int number) {
      return find(QString(list.card).arg(list.first + number, 2, 10, QLatin1Char('0')));
    };
    EXPECT_FALSE(cardOf(count - 1)) << "far away";
    QQuickItem* scroller = cardOf(0);
    while (!scroller->property("contentX").isValid()) scroller = scroller->parentItem();
    const double end = scroller->property("contentWidth").toDouble() - scroller->width();
    for (const double place : {0.0, 300.0, end, end / 2}) {
      scroller->setProperty("contentX", place);
      int seen = 0;
      for (int i = 0; i < count; ++i) {
        QQuickItem* const card = cardOf(i);
        if (card && isSeen(card)) ++seen;
      }
      EXPECT_GE(seen, list.fitting) << list.card << " at " << place;
    }
  }
}

TEST_F(HomePageTest, EnterNeverDeletesAScene) {
  openFull();
  const auto openSheetOf = [this](int id) {
    app.click(QStringLiteral("scene.item.%1").arg(id));
    app.click(QStringLiteral("scene.more.%1").arg(id));
    return app.find("scene.delete") != nullptr;
  };
  ASSERT_TRUE(openSheetOf(100));
  app.click("scene.delete");
  app.click("confirm.action");
  ASSERT_TRUE(QTest::qWaitFor([&] { return !app.shows("confirm.action"); }));
  const qsizetype scenes = context.scenes.scenes().size();
  ASSERT_TRUE(openSheetOf(101));
  QTest::keyClick(&view, Qt::Key_Return);
  EXPECT_TRUE(app.find("rename.field")) << "it copies";
  EXPECT_EQ(context.scenes.scenes().size(), scenes);
}

TEST_F(HomePageTest, ASceneThatIsCarriedFindsAllTilesOfOneWidth) {
  openFull();
  click(in("scene.item.100"));
  const auto width = [this] { return find("scene.item.100")->width(); };
  ASSERT_TRUE(QTest::qWaitFor([&] { return width() == 152; }));
  const QPoint hand = in("scene.item.101");
  const double neighbour = in("scene.item.102").x();
  QTest::mousePress(&view, Qt::LeftButton, {}, hand);
  ASSERT_TRUE(QTest::qWaitFor([&] { return width() != 152; }));
  EXPECT_EQ(width(), 104) << "at once";
  EXPECT_EQ(in("scene.item.102").x(), neighbour - 48) << "without a gap";
  release(hand);
  EXPECT_EQ(width(), 104);
  EXPECT_TRUE(QTest::qWaitFor([&] { return width() == 152; }));
}

TEST_F(HomePageTest, ScenesAndLightsAreMovedByKeyboard) {
  openFull({420, 1000});  // With room for two lines of scenes.
  const auto press = [this](const char* name, Qt::Key key) {
    find(name)->forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(&view, key, Qt::ControlModifier);
    EXPECT_EQ(view.activeFocusItem(), find(name)) << name;
  };
  const auto scenes = [this] {
    QList<int> ids;
    for (const SceneModel& scene : context.scenes.scenes().first(4)) ids << scene.id;
    return ids;
  };
  press("scene.item.100", Qt::Key_Right);
  EXPECT_EQ(scenes(), QList<int>({101, 102, 100, 103}));
  press("scene.item.100", Qt::Key_Down);
  EXPECT_EQ(scenes(), QList<int>({101, 102, 103, 100}));
  press("scene.item.101", Qt::Key_Up);
  press("scene.item.101", Qt::Key_Left);
  EXPECT_EQ(scenes(), QList<int>({101, 102, 103, 100})) << "there is nothing beyond the first";
  QTest::keyClick(&view, Qt::Key_Right);
  EXPECT_EQ(view.activeFocusItem(), find("scene.item.103"));
  QTest::keyClick(&view, Qt::Key_Down);
  EXPECT_EQ(view.activeFocusItem(), find("scene.item.100"));

  app.click("home.header.edit");
  ASSERT_TRUE(app.find("home.edit.light.mock-lamp-01"));
  press("home.edit.light.mock-lamp-01", Qt::Key_Right);
  EXPECT_EQ(light(0).deviceId(), "mock-lamp-02");
  app.click("home.header.edit_done");
  QStringList way;
  app.find("device.card.mock-lamp-02.card")->forceActiveFocus(Qt::TabFocusReason);
  for (int i = 0; i < 4; ++i) {
    way << view.activeFocusItem()->objectName().section(".card.", 1);
    QTest::keyClick(&view, Qt::Key_Tab);
  }
  EXPECT_EQ(way, QStringList({"mock-lamp-02.card", "mock-lamp-02.card.switch", "mock-lamp-01.card",
                              "mock-lamp-01.card.switch"}));
}

TEST_F(HomePageTest, EscapeTakesBackASceneThatIsCarried) {
  openFull();
  const QPoint hand = in("scene.item.100");
  const QPoint other = in("scene.item.102");
  QTest::mousePress(&view, Qt::LeftButton, {}, hand);
  const auto isCarried = [this] {
    return find("scene.item.100")->parentItem()->parentItem()->opacity() < 1;
  };
  ASSERT_TRUE(QTest::qWaitFor(isCarried));
  for (int i = 1; i <= 10; ++i) QTest::mouseMove(&view, hand + (other - hand) * i / 10, 20);
  QTest::keyClick(&view, Qt::Key_Escape);
  release(other);
  EXPECT_EQ(context.scenes.scenes().first().id, 100);
  EXPECT_TRUE(QTest::qWaitFor([&] { return in("scene.item.100") == hand; }));
}

TEST_F(HomePageTest, TheKeyboardStaysWhereASceneWasDeletedOrCopied) {
  openFull();
  const auto press = [this](const char* row) {
    app.placeAtRest(*app.find(row));
    app.find(row)->forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(&view, Qt::Key_Control);  // Or the next key counts as pressed twice.
    QTest::keyClick(&view, Qt::Key_Return);
  };
  const auto choose = [&](const char* scene, const char* what) {
    app.click(QStringLiteral("scene.item.%1").arg(scene));
    app.find(QStringLiteral("scene.more.%1").arg(scene))->forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(&view, Qt::Key_Return);
    press(what);
  };
  const auto focused = [this] { return view.activeFocusItem()->objectName(); };
  choose("102", "scene.delete");
  press("confirm.action");
  EXPECT_TRUE(QTest::qWaitFor([&] { return focused() == "scene.item.103"; }))
      << qPrintable(focused());
  choose("103", "scene.copy");
  QQuickItem* const field = app.find("rename.field");
  ASSERT_TRUE(field && QTest::qWaitFor([&] { return field->hasActiveFocus(); }));
  app.type("!");
  QTest::keyClick(&view, Qt::Key_Return);
  ASSERT_TRUE(QTest::qWaitFor([&] { return context.scenes.scenes().size() == 9; }));
  EXPECT_TRUE(QTest::qWaitFor([&] { return focused() == "scene.item.103"; }))
      << qPrintable(focused());
  QTest::qWait(300);
  EXPECT_EQ(focused(), "scene.item.103");
}

TEST_F(HomePageTest, ACardSwitchesAndDimsItsLight) {
  open(2);
  click(in("device.card.mock-lamp-01", 0.5, 0.82));
  EXPECT_FALSE(light(0).power());
  EXPECT_TRUE(light(1).power());

  const QPoint start = in("device.card.mock-lamp-02");
  drag(start, {0, 110});  // Half of the way from the brightest to the dimmest.
  const double dimmed = light(1).brightness();
  EXPECT_NEAR(dimmed, 0.4, 0.06);
  release(start + QPoint(0, 110));
  EXPECT_EQ(light(1).brightness(), dimmed);
  EXPECT_EQ(light(0).brightness(), 1);
  EXPECT_EQ(context.navigator.topName(), "/") << "a drag is no click";
}

TEST_F(HomePageTest, ADragOnASheetReachesNoLightBelowIt) {
  open(2);
  const QPoint card = app.placeAtRest(*find("device.card.mock-lamp-02"));
  const auto dragThere = [&] {
    drag(card, {0, 110});
    release(card + QPoint(0, 110));
    EXPECT_EQ(light(1).brightness(), 1);
  };
  app.click("home.header.add");
  app.placeAtRest(*app.find("home.add.photo"));
  dragThere();
  QTest::keyClick(&view, Qt::Key_Escape);
  context.navigator.push("/area-editor");
  QTest::qWait(500);
  dragThere();
}

TEST_F(HomePageTest, TheStripScrollsUnderTheMouse) {
  open(8);
  const int before = in("device.card.mock-lamp-01").x();
  const QPoint start = in("device.card.mock-lamp-03");
  drag(start, {-150, 0});
  release(start - QPoint(150, 0));
  const int dragged = in("device.card.mock-lamp-01").x();
  EXPECT_LT(dragged, before - 100);
  EXPECT_EQ(light(2).brightness(), 1);

  turnWheel(start, -1);
  const int turned = app.placeAtRest(*find("device.card.mock-lamp-01")).x();
  EXPECT_LT(turned, dragged) << "a plain wheel turns up and down only";

  context.devices.removeDevice(context.devices.devices().last());
  EXPECT_EQ(app.placeAtRest(*find("device.card.mock-lamp-01")).x(), turned);
}

TEST_F(HomePageTest, TheHeaderRulesAllLights) {
  open(2);
  click(in("home.header.power_toggle"));
  EXPECT_FALSE(light(0).power() || light(1).power());
  click(in("home.header.brightness_slider"));
  EXPECT_TRUE(light(0).power() && light(1).power());
  EXPECT_EQ(light(0).brightness(), 0.5);
  drag(in("home.header.brightness_slider"), {9, 0});
  release(in("home.header.brightness_slider") + QPoint(9, 0));
  EXPECT_NEAR(light(1).brightness(), 0.52, 0.015) << "not only in steps";
  app.clock().advance(std::chrono::seconds(1));  // The percentage gives way to the buttons.
  app.click("home.header.add");
  app.click("home.add.light");
  EXPECT_TRUE(QTest::qWaitFor([&] { return context.navigator.topName() == "/scan"; }));
  context.navigator.pop();
  app.clock().advance(std::chrono::seconds(1));  // The search for lights comes to its end.
}

TEST_F(HomePageTest, WhoDimsAllLightsWakesNobody) {
  open(2);
  light(0).storePower(false);
  light(1).setBrightness(0.5);
  const QPoint knob = app.placeAtRest(*app.find("home.header.brightness_slider"));
  const QPoint besideItsMiddle = knob + QPoint(7, 0);
  const QPoint there = in("home.header.brightness_slider", 0.3);
  drag(besideItsMiddle, there - besideItsMiddle);
  QTest::mouseMove(&view, there + QPoint(9, 0), 20);  // Not quite so dark.
  release(there + QPoint(9, 0));
  EXPECT_FALSE(light(0).power());
  EXPECT_NEAR(light(1).brightness(), 0.32, 0.05);
  click(in("home.header.brightness_slider", 0.6));
  EXPECT_TRUE(light(0).power()) << "who asks for more light gets it from all";
}

TEST_F(HomePageTest, StepsOfTheKeyboardAskARoomForMoreLightAsADragDoes) {
  addLights(2);
  light(0).storePower(false);
  light(1).setBrightness(0.5);
  context.areas.saveArea("Attic", "Attic", "sofa", {light(0).deviceId(), light(1).deviceId()});
  app.open();
  app.find("area.brightness.Attic")->forceActiveFocus(Qt::TabFocusReason);
  for (int i = 0; i < 6; ++i) QTest::keyClick(&view, Qt::Key_Up);
  EXPECT_TRUE(light(0).power());
}

TEST_F(HomePageTest, TheLibraryShowsThreeOfItsScenesAndComesToRest) {
  open(0);
  QSet<QUrl> pictures;
  const std::function<void(const QQuickItem*)> collect = [&](const QQuickItem* item) {
    if (item->property("loaded").toBool()) pictures.insert(item->property("source").toUrl());
    for (const QQuickItem* child : item->childItems()) collect(child);
  };
  const auto areShown = [&] {
    collect(find("home.scene_library.previews"));
    return pictures.size() == 3;
  };
  EXPECT_TRUE(QTest::qWaitFor(areShown, 30000)) << pictures.size();
  EXPECT_TRUE(comesToRest());
}

TEST_F(HomePageTest, NothingIsDrawnForHiddenTabs) {
  open(2);
  const auto scene = std::make_shared<SceneViewModel>(SceneModel{.speed = 12});
  SceneModel moving{.speed = 12};
  const QList<PickedColor> colors = *light(0).pickedColors();
  for (const PickedColor& color : colors) moving.colors << color.point;
  scene->setScene(moving);
  light(0).storeCurrentScene(scene);
  light(0).storeScenePlaying(true);
  EXPECT_TRUE(moves()) << "its colours do";
  click(in("main.tab.2"));
  EXPECT_TRUE(comesToRest());
  click(in("main.tab.0"));
  EXPECT_TRUE(moves());
}

TEST_F(HomePageTest, TheKeyboardReachesLightsThatAreOutOfSight) {
  open(9);
  find("device.card.mock-lamp-01.card")->forceActiveFocus(Qt::TabFocusReason);
  for (int card = 1; card < 9; ++card) {
    for (int stop = 0; stop < 2; ++stop) QTest::keyClick(&view, Qt::Key_Tab, {}, 100);
  }
  const QQuickItem* last = find("device.card.mock-lamp-09.card");
  app.placeAtRest(*last);
  ASSERT_EQ(view.activeFocusItem(), last);
  EXPECT_TRUE(QTest::qWaitFor([&] { return last->mapToScene({last->width(), 0}).x() <= 420; }));
  for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_Space}) QTest::keyClick(&view, key);
  EXPECT_FALSE(light(8).power());
}

TEST_F(HomePageTest, TheKeyboardComesBackToTheLastOfManyLights) {
  open(40);
  const QQuickItem* cards = find("device.card.mock-lamp-01");
  while (!cards->parentItem()->property("contentX").isValid()) cards = cards->parentItem();
  ASSERT_TRUE(QTest::qWaitFor([&] { return cards->childItems().size() >= 40; }));
  find("main.tab.0")->forceActiveFocus(Qt::TabFocusReason);
  QTest::keyClick(&view, Qt::Key_Backtab);
  ASSERT_EQ(view.activeFocusItem()->objectName(), "device.card.mock-lamp-40.card");
  EXPECT_TRUE(view.activeFocusItem()->property("visualFocus").toBool());
  EXPECT_TRUE(QTest::qWaitFor([&] { return isInSight("device.card.mock-lamp-40.card"); }));
}

TEST_F(HomePageTest, CanBeUsedByKeyboardAndIsReadOut) {
  open(2);
  QStringList order;
  for (int i = 0; i < 30; ++i) {
    QTest::keyClick(&view, Qt::Key_Tab);
    QQuickItem* focus = view.activeFocusItem();
    ASSERT_TRUE(focus);
    QAccessibleInterface* spoken = QAccessible::queryAccessibleInterface(focus);
    ASSERT_TRUE(spoken) << qPrintable(focus->objectName());
    EXPECT_NE(spoken->text(QAccessible::Name), "") << qPrintable(focus->objectName());
    if (order.contains(focus->objectName())) break;
    order << focus->objectName();
  }
  EXPECT_EQ(QAccessible::queryAccessibleInterface(find("main.tab.0"))->role(),
            QAccessible::PageTab);
  EXPECT_EQ(order.join(" ").toStdString(),
            "home.header.add home.header.edit home.header.power_toggle "
            "home.header.brightness_slider home.scene_library.open home.create_from_photo.open "
            "device.card.mock-lamp-01.card "
            "device.card.mock-lamp-01.card.switch device.card.mock-lamp-02.card "
            "device.card.mock-lamp-02.card.switch main.tab.0 main.tab.1 main.tab.2 main.tab.3");
}

}  // namespace
