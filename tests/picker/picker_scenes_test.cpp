/*
 * Drives the whole application in a window through the colour picker and checks what becomes of
 * the colours when they are saved as a scene. The fixture adds one light; a test opens the picker
 * for it, then either clicks and types as a user would or calls the picker's controller directly,
 * and afterwards reads the stored scenes, the lights or the pixels of the window. Two kinds of
 * time are in play: the application's clock, which a test moves on with advance, and real time, in
 * which QTest::qWaitFor waits for sheets, toasts and animations. The later tests look at the page
 * itself: its layout in low windows, its keyboard use and its effect editor.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "app_in_window.h"
#include "color_picker_controller.h"
#include "effect_editor_controller.h"
#include "home_scene_controller.h"
#include "reading_aloud.h"

using namespace std::chrono_literals;

namespace {

// The colour picker of a light that is always there.
class PickerScenesTest : public testing::Test {
 protected:
  PickerScenesTest() {
    light = BleDevice::create(1, "mock-lamp-1", "Lamp", app.context.lightServices);
    app.context.devices.addDevice(light);
  }
  // What is under way ends before the application does.
  ~PickerScenesTest() override { app.clock().advance(std::chrono::minutes(1)); }

  void openPicker() { openPicker(light); }
  // The controller is looked up after the push, and picker is replaced with each call. After a pop
  // it still holds the controller of the page that was left, until the picker is opened again.
  void openPicker(const std::shared_ptr<BleDevice>& light) {
    app.context.navigator.push("/color-picker", {.value = QVariant::fromValue(light)});
    picker = app.context.container.find<ColorPickerController>();
  }
  SceneManager& scenes() { return app.context.scenes; }
  void saveAs(const QString& name) {
    app.click("scene.save.open");
    app.click("scene.save.new");
    QQuickItem* const field = app.find("rename.field");
    // Keys go to whichever item has the focus, so typing has to wait until the field has taken it.
    std::ignore = QTest::qWaitFor([&] { return field->hasActiveFocus(); }, 10'000);
    app.type(name);
    app.click("rename.save");
  }
  // And the sheets are out of the way again.
  bool isToastSoon(const QString& text) {
    // Waits up to ten seconds for three things at once: the toast with this very text, and both
    // sheets gone. A caller can therefore click on the page right after it returns true.
    return QTest::qWaitFor(
        [&] {
          return app.toast() == text && !app.shows("rename.field") && !app.shows("scene.save.new");
        },
        10'000);
  }

  // Declared before the application, so that it is destroyed after it and the directory lasts as
  // long as the application may use it.
  QTemporaryDir home;
  AppInWindow app{QDir(home.path())};
  std::shared_ptr<BleDevice> light;
  std::shared_ptr<ColorPickerController> picker;
};

}  // namespace

TEST_F(PickerScenesTest, KeepsWhatTheWheelShowsAndThenUpdatesIt) {
  openPicker();
  light->storeBrightness(0);
  const auto wheel = picker->activeWheelController();
  app.click("scene.save.open");
  EXPECT_TRUE(app.find("scene.save.new"));
  EXPECT_FALSE(app.shows("scene.save.update")) << "there is no scene yet";
  app.click("scene.save.new");
  // Nothing is typed here, so the scene gets the name that the field suggests.
  app.click("rename.save");
  ASSERT_TRUE(isToastSoon("Scene saved: New Scene 2"));
  const SceneModel first = scenes().scenes().first();
  EXPECT_EQ(first.sceneType, SceneType::Gradient);
  EXPECT_EQ(first.colors, picker->colorsToSave());
  // The light was set to 0, but the scene is to hold 0.01: a scene saved from a dark light must
  // not be stored as completely dark.
  EXPECT_EQ(first.brightness, 0.01);
  EXPECT_EQ(first.speed, 9);

  // Moving one pin is enough to make the colours differ from the first save, which the comparison
  // with first.colors relies on.
  ASSERT_TRUE(wheel->beginDrag(0));
  wheel->finishDrag({0, 1});
  light->storeBrightness(0.5);
  app.click("scene.save.open");
  app.click("scene.save.update");
  ASSERT_TRUE(isToastSoon("Scene updated: New Scene 2"));
  // An update replaces the stored scene. A second entry here would mean that it had been saved as
  // a new one.
  ASSERT_EQ(scenes().scenes().size(), 1);
  const SceneModel second = scenes().scenes().first();
  EXPECT_NE(second.colors, first.colors);
  EXPECT_EQ(second.colors, picker->colorsToSave());
  EXPECT_EQ(second.brightness, 0.5);

  app.click("scene.save.open");
  ASSERT_TRUE(app.find("scene.save.update"));
  // With both choices on offer, Enter has to lead to the field for a new name.
  QTest::keyClick(&app.view, Qt::Key_Return);
  EXPECT_TRUE(app.find("rename.field")) << "Enter overwrites nothing by itself";
  QTest::keyClick(&app.view, Qt::Key_Escape);
  // The field must be gone before saveAs runs, because that starts again from the button on the
  // page.
  ASSERT_TRUE(QTest::qWaitFor([&] { return !app.shows("rename.field"); }));
  saveAs("Dusk");
  ASSERT_TRUE(isToastSoon("Scene saved: Dusk"));
  EXPECT_EQ(scenes().scenes().size(), 2);
  // From now on the picker edits the new scene, not the one it was copied from.
  EXPECT_EQ(picker->editedSceneName(), "Dusk");
}

TEST_F(PickerScenesTest, ANewSceneIsOnAllLightsAndInSightAtHome) {
  const auto other = BleDevice::create(1, "mock-lamp-2", "Other", app.context.lightServices);
  app.context.devices.addDevice(other);
  const SceneColorPoint red = app.context.colors.mapper.colorToColorPoint(Qt::red).point;
  // Twelve scenes come before the new one, which makes the list longer than the window is wide, so
  // that the new card comes into sight only by scrolling.
  for (int i = 1; i <= 12; ++i) {
    scenes().createCustomScene({.name = QString("Scene %1").arg(i), .colors = {red}, .speed = 9});
  }
  openPicker();
  saveAs("Dusk");
  ASSERT_TRUE(isToastSoon("Scene saved: Dusk"));
  app.clock().advance(300ms);
  for (const auto& shining : {light, other}) {
    ASSERT_TRUE(shining->currentScene()) << qPrintable(shining->name());
    EXPECT_EQ(shining->currentScene()->scene().name, "Dusk");
  }

  app.context.navigator.pop();
  // The newest scene is the last in the list, and its id is part of the name of its card.
  QQuickItem* const card = app.find("scene.item." + QString::number(scenes().scenes().last().id));
  ASSERT_TRUE(card);
  EXPECT_TRUE(QTest::qWaitFor(
      [&] {
        // The card's rectangle is mapped to window coordinates, since its own do not change when
        // the list scrolls. Both edges must lie inside: a card that is half in sight does not
        // count.
        const QRectF place = card->mapRectToScene(card->boundingRect());
        return place.left() >= 0 && place.right() <= app.view.width();
      },
      10'000))
      << "the list has scrolled to it";
  // Rows count from 0, so the thirteenth scene is in row 12.
  EXPECT_EQ(app.context.container.find<HomeSceneController>()->currentRow(), 12);
}

// On its own wheel, and on the one of all colours.
TEST_F(PickerScenesTest, ASceneKeepsTheColorsThatNobodyMoved) {
  SceneModel scene{.name = "Dusk", .speed = 9};
  for (const char* color : {"#FF2080", "#3040FF", "#FFD0A0", "#20C040", "#FF6000"}) {
    scene.colors << app.context.colors.mapper.colorToColorPoint(QColor(color)).point;
  }
  // The returned scene replaces the local one because it carries the id under which it is looked
  // up below.
  scene = scenes().createCustomScene(scene);
  // The light is given the scene and the matching mode before the picker opens, so that the picker
  // edits this scene and savePickerScene writes to its id.
  light->storeCurrentScene(std::make_shared<SceneViewModel>(scene));
  light->storeLightMode(LightMode::PreScene);
  openPicker();
  for (const PickerPage page : {PickerPage::SpecialPage, PickerPage::StandardPage}) {
    picker->setPageMode(page);
    ASSERT_EQ(picker->pageMode(), page);
    // Saved on both pages without touching a pin. The comparison is exact, so colours that were
    // read back from rounded pin positions would already fail it.
    picker->savePickerScene();
    EXPECT_EQ(scenes().findById(scene.id)->colors, scene.colors) << int(page);
  }

  // The loop ended on the other page, and the drag below is meant for the scene's own wheel.
  picker->setPageMode(PickerPage::SpecialPage);
  const auto wheel = picker->activeWheelController();
  ASSERT_TRUE(wheel->beginDrag(0));
  wheel->finishDrag({0, 1});
  picker->savePickerScene();
  const SceneColorPoint moved = scenes().findById(scene.id)->colors.first();
  EXPECT_NE(moved, scene.colors.first());
  // Looking up the xy of the moved colour must give the very same point again, so that saving it
  // once more would not shift it.
  EXPECT_EQ(moved, app.context.colors.colorOfXy(moved.xy()).point)
      << "it lies where every wheel shows it";
}

TEST_F(PickerScenesTest, TheTabOfANewSceneShowsItsWheel) {
  openPicker();
  saveAs("Dusk");
  ASSERT_TRUE(isToastSoon("Scene saved: Dusk"));
  const auto rimOf = [&](const char* tab) {
    const QPoint middle = WindowUser::placeAtRest(*app.find(tab));
    const QImage window = app.view.grabWindow();
    QList<QRgb> rim;
    // Four pixels are read, 12 to the right, below, to the left and above the middle. The lists
    // differ as soon as one of the four does, so the two wheels may agree in some places.
    for (const QPoint way : {QPoint(12, 0), {0, 12}, {-12, 0}, {0, -12}}) {
      rim << window.pixel(middle + way);
    }
    return rim;
  };
  EXPECT_NE(rimOf("color_picker.mode.special"), rimOf("color_picker.mode.standard"));
}

// Whoever colours one light and updates the scene changes no other that still shows it as before.
TEST_F(PickerScenesTest, PinsLieWhereALightShinesWhenItsSceneWasUpdatedSince) {
  const auto other = BleDevice::create(1, "mock-lamp-2", "Other", app.context.lightServices);
  app.context.devices.addDevice(other);
  openPicker();
  // Saving puts the scene on both lights, which is why the other one has colours to compare with.
  ASSERT_TRUE(picker->savePickerSceneAs("Dusk"));
  app.clock().advance(300ms);
  // A copy, taken before the scene is changed, of what the other light shows and should go on
  // showing.
  const QList<PickedColor> shining = *other->pickedColors();

  picker->setPageMode(PickerPage::StandardPage);
  const auto wheel = picker->activeWheelController();
  ASSERT_TRUE(wheel->beginDrag(0));
  wheel->finishDrag({0, 1});
  app.clock().advance(300ms);
  picker->savePickerScene();
  app.clock().advance(300ms);
  // Makes sure that the stored scene and the other light have really parted. If they were still
  // equal, the pins could come from either and the checks below would prove nothing.
  ASSERT_NE(scenes().scenes().first().colorPointEntries().first().xy(), shining.first().xy());

  app.context.navigator.pop();
  openPicker(other);
  for (const PickerPage page : {PickerPage::SpecialPage, PickerPage::StandardPage}) {
    picker->setPageMode(page);
    ASSERT_EQ(picker->pageMode(), page);
    // The pins are compared by index, so their order has to match that of the light's colours as
    // well.
    const QList<PickedColor> pins = picker->activeWheelController()->palette()->wheelColorPoints();
    for (int i = 0; i < shining.size(); ++i) {
      EXPECT_EQ(pins[i].xy(), shining[i].xy()) << "colour " << i << " on page " << int(page);
    }
  }
}

TEST_F(PickerScenesTest, KeepsTheWhiteOfALightThatShinesWhite) {
  // The range has to reach below 1350 kelvin for the first case to be possible.
  light->setTemperatureRange(1000, 6500);
  openPicker();
  // Each colour temperature is paired with the xy that the saved colours must come close to. With
  // the tolerance of 0.015, the x for 2700 kelvin may lie between 0.445 and 0.475.
  const std::pair<int, XyPoint> whites[] = {{1350, {0.60, 0.38}}, {2700, {0.46, 0.41}}};
  for (const auto& [kelvin, shining] : whites) {
    light->setColorTemperature(kelvin);
    app.clock().advance(1s);
    picker->setPageMode(PickerPage::StandardPage);
    ASSERT_TRUE(picker->savePickerSceneAs("Reading"));
    app.clock().advance(1s);
    // Both passes save under the same name, so the scene is taken by its place: the newest is the
    // last.
    const SceneModel saved = scenes().scenes().last();
    for (const SceneColorPoint& color : saved.colors) {
      EXPECT_NEAR(color.cieX, shining.x, 0.015) << kelvin;
      EXPECT_NEAR(color.cieY, shining.y, 0.015) << kelvin;
    }
  }
}

// They were dark in the scene, and are lit afterwards.
TEST_F(PickerScenesTest, ANewSceneHoldsTheLightsThatAreLit) {
  const auto other = BleDevice::create(1, "mock-lamp-3", "Other", app.context.lightServices);
  app.context.devices.addDevice(other);
  const SceneModel reading =
      scenes().createCustomScene({.name = "Reading",
                                  .colors = {{.cieX = 0.3, .cieY = 0.3}},
                                  .speed = 9,
                                  .activeDeviceIds = QStringList{"mock-lamp-2"}});
  light->storeCurrentScene(std::make_shared<SceneViewModel>(reading));
  light->storeBrightness(0.26);
  openPicker();
  ASSERT_TRUE(picker->savePickerSceneAs("Television"));
  const auto television = scenes().findById(picker->editedSceneId());
  // The scene that the light was showing names only mock-lamp-2, which is not among the lights
  // here. Its id stays at the front, and the two lights that are present are added behind it.
  EXPECT_EQ(television->activeDeviceIds,
            QStringList({"mock-lamp-2", "mock-lamp-1", "mock-lamp-3"}));
  EXPECT_EQ(television->brightness, 0.26);
}

// What is only tried out is no scene of the user's.
TEST_F(PickerScenesTest, OffersNoSceneThatIsNotKept) {
  SceneModel preview{.id = SceneModel::previewId, .name = "Adrift"};
  const QList<PickedColor> colors = *light->pickedColors();
  // The preview gets the light's present colours, so that only its id sets it apart from an
  // ordinary scene on that light.
  for (const PickedColor& color : colors) preview.colors << color.point;
  preview.sceneType = SceneType::Gradient;
  light->storeCurrentScene(std::make_shared<SceneViewModel>(preview));
  openPicker();
  app.click("scene.save.open");
  EXPECT_TRUE(app.find("scene.save.new"));
  EXPECT_FALSE(app.shows("scene.save.update"));
  app.click("scene.save.new");
  app.click("rename.save");
  // The suggestion is built from the name of the preview with a 2 added, although no scene of that
  // name is stored.
  ASSERT_TRUE(isToastSoon("Scene saved: Adrift 2"));
  EXPECT_GE(scenes().scenes().first().id, 100);
}

TEST_F(PickerScenesTest, SaysWhenASceneCanNotBeKept) {
  openPicker();
  // The trigger makes each insert into the table fail, as a full disk would. It is created after
  // the picker is open, so that only the saving meets it.
  app.context.database.sqlite().execute(
      "CREATE TRIGGER full BEFORE INSERT ON scenes BEGIN SELECT RAISE(ABORT, 'disk full'); END");
  saveAs("Dusk");
  QQuickItem* const problem = app.find("rename.state");
  ASSERT_TRUE(problem);
  EXPECT_TRUE(QTest::qWaitFor(
      [&] { return problem->property("text") == "Failed to save scene. Please try again."; },
      10'000));
  // The failed scene must not remain in the list in memory either, or it would be shown but not
  // stored.
  EXPECT_TRUE(scenes().scenes().isEmpty());
}

TEST_F(PickerScenesTest, EscapeClosesFirstTheSheetAndThenThePage) {
  openPicker();
  app.click("scene.save.open");
  ASSERT_TRUE(app.find("scene.save.new"));
  QTest::keyClick(&app.view, Qt::Key_Escape);
  // The second Escape is meant for the page, so it may only be sent once the sheet is gone.
  ASSERT_TRUE(QTest::qWaitFor([&] { return !app.shows("scene.save.new"); }, 10'000));
  ASSERT_EQ(app.context.navigator.topName(), "/color-picker");
  QTest::keyClick(&app.view, Qt::Key_Escape);
  EXPECT_TRUE(QTest::qWaitFor([&] { return app.context.navigator.topName() == "/"; }, 10'000));
}

TEST_F(PickerScenesTest, TheStyleSheetFollowsTheWheel) {
  openPicker();
  QTest::qWait(1000);  // The cards of the lights fly over the button.
  app.click("color_picker.point_style.button");
  EXPECT_TRUE(app.find("point_style.flip"));
  app.click("point_style.scatter");
  EXPECT_TRUE(QTest::qWaitFor([&] { return !app.shows("point_style.flip"); }))
      << "free points have no sides";
  app.click("point_style.mirrored");
  EXPECT_TRUE(app.find("point_style.flip"));
}

TEST_F(PickerScenesTest, OnlyTheCardOfTheLightStaysBrightWhileItIsDimmed) {
  openPicker();
  QQuickItem* const card = app.find("color_picker.device.card.mock-lamp-1");
  ASSERT_TRUE(card);
  const auto lightnessAt = [&](const QQuickItem* item, double x, double y) {
    // The place is given as a share of the item's size: 0.1 and 0.5 mean close to the left edge,
    // halfway down.
    const QPointF place = item->mapToScene({item->width() * x, item->height() * y});
    return app.view.grabWindow().pixelColor(place.toPoint()).lightness();
  };
  const QQuickItem* const done = app.find("color_picker.top.done");
  // No pixel has a lightness of -1, so the first comparison fails and at least two looks are
  // needed.
  int onCard = -1;
  const auto isStill = [&] {
    const int before = std::exchange(onCard, lightnessAt(card, 0.1, 0.5));
    return onCard == before;
  };
  // The comma puts a pause of 200 ms before each look. The card counts as still when two looks in
  // a row find the same lightness, and onCard then holds that value for the comparison at the end.
  ASSERT_TRUE(QTest::qWaitFor([&] { return QTest::qWait(200), isStill(); }, 10'000));
  const int onButton = lightnessAt(done, 0.1, 0.5);
  app.click("color_picker.brightness.button");
  ASSERT_TRUE(app.find("color_picker.brightness.slider"));
  // The rest of the page must fall below half of its former lightness, for example from 200 to
  // under 100, while the card may change by no more than 2.
  EXPECT_TRUE(QTest::qWaitFor([&] { return lightnessAt(done, 0.1, 0.5) < 0.5 * onButton; }));
  EXPECT_NEAR(lightnessAt(card, 0.1, 0.5), onCard, 2);
}

// Red is where everybody goes first.
TEST_F(PickerScenesTest, InALowWindowNoButtonLiesOverARedPin) {
  app.view.resize(420, 432);
  light->setColors(QList{app.context.lightServices.pickedColorFromXy({0.68, 0.31})});
  openPicker();
  const auto placeOf = [this](const char* name) {
    QQuickItem* const item = app.find(name);
    app.placeAtRest(*item);
    // Mapped to the window, because rectangles of items with different parents can not be compared
    // otherwise.
    return item->mapRectToScene({0, 0, item->width(), item->height()});
  };
  const QRectF pin = placeOf("color_picker.pin.active.0");
  for (const char* const button : {"scene.save.open", "color_picker.top.more"}) {
    EXPECT_FALSE(placeOf(button).intersects(pin)) << button;
  }
}

// As on a small screen that shows everything more than twice as large.
TEST_F(PickerScenesTest, InTheLowestWindowNoButtonLiesOverAnother) {
  app.view.resize(420, 272);
  openPicker();
  QList<std::pair<const char*, QRectF>> places;
  for (const char* const name :
       {"scene.save.open", "color_picker.top.more", "color_picker.top.done",
        "color_picker.brightness.button", "color_picker.point_style.button",
        "color_picker.mode.temperature", "color_picker.mode.standard", "color_picker.mode.effect",
        "color_picker.device.card.mock-lamp-1"}) {
    QQuickItem* const item = app.find(name);
    ASSERT_TRUE(item) << name;
    app.placeAtRest(*item);
    const QRectF place = item->mapRectToScene({0, 0, item->width(), item->height()});
    for (const auto& [other, itsPlace] : places) {
      // Compares each item with those before it, so nine names give 36 pairs. Rectangles that
      // merely touch along an edge do not intersect.
      EXPECT_FALSE(place.intersects(itsPlace)) << name << " and " << other;
    }
    // Added only after the comparison, or the item would be found to lie over itself.
    places.append({name, place});
  }
}

TEST_F(PickerScenesTest, WhoChoosesALightByItsPinWithTheKeyboardGoesOnWithThatPin) {
  const auto other = BleDevice::create(1, "mock-lamp-2", "Other", app.context.lightServices);
  app.context.devices.addDevice(other);
  openPicker();
  // The white comes first and the colours after it, so the light ends up showing colours while a
  // white has been set before. That white must not be read out with its name.
  other->setColorTemperature(4000);
  other->setColors(QList{app.context.lightServices.pickedColorFromXy({0.68, 0.31})});
  light->setColorTemperature(2700);
  QQuickItem* const pin = app.find("color_picker.pin.other.mock-lamp-2");
  ASSERT_TRUE(pin);
  pin->forceActiveFocus(Qt::TabFocusReason);
  const ReadingAloud reading;
  EXPECT_EQ(QAccessible::queryAccessibleInterface(pin)->text(QAccessible::Name), "Other")
      << "it shows no white";
  // Created after the focus was set, so that it hears only what the key brings about.
  const Announcements announced;
  QTest::keyClick(&app.view, Qt::Key_Down);
  EXPECT_EQ(announced.said(), QStringList("Enter chooses Other")) << "before it can be carried";
  QTest::keyClick(&app.view, Qt::Key_Return);
  const auto focused = [&] { return app.view.activeFocusItem()->objectName(); };
  // Choosing the light turns its pin into the active one, which has another object name. The focus
  // has to move there, or the next arrow key would go astray.
  EXPECT_TRUE(QTest::qWaitFor([&] { return focused() == "color_picker.pin.active.0"; }))
      << qPrintable(focused());
}

TEST_F(PickerScenesTest, AnEffectOfOnesOwnIsNotLostWithoutAQuestion) {
  app.context.effectPresets.syncBuiltIns();
  openPicker();
  const auto isBack = [&] {
    return QTest::qWaitFor([&] { return app.context.navigator.topName() == "/color-picker"; });
  };
  // Opened and closed without a change, the editor must let go at once; a question would keep the
  // page from coming back.
  picker->addCustomEffect(EffectType::Candle);
  app.click("effect_editor.close");
  EXPECT_TRUE(isBack()) << "nothing was changed";

  const std::pair<const char*, std::function<void(EffectEditorController&)>> changes[] = {
      {"its name", [](EffectEditorController& editor) { editor.rename("Bath candle"); }},
      {"its speed", [](EffectEditorController& editor) { editor.setSpeed(3); }}};
  // Each pass begins on the picker and must end there, since the next one opens the editor from it
  // again.
  for (const auto& [what, change] : changes) {
    SCOPED_TRACE(what);
    picker->addCustomEffect(EffectType::Candle);
    ASSERT_TRUE(app.find("effect_editor.close"));
    change(*app.context.container.find<EffectEditorController>());
    app.click("effect_editor.close");
    app.click("confirm.cancel");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !app.shows("confirm.cancel"); }));
    EXPECT_EQ(app.context.navigator.topName(), "/effect-editor");
    // A window that refuses to close returns false from close, and the question has to appear once
    // more.
    EXPECT_FALSE(app.view.close()) << "the window asks as well";
    EXPECT_TRUE(app.find("confirm.cancel"));
    QTest::keyClick(&app.view, Qt::Key_Escape);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !app.shows("confirm.cancel"); }));
    // The first Escape only dismissed the question. This one asks to leave the editor and brings
    // the question back, which is then answered with yes.
    QTest::keyClick(&app.view, Qt::Key_Escape);
    app.click("confirm.action");
    EXPECT_TRUE(isBack());
  }
}
