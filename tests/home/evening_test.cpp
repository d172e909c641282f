/*
 * Plays out evenings in a simulated home and checks that lamps and application agree afterwards. A
 * test acts through the pages, as somebody at the screen would, or through operate() on a lamp, as
 * with another app or at the lamp itself. Then it lets simulated time pass and compares looks,
 * which are lines of text, with those from before. The fixture holds one home at a time; start()
 * replaces it with a new one, and restart() with one that remembers. References to pages, lamps
 * and cards belong to that home and end with it or with their page.
 */
#include <QTimer>

#include "area_controller.h"
#include "color_maths.h"
#include "color_picker_controller.h"
#include "command_requests.h"
#include "desktop_sync_session.h"
#include "effect_editor_controller.h"
#include "evening_at_home.h"
#include "home_scene_controller.h"
#include "light_frame.h"
#include "music_sync_device_picker.h"
#include "paired_light.h"
#include "program_editor_controller.h"
#include "scene_creation_controller.h"
#include "scene_global_controller.h"
#include "scene_library_view.h"
#include "temperature_picker_controller.h"

using namespace std::chrono_literals;

namespace {

// Indexes for lamp(), light() and card(). They must stay in the order of roster().
enum { strip, second, bulb, floorLamp, whiteLamp };

QList<LightModel> roster() {
  const auto light = [](const char* address, const char* name, uint8_t colors) {
    return LightModel{.address = address,
                      .name = name,
                      .number = "LB05",
                      .colorPoints = colors,
                      .fineBrightness = true,
                      .kelvinRange = {{2000, 6500}},
                      .segments = 1};
  };
  // The last number is how many colours a light has. The strips have as many as a scene, the bulb
  // and the floor lamp fewer, and the white lamp none, so one scene meets each of these cases.
  return {light("C4:5D:83:30:00:01", "Strip", 5), light("C4:5D:83:30:00:02", "Second", 5),
          light("C4:5D:83:30:00:03", "Bulb", 1), light("C4:5D:83:30:00:04", "Floor lamp", 3),
          light("C4:5D:83:30:00:05", "White lamp", 0)};
}

class EveningTest : public testing::Test {
 protected:
  EveningTest() { start(); }

  // As on the next day.
  void start(EveningAtHome::Folder folder = std::make_shared<QTemporaryDir>()) {
    // The old home must end first: its destructor lets pending work finish, and only then may the
    // next one read the folder. The folder is passed by value and so outlives the home from which
    // restart() took it.
    home.reset();
    home = std::make_unique<EveningAtHome>(roster(), folder);
  }
  void restart() { start(home->folder()); }
  // As when the computer sleeps.
  void loseRadioForAWhile() {
    home->loseRadio();
    home->wait(5s);
    home->regainRadio();
    home->wait(1min);
  }

  // Stores the scene before the tap, because a tap goes by the id. The result is the stored scene,
  // which later taps and editors need.
  SceneModel play(int hue, bool moves = false) {
    SceneModel scene = home->scene(hue);
    scene.autoPlay = moves;
    scene = home->keep(scene);
    home->tap(scene);
    home->wait(3s);
    return scene;
  }
  ColorPickerController& openPicker(int light) {
    home->context.navigator.push("/color-picker",
                                 {.value = QVariant::fromValue(home->light(light))});
    return home->page<ColorPickerController>();
  }
  // No page lays out the wheel here, so it gets its size by hand.
  std::shared_ptr<ColorWheelController> wheelOf(ColorPickerController& picker) {
    picker.pinsOf(PickerPage::StandardPage);  // As the page does. It makes the wheel.
    picker.choosePage(int(PickerPage::StandardPage));
    const auto wheel = picker.activeWheelController();
    wheel->palette()->setCanvas({.size = 400, .left = 10, .top = 60});
    return wheel;
  }
  // On the panel of whites.
  void pickWhite(ColorPickerController& picker, double height) {
    // An ASSERT that fails in a helper leaves only the helper, and the test goes on.
    picker.choosePage(int(PickerPage::Temperature));
    auto& whites = home->page<TemperaturePickerController>();
    ASSERT_TRUE(whites.beginDrag());
    whites.drag({0.5, height});
    whites.endDrag();
    home->wait(3s);
  }
  // Goes to half of the target first and pauses, so that the lamp is told something in between as
  // in a real drag. The three seconds afterwards let the final colour arrive.
  void drag(ColorWheelController& wheel, int slot, QPointF to) {
    ASSERT_TRUE(wheel.beginDrag(slot));
    wheel.dragTo(to / 2);
    home->wait(50ms);
    wheel.finishDrag(to);
    home->wait(3s);
  }
  // The first pin of the strip, which moves its third one out of the way.
  void joinWithSecond(ColorWheelController& wheel) {
    // Drops the first pin of the strip onto the third pin of the second strip. From then on the
    // two lights are joined at this pin, and both are selected in the picker.
    drag(wheel, 2, {0.3, -0.5});
    const BleDevice& other = *home->light(second);
    const QPointF third = wheel.lightColorPoints(other)[2].displayPoint;
    ASSERT_TRUE(wheel.beginDrag(0));
    wheel.finishDrag(third, {{other.deviceId(), 2}});
    home->wait(3s);
  }
  SceneLibraryView& preview(int place) {
    home->context.navigator.push("/scene-pod");
    auto& library = home->page<SceneLibraryView>();
    library.preview(place);
    home->wait(2s);
    return library;
  }
  // The page loads the scene by its id, so it must have been kept before. While the editor is
  // open, the lamps try out what it holds.
  SceneCreationController& edit(const SceneModel& scene) {
    home->context.navigator.push("/finish-create-scene", {.parameters = {{"scene", scene.id}}});
    home->wait(2s);
    return home->page<SceneCreationController>();
  }
  // The page for music, which lets these two follow it.
  DesktopSyncSession& chooseStripsForMusic() {
    home->context.navigator.embed("/tab/sync");
    auto& sync = home->page<DesktopSyncSession>();
    sync.storeDeviceIds({home->light(strip)->deviceId(), home->light(second)->deviceId()});
    return sync;
  }
  // Feeds one piece of captured sound for each 100 ms of simulated time, so 2 s are 20 pieces. A
  // plain wait() while lights follow music means silence from the capture.
  void playMusic(Clock::Milliseconds time) {
    for (auto played = 0ms; played < time; played += 100ms) {
      home->capture.play();
      home->wait(100ms);
    }
  }
  // The time is taken from the simulated clock, on which the lamps' programs run as well.
  void setAlarm(int light, std::chrono::seconds wait, WakeOrSleep way = WakeOrSleep::Wake) {
    const int64_t now = home->clock().now().toSecsSinceEpoch();
    toFuture(home->light(light)->saveTimerWakeSleepSlot(
        {.timestamp = now + wait.count(), .wakeOrSleep = way, .enabled = true}));
  }
  // The alarm goes off after one minute, so the lamp is about a minute into its sunrise when this
  // returns.
  void letWake(int light) {
    setAlarm(light, 1min);
    home->wait(2min);
  }
  // Closes what lies above home and gives the lamps time to go back to what they showed before a
  // try.
  void leave() {
    home->context.navigator.popUntil([](const QString& page) { return page == "/"; });
    home->wait(5s);
  }
  QByteArray colorsOn(int light) { return home->lamp(light).glow().colors; }
  QStringList looks() {
    QStringList looks;
    for (int i = 0; i < home->count(); ++i) looks << home->lookOf(i);
    return looks;
  }
  // The lamps lose their power without a farewell. The wait lets the application notice that they
  // are gone.
  void unplug(const QList<int>& lights) {
    for (const int light : lights) {
      // Then it is as before when it returns.
      home->lamp(light).operate({light_command::PowerReaction, QByteArray(1, 1)});
      home->lamp(light).unplug();
    }
    home->wait(5s);
  }
  // A minute is enough for the application to find the lamps and connect again.
  void plugIn(const QList<int>& lights) {
    for (const int light : lights) home->lamp(light).plugIn();
    home->wait(1min);
  }
  // The findings are compared with an empty list rather than counted, so a failure prints them in
  // words.
  void expectTruth() {
    for (int i = 0; i < home->count(); ++i) {
      EXPECT_EQ(home->untruthsAbout(i) + home->untruthsAboutTheScene(i), QStringList())
          << qPrintable(home->card(i).name()) << " shows " << qPrintable(home->lookOf(i));
    }
  }

  std::unique_ptr<EveningAtHome> home;
};

}  // namespace

// What somebody does, and whether the strip and the others then look as before or in another way.
// What home says of them must be so.
TEST_F(EveningTest, HomeSaysWhatTheLightsShow) {
  enum Then { AsBefore, Another };
  const auto operate = [&](uint16_t command, const QByteArray& payload) {
    for (int i = 0; i < home->count(); ++i) home->lamp(i).operate({command, payload});
  };
  const auto play40 = [&] { play(40); };
  const auto scene = [&] { return home->context.scenes.scenes().first(); };
  // The look is taken between prepare and act, so only what act does is judged. A case looks at
  // the strip unless it names another light.
  const struct {
    const char* what;
    std::function<void()> prepare, act;
    Then then;
    int light = strip;
  } cases[] = {
      {"previews a scene where a sleep program has put the lights out",
       [&] { operate(light_command::Power, QByteArray(1, 0)); }, [&] { preview(2); }, AsBefore},
      {"previews, after a restart, where a scene moves",
       [&] {
         // After the restart the application must know from its memory, and from the lamps, that
         // the scene moves.
         play(40, true);
         restart();
       },
       [&] { preview(2); }, AsBefore},
      {"changes another scene, but not for the strip", play40,
       [&] {
         auto& editor = edit(home->keep(home->scene(200)));
         editor.toggleDeviceChecked(home->light(strip)->deviceId(), false);
         editor.shuffleColors();
         editor.save();
       },
       AsBefore},
      {"leaves the editor with a picker above it", play40,
       [&] {
         edit(home->keep(home->scene(200))).openColorPicker(&home->card(strip));
         home->wait(1s);
         drag(*wheelOf(home->page<ColorPickerController>()), 0, {0.3, 0.3});
       },
       AsBefore},
      {"plays a candle on one light of a scene, and stops it", play40,
       [&] {
         auto& picker = openPicker(strip);
         const QString candle = picker.candles().first().id;
         // The first tap lights the candle, and the second one on the same candle ends it.
         for (int tap = 0; tap < 2; ++tap) {
           picker.selectEffect(candle);
           home->wait(2s);
         }
       },
       AsBefore},
      {"deletes the scene that shines", play40,
       [&] { home->page<HomeSceneController>().deleteScene(scene().id); }, AsBefore},
      {"lets a scene move", play40, [&] { home->tap(scene()); }, Another},
      {"drags a pin of a light in a scene", play40,
       [&] {
         drag(*wheelOf(openPicker(strip)), 0, {0.3, 0.3});
       },
       Another},
      {"drags the pin of a light with three colours", [] {},
       [&] {
         drag(*wheelOf(openPicker(floorLamp)), 0, {0.3, 0.3});
       },
       Another, floorLamp},
      {"dims a scene below 1 %, and the power fails",
       [&] {
         operate(light_command::PowerReaction, QByteArray(1, 1));  // Then all is as it was.
         play(40);
       },
       [&] {
         // With 0.004 the lamps go below one percent. After the power cut they must not claim the
         // old brightness, nor may home.
         home->page<SceneGlobalController>().setAllBrightness(0.004);
         home->wait(1s);
         for (int i = 0; i < home->count(); ++i) home->lamp(i).unplug();
         home->wait(5s);
         for (int i = 0; i < home->count(); ++i) home->lamp(i).plugIn();
         home->wait(1min);
       },
       Another},
      {"turns a light of a scene white at the light itself", play40,
       [&] {
         // As a number 0fa0 is 4000, which lies within the roster's range of 2000 to 6500.
         home->lamp(strip).operate({light_command::Temperature, QByteArray::fromHex("0fa0")});
       },
       Another},
      {"turns it white there, after a restart, where a scene moves",
       [&] {
         play(40, true);
         restart();
       },
       [&] {
         home->lamp(strip).operate({light_command::Temperature, QByteArray::fromHex("0fa0")});
       },
       Another},
      {"switches it off there", play40,
       [&] {
         home->lamp(strip).operate({light_command::Power, QByteArray(1, 0)});
       },
       Another},
      {"switches it off there in a preview", play40,
       [&] {
         preview(2);
         home->lamp(strip).operate({light_command::Power, QByteArray(1, 0)});
       },
       Another},
      {"switches it off there in a preview, and on afterwards", play40,
       [&] {
         preview(2);
         home->lamp(strip).operate({light_command::Power, QByteArray(1, 0)});
         // The preview is left while the strip is dark. When it is lit at the lamp afterwards, it
         // must show the scene from before and not the one that was tried.
         leave();
         home->lamp(strip).operate({light_command::Power, QByteArray(1, 1)});
       },
       AsBefore},
      {"turns it white there in the scene's editor", play40,
       [&] {
         edit(scene()).shuffleColors();
         home->wait(1s);
         home->lamp(strip).operate({light_command::Temperature, QByteArray::fromHex("0fa0")});
       },
       Another},
  };
  // Each case gets a home of its own, so none inherits a scene or a lit lamp from the one before.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    start();
    c.prepare();
    home->wait(5s);
    const QString before = home->lookOf(c.light);
    c.act();
    home->wait(1s);
    leave();
    const QString after = home->lookOf(c.light);
    // Both directions are checked: a look that should have changed and didn't fails as well.
    EXPECT_EQ(after == before, c.then == AsBefore) << qPrintable(before + ", then " + after);
    expectTruth();
  }
}

