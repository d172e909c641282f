/*
 * Drives the scene editor's controller without a window, in a simulated home with two colour bulbs
 * and a wall switch. open() builds the controller from a photo or from a stored scene and puts it
 * into the container; the tests then change it and look at the glow of the lamps, the stored
 * scenes, the toasts and the current route. After a change the home's clock has to be advanced
 * before a glow is read, which open(), save() and leave() do themselves. Lamps are counted from 0,
 * and the switch comes last.
 */
#include "scene_creation_controller.h"

#include <gmock/gmock.h>

#include "../../scenes/scenes_at_home.h"
#include "paired_light_list.h"
#include "translation_store.h"

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

class SceneEditorTest : public testing::Test {
 protected:
  // English is fixed because the toasts are compared word by word. Both routes are defined before
  // the navigator is sent to one of them.
  SceneEditorTest() {
    initTranslations();
    translationStore().setLocale({"en", {}});
    navigator_.define({.name = "/"});
    navigator_.define({.name = "/finish-create-scene"});
    navigator_.reset("/");
    QObject::connect(&notices_, &Notices::toastRequested,
                     [this](const QString& text) { toasts_ << text; });
  }

  // The source is a Photo for a new scene or a SceneModel for a stored one. The route is opened
  // before its controller is made, and leave() ends them in the same order. The reference belongs
  // to the container and is dead once the controller has been removed.
  template <typename Source>
  SceneCreationController& open(const Source& source) {
    navigator_.open("/finish-create-scene");
    container_.put(makeController<SceneCreationController>(
        SceneCreationController::Services{.devices = home_.devices,
                                          .previews = home_.previews,
                                          .scenes = home_.scenes,
                                          .runtime = home_.runtime,
                                          .navigator = navigator_,
                                          .notices = notices_,
                                          .lightServices = home_.services,
                                          .lightCards = &cards_},
        source));
    QCoreApplication::processEvents();  // The first frame.
    home_.clock.advance(1s);
    return *container_.find<SceneCreationController>();
  }
  // Removing the controller starts the restoring of the lights; the second on the clock lets it
  // come to its end.
  void leave() {
    navigator_.pop();
    container_.remove<SceneCreationController>();
    home_.clock.advance(1s);
  }
  // Saving ends through events, so they are processed until the editor is no longer busy. A save
  // that is turned down at once never enters the loop.
  void save(SceneCreationController& editor) {
    editor.save();
    while (editor.isBusy()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    home_.clock.advance(1s);
  }
  // The colours pass through the home's own mapper, so the scene holds colour points and not RGB.
  // The white of 3000 is looked for again in the stored row.
  SceneCreationController::Photo photo(const QList<QColor>& colors) {
    SceneCreationController::Photo photo{.file = {}, .colors = {}, .colorTemperature = 3000};
    for (const QColor& color : colors) {
      photo.colors << home_.colors.mapper.colorToColorPoint(color).point;
    }
    return photo;
  }
  // Only light 1 belongs to this scene. Light 0 is therefore the one that has to go dark in the
  // editor and come back afterwards.
  SceneModel keptScene() {
    return home_.scenes.createCustomScene({.name = "Harbour",
                                           .colors = photo({Qt::red, Qt::green, Qt::blue}).colors,
                                           .brightness = 0.35,
                                           .speed = 4,
                                           .activeDeviceIds = QStringList{idOf(1)}});
  }
  QString idOf(int light) { return home_.device(light)->deviceId(); }
  const SimulatedLamp::Glow& glow(int light) { return home_.lamp(light).glow(); }

  // The order of the members matters: navigator_ and cards_ are built with references to those
  // above them, and are destroyed before them.
  ScenesAtHome home_{{colorBulb(1), colorBulb(2), wallSwitch()}};
  Container container_;
  Navigator navigator_{container_};
  Notices notices_;
  PairedLightList cards_{home_.devices, home_.status, container_};
  QStringList toasts_;
};

}  // namespace