TEST_F(EveningTest, WhatIsTriedWhileASceneMovesLeavesNoTrace) {
  SceneModel scene;
  // scene is captured by reference and set anew in each round, so the table's functions edit the
  // scene that is playing then.
  const auto pickerInEditor = [&](int light) -> ColorPickerController& {
    edit(scene).openColorPicker(&home->card(light));
    home->wait(1s);
    return home->page<ColorPickerController>();
  };
  const struct {
    const char* what;
    std::function<void()> attempt, end = [] {};
  } tries[] = {
      {"an effect of one's own",
       [&] {
         openPicker(strip).addCustomEffect(EffectType::Fireplace);
         home->page<EffectEditorController>().setSpeed(3);
       },
       [&] { home->page<EffectEditorController>().close(); }},
      {"a scene of the library", [&] { preview(2); }},
      {"a scene of the library, while a strip is away",
       [&] {
         preview(2);
         unplug({strip});
       },
       [&] {
         // The pages are left while the strip is still without power, so it can be set right only
         // after it has returned.
         leave();
         plugIn({strip});
       }},
      {"the scene, edited", [&] { edit(scene).shuffleColors(); }},
      {"a colour, in the scene's editor",
       [&] {
         drag(*wheelOf(pickerInEditor(strip)), 0, {0.3, 0.3});
       }},
      {"a white, in the scene's editor", [&] { pickWhite(pickerInEditor(strip), 0.2); }},
      {"colours, kept as another scene in the scene's editor",
       [&] {
         auto& picker = pickerInEditor(strip);
         drag(*wheelOf(picker), 0, {0.3, 0.3});
         EXPECT_TRUE(picker.savePickerSceneAs("Another"));
       }},
      {"darkness, in the scene's editor",
       [&] {
         pickerInEditor(second);
         home->card(second).togglePower();
       }},
      {"darkness, in the scene's editor, and all pages are left in the same moment",
       [&] { pickerInEditor(second).setBrightness(0.3); },
       [&] { home->card(second).togglePower(); }},
  };
  for (const auto& c : tries) {
    SCOPED_TRACE(c.what);
    start();
    scene = play(40, true);
    const QStringList before = looks();
    ASSERT_TRUE(before[strip].endsWith("moves"));
    c.attempt();
    home->wait(1s);
    // A try that changes nothing would prove nothing, so it must be visible before it is ended.
    EXPECT_NE(looks(), before);
    // No time passes between end and leave(). What end has just begun must therefore cope with the
    // pages closing in the same moment.
    c.end();
    leave();
    EXPECT_EQ(looks(), before);
    EXPECT_EQ(home->context.sceneRuntime.currentSceneId(), scene.id);
    expectTruth();
    // The tap stops the scene, which works only if the application still knows that it moves. The
    // white lamp is left out because scenes give it no colours to move.
    home->tap(scene);
    home->wait(3s);
    for (const int light : {strip, second, bulb, floorLamp}) {
      EXPECT_FALSE(home->lamp(light).glow().scenePlays) << light << " can still be stopped";
    }
  }
}

// Somebody has chosen it with another program.
TEST_F(EveningTest, AColorBeyondTheWheelsEdgeComesBack) {
  // The same green comes once as plain colours and once inside an effect, which are two ways of
  // being restored.
  const QByteArray green = encodeBleXyColor({0.2969, 0.625});
  const LightFrame frames[] = {{light_command::Color, green.repeated(kLightColors)},
                               {light_command::Effect, QByteArray::fromHex("01800601") + green}};
  for (const LightFrame& frame : frames) {
    home->lamp(strip).operate(frame);
    home->wait(5s);
    const QString before = home->lookOf(strip);
    const auto wheel = wheelOf(openPicker(strip));
    ASSERT_TRUE(wheel->beginDrag(0));
    wheel->dragTo({0.1, 0.1});
    home->wait(1s);
    EXPECT_NE(home->lookOf(strip), before);
    // The cancelled drag must bring back the exact point. A colour taken from the wheel instead
    // would lie at its edge, and the look, which holds the bytes, would differ.
    wheel->cancelActiveInteraction("escape");
    leave();
    EXPECT_EQ(home->lookOf(strip), before);
    expectTruth();
  }
}

// What somebody picks for a light belongs to the scene: all colours of a strip, or the one colour
// of a bulb.
TEST_F(EveningTest, AnEditedSceneTakesOverWhatIsPickedForItsLights) {
  // colored lists the lights in the order in which they are picked. stay is how many of the
  // scene's five colours must still be there after saving: with a bulb, which has one colour, four
  // of them.
  const struct {
    const char* what;
    QList<int> colored;
    int stay;  // Of the scene's colours.
    bool isWhite = false;
    bool takesStripIn = false;
  } cases[] = {
      {"a strip", {strip}, 2},
      {"a bulb", {bulb}, 4},
      {"a strip, then a bulb", {strip, bulb}, 2},
      {"a bulb, then another", {bulb, floorLamp}, 3},
      {"a white for a strip", {strip}, 0, true},
      {"a white for a bulb", {bulb}, 4, true},
      {"a bulb, when a strip has just joined", {bulb}, 4, false, true},
  };
  for (const bool isOwn : {false, true}) {  // Made for one light alone.
    for (const auto& c : cases) {
      SCOPED_TRACE(c.what);
      start();
      const int last = c.colored.last();
      SceneModel scene = home->scene(40);
      // With a list of ids the scene is for these lights alone; without one it is for all.
      if (isOwn) scene.activeDeviceIds = QStringList(home->light(last)->deviceId());
      scene = home->keep(scene);
      SceneCreationController& editor = edit(scene);
      const QList<QColor> onCards = editor.colors();
      // In a scene made for the bulb alone this checks the strip, which thereby joins. In a scene
      // for all it takes the strip out.
      if (c.takesStripIn) editor.toggleDeviceChecked(home->light(strip)->deviceId(), isOwn);
      editor.openColorPicker(&home->card(c.colored.first()));
      home->wait(1s);
      QMap<int, XyPoint> picked;
      for (const int light : c.colored) {
        auto& picker = home->page<ColorPickerController>();
        picker.chooseLight(home->light(light)->deviceId());
        home->wait(1s);
        if (c.isWhite) {
          pickWhite(picker, 0.2);
          picked[light] = whiteToXy(*home->light(light)->colorTemperature());
        } else {
          // The second light is dragged to 0.4 instead of 0.3, so that the two picks can be told
          // apart in the saved scene.
          drag(*wheelOf(picker), 0, {0.3, 0.3 + 0.1 * double(picked.size())});
          picked[light] = home->light(light)->pickedColors()->first().xy();
        }
      }
      // Going back from the picker hands the picked colours to the editor, which must show them
      // and count them as unsaved.
      home->context.navigator.pop();
      home->wait(3s);
      EXPECT_NE(editor.colors(), onCards);
      EXPECT_TRUE(editor.hasUnsavedChanges());
      editor.save();
      home->wait(3s);

      const SceneModel saved = *home->context.scenes.findById(scene.id);
      int stayed = 0;
      for (const SceneColorPoint& color : saved.colors) stayed += scene.colors.contains(color);
      // When the scene was made for the bulb alone and the strip is picked first, the strip joins
      // with its own colours. None of the scene's old ones is then left, so 0 is expected instead
      // of the table's number.
      const bool joinsWithItsOwn = isOwn && c.colored.first() == strip && last != strip;
      EXPECT_EQ(stayed, joinsWithItsOwn ? 0 : c.stay);
      // The place in the list from which the light took its colour before. That colour must have
      // been replaced and not merely joined by a new one.
      const SceneColorPoint before = scene.colors[firstSceneColor(*home->light(last), scene)];
      EXPECT_FALSE(saved.colors.contains(before)) << "its pin was there";
      // Five colours of four bytes each: the bulb, too, is told the whole scene and not just the
      // one that it shows.
      EXPECT_EQ(colorsOn(last).left(4 * 5).size(), 20);
      for (const int light : c.colored) {
        if (light == strip && light != last) continue;  // The bulb has taken one of its colours.
        const int first = firstSceneColor(*home->light(light), saved);
        EXPECT_EQ(saved.colors[first].xy(), picked[light]) << "where its pin lies";
      }
      expectTruth();
    }
  }
}

// The ends of two strips. The second one may be lost before the scene is saved.
TEST_F(EveningTest, ASceneTakesOverWhatIsPickedForItsLightsOneAfterTheOther) {
  // In each case the first pin of one strip and the last pin of the other are moved, so a saved
  // scene shows at its two ends whose changes it has taken over.
  const struct {
    const char* what;
    bool isInEditor;
    bool isLost = false;
    bool isKeptAsAnother = false;
  } cases[] = {
      {"in its editor", true},
      {"in its editor, and one is lost", true, true},
      {"on the wheel's own page", false},
      {"as another scene", false, false, true},
      {"as another scene in its editor", true, false, true},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    start();
    const SceneModel scene = play(40);
    if (c.isInEditor) {
      edit(scene).openColorPicker(&home->card(strip));
      home->wait(1s);
    }
    auto& picker = c.isInEditor ? home->page<ColorPickerController>() : openPicker(strip);
    drag(*wheelOf(picker), 0, {0.3, 0.3});
    picker.chooseLight(home->light(second)->deviceId());
    drag(*wheelOf(picker), 4, {-0.3, 0.3});
    const XyPoint first = home->light(strip)->pickedColors()->first().xy();
    const XyPoint last = home->light(second)->pickedColors()->last().xy();
    // The picked colour must be taken from what was chosen here, because the lamp can't be asked
    // any more when the scene is saved.
    if (c.isLost) unplug({second});
    int savedId = scene.id;
    if (c.isKeptAsAnother) {
      EXPECT_TRUE(picker.savePickerSceneAs("Another"));
      savedId = picker.editedSceneId();
    } else if (c.isInEditor) {
      home->context.navigator.pop();
      home->wait(3s);
      home->page<SceneCreationController>().save();
    } else {
      // The strip is in view again when the scene is saved. The change made with the other strip
      // must be saved nevertheless.
      picker.chooseLight(home->light(strip)->deviceId());  // To look at it once more.
      picker.savePickerScene();
    }
    home->wait(3s);
    const SceneModel saved = *home->context.scenes.findById(savedId);
    // A new scene has what the light shows from whose wheel it was saved.
    const bool isOfOne = c.isKeptAsAnother && !c.isInEditor;
    EXPECT_EQ(saved.colors.first().xy() == first, !isOfOne);
    // The second strip was in view last in the case of a new scene, so its colour must be at the
    // end in each case.
    EXPECT_EQ(saved.colors.last().xy(), last);
    leave();
    if (c.isLost) plugIn({second});
    // An editor shows its scene on all lights, so both strips must look the same afterwards, even
    // the one that was lost.
    if (c.isInEditor) {
      EXPECT_EQ(home->lookOf(second), home->lookOf(strip));
    }
    expectTruth();
  }
}

// A strip that was away when it was taken out of the scene still shows it.
TEST_F(EveningTest, WhatTheWheelHasSavedIsNoUnsavedChangeInTheEditor) {
  const SceneModel scene = play(40);
  unplug({strip});
  // The strip can't hear that it is taken out, so on its return it still shows the scene. That is
  // why a wheel opened for it can save this scene.
  edit(scene).toggleDeviceChecked(home->light(strip)->deviceId(), false);
  home->page<SceneCreationController>().save();
  home->wait(3s);
  plugIn({strip});

  SceneCreationController& editor = edit(scene);
  // The speed is the only change made in the editor itself. It must outlast the wheel's save, and
  // when it is set back nothing unsaved may be left.
  editor.setSpeed(3);
  editor.openColorPicker(&home->card(strip));
  home->wait(1s);
  auto& picker = home->page<ColorPickerController>();
  drag(*wheelOf(picker), 0, {0.3, 0.3});
  picker.savePickerScene();
  home->context.navigator.pop();
  home->wait(3s);
  const SceneModel saved = *home->context.scenes.findById(scene.id);
  EXPECT_NE(saved.colors, scene.colors);
  EXPECT_EQ(editor.speed(), 3);
  EXPECT_TRUE(editor.hasUnsavedChanges()) << "the wheel saves no speed";
  editor.setSpeed(scene.speed);
  EXPECT_FALSE(editor.hasUnsavedChanges());

  editor.shuffleColors();
  home->wait(3s);
  // Discards the shuffled colours. The lamps must then return to what the wheel has saved, not to
  // the scene as it was when the editor opened.
  editor.confirmDiscard();
  home->wait(5s);
  EXPECT_EQ(home->context.sceneRuntime.currentSceneId(), scene.id);
  const QStringList shown = looks();
  // Another scene is played in between, so that the tap on the saved one really tells the lamps
  // its colours. These serve as the measure for what was shown after discarding.
  play(200);
  home->tap(saved);
  home->wait(3s);
  EXPECT_EQ(looks(), shown) << "the lights show what was saved";
  expectTruth();
}

TEST_F(EveningTest, TheEditorOfASceneOffersOnlyWhatASceneCanHold) {
  edit(home->keep(home->scene(40))).openColorPicker(&home->card(strip));
  home->wait(1s);
  auto& picker = home->page<ColorPickerController>();
  // A scene holds colours and whites, so these may be picked, but effects may not be offered.
  EXPECT_TRUE(picker.offeredPages().contains(int(PickerPage::Temperature)));
  EXPECT_FALSE(picker.offeredPages().contains(int(PickerPage::Effect)));
  picker.chooseLight(home->light(whiteLamp)->deviceId());
  EXPECT_TRUE(picker.offeredPages().isEmpty()) << "it shows the same white in every scene";
}

TEST_F(EveningTest, AMovingSceneIsStoppedThoughItsLightsWereAway) {
  // The tap that stops the scene comes either while the lights are away or after their return. In
  // the first case a strip comes back still moving and must be stopped without another tap.
  const struct {
    const char* what;
    QList<int> away;
    bool isTappedMeanwhile;
  } cases[] = {
      {"one strip returns", {strip}, false},
      {"one strip returns when the others rest", {strip}, true},
      {"only a white light was left", {strip, second, bulb, floorLamp}, false},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    start();
    const SceneModel scene = play(40, true);
    unplug(c.away);
    if (c.isTappedMeanwhile) home->tap(scene);
    home->wait(3s);
    plugIn(c.away);
    expectTruth();
    // One tap in all: a second one would let the scene move again.
    if (!c.isTappedMeanwhile) home->tap(scene);
    home->wait(3s);
    for (const int light : {strip, second, bulb, floorLamp}) {
      EXPECT_FALSE(home->lamp(light).glow().scenePlays) << light;
    }
    expectTruth();
  }
}

TEST_F(EveningTest, ALightOfAMovingSceneStaysDimmedWhenItComesToRest) {
  play(40, true);
  home->card(second).setBrightness(0.3);
  home->wait(3s);
  home->card(strip).togglePower();  // It leaves the scene, and the others rest.
  home->wait(3s);
  EXPECT_FALSE(home->lamp(second).glow().scenePlays);
  // Coming to rest means that the colours are told anew. The brightness set on the card must not
  // be replaced by that of the scene.
  EXPECT_NEAR(home->lamp(second).glow().brightness, 0.3, 0.01);
  expectTruth();
}

TEST_F(EveningTest, ALightThatIsTakenOutOfThePlayingSceneStaysDark) {
  SceneCreationController& editor = edit(play(40, true));
  editor.toggleDeviceChecked(home->light(strip)->deviceId(), false);
  home->wait(1s);
  // The strip went dark when it was unchecked in the editor. Saving makes this final, so closing
  // the editor must not light it again as after a try.
  editor.save();
  home->wait(3s);
  EXPECT_EQ(home->lookOf(strip), "off");
  EXPECT_NE(home->lookOf(second), "off");
  expectTruth();
}

TEST_F(EveningTest, WhoLooksAtColorsOrSavesThemWakesNobody) {
  const std::pair<const char*, std::function<void(const SceneModel&)>> ways[] = {
      {"in the library",
       [&](const SceneModel&) {
         preview(20).save();  // Not one of the lights' own.
         // Saving from the library doesn't run on the simulated clock, so this waits in real time,
         // with the event loop running, until home is back.
         EXPECT_TRUE(QTest::qWaitFor([&] { return home->context.navigator.topName() == "/"; }));
       }},
      {"in a scene's editor", [&](const SceneModel& scene) { edit(scene).save(); }},
      {"on the wheel",
       [&](const SceneModel&) {
         ColorPickerController& picker = openPicker(strip);
         drag(*wheelOf(picker), 0, {0.3, 0.3});
         EXPECT_TRUE(picker.savePickerSceneAs("Another"));
       }},
      {"where lights are chosen for music, and arranged",
       [&](const SceneModel&) {
         chooseStripsForMusic().chooseDevices();
         home->wait(2s);
         home->context.navigator.pop(home->page<MusicSyncDevicePicker>().result(true));
         home->wait(2s);
       }},
  };
  const auto putOut = [&](const QList<int>& lights) {
    for (const int light : lights) {
      home->lamp(light).operate({light_command::Power, QByteArray(1, 0)});
    }
    home->wait(1s);
  };
  for (const auto& [where, save] : ways) {
    SCOPED_TRACE(where);
    start();
    const SceneModel scene = play(40);
    putOut({bulb, whiteLamp});
    // Looks at the lamps whenever bytes travel, since one that is lit for a moment only would be
    // dark again at the end. watch is declared after isDark and goes first, so no connection
    // outlives the variable.
    bool isDark = true;
    const QObject watch;
    for (const int light : {bulb, whiteLamp}) {
      QObject::connect(&home->lamp(light), &SimulatedLight::bytesTravelled, &watch,
                       [&, light] { isDark &= !home->lamp(light).glow().on; });
    }
    save(scene);
    leave();
    EXPECT_TRUE(isDark);
    for (const int light : {bulb, whiteLamp}) EXPECT_EQ(home->lookOf(light), "off");
    for (const int light : {strip, second, floorLamp}) EXPECT_NE(home->lookOf(light), "off");
    expectTruth();
  }
  putOut({strip, second, floorLamp});
  // The opposite case: with all lamps dark, a preview may light them, or nothing could be seen of
  // it.
  preview(2);
  EXPECT_NE(home->lookOf(bulb), "off") << "when no other shines, nobody is disturbed";
}

TEST_F(EveningTest, ALampThatASceneHasLeftOutBeforeIsLitAgainWhenTheSceneIsSaved) {
  SceneModel scene = play(40);
  // The scene is narrowed to the strip while the others still shine. They are therefore lit but no
  // longer members, and the bulb then gets a colour of its own.
  scene.activeDeviceIds = {home->light(strip)->deviceId()};
  scene = home->context.scenes.updateScene(scene);
  drag(*wheelOf(openPicker(bulb)), 0, {0.3, 0.3});
  leave();
  const QString reading = home->lookOf(bulb);
  SceneCreationController& editor = edit(scene);
  // While the editor is open it shows the scene as it is, with lights that aren't members dark.
  // Saving must end this and give the bulb back its own light.
  EXPECT_EQ(home->lookOf(bulb), "off");
  editor.setBrightnessPercent(50);
  editor.save();
  leave();
  EXPECT_EQ(home->lookOf(bulb), reading);
  EXPECT_NE(home->lookOf(second), "off");
  expectTruth();
}

TEST_F(EveningTest, LampsOfAMovingSceneThatArePutOutTogetherElsewhereStayDark) {
  // The lamps go out at the lamps themselves, together or shortly after one another. What the
  // application tells the others when it hears of the first must not light one that has gone out
  // in the meantime.
  for (const auto pause : {0ms, 20ms, 100ms}) {
    start();
    play(40, true);
    for (const int light : {strip, second, bulb}) {
      home->lamp(light).operate({light_command::Power, QByteArray(1, 0)});
      home->wait(pause);
    }
    home->wait(5s);
    for (const int light : {strip, second, bulb}) EXPECT_EQ(home->lookOf(light), "off");
    // Lamps put out elsewhere leave the scene, but the rest go on moving. The test with two people
    // below differs in this: there one is put out here, and the others come to rest.
    EXPECT_TRUE(home->lamp(floorLamp).glow().scenePlays);
    expectTruth();
  }
}

TEST_F(EveningTest, TwoLampsOfAMovingSceneGoToSleepTogether) {
  // The second lamp begins to fade at the same moment as the first, one second later or four
  // seconds later, so the news of one falls into different stages of the other.
  for (const std::chrono::seconds later : {0s, 1s, 4s}) {
    start();
    play(40, true);
    setAlarm(strip, 1min, WakeOrSleep::Sleep);
    setAlarm(second, 1min + later, WakeOrSleep::Sleep);
    home->wait(1h);
    EXPECT_EQ(home->lookOf(strip), "off") << later.count();
    EXPECT_EQ(home->lookOf(second), "off") << later.count();
  }
}

// Some lights say nothing of what another app has changed.
TEST_F(EveningTest, WhatAGuestHasChangedStaysWhenAMovingSceneComesToRest) {
  // Each of these ends makes the moving scene come to rest on the lamps that are left, which means
  // that they are told something.
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"a lamp is put out", [&] { home->card(strip).togglePower(); }},
      {"a lamp is removed", [&] { home->context.devices.removeDevice(home->light(strip)); }},
      {"another scene, without these",
       [&] {
         SceneModel other = home->scene(200);
         other.activeDeviceIds = {home->light(strip)->deviceId()};
         home->tap(home->keep(other));
       }},
  };
  for (const auto& [what, end] : ends) {
    SCOPED_TRACE(what);
    start();
    play(40, true);
    {
      // While its signals are blocked, the lamp changes but the application hears nothing, as with
      // a light that keeps silent. The block ends with this scope.
      const QSignalBlocker silent(home->lamp(second)), alsoSilent(home->lamp(floorLamp));
      // 13 of 255 is about 0.05, which is the brightness expected below.
      home->lamp(second).operate({light_command::Brightness, QByteArray(1, 13)});
      home->lamp(floorLamp).operate({light_command::Temperature, QByteArray::fromHex("0bb8")});
    }
    const QString white = home->lookOf(floorLamp);
    end();
    home->wait(5s);
    EXPECT_NEAR(home->lamp(second).glow().brightness, 0.05, 0.01);
    EXPECT_FALSE(home->lamp(second).glow().scenePlays);
    EXPECT_EQ(home->lookOf(floorLamp), white);
  }
}

TEST_F(EveningTest, WhatAGuestHasDimmedStaysSoWhenASceneIsPausedAndPlayed) {
  const SceneModel scene = play(40, true);
  // The scene moves at first, so the first tap pauses it, the second plays it and the third pauses
  // it again. plays is the state after the tap.
  for (const bool plays : {false, true, false}) {
    {
      const QSignalBlocker silent(home->lamp(second));
      // The value alternates between 26 and 13, about 0.1 and 0.05 of 255. A brightness remembered
      // from the round before would therefore be noticed.
      home->lamp(second).operate({light_command::Brightness, QByteArray(1, plays ? 13 : 26)});
    }
    home->tap(scene);
    home->wait(1s);
    EXPECT_NEAR(home->lamp(second).glow().brightness, plays ? 0.05 : 0.1, 0.01);
    EXPECT_EQ(home->lamp(second).glow().scenePlays, plays);
    expectTruth();
  }
}

TEST_F(EveningTest, ATapBringsBackWhatAGuestHasChanged) {
  SceneModel candlelight = home->scene(40);
  candlelight.colors = {candlelight.colors.first()};
  const SceneModel scene = home->keep(candlelight);
  home->card(bulb).togglePower();
  home->wait(1s);
  // The scene becomes current without a tap. The tap below is then the first one, and it must
  // repair the lamps rather than count as a second tap.
  toFuture(home->context.sceneRuntime.makeSceneCurrentOnAllLights(scene.id));  // It was saved.
  home->wait(3s);
  const QString before = home->lookOf(second), white = home->lookOf(whiteLamp);
  {
    const QSignalBlocker silent(home->lamp(second)), alsoSilent(home->lamp(whiteLamp));
    home->lamp(second).operate({light_command::Temperature, QByteArray::fromHex("0bb8")});
    home->lamp(whiteLamp).operate({light_command::Brightness, QByteArray(1, 13)});
  }
  ASSERT_NE(home->lookOf(second), before);
  home->tap(scene);
  home->wait(3s);
  // The bulb was put out here before the scene, so nothing was changed behind anybody's back, and
  // the tap leaves it dark.
  EXPECT_EQ(home->lookOf(bulb), "off");
  EXPECT_EQ(home->lookOf(second), before);
  EXPECT_EQ(home->lookOf(whiteLamp), white);
  EXPECT_NEAR(home->lamp(whiteLamp).glow().brightness, scene.brightness, 0.01);
  expectTruth();
}