TEST_F(SceneEditorTest, LightsShowTheSceneUntilThePersonHasHadEnough) {
  // Sets up what must be found again at the end: light 0 on with a white of 2700, light 1 off.
  home_.whites.pick(home_.device(0), 2700);
  home_.run(home_.device(1)->setPower(false));
  home_.clock.advance(1s);

  SceneCreationController& editor = open(photo({Qt::red, Qt::blue}));
  EXPECT_EQ(editor.lights()->rowCount(), 2) << "a switch takes part in no scene";
  EXPECT_FALSE(glow(1).on) << "somebody may sleep there";
  // A light that was off is left dark by the editor. Unticking and ticking it is the person's own
  // wish, and only then does it join in.
  editor.toggleDeviceChecked(idOf(1), false);
  editor.toggleDeviceChecked(idOf(1), true);
  home_.clock.advance(1s);
  EXPECT_TRUE(glow(1).on);
  // A copy, because glow() refers to the lamp's present state, which the shuffle is about to
  // change.
  const QByteArray colors = glow(0).colors;
  editor.shuffleColors();
  home_.clock.advance(1s);
  EXPECT_NE(glow(0).colors, colors);
  EXPECT_EQ(glow(0).colors, glow(1).colors);
  editor.setBrightnessPercent(20);
  home_.clock.advance(1s);
  EXPECT_NEAR(glow(0).brightness, 0.2, 0.005);
  editor.toggleDeviceChecked(idOf(0), false);
  home_.clock.advance(1s);
  EXPECT_FALSE(glow(0).on);
  EXPECT_TRUE(editor.hasUnsavedChanges());

  // The clock isn't advanced here, so the next editor starts before the first one's restoring is
  // over. It must not take the preview for the state to restore: light 0, last seen dark, still
  // has to return to its white of 2700.
  container_.remove<SceneCreationController>();
  open(photo({Qt::green}));  // Opened again while the lights are still being restored.
  leave();
  EXPECT_TRUE(glow(0).on);
  EXPECT_EQ(glow(0).mode, SimulatedLamp::Mode::White);
  EXPECT_EQ(glow(0).kelvin, 2700);
  EXPECT_EQ(glow(0).brightness, 1);
  EXPECT_FALSE(glow(1).on);
  EXPECT_TRUE(home_.scenes.scenes().isEmpty());
}

TEST_F(SceneEditorTest, LightsSwitchedInThePickerAreSwitchedInTheScene) {
  navigator_.define({.name = "/color-picker"});
  SceneCreationController& editor = open(photo({Qt::red}));
  editor.toggleDeviceChecked(idOf(0), false);
  home_.clock.advance(1s);

  // The picker is opened for the light in the first row, the one that was just unticked.
  editor.openColorPicker(
      qvariant_cast<PairedLight*>(editor.lights()->index(0, 0).data(PairedLightList::LightRole)));
  // Before this only light 1 was ticked. The lights are now switched directly, not through the
  // editor, and the ticks have to follow: only light 0 is left.
  home_.run(home_.device(0)->setPower(true));
  home_.run(home_.device(1)->setPower(false));
  EXPECT_THAT(editor.checkedDeviceIds(), ElementsAre(idOf(0))) << "the picker's cards show it";
  // Coming back from the picker must not bring the old ticks back. The events are processed first,
  // so that anything queued by the return has had its turn.
  navigator_.pop();
  QCoreApplication::processEvents();
  EXPECT_THAT(editor.checkedDeviceIds(), ElementsAre(idOf(0)));
  leave();
}

TEST_F(SceneEditorTest, KeepsANewSceneAndShowsIt) {
  home_.whites.pick(home_.device(1), 2700);
  home_.clock.advance(1s);
  SceneCreationController& editor = open(photo({QColor(255, 129, 66)}));
  // With no light ticked, save() must refuse and only show a toast.
  for (const int light : {0, 1}) editor.toggleDeviceChecked(idOf(light), false);
  save(editor);
  EXPECT_THAT(toasts_, ElementsAre("Please keep at least one light turned on"))
      << "and nothing is stored";
  EXPECT_TRUE(home_.scenes.scenes().isEmpty());

  editor.toggleDeviceChecked(idOf(0), true);
  editor.rename("  Evening  ");
  home_.clock.advance(1s);
  // The command may stand anywhere among those sent to the lamp, but its bytes have to match
  // exactly.
  EXPECT_THAT(home_.told(0), testing::Contains("AE 00 0E 17 95 9C 5B A5 95 9C 5B A5 95 9C 5B A5 "
                                               "95 9C 5B A5 95 9C 5B A5 FE 09 00 DE"));
  save(editor);
  // Read from the database and not from the store's list, so this checks what is really kept: the
  // name without the blanks round it and the photo's white.
  const db::Scene row = home_.database->select<db::Scene>().at(0);
  EXPECT_EQ(row.name, "Evening");
  EXPECT_EQ(row.sceneType, "gradient");
  EXPECT_EQ(row.colorTemperature, 3000);
  EXPECT_EQ(home_.scenes.scenes().first().activeDeviceIds, QStringList{idOf(0)});
  EXPECT_EQ(navigator_.topName(), "/");
  // A saved scene becomes the running one. That is why leave() below doesn't undo it on light 0,
  // while light 1, which was unticked, has its old white again.
  EXPECT_EQ(home_.runtime.currentSceneId(), row.id);
  leave();
  EXPECT_EQ(glow(0).mode, SimulatedLamp::Mode::Scene);
  EXPECT_EQ(glow(1).kelvin, 2700) << "it has no part in the scene";
}