// Somebody puts out one here, which lets the others rest, and somebody else the others.
TEST_F(EveningTest, LampsOfAMovingSceneThatArePutOutByTwoPeopleStayDark) {
  // The card puts out the strip, and the application then tells the others to rest. With 0, 20 or
  // 100 ms in between, the two lamps go out before, during or after that.
  for (const auto pause : {0ms, 20ms, 100ms}) {
    start();
    play(40, true);
    home->card(strip).togglePower();
    home->wait(pause);
    for (const int light : {second, bulb}) {
      home->lamp(light).operate({light_command::Power, QByteArray(1, 0)});
    }
    home->wait(5s);
    for (const int light : {strip, second, bulb}) EXPECT_EQ(home->lookOf(light), "off");
    EXPECT_FALSE(home->lamp(floorLamp).glow().scenePlays);
    expectTruth();
  }
}

TEST_F(EveningTest, WhoSavesASceneEndsNoProgram) {
  setAlarm(second, 1min, WakeOrSleep::Sleep);
  // The second strip has been falling asleep for a minute when the scene is saved. The scene is
  // shown on the other lamps, as the floor lamp proves, but must pass this one by.
  home->wait(2min);
  ColorPickerController& picker = openPicker(strip);
  drag(*wheelOf(picker), 0, {0.3, 0.3});
  EXPECT_TRUE(picker.savePickerSceneAs("Another"));
  home->wait(3s);
  EXPECT_EQ(home->lookOf(second), "fades");
  EXPECT_EQ(colorsOn(strip), colorsOn(floorLamp));
  home->wait(1h);
  EXPECT_EQ(home->lookOf(second), "off");
  expectTruth();
}

TEST_F(EveningTest, WhoDimsAllLightsKeepsNobodyAwake) {
  setAlarm(strip, 1min, WakeOrSleep::Sleep);
  home->wait(2min);
  home->context.navigator.embed("/tab/home");
  // The strip is fading and keeps its own course, while the other lamps follow the slider.
  home->page<SceneGlobalController>().setAllBrightness(0.3);
  home->wait(1s);
  EXPECT_NEAR(home->lamp(second).glow().brightness, 0.3, 0.01);
  for (const int light : {second, bulb, floorLamp, whiteLamp}) home->card(light).togglePower();
  home->wait(3s);
  // The second argument is the brightness from which the change starts. With no other lamp lit
  // than the fading one, raising or dimming all would normally reach the dark ones too, but here
  // they stay dark.
  home->page<SceneGlobalController>().setAllBrightness(0.2, 0.3);
  home->wait(1s);
  EXPECT_EQ(home->lookOf(second), "off") << "it lies beside the one who falls asleep";
  home->context.navigator.push("/entertainment-space");  // Lights are arranged.
  home->wait(1h);
  leave();
  EXPECT_EQ(home->lookOf(strip), "off");
  expectTruth();
}

TEST_F(EveningTest, ALampThatAPhoneHasPutOutStaysDarkThoughItDoesNotSaySo) {
  // The last argument keeps the lamp from reporting the change, so the application still believes
  // that it is on.
  home->lamp(bulb).operate({light_command::Power, QByteArray(1, 0)}, false);
  home->wait(20s);
  home->context.navigator.embed("/tab/home");
  // Neither the brightness for all nor a preview and its end may light the bulb. By then home must
  // also have found out that it is off.
  home->page<SceneGlobalController>().setAllBrightness(0.4, 0.8);
  preview(2);
  leave();
  EXPECT_EQ(home->lookOf(bulb), "off");
  expectTruth();
}

TEST_F(EveningTest, WhoDimsSeveralLampsBrightensNoNightLight) {
  const auto dimNightLight = [&] {
    home->light(bulb)->setBrightness(0.02);
    home->wait(1s);
  };
  home->context.navigator.embed("/tab/home");
  auto& all = home->page<SceneGlobalController>();
  all.setAllBrightness(0.8);
  dimNightLight();
  const double before = all.globalBrightness();
  // The night light isn't counted. With it the mean would be (4 x 0.8 + 0.02) / 5, about 0.64, and
  // the knob would jump away from where it was put.
  EXPECT_NEAR(before, 0.8, 0.01);
  // Also when it went too far down in between.
  for (const double wanted : {before + 0.01, before - 0.1, 0.04, before - 0.3}) {
    // before stays the starting point in all four rounds, as in one long drag. The values are
    // about 0.81, 0.7, 0.04 and 0.5, so the others go nearly down to the night light and up again
    // without taking it along.
    all.setAllBrightness(wanted, before);
    home->wait(1s);
    EXPECT_NEAR(home->lamp(second).glow().brightness, wanted, 0.01);
    EXPECT_NEAR(home->lamp(bulb).glow().brightness, 0.02, 0.01);
    EXPECT_NEAR(all.globalBrightness(), wanted, 0.01) << "the knob stays under the pointer";
  }
  // From 0.5 to 0.8 is a clear raise, and the night light joins in. The step from 0.8 to 0.81
  // above was not.
  all.setAllBrightness(0.8, 0.5);
  home->wait(1s);
  EXPECT_NEAR(home->lamp(bulb).glow().brightness, 0.8, 0.01) << "all are to shine more";

  dimNightLight();
  ColorPickerController& picker = openPicker(second);
  home->page<ColorPickerCoordinator>().selectDevices({home->light(second), home->light(bulb)},
                                                     home->light(second));
  // The same rule holds for lights that are selected together in the picker.
  picker.setBrightness(0.6, 0.8);
  home->wait(1s);
  EXPECT_NEAR(home->lamp(second).glow().brightness, 0.6, 0.01);
  EXPECT_NEAR(home->lamp(bulb).glow().brightness, 0.02, 0.01);
  expectTruth();
}

TEST_F(EveningTest, WhoTriesOrSavesASceneBrightensNoNightLight) {
  constexpr double kNightLight = 0.1;  // As the scene of that name has it.
  home->light(bulb)->setBrightness(kNightLight);
  home->wait(1s);
  const QString before = home->lookOf(bulb);
  // Two scenes of the library one after the other, so the bulb must keep its brightness and get
  // back its look more than once.
  for (const int place : {20, 21}) {
    preview(place);
    EXPECT_NE(home->lookOf(bulb), before) << "it takes the colours";
    EXPECT_NEAR(home->lamp(bulb).glow().brightness, kNightLight, 0.01);
    EXPECT_GT(home->lamp(strip).glow().brightness, 0.2);
    leave();
    EXPECT_EQ(home->lookOf(bulb), before);
  }
  const SceneModel scene = play(40);
  home->light(bulb)->setBrightness(kNightLight);
  SceneCreationController& editor = edit(scene);
  for (const int percent : {80, 90}) {
    // The brightness set in the editor goes to the other lamps at once, but the dimmed bulb takes
    // only the colours.
    editor.setBrightnessPercent(percent);
    home->wait(1s);
    EXPECT_NEAR(home->lamp(strip).glow().brightness, percent / 100.0, 0.01);
    EXPECT_NEAR(home->lamp(bulb).glow().brightness, kNightLight, 0.01);
  }
  editor.save();
  home->wait(3s);
  EXPECT_NEAR(home->lamp(bulb).glow().brightness, kNightLight, 0.01);
  ColorPickerController& picker = openPicker(strip);
  drag(*wheelOf(picker), 0, {0.3, 0.3});
  EXPECT_TRUE(picker.savePickerSceneAs("Another"));
  home->wait(3s);
  // The bulb shows the first colour of the new scene, so it has been told the scene, and only its
  // brightness was spared.
  EXPECT_TRUE(colorsOn(strip).startsWith(colorsOn(bulb).first(4)));
  EXPECT_NEAR(home->lamp(bulb).glow().brightness, kNightLight, 0.01);
  expectTruth();
  const SceneModel saved = *home->context.scenes.findById(picker.editedSceneId());
  leave();
  // Plays another scene first. The tap then starts the saved one instead of pausing it, and
  // starting is what sets the brightness.
  play(120);
  home->tap(saved);
  home->wait(3s);
  EXPECT_NEAR(home->lamp(bulb).glow().brightness, home->lamp(strip).glow().brightness, 0.01)
      << "a tap asks for the scene as it is";
}

TEST_F(EveningTest, ALampThatWasAwayComesIntoTheSceneWithTheNextTap) {
  play(120);
  unplug({second});
  // This scene plays while the second strip is without power, so on its return the strip still
  // shows the one for 120 degrees.
  const SceneModel scene = play(40);
  plugIn({second});
  ASSERT_NE(colorsOn(second), colorsOn(strip));
  home->tap(scene);
  home->wait(3s);
  EXPECT_EQ(colorsOn(second), colorsOn(strip));
  // The one tap does two things: it brings the late lamp into the scene and lets the scene move on
  // both strips.
  EXPECT_TRUE(home->lamp(strip).glow().scenePlays);
  EXPECT_TRUE(home->lamp(second).glow().scenePlays);
  expectTruth();
}

TEST_F(EveningTest, ALampOfOneColorIsSavedAsItShines) {
  for (const bool isAlone :
       {true, false}) {  // Or the others still show the scene that it has left.
    SCOPED_TRACE(isAlone);
    start();
    play(40, true);
    for (const int light : {strip, second, floorLamp, whiteLamp}) {
      // When alone, the bulb is the only lamp that shines. Otherwise the others go on with the
      // moving scene from which the bulb has parted.
      if (isAlone) home->card(light).togglePower();
    }
    home->wait(3s);
    ColorPickerController& picker = openPicker(bulb);
    drag(*wheelOf(picker), 0, {0.3, 0.3});
    const QByteArray blue = colorsOn(bulb).first(4);
    EXPECT_TRUE(picker.savePickerSceneAs("Only one colour"));
    home->wait(3s);
    // The new scene has five times the one colour. It must not be filled up with colours of the
    // scene that the bulb has left.
    EXPECT_EQ(colorsOn(bulb), blue.repeated(5));
    expectTruth();
  }
}

// Whoever goes on with another pin afterwards changes nothing that they haven't touched.
TEST_F(EveningTest, JoinedPinsPartWhenTheirLightsGetOtherColors) {
  // Turns a place on the wheel into the four bytes that a lamp is told, so another app can choose
  // colours whose pins lie where the test wants them.
  const auto colorAt = [&](QPointF place) {
    return encodeBleXyColor(home->context.colors.mapper.pickerDisplayPointToXy(place));
  };
  // joined is how many lights must be selected after the new colours: 1 when the pins have parted,
  // 2 when both lights still share them.
  const struct {
    const char* how;
    std::function<void(ColorPickerController&)> recolor;
    int joined = 1;
  } ways[] = {
      {"by a new scene", [](auto& picker) { EXPECT_TRUE(picker.savePickerSceneAs("First")); }},
      {"by nobody: their scene is changed", [](auto& picker) { picker.savePickerScene(); }, 2},
      {"by another app on this light",
       [&](auto&) {
         home->lamp(strip).operate({light_command::Color, colorAt({0.6, 0}) + colorAt({0.5, 0.2}) +
                                                              colorAt({0, 0.6}) + colorAt({0, 0}) +
                                                              colorAt({-0.6, 0})});
       }},
      {"by another app on the other light",
       [&](auto&) {
         home->lamp(second).operate({light_command::Color, colorAt({0.6, 0}).repeated(5)});
       }},
  };
  for (const auto& way : ways) {
    SCOPED_TRACE(way.how);
    start();
    play(40);
    ColorPickerController& picker = openPicker(strip);
    const auto wheel = wheelOf(picker);
    joinWithSecond(*wheel);
    ASSERT_EQ(picker.selectedIds().size(), 2);

    way.recolor(picker);
    home->wait(10s);
    EXPECT_EQ(picker.selectedIds().size(), way.joined);
    const QByteArray other = colorsOn(second);
    // Moves a pin that was not the joined one. The other strip must keep its bytes, even where the
    // two are still selected together.
    drag(*wheel, 4, {-0.2, 0.5});
    EXPECT_EQ(colorsOn(second).toHex(), other.toHex());
    const QByteArray shown = colorsOn(strip);
    EXPECT_TRUE(picker.savePickerSceneAs("Second"));
    home->wait(3s);
    // Saving must store what the strip shows. If the wheel still used colours from before, the
    // strip would change at this moment.
    EXPECT_EQ(colorsOn(strip).toHex(), shown.toHex());
    expectTruth();
  }
}

// Also what the other strip shows where a pin was joined.
TEST_F(EveningTest, AnEditedSceneHasTheColorsOfTheStripWhosePinsWereMoved) {
  edit(play(40)).openColorPicker(&home->card(strip));
  home->wait(1s);
  const auto wheel = wheelOf(home->page<ColorPickerController>());
  joinWithSecond(*wheel);
  // The joined pin moves on, so the strips share this colour but differ in the others. The
  // assertion below makes sure that there is something to decide between.
  drag(*wheel, 0, {-0.2, 0.5});
  const QByteArray shown = colorsOn(strip);
  ASSERT_NE(colorsOn(second), shown);
  home->context.navigator.pop();
  home->wait(3s);
  home->page<SceneCreationController>().save();
  leave();
  EXPECT_EQ(colorsOn(strip).toHex(), shown.toHex());
  // One scene can hold only one set of colours. The strip for which the picker was opened decides,
  // and the other one follows.
  EXPECT_EQ(colorsOn(second).toHex(), shown.toHex());
}