TEST_F(SceneEditorTest, ChangesASceneOnlyWithASave) {
  const SceneModel kept = keptScene();
  SceneCreationController& editor = open(kept);
  // 0.35 times 100 need not be exactly 35 in floating point.
  EXPECT_NEAR(editor.brightnessPercent(), 35, 1e-9);
  EXPECT_EQ(editor.checkedDeviceIds(), QStringList{idOf(1)});
  EXPECT_FALSE(glow(0).on);

  // Each case starts from the stored scene, since the one before ends with resetToSaved(). A name
  // of blanks counts as no change, and so does a brightness of 35.000005 against 35, but 36 and a
  // name that differs only in its first letter's case do count.
  const struct {
    const char* what;
    std::function<void()> change;
    bool differs;
  } cases[] = {
      {"a name of blanks", [&] { editor.rename("   "); }, false},
      {"blanks round the name", [&] { editor.rename(" Harbour "); }, false},
      {"another name", [&] { editor.rename("harbour"); }, true},
      {"a tremble of the hand", [&] { editor.setBrightnessPercent(35.000005); }, false},
      {"brightness", [&] { editor.setBrightnessPercent(36); }, true},
      {"speed", [&] { editor.setSpeed(12); }, true},
      {"moving", [&] { editor.setAutoPlay(true); }, true},
      {"colours in another order", [&] { editor.shuffleColors(); }, true},
      {"another light", [&] { editor.toggleDeviceChecked(idOf(0), true); }, true},
  };
  for (const auto& c : cases) {
    c.change();
    EXPECT_EQ(editor.hasUnsavedChanges(), c.differs) << c.what;
    editor.resetToSaved();
    EXPECT_FALSE(editor.hasUnsavedChanges()) << c.what;
  }
  // Compares the whole scene: none of the changes above may have reached the store without a save.
  EXPECT_EQ(home_.scenes.scenes().first(), kept);

  editor.setSpeed(12);
  save(editor);
  // The list must hold exactly this one scene, so saving changes it in place, keeps its other
  // values and adds no second one.
  SceneModel changed = kept;
  changed.speed = 12;
  EXPECT_EQ(home_.scenes.scenes(), SceneList{changed});
}

TEST_F(SceneEditorTest, TellsWhatCouldNotBeSaved) {
  SceneCreationController& editor = open(keptScene());
  // Without this table both saving and deleting fail in the database, while the editor itself goes
  // on working.
  home_.database->sqlite().execute("DROP TABLE scene_colors");
  editor.setSpeed(12);
  save(editor);
  editor.deleteScene();
  EXPECT_THAT(toasts_, ElementsAre("Failed to save scene. Please try again.", "Delete failed"));
  EXPECT_EQ(navigator_.topName(), "/finish-create-scene") << "nothing is lost yet";
  EXPECT_TRUE(editor.hasUnsavedChanges());
}

TEST_F(SceneEditorTest, DeletesAScene) {
  home_.whites.pick(home_.device(0), 2700);
  home_.clock.advance(1s);
  // Light 0 is no part of the stored scene and so is dark in the editor. Deleting must not prevent
  // its return, which is checked last.
  open(keptScene()).deleteScene();
  leave();
  EXPECT_TRUE(home_.scenes.scenes().isEmpty());
  EXPECT_EQ(home_.runtime.currentSceneId(), std::nullopt);
  EXPECT_TRUE(glow(0).on) << "it was off only for the editor";
}