TEST_F(EveningTest, ALampThatAnEditorKeepsDarkAtBedtimeStaysDark) {
  const SceneModel scene = play(40);
  setAlarm(strip, 1min, WakeOrSleep::Sleep);
  home->wait(5s);
  SceneCreationController& editor = edit(scene);
  // The editor puts the strip out as a try, and the lamp's bedtime passes meanwhile. Leaving would
  // usually light it again, but it would then shine at a time when it should be asleep.
  editor.toggleDeviceChecked(home->light(strip)->deviceId(), false);
  home->wait(5min);
  leave();
  home->wait(1h);
  EXPECT_EQ(home->lookOf(strip), "off");
  EXPECT_NE(home->lookOf(second), "off");
  expectTruth();
}

TEST_F(EveningTest, ADeletedSceneMovesOnNoLight) {
  SceneModel scene;
  const struct {
    const char* what;
    std::function<void()> deleteIt;
  } cases[] = {
      {"while strips follow music",
       [&] {
         DesktopSyncSession& sync = chooseStripsForMusic();
         sync.toggleSync(true);
         playMusic(2s);
         home->page<HomeSceneController>().deleteScene(scene.id);
         playMusic(2s);
         // The frames go on when the scene below is deleted. Its end has to reach the strip later,
         // when the music stops and the look from before returns.
         EXPECT_FALSE(home->lamp(strip).glow().music.isEmpty());
         sync.toggleSync(false);
       }},
      {"in its editor, where a strip was left out",
       [&] {
         SceneCreationController& editor = edit(scene);
         editor.toggleDeviceChecked(home->light(strip)->deviceId(), false);
         home->wait(1s);
         editor.deleteScene();
       }},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    start();
    scene = play(40, true);
    // Deleting a scene stops its movement but leaves its colours on the lamps, so these bytes must
    // be the same afterwards.
    const QByteArray colors = colorsOn(strip);
    c.deleteIt();
    home->wait(5s);
    for (const int light : {strip, second, bulb, floorLamp}) {
      EXPECT_FALSE(home->lamp(light).glow().scenePlays) << light;
    }
    EXPECT_EQ(colorsOn(strip), colors);
    expectTruth();
  }
}

TEST_F(EveningTest, NothingIsTriedOnALampThatWakesSomebody) {
  SceneCreationController& editor = edit(home->keep(home->scene(40)));
  editor.openColorPicker(&home->card(strip));
  home->wait(1s);
  letWake(second);
  // The steps build on each other in one home and aren't started anew. The lamp must go on fading
  // through all of them.
  const std::pair<const char*, std::function<void()>> steps[] = {
      {"it has begun in the editor of a scene", [] {}},
      {"the picker above that is closed", [&] { home->context.navigator.pop(); }},
      {"the scene's colours change places", [&] { editor.shuffleColors(); }},
      {"all is left", [&] { leave(); }},
      {"somebody looks through the library", [&] { preview(2); }},
      {"and leaves it", [&] { leave(); }},
  };
  for (const auto& [what, act] : steps) {
    act();
    home->wait(2s);
    EXPECT_EQ(home->lookOf(second), "fades") << what;
  }
  expectTruth();
  home->wait(10min);
  // Ten more minutes bring the sunrise to its end. After that the lamp is an ordinary one again,
  // and a preview may use it.
  EXPECT_EQ(home->lamp(second).glow().brightness, 1);
  preview(2);
  EXPECT_NE(home->lookOf(second), "fades") << "it is done";
}

// It can't be told to show the end of its sunrise again.
TEST_F(EveningTest, ALampThatHasWokenSomebodyIsWhiteAgainAfterATry) {
  home->lamp(strip).operate({light_command::Color, QByteArray::fromHex("23e42138")});
  home->wait(5s);
  letWake(strip);
  home->wait(1h);
  preview(2);
  leave();
  // The colour from before the alarm must not return, although it was the last one that somebody
  // had chosen. The lamp gets a plain white at full brightness instead.
  EXPECT_EQ(home->lookOf(strip), "1.00 white 2700");
}

// Its mode is still that of the alarm.
TEST_F(EveningTest, ALampThatWasDimmedAfterItsAlarmTakesPartInPreviews) {
  letWake(strip);
  home->wait(1h);
  home->card(strip).setBrightness(0.3);
  home->wait(5s);
  const QString before = home->lookOf(strip);
  // Without power and back again, the lamp is read afresh. Its mode alone would make it look as if
  // it were still waking somebody, and previews would pass it by.
  unplug({strip});
  plugIn({strip});
  preview(2);
  EXPECT_NE(home->lookOf(strip), before);
}

TEST_F(EveningTest, ALampWakesSomebodyWhateverItDidInTheEvening) {
  const auto putOut = [this] { home->card(strip).togglePower(); };
  const auto putOutAtTheLamp = [this] {
    home->lamp(strip).operate({light_command::Power, QByteArray(1, 0)});
  };
  // Each evening ends with the strip dark, by the card, at the lamp or out of reach. The alarm was
  // set before, and nothing that is done to darken the lamp may cost it the alarm.
  const std::pair<const char*, std::function<void()>> evenings[] = {
      {"it left a moving scene", [&] { play(40, true), putOut(); }},
      {"it left a scene that rests", [&] { play(40), putOutAtTheLamp(); }},
      {"it was put out in a film",
       [&] {
         play(40, true);
         chooseStripsForMusic().toggleSync(true);
         playMusic(2s);
         putOutAtTheLamp();
         playMusic(2s);
         home->page<DesktopSyncSession>().toggleSync(false);
       }},
      {"it was off before a film",
       [&] {
         putOut();
         chooseStripsForMusic().toggleSync(true);
         playMusic(2s);
         home->page<DesktopSyncSession>().toggleSync(false);
       }},
      {"it was put out after the program had died in a film",
       [&] {
         play(40);
         chooseStripsForMusic().toggleSync(true);
         playMusic(2s);
         home->loseRadio();
         putOutAtTheLamp();
         restart();
       }},
      {"it was put out while somebody looked at a scene",
       [&] { preview(2), putOutAtTheLamp(), leave(); }},
      {"it was put out in the editor of a scene",
       [&] { edit(home->keep(home->scene(80))), putOutAtTheLamp(), leave(); }},
      {"it was lost to a preview and put out",
       [&] {
         preview(2);
         home->loseRadio();
         putOutAtTheLamp();
         leave();
         home->regainRadio();
       }},
  };
  for (const auto& [what, evening] : evenings) {
    for (const bool isStartedAnew : {false, true}) {
      SCOPED_TRACE(testing::Message() << what << (isStartedAnew ? ", started anew" : ""));
      start();
      setAlarm(strip, 8h);
      home->wait(5s);
      evening();
      home->wait(1min);
      ASSERT_EQ(home->lookOf(strip), "off");
      if (isStartedAnew) restart();
      // 500 minutes are 8 hours and 20 minutes, a little more than the 8 hours of the alarm. The
      // loop ends as soon as the lamp is lit, or gives up then.
      for (int i = 0; home->lookOf(strip) == "off" && i < 500; ++i) home->wait(1min);
      home->wait(5min);
      EXPECT_EQ(home->lookOf(strip), "fades");
      // A lamp that has begun to fade but stays almost dark would wake nobody, so after five
      // minutes it must have reached some brightness.
      EXPECT_GT(home->lamp(strip).glow().brightness, 0.2);
      expectTruth();
    }
  }
}

TEST_F(EveningTest, HomeFollowsALampThatWakesSomebodyEachDay) {
  // On the second day the lamp is still in the mode of the first alarm, so the mode alone doesn't
  // tell that a new sunrise has begun.
  for (int day = 1; day <= 2; ++day) {
    letWake(strip);
    home->wait(5min);
    // Makes sure that the sunrise is still under way, because the comparison is meant for a
    // brightness that changes.
    EXPECT_LT(home->lamp(strip).glow().brightness, 0.9);
    expectTruth();
    home->wait(1h);
  }
}

TEST_F(EveningTest, ALampWakesSomebodyWhenTheClockSaysSo) {
  const struct {
    const char* what;
    std::function<void()> act;
    std::chrono::hours wakesAfter;
  } cases[] = {
      {"nothing happens", [] {}, 3h},
      {"the clock was an hour ahead, and is put right",
       [&] { home->clock().setDate(home->clock().now().addSecs(-3600)); }, 4h},
      {"the lamp is removed: never",
       [&] { home->context.devices.removeDevice(home->light(strip)); }, 24h},
  };
  for (const auto& c : cases) {
    start();
    setAlarm(strip, 3h);
    home->wait(10s);
    c.act();
    auto waited = 0min;
    // Goes on in steps of one minute until the lamp fades or a day has passed. A lamp that is
    // never woken therefore ends with 24 hours.
    for (; home->lookOf(strip) != "fades" && waited < 24h; waited += 1min) home->wait(1min);
    // Dividing by an hour drops the minutes, so 3 hours and 1 minute count as 3.
    EXPECT_EQ(waited / 1h, c.wakesAfter / 1h) << c.what;
  }
}

TEST_F(EveningTest, ASecondTapOnARoomsPageShowsTheSceneAgain) {
  const SceneModel scene = home->keep(home->scene(40));
  home->context.areas.saveArea("hall", "Hall", "stair", {home->light(strip)->deviceId()});
  const QString elsewhere = home->lookOf(second);
  home->context.navigator.push("/area-detail", {.value = "hall"});
  auto& room = home->page<AreaController>();
  // On home a second tap would let the scene move. In a room each tap only shows it, so it must
  // rest after both.
  for (int tap = 1; tap <= 2; ++tap) {
    room.playScene(scene.id);
    home->wait(3s);
    EXPECT_TRUE(home->lookOf(strip).endsWith("rests")) << "nothing there shows that it moves";
    EXPECT_TRUE(room.scenes().first().isCurrent);
  }
  EXPECT_EQ(home->lookOf(second), elsewhere);

  QStringList told;
  QObject::connect(&home->context.notices, &Notices::toastRequested,
                   [&](const QString& message) { told << message; });
  // With its only light out of reach the scene can't be shown. The page must say so and name the
  // likely reason.
  unplug({strip});
  room.playScene(home->keep(home->scene(120)).id);
  home->wait(3s);
  EXPECT_TRUE(told.join(QString()).contains("wall switch")) << qPrintable(told.join("; "));
}

// A light tells neither which of its own scenes it shows, nor in which colours.
TEST_F(EveningTest, HomeKnowsALightsOwnSceneAgain) {
  // The scene is applied without being stored, so afterwards there is no scene in the list by
  // which it could be recognised.
  preview(1).applyOnce();
  leave();
  const QString shown = home->lookOf(strip);
  const QList<QColor> colors = home->card(strip).colors();
  const struct {
    const char* what;
    std::function<void()> act;
  } cases[] = {
      {"on the next day", [&] { restart(); }},
      {"after a look through the library", [&] { preview(2), leave(); }},
      {"when the radio returns", [&] { loseRadioForAWhile(); }},
  };
  // The cases follow one another in the same home, so the knowledge must survive a restart, a
  // preview and a lost radio in a row.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    c.act();
    EXPECT_EQ(home->lookOf(strip), shown);
    EXPECT_TRUE(home->card(strip).on());
    EXPECT_EQ(home->card(strip).colors(), colors);
    EXPECT_FALSE(home->card(strip).moving());
  }
}

TEST_F(EveningTest, ASceneCanBeStoppedWhenItsLightsReturn) {
  const SceneModel scene = play(40, true);
  const auto current = [&] { return home->context.sceneRuntime.currentSceneId(); };
  const struct {
    const char* what;
    std::function<void()> act;
    // The look after the tap. Each tap turns the scene from moving to resting or back, and no case
    // starts anew, so the words alternate.
    const char* then;
  } cases[] = {{"on the next day", [&] { restart(); }, "rests"},
               {"on the day after that", [&] { restart(); }, "moves"},
               {"after the computer has slept", [&] { loseRadioForAWhile(); }, "rests"},
               {"after it has slept again", [&] { loseRadioForAWhile(); }, "moves"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    c.act();
    EXPECT_EQ(current(), scene.id);
    // A preview takes the lamps away from the scene for a while. On leaving, the scene must be
    // current again, or the tap below would start it instead of turning it.
    preview(2);
    leave();
    EXPECT_EQ(current(), scene.id);
    expectTruth();
    home->tap(scene);
    home->wait(3s);
    EXPECT_TRUE(home->lookOf(strip).endsWith(c.then)) << qPrintable(home->lookOf(strip));
    expectTruth();
  }
  home->loseRadio();
  // The bulb is changed while nobody is listening. On the next start the lamps no longer fit the
  // scene together, so it isn't current, though the strip still moves.
  home->lamp(bulb).operate({light_command::Temperature, QByteArray::fromHex("0fa0")});
  restart();
  EXPECT_EQ(current(), std::nullopt) << "one light shows something else";
  EXPECT_TRUE(home->lookOf(strip).endsWith("moves"));
}

TEST_F(EveningTest, ASceneForSomeLightsIsKnownWhenTheyReturn) {
  // The other lamps keep this scene, so the home shows two at once. The one for two lights was
  // tapped last and must be recognised by its members alone.
  play(200);
  SceneModel scene = home->scene(40);
  scene.activeDeviceIds =
      QStringList{home->light(second)->deviceId(), home->light(bulb)->deviceId()};
  scene = home->keep(scene);
  home->tap(scene);
  home->wait(3s);
  const std::function<void()> waysToReturn[] = {[&] { restart(); }, [&] { loseRadioForAWhile(); }};
  for (const auto& letReturn : waysToReturn) {
    EXPECT_EQ(home->context.sceneRuntime.currentSceneId(), scene.id);
    letReturn();
    EXPECT_EQ(home->context.sceneRuntime.currentSceneId(), scene.id);
    expectTruth();
  }
}

TEST_F(EveningTest, PinsLieInTheSceneThatShines) {
  // Gives the strip colours of its own first. The wheel must forget them when the scene plays and
  // take its pins from there.
  drag(*wheelOf(openPicker(strip)), 0, {0.3, 0.3});
  leave();
  const SceneModel scene = play(40);
  const auto wheel = wheelOf(openPicker(strip));
  for (const WheelMarker& pin : wheel->palette()->pins()) {
    const XyPoint color = wheel->palette()->wheelColorPoints()[pin.slot].xy();
    // The lamp's numbers have 16 bits and pass through conversions, so the points are compared
    // with a small margin.
    EXPECT_NEAR(color.x, scene.colors[pin.slot].cieX, 0.002) << pin.slot;
    EXPECT_NEAR(color.y, scene.colors[pin.slot].cieY, 0.002) << pin.slot;
  }
  leave();

  // A light with one colour changes that one only.
  ColorPickerController& picker = openPicker(bulb);
  drag(*wheelOf(picker), 0, {0, 0});
  picker.savePickerScene();
  const QList<SceneColorPoint> colors = home->context.scenes.findById(scene.id)->colors;
  int kept = 0;
  for (const SceneColorPoint& color : colors) kept += scene.colors.contains(color);
  // The bulb has one pin, so saving from its wheel replaces one of the five colours and leaves
  // four.
  EXPECT_EQ(kept, 4);
}

// A scene's own wheel has no white for it.
TEST_F(EveningTest, APinOfAWhiteLampIsReadOutAsWhite) {
  const struct {
    const char* what;
    std::function<void()> becomeWhite;
    // Which light's picker is opened: another one in the scene, or the white bulb itself.
    int opened;
  } cases[] = {
      {"a white",
       [&] {
         home->lamp(bulb).operate({light_command::Temperature, QByteArray::fromHex("0a8c")});
       },
       strip},
      {"it has woken somebody", [&] { letWake(bulb); }, strip},
      {"it has woken somebody, and is chosen", [&] { letWake(bulb); }, bulb},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    start();
    play(40);
    c.becomeWhite();
    home->wait(5s);
    auto& picker = openPicker(c.opened);
    for (const PickerPage page : {PickerPage::StandardPage, PickerPage::SpecialPage}) {
      // A light that has left its scene has no page for the scene's wheel, and there is then
      // nothing to check on it.
      if (!picker.offeredPages().contains(int(page))) continue;  // It has left its scene.
      picker.choosePage(int(page));
      ColorWheelPins& pins = *picker.pinsOf(page);
      pins.setDisc({10, 60, 400, 400});
      home->wait(1s);
      QStringList names;
      // Goes through all rows, since the bulb's pin may be any of them. Its name must say white,
      // not the nearest colour on the wheel.
      for (int row = 0; row < pins.rowCount(); ++row) {
        names << pins.data(pins.index(row), Qt::UserRole).value<PinLook>().name;
      }
      EXPECT_TRUE(names.contains("Bulb, White")) << qPrintable(names.join("; "));
    }
  }
}

TEST_F(EveningTest, TheWheelShowsALightThatWakesSomebodyAsItsCardDoes) {
  // The alarm begins either before the wheel opens or while it is open. The first tests what the
  // wheel reads at the start, the second whether it follows.
  for (const bool isOpenBefore : {false, true}) {
    start();
    home->light(strip)->setColors(
        QList<PickedColor>(5, home->context.colors.colorOfXy({0.17, 0.1})));
    home->wait(3s);
    if (!isOpenBefore) letWake(strip);
    const auto wheel = wheelOf(openPicker(strip));
    if (isOpenBefore) letWake(strip);
    EXPECT_EQ(wheel->palette()->wheelColorPoints().first().color(),
              home->card(strip).colors().first())
        << isOpenBefore;
  }
}

TEST_F(EveningTest, ASceneThatIsSavedWhileACandleBurnsHasItsColor) {
  play(40);
  for (const int light : {strip, bulb}) {
    auto& picker = openPicker(light);
    picker.selectEffect(picker.candles().first().id);
    home->wait(2s);
    // The candle's colour is noted first, because going to the wheel's page and saving must not
    // change what counts as the light's colour.
    const XyPoint candle = home->light(light)->currentEffect()->color.xy();
    wheelOf(picker);
    home->wait(1s);
    ASSERT_TRUE(picker.savePickerSceneAs("Cosy"));
    const SceneModel saved = *home->context.scenes.findById(picker.editedSceneId());
    // Where the colour stands in the scene isn't fixed, so the whole list is searched for the
    // exact point.
    EXPECT_NE(std::ranges::find(saved.colors, candle, &SceneColorPoint::xy), saved.colors.end());
    leave();
  }
}

TEST_F(EveningTest, PinsLieWhereALightShinesThatWasLostInMidDrag) {
  const auto wheel = wheelOf(openPicker(strip));
  drag(*wheel, 0, {0.3, 0.3});
  ASSERT_TRUE(wheel->beginDrag(0));
  wheel->dragTo({-0.4, 0});
  home->wait(200ms);
  // The lamp keeps its look for the time after the power cut. The drag goes on after that, but
  // what it says no longer arrives.
  home->lamp(strip).operate({light_command::PowerReaction, QByteArray(1, 1)});
  home->lamp(strip).unplug();
  wheel->dragTo({0, -0.4});
  home->wait(5s);
  wheel->finishDrag({0, -0.4});
  home->lamp(strip).plugIn();
  home->wait(1min);
  const QList<PickedColor> pins = wheel->palette()->wheelColorPoints();
  for (int slot = 0; slot < pins.size(); ++slot) {
    // The pins are encoded as for a lamp before they are compared, so that both sides have gone
    // through the same rounding. The last place of the drag must not stay on the wheel, because
    // the lamp never got it.
    EXPECT_EQ(encodeBleXyColor(pins[slot].xy()).toHex(), colorsOn(strip).mid(slot * 4, 4).toHex())
        << "colour " << slot;
  }
}

TEST_F(EveningTest, APreviewEndsAlsoForALightThatWasAway) {
  play(40);
  // A brightness set by hand belongs to the look that must return, so restoring the scene alone
  // wouldn't be enough.
  home->page<SceneGlobalController>().setAllBrightness(0.4);
  home->wait(3s);
  const QString before = home->lookOf(second);
  preview(2);
  // The strip loses its power in the middle of the preview and misses the end of it. It must be
  // set right when it comes back a minute later.
  home->lamp(second).unplug();
  home->wait(3s);
  leave();
  EXPECT_EQ(home->lookOf(strip), before);
  home->lamp(second).plugIn();
  home->wait(1min);
  for (const int light : {strip, second, floorLamp}) EXPECT_EQ(home->lookOf(light), before);
}

TEST_F(EveningTest, ALampIsAsBrightAsTheOthersThoughTheRadioLosesAWrite) {
  for (const int light : {strip, whiteLamp}) {
    for (const int losesOneWriteIn : {2, 3}) {
      SCOPED_TRACE(testing::Message() << "light " << light << ", one in " << losesOneWriteIn);
      start();
      // Loses one write in two or three, on a lamp with colours and on one without. The
      // application has to notice and tell the lamp again.
      home->lamp(light).faults.losesOneWriteIn = losesOneWriteIn;
      for (const double brightness : {0.2, 0.5}) {
        // The hue comes from the brightness, 20 and 50 degrees, so the second scene differs from
        // the first in its colours too.
        SceneModel scene = home->scene(int(100 * brightness));
        scene.brightness = brightness;
        home->tap(home->keep(scene));
        home->wait(3s);
        EXPECT_NEAR(home->lamp(light).glow().brightness, brightness, 0.01);
        home->page<SceneGlobalController>().setAllBrightness(brightness + 0.2);
        home->wait(3s);
        EXPECT_NEAR(home->lamp(light).glow().brightness, brightness + 0.2, 0.01);
      }
      expectTruth();
    }
  }
}

// The radio loses it, and what is lost is repeated, but not what nobody wants any more.
TEST_F(EveningTest, APreviewThatGetsLostDoesNotComeAfterItsEnd) {
  SimulatedLight& lamp = home->lamp(strip);
  lamp.operate({light_command::Temperature, QByteArray::fromHex("0fa0")});
  home->wait(5s);
  const QString before = home->lookOf(strip);
  // Each write takes 500 ms and is lost. The preview is cancelled after 200 ms, so the loss comes
  // out at about 500 ms, after the cancel and within the 400 ms that follow. A repeat would then
  // bring the preview back.
  lamp.faults = {.losesOneWriteIn = 1, .writeTime = 500ms};
  home->context.navigator.push("/scene-pod");
  home->page<SceneLibraryView>().preview(30);  // In colours: only such are repeated.
  home->wait(200ms);
  home->page<SceneLibraryView>().cancel();
  home->wait(400ms);
  lamp.faults = {};
  leave();
  EXPECT_EQ(home->lookOf(strip), before);
}

// Also with a radio that needs a while for each command.
TEST_F(EveningTest, NoLightKeepsAPreviewInWhichTheProgramIsClosed) {
  for (const auto writeTime : {0ms, 100ms, 200ms}) {
    start();
    const auto looks = [this] {
      QStringList looks;
      for (int i = 0; i < home->count(); ++i) looks << home->lookOf(i);
      return looks;
    };
    const QStringList before = looks();
    preview(2);
    EXPECT_NE(looks(), before);
    // The radio becomes slow only after the preview has arrived. What takes long is bringing back
    // the old look, and the program may not close before that.
    for (int i = 0; i < home->count(); ++i) home->lamp(i).faults.writeTime = writeTime;
    QTimer passing;  // The program's time, while it closes.
    passing.setSingleShot(true);
    // The simulated clock stands still while close() runs, so this timer moves it on by 10 ms at a
    // time from the event loop. It is started again only after the wait is over.
    passing.callOnTimeout([&] {
      home->wait(10ms);
      passing.start();
    });
    passing.start();
    home->context.close();
    passing.stop();
    EXPECT_EQ(looks(), before) << writeTime.count() << " ms";
  }
}

// Whoever lets lights follow music or a film puts the window out of the way.
TEST_F(EveningTest, ALightLostToTheMusicComesBackThoughNobodySeesTheWindow) {
  DesktopSyncSession& sync = chooseStripsForMusic();
  // First without music: the hidden window looks for no lost lamp. With music it must, since the
  // lamps are in use though the window is out of sight.
  for (const bool isFollowed : {false, true}) {
    sync.toggleSync(isFollowed);
    playMusic(10s);
    home->context.lifecycle.storeVisible(false);
    home->lamp(strip).unplug();
    playMusic(10s);
    home->lamp(strip).plugIn();
    playMusic(10s);
    EXPECT_EQ(home->lamp(strip).isConnected(), isFollowed);
    EXPECT_EQ(!home->lamp(strip).glow().music.isEmpty(), isFollowed);
    // Seen again, the window reconnects the lamp, so the next round begins with it in reach.
    home->context.lifecycle.storeVisible(true);
    home->wait(1min);
  }
}

// It would dance alone. One that has danced alone before goes on.
TEST_F(EveningTest, MusicEndsWithTheLastLampInReach) {
  DesktopSyncSession& sync = chooseStripsForMusic();
  // The order makes the difference. If the strip goes first, the second is the last lamp left, and
  // when it is made white the music has nobody. If the second leaves first, the strip was
  // following alone already, and the music waits for its return.
  for (const bool isAlone : {false, true}) {
    sync.toggleSync(true);
    playMusic(2s);
    if (!isAlone) home->lamp(strip).unplug();
    home->lamp(second).operate({light_command::Temperature, QByteArray::fromHex("0fa0")});
    playMusic(2s);
    if (isAlone) home->lamp(strip).unplug();
    playMusic(10s);
    EXPECT_EQ(sync.isRunning(), isAlone);
    home->lamp(strip).plugIn();
    playMusic(10s);
    EXPECT_EQ(!home->lamp(strip).glow().music.isEmpty(), isAlone);
    sync.toggleSync(false);
    home->wait(5s);
  }
}

TEST_F(EveningTest, ALampThatIsRemovedFromTheMusicShowsAgainWhatItDid) {
  for (const bool wasOn : {true, false}) {
    start();
    play(40);
    const QString lit = home->lookOf(strip);
    if (!wasOn) home->card(strip).togglePower();
    home->wait(5s);
    chooseStripsForMusic().toggleSync(true);
    playMusic(2s);
    ASSERT_TRUE(home->lookOf(strip).endsWith("music"));
    // Removing the lamp ends the connection, so it must be told its old look before that.
    // Otherwise it would stay on its last frame with nobody to change it.
    home->context.devices.removeDevice(home->light(strip));
    playMusic(5s);
    EXPECT_FALSE(home->lamp(strip).isConnected());
    EXPECT_EQ(home->lookOf(strip), wasOn ? lit : "off");
    EXPECT_TRUE(home->lookOf(second).endsWith("music"));
  }
}

TEST_F(EveningTest, ALampThatWasOffIsOffAfterAFilmThoughAllWereDimmedMeanwhile) {
  home->card(strip).togglePower();
  home->wait(5s);
  DesktopSyncSession& sync = chooseStripsForMusic();
  sync.toggleSync(true);
  playMusic(2s);
  home->context.navigator.embed("/tab/home");
  // The change reaches the strip's look from before the film as well as the lamps that shine. It
  // must not turn that "off" into a brightness.
  home->page<SceneGlobalController>().setAllBrightness(0.2, 0.5);
  playMusic(2s);
  sync.toggleSync(false);
  home->wait(5s);
  EXPECT_EQ(home->lookOf(strip), "off");
  EXPECT_NEAR(home->lamp(second).glow().brightness, 0.2, 0.01);
  expectTruth();
}

TEST_F(EveningTest, ALampThatWasLostToTheMusicAndRemovedShowsNoFrameWhenItIsAddedAgain) {
  play(40);
  const QString lit = home->lookOf(strip);
  chooseStripsForMusic().toggleSync(true);
  playMusic(2s);
  home->loseRadio();
  home->wait(1s);
  // Keeps the removed device alive, so that its id and name can be used to add it again below.
  const auto removed = home->light(strip);
  home->context.devices.removeDevice(removed);
  // The strip is out of reach when the music ends, and no longer a device of this home either.
  // What it showed before has to be remembered for it all the same.
  home->page<DesktopSyncSession>().toggleSync(false);
  home->regainRadio();
  home->wait(1min);
  // The radio is back, but the lamp doesn't belong to the home and so still shows its last frame.
  // This is the state that adding it must repair.
  ASSERT_TRUE(home->lookOf(strip).endsWith("music"));
  home->context.devices.addDevice(BleDevice::create(removed->iconCode(), removed->deviceId(),
                                                    removed->name(), home->context.lightServices));
  home->wait(1min);
  EXPECT_EQ(home->lookOf(strip), lit);
}

TEST_F(EveningTest, ALampMadeWhiteAtTheLampLeavesTheMusic) {
  DesktopSyncSession& sync = chooseStripsForMusic();
  const LightFrame white{light_command::Temperature, QByteArray::fromHex("0fa0")};
  // The second round is the harder one: the white chosen at the lamp equals the look below the
  // music, so a comparison of the two shows no change.
  for (const char* below : {"0bb8", "0fa0"}) {  // Another white, and the same.
    home->lamp(strip).operate({light_command::Temperature, QByteArray::fromHex(below)});
    home->wait(5s);
    sync.toggleSync(true);
    playMusic(2s);
    ASSERT_FALSE(home->lamp(strip).glow().music.isEmpty());
    home->lamp(strip).operate(white);
    const QString chosen = home->lookOf(strip);
    playMusic(2s);
    // Frames keep coming for two seconds, yet none may reach the strip. The white is also what
    // must stay after the music ends, instead of the look from before.
    EXPECT_EQ(home->lookOf(strip), chosen) << below;
    EXPECT_FALSE(home->lamp(second).glow().music.isEmpty());
    sync.toggleSync(false);
    home->wait(5s);
    EXPECT_EQ(home->lookOf(strip), chosen) << below;
    expectTruth();
  }
}

// The editor of a scene for others puts it out meanwhile.
TEST_F(EveningTest, ALampThatIsLitAgainShowsNoFrameOfTheMusic) {
  DesktopSyncSession& sync = chooseStripsForMusic();
  SceneModel scene = home->scene(200);
  // The scene is for the second strip alone, so its editor puts out the strip that follows the
  // music.
  scene.activeDeviceIds = QStringList(home->light(second)->deviceId());
  scene = home->keep(scene);
  play(40);
  const QString before = home->lookOf(strip);
  const std::function<void()> waysToLight[] = {
      [&] {
        home->lamp(strip).operate({light_command::Power, QByteArray(1, 1)});
      },
      [&] { home->card(strip).togglePower(); },
  };
  for (const auto& light : waysToLight) {
    sync.toggleSync(true);
    playMusic(2s);
    edit(scene);
    EXPECT_EQ(home->lookOf(strip), "off");
    light();
    home->wait(1s);
    // Lit at the lamp or from its card, the strip shows the scene from before within a second. It
    // doesn't join the music again and shows no leftover frame.
    EXPECT_EQ(home->lookOf(strip), before);
    home->context.navigator.pop();
    sync.toggleSync(false);
    home->wait(5s);
    EXPECT_EQ(home->lookOf(strip), before);
  }
}

TEST_F(EveningTest, ALampThatIsLostToTheMusicAtItsEndShowsNoFrameOnTheNextDay) {
  play(40, true);
  const QString lit = home->lookOf(strip);
  // The cases run in one home over several restarts, so a later one also meets what the earlier
  // ones have left in the memory. lightAgain is empty where nobody lights the lamp on the next
  // day.
  const struct {
    const char* what;
    bool wasOn;
    bool isPutOut;  // At the lamp, out of reach.
    std::function<void()> lightAgain = {};
  } cases[] = {{"it was on", true, false},
               {"it is put out, and lit there on the next day", true, true,
                [&] {
                  home->lamp(strip).operate({light_command::Power, QByteArray(1, 1)});
                }},
               {"it is put out, and lit from here on the next day", true, true,
                [&] { home->card(strip).togglePower(); }},
               {"it is put out", true, true},
               {"it was off since the last time", false, false}};
  for (const auto& c : cases) {
    // Brings the lamp into the state that the case needs, whatever the last one has left.
    if (home->light(strip)->power() != c.wasOn) home->card(strip).togglePower();
    home->wait(5s);
    chooseStripsForMusic().toggleSync(true);
    playMusic(2s);
    home->loseRadio();
    if (c.isPutOut) home->lamp(strip).operate({light_command::Power, QByteArray(1, 0)});
    restart();
    home->wait(1min);
    // The lamp is lit only if it was on before the music and nobody has put it out. In the other
    // cases it must be dark and not merely without frames.
    EXPECT_EQ(home->lookOf(strip), c.wasOn && !c.isPutOut ? lit : "off") << c.what;
    if (c.lightAgain) {
      c.lightAgain();
      home->wait(5s);
      EXPECT_EQ(home->lookOf(strip), lit) << c.what;
    }
    expectTruth();
  }
}

// Also when the program has ended before.
TEST_F(EveningTest, ALampThatIsUsedAfterAFilmWasCutOffStaysLit) {
  home->card(strip).togglePower();
  home->wait(5s);
  chooseStripsForMusic().toggleSync(true);
  playMusic(2s);
  home->loseRadio();
  // Somebody has used the lamp since the link was lost. Its choice counts more than the memory
  // that the lamp was off before the film, so the restart must not put it out.
  home->lamp(strip).operate({light_command::Temperature, QByteArray::fromHex("0bb8")});
  const QString white = home->lookOf(strip);
  restart();
  home->wait(1min);
  EXPECT_EQ(home->lookOf(strip), white);
}

TEST_F(EveningTest, ALampPutOutInAFilmShowsNoFrameWhenItIsLitAgain) {
  const QByteArray off(1, 0), on(1, 1);
  const std::function<void()> looksBelow[] = {
      [&] { play(40); },
      [&] {
        home->lamp(strip).operate({light_command::Temperature, QByteArray::fromHex("0fa0")});
      },
  };
  for (const auto& show : looksBelow) {
    // The lamp is lit again either after the music has been stopped or while it is still on.
    for (const bool isStopped : {true, false}) {
      start();
      show();
      home->wait(3s);
      const QString before = home->lookOf(strip);
      DesktopSyncSession& sync = chooseStripsForMusic();
      sync.toggleSync(true);
      playMusic(2s);
      home->lamp(strip).operate({light_command::Power, off});
      playMusic(2s);
      EXPECT_EQ(home->lookOf(strip), "off");
      if (isStopped) sync.toggleSync(false);
      home->wait(5s);
      // The radio is lost before the lamp is lit, so nobody can correct it in that moment. The
      // lamp must have been given its old look while it was dark.
      home->loseRadio();
      home->lamp(strip).operate({light_command::Power, on});
      EXPECT_EQ(home->lookOf(strip), before);
    }
  }
}

// Somebody sleeps beside it by now.
TEST_F(EveningTest, ALampPutOutWhileTheComputerSleepsStaysDarkThoughItFollowedAFilm) {
  for (const bool keepsLink : {true, false}) {
    start();
    play(40);
    chooseStripsForMusic().toggleSync(true);
    playMusic(2s);
    // A second without sound separates the film from the sleep of the computer.
    home->wait(1s);
    if (!keepsLink) home->loseRadio();
    // Moves the date an hour ahead without running any timer, as after a sleep. In one round the
    // link has lasted through it, in the other it hasn't.
    home->clock().setDate(home->clock().now().addSecs(3600));
    home->lamp(strip).operate({light_command::Power, QByteArray(1, 0)});
    int lit = 0;
    QObject listener;
    // Counts each message after which the lamp shines, in either direction. A short flash on the
    // return of the link or of the music would be caught here.
    QObject::connect(&home->lamp(strip), &SimulatedLight::bytesTravelled, &listener,
                     [&] { lit += home->lamp(strip).glow().on; });
    if (!keepsLink) home->regainRadio();
    playMusic(1min);
    EXPECT_TRUE(home->lamp(strip).isConnected());
    EXPECT_EQ(lit, 0) << keepsLink;
  }
}

// It would tell the colour by which somebody knew it apart as its own.
TEST_F(EveningTest, ALampThatIsLostWhileLightsAreChosenShowsOnTheNextDayWhatItDidBefore) {
  const std::pair<const char*, std::function<void()>> looksBelow[] = {
      {"a scene", [&] { play(40); }},
      {"one that moves", [&] { play(40, true); }},
      {"a white",
       [&] {
         home->lamp(strip).operate({light_command::Temperature, QByteArray::fromHex("0fa0")});
       }},
      {"a colour",
       [&] {
         drag(*wheelOf(openPicker(strip)), 0, {0.3, 0.3});
       }},
  };
  // The lamp is lost in the list of lights or one page further, where they are arranged in the
  // room. In both places it shows a colour by which it is told apart.
  for (const bool isInRoom : {false, true}) {
    for (const auto& [what, show] : looksBelow) {
      SCOPED_TRACE(what);
      start();
      show();
      leave();
      const QString before = home->lookOf(strip);
      const auto scene = home->context.sceneRuntime.currentSceneId();
      chooseStripsForMusic().chooseDevices();
      home->wait(2s);
      if (isInRoom) home->context.navigator.pop(home->page<MusicSyncDevicePicker>().result(true));
      home->wait(5s);
      // The lamp must be in that colour when the radio goes, or the restart would have nothing to
      // put right.
      ASSERT_NE(home->lookOf(strip), before);
      home->loseRadio();
      restart();
      home->wait(1min);
      EXPECT_EQ(home->lookOf(strip), before) << (isInRoom ? "in the room" : "in the list");
      // Not only the look returns: a scene that was current before must be known as current again,
      // and where there was none there must be none.
      EXPECT_EQ(home->context.sceneRuntime.currentSceneId(), scene);
      expectTruth();
    }
  }
}

TEST_F(EveningTest, ALampWakesSomebodyOrPutsThemToSleepThoughItFollowsMusic) {
  home->lamp(strip).faults.writeTime = 50ms;  // A frame may be on its way at any moment.
  DesktopSyncSession& sync = chooseStripsForMusic();
  // Two alarms follow each other, so the second finds the lamp already in the mode of the first.
  // The bedtime comes after both.
  for (const WakeOrSleep way : {WakeOrSleep::Wake, WakeOrSleep::Wake, WakeOrSleep::Sleep}) {
    sync.toggleSync(true);
    playMusic(2s);
    setAlarm(strip, 1min, way);
    playMusic(2min);
    EXPECT_EQ(home->lookOf(strip), "fades");
    // Only the strip leaves for its program. The second strip goes on with the music.
    EXPECT_FALSE(home->lamp(second).glow().music.isEmpty());
    sync.toggleSync(false);
    home->wait(1min);
    EXPECT_EQ(home->lookOf(strip), "fades");
    expectTruth();
    home->wait(1h);
    // An hour later the program has run to its end: a sunrise leaves the lamp on, a bedtime leaves
    // it off.
    EXPECT_EQ(home->lamp(strip).glow().on, way == WakeOrSleep::Wake);
  }
}

TEST_F(EveningTest, AnAlarmThatAnotherAppSetsMeanwhileKeepsItsPlace) {
  home->context.navigator.push(
      "/program/editor",
      {.value = QVariant::fromValue(ProgramEditorArguments{.device = home->light(bulb)})});
  home->wait(5s);
  // The other app takes place 0 while the editor is already open. The editor must look again when
  // it saves, or it would overwrite this alarm.
  const ProgramScheduleData alarm{
      .timestamp = home->clock().now().toSecsSinceEpoch() + 30, .enabled = true, .index = 0};
  home->lamp(bulb).operate({light_command::Timer, setTimerRequest(alarm).payload()});
  home->page<ProgramEditorController>().save();
  home->wait(5s);
  // Both alarms are there, the other app's at 0 and the new one at 1. A single key would mean that
  // one has replaced the other.
  EXPECT_EQ(home->light(bulb)->programSlots().keys(), QList<int>({0, 1}));
  EXPECT_EQ(home->context.navigator.topName(), "/");
  home->wait(1min);
  EXPECT_EQ(home->lookOf(bulb), "fades");
}

// Nobody knows of it, and a frame crosses its beginning.
TEST_F(EveningTest, ALampThatFollowsMusicAlsoWakesSomebodyWhoHasSetTheAlarmElsewhere) {
  home->lamp(strip).faults.writeTime = 50ms;
  DesktopSyncSession& sync = chooseStripsForMusic();
  // The mode of the lamp differs on the first day and on later ones, when it is still that of the
  // last alarm. The beginning must be noticed in both cases.
  for (int day = 1; day <= 3; ++day) {
    sync.toggleSync(true);
    playMusic(5s);
    const ProgramScheduleData alarm{
        .timestamp = home->clock().now().toSecsSinceEpoch() + 30, .enabled = true, .index = 4};
    // Sent through the lamp itself, so this program hasn't set the alarm and must learn of it from
    // what the lamp tells.
    home->lamp(strip).operate({light_command::Timer, setTimerRequest(alarm).payload()});
    playMusic(1min);
    EXPECT_EQ(home->lookOf(strip), "fades") << day;
    EXPECT_FALSE(home->lamp(second).glow().music.isEmpty());
    sync.toggleSync(false);
    home->wait(1h);
    EXPECT_EQ(home->lamp(strip).glow().brightness, 1) << day;
  }
}

// Its link stays, and the news of the lamp wait until the computer wakes.
TEST_F(EveningTest, AComputerThatWakesWithMusicOnLeavesALampThatWakesSomebody) {
  chooseStripsForMusic().toggleSync(true);
  playMusic(5s);
  const ProgramScheduleData alarm{
      .timestamp = home->clock().now().toSecsSinceEpoch() + 3600, .enabled = true, .index = 4};
  home->lamp(strip).operate({light_command::Timer, setTimerRequest(alarm).payload()});
  {
    const QSignalBlocker asleep(home->lamp(strip));
    // The lamp goes on living while the application hears nothing of it. The alarm is after 60
    // minutes, so at 65 the sunrise has been running for five.
    home->wait(1h + 5min);
    home->clock().setDate(home->clock().now().addSecs(60));  // No timer has heard of that minute.
  }
  ASSERT_EQ(home->lookOf(strip), "fades");
  // Music starts again before the lamp's news has been read. These first frames must already leave
  // the lamp alone, and the news that follows must not change that.
  playMusic(200ms);
  home->lamp(strip).say(LightFrame{light_command::Mode, "\x05"}.seal());
  playMusic(1min);
  EXPECT_EQ(home->lookOf(strip), "fades");
  EXPECT_TRUE(home->lookOf(second).endsWith("music"));
}

TEST_F(EveningTest, ADimmedSceneComesBackFromAFilmWithoutAFlash) {
  play(40);
  // The scene itself is brighter. If it came back first and were dimmed afterwards, the lamp would
  // flash.
  home->card(strip).setBrightness(0.08);
  DesktopSyncSession& sync = chooseStripsForMusic();
  sync.toggleSync(true);
  playMusic(2s);
  double brightest = 0;
  QObject listener;
  QObject::connect(&home->lamp(strip), &SimulatedLight::bytesTravelled, &listener, [&] {
    const auto& glow = home->lamp(strip).glow();
    // Looks at the lamp after each message, but only when no frame hides what lies below, since
    // the music may be as bright as it likes.
    if (glow.music.isEmpty()) brightest = std::max(brightest, glow.brightness);
  });
  sync.toggleSync(false);
  home->wait(5s);
  EXPECT_NEAR(brightest, 0.08, 0.01);
  expectTruth();
}

TEST_F(EveningTest, ALampWakesSomebodyThoughItWasLostToTheMusic) {
  setAlarm(strip, 30s);
  chooseStripsForMusic().toggleSync(true);
  playMusic(2s);
  home->loseRadio();
  // The alarm falls into the first minute after the restart. The application puts right what the
  // music has left on the lamp and must not end the alarm by that.
  restart();
  home->wait(1min);
  EXPECT_EQ(home->lookOf(strip), "fades");
}

// Its mode has been that of an alarm since the day before.
TEST_F(EveningTest, ALampThatWakesSomebodyEachDayDoesSoThoughTheMusicHasLostIt) {
  // wasOn is the state before the music, and endsMusic tells whether it is stopped while the lamp
  // is out of reach. If not, the music is still on when the lamp returns.
  const struct {
    const char* what;
    bool wasOn, endsMusic;
    bool isSetByOthers = false;  // While the lamp is lost.
  } cases[] = {{"Bluetooth is switched off", false, true},
               {"Bluetooth is switched off, and the lamp was on", true, true},
               {"the computer sleeps", false, false},
               {"the computer sleeps, and the lamp was on", true, false},
               {"the computer sleeps, and a phone sets the alarm", true, false, true}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    start();
    letWake(strip);
    home->wait(1h);
    // The bool becomes the one byte of the payload: 1 for on, 0 for off.
    home->lamp(strip).operate({light_command::Power, QByteArray(1, c.wasOn)});
    if (!c.isSetByOthers) setAlarm(strip, 1min);
    home->wait(5s);
    DesktopSyncSession& sync = chooseStripsForMusic();
    sync.toggleSync(true);
    playMusic(5s);
    ASSERT_FALSE(home->lamp(strip).glow().music.isEmpty());
    home->loseRadio();
    home->wait(1s);
    if (c.endsMusic) sync.toggleSync(false);
    const ProgramScheduleData soon{
        .timestamp = home->clock().now().toSecsSinceEpoch() + 60, .enabled = true, .index = 4};
    if (c.isSetByOthers) {
      home->lamp(strip).operate({light_command::Timer, setTimerRequest(soon).payload()});
    }
    // The alarm begins within these three minutes, while the lamp can't be heard. On its return
    // the mode looks just like the day before, so the application has to find out otherwise that
    // the lamp is waking somebody.
    home->wait(3min);
    home->regainRadio();
    playMusic(1min);
    EXPECT_TRUE(home->lamp(strip).isConnected());
    EXPECT_EQ(home->lookOf(strip), "fades");
    expectTruth();
    home->wait(1h);
    EXPECT_EQ(home->lamp(strip).glow().brightness, 1);
  }
}

TEST_F(EveningTest, ALampThatWakesSomebodyIsBrightInMusicAndAfterIt) {
  letWake(strip);
  DesktopSyncSession& sync = chooseStripsForMusic();
  // Here the music is switched on after the alarm has begun, so it is somebody's wish and may take
  // the lamp. It then counts as awake: fully bright, and not back at the start of its sunrise.
  sync.toggleSync(true);
  playMusic(1min);
  EXPECT_FALSE(home->lamp(strip).glow().music.isEmpty());
  EXPECT_EQ(home->lamp(strip).glow().brightness, 1);
  sync.toggleSync(false);
  home->wait(1min);
  EXPECT_EQ(home->lamp(strip).glow().brightness, 1);
  expectTruth();
}

TEST_F(EveningTest, ALampThatPutsSomebodyToSleepIsDarkAfterMusic) {
  setAlarm(strip, 1min, WakeOrSleep::Sleep);
  home->wait(5min);
  DesktopSyncSession& sync = chooseStripsForMusic();
  // Music chosen during the fading interrupts it. The lamp was on its way to dark, so dark is what
  // it must go back to when the music ends.
  sync.toggleSync(true);
  playMusic(1min);
  ASSERT_FALSE(home->lamp(strip).glow().music.isEmpty());
  sync.toggleSync(false);
  home->wait(1min);
  EXPECT_FALSE(home->lamp(strip).glow().on);
  expectTruth();
}

// It has told late what its last frames were.
TEST_F(EveningTest, ALampPutOutInTheMusicAndLitWithAColourKeepsIt) {
  const std::function<void()> looksBelow[] = {
      [&] { play(40); },
      [&] {
        home->lamp(strip).operate({light_command::Color, QByteArray::fromHex("23e42138")});
      },
  };
  for (const auto& show : looksBelow) {
    start();
    // From now on the lamp repeats late what it was told, frames as colours. These late words must
    // not pass for a colour that somebody has chosen.
    home->letRepeat(strip);
    show();
    home->wait(3s);
    DesktopSyncSession& sync = chooseStripsForMusic();
    sync.toggleSync(true);
    playMusic(2s);
    home->lamp(strip).operate({light_command::Power, QByteArray(1, 0)});
    playMusic(2s);
    // The colour both lights the lamp and takes it out of the music. It must stay while the music
    // goes on and also when it ends, instead of the look from before.
    home->lamp(strip).operate({light_command::Color, QByteArray::fromHex("8e9567ef")});
    const QString chosen = home->lookOf(strip);
    playMusic(2s);
    expectTruth();
    sync.toggleSync(false);
    home->wait(5s);
    EXPECT_EQ(home->lookOf(strip), chosen);
    expectTruth();
  }
}

TEST_F(EveningTest, ASceneStaysCurrentUntilSomebodyChangesItsLights) {
  SceneModel scene;
  // The steps follow one another in one home. A tap turns the scene between moving and resting,
  // and a window that comes back makes the application look at its lights again. Neither may cost
  // the scene its place as the current one.
  const std::pair<const char*, std::function<void()>> steps[] = {
      {"it was kept", [] {}},
      {"it moves", [&] { home->tap(scene); }},
      {"it rests", [&] { home->tap(scene); }},
      {"the window comes back", [&] { home->context.devices.setVisible(true); }},
      {"it moves again", [&] { home->tap(scene); }},
      {"the window comes back again", [&] { home->context.devices.setVisible(true); }},
  };
  for (const int place : {0, 1, 2, 3, 12, 30}) {  // Of the library.
    start();
    preview(place).save();
    // The scene is stored in real time and not on the simulated clock, so the event loop runs
    // until it is there.
    while (home->context.scenes.scenes().isEmpty()) {
      QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 100);
    }
    scene = home->context.scenes.scenes().last();
    for (const auto& [what, act] : steps) {
      act();
      home->wait(5s);
      EXPECT_EQ(home->context.sceneRuntime.currentSceneId(), scene.id)
          << qPrintable(scene.name) << ": " << what;
    }
  }
}

TEST_F(EveningTest, AScenesTapReachesOnlyLightsThatShowAnother) {
  const SceneModel scene = play(40);
  int told = 0;
  QObject listener;
  for (const int light : {strip, second, bulb, floorLamp, whiteLamp}) {
    QObject::connect(&home->lamp(light), &SimulatedLight::bytesTravelled, &listener,
                     [&told](bool toTheLight) { told += toTheLight; });
  }
  toFuture(home->context.sceneRuntime.makeSceneCurrentOnAllLights(scene.id));
  home->wait(3s);
  // The lamps show the scene already, so making it current once more must send nothing at all.
  EXPECT_EQ(told, 0);
}
