#include <QTest>
#include <random>

#include "area_cards.h"
#include "area_controller.h"
#include "color_picker_controller.h"
#include "effect_editor_controller.h"
#include "evening_at_home.h"
#include "home_scene_controller.h"
#include "light_frame.h"
#include "music_sync_device_picker.h"
#include "paired_light.h"
#include "scene_creation_controller.h"
#include "scene_global_controller.h"
#include "scene_library_view.h"
#include "temperature_picker_controller.h"

using namespace std::chrono_literals;

namespace {

QList<LightModel> roster() {
  QList<LightModel> lights = simulatedRoster();
  lights.removeIf([](const LightModel& light) { return light.type != 1; });
  LightModel second = lights.first();
  second.address = QStringLiteral("C4:5D:83:10:B4:C5");
  second.name = QStringLiteral("Second strip");
  return lights << second;
}

// As an eye sees it: two lamps of one make differ by more than such a step of a colour or a white.
// Nor does anybody see whether colours that stand still are a scene's.
bool isSameContent(QString one, QString other) {
  constexpr int kStep = 0.006 * 65535;
  for (QString* look : {&one, &other}) {
    if (look->endsWith(" rests")) look->replace("scene", "colours").chop(6);
  }
  const QStringList words = one.split(' '), others = other.split(' ');
  if (words.size() != others.size()) return false;
  if (words[0] == "white" && others[0] == "white") {
    return std::abs(words[1].toInt() - others[1].toInt()) < 100;
  }
  for (qsizetype i = 0; i < words.size(); ++i) {
    const bool isColors = i > 0 && (words[0] == "colours" || words[0] == "scene");
    const QByteArray color = isColors ? QByteArray::fromHex(words[i].toLatin1()) : QByteArray();
    const QByteArray same = isColors ? QByteArray::fromHex(others[i].toLatin1()) : QByteArray();
    if (color.isEmpty() || color.size() != same.size()) {
      if (words[i] != others[i]) return false;
      continue;
    }
    for (qsizetype at = 0; at + 1 < color.size(); at += 2) {
      if (std::abs(wordAt(color, at) - wordAt(same, at)) > kStep) return false;
    }
  }
  return true;
}

// How the lights looked when a try began, and what is done at them meanwhile.
struct Try {
  QStringList looks;  // Empty for those of which nobody knows.
  QSet<int> putOut = {};
  std::optional<int> scene = {};  // That home marks.
  // Otherwise it may have come to rest, since it has lost a light, or move by now.
  bool isSceneKnown = true;

  void forget(int light) {
    putOut.remove(light);
    looks[light].clear();
    isSceneKnown = false;
  }
};

// Somebody does this and that with their lights, as it comes. After each pause home must say what
// the lights show. A seed always does the same: what it has found once stays in the list.
class RandomEvening : public testing::TestWithParam<int> {
 protected:
  RandomEvening() {
    for (const int hue : {0, 50, 120, 200, 290}) {
      SceneModel scene = home.scene(hue);
      scene.autoPlay = hue == 120;
      scene.brightness = hue == 200 ? 0.004 : 1 - hue / 500.0;
      if (hue == 290)
        scene.activeDeviceIds = QStringList{home.lamp(0).address(), home.lamp(1).address()};
      home.keep(scene);
    }
    home.letRepeat(home.count() - 1);
  }

  int dice(int sides) { return int(random() % uint32_t(sides)); }
  bool isRare(int inHowMany) { return dice(inHowMany) == 0; }
  void note(const QString& step) { steps << step; }
  QString page() { return home.context.navigator.topName(); }
  SceneModel anyScene() {
    if (home.context.scenes.scenes().isEmpty()) home.keep(home.scene(dice(360)));
    const SceneList scenes = home.context.scenes.scenes();
    return scenes[dice(int(scenes.size()))];
  }
  template <typename IsBusy>
  void waitWhile(IsBusy isBusy) {  // For work in other threads.
    while (isBusy()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 100);
  }

  virtual void step();
  void stepAtHome();
  void stepInPicker();
  void stepInLibrary();
  void stepInEditor();
  void stepInEffectEditor();
  void leaveAll();
  void useTheLampItself();
  void useTheMains();
  void drag(ColorPickerController& picker);

  // Pages on which all is only tried.
  Try looks();
  void expect(const Try& before, const char* what);
  void expectAfterHand(Try& before, int light, uint16_t command, const QString& now);
  virtual void pause();
  void spend();

  std::mt19937 random{uint32_t(GetParam())};
  EveningAtHome home{roster()};
  QStringList steps;
  // On a page, with a pin, with an effect, by music.
  Try before, dragged, unaffected, untouched;
  int compared = 0;
  bool isRadioBad = false;
};

Try RandomEvening::looks() {
  home.wait(3s);
  Try now;
  for (int i = 0; i < home.count(); ++i) {
    const QString look = home.lookOf(i);
    now.looks << (home.card(i).ready() && look != "fades" ? look : QString());
  }
  now.scene = home.context.sceneRuntime.currentSceneId();
  return now;
}

void RandomEvening::expect(const Try& tried, const char* what) {
  home.wait(5s);
  QStringList before = tried.looks;
  for (const int i : tried.putOut) {
    if (!before[i].isEmpty()) before[i] = "off";
  }
  bool isSceneKnown = tried.isSceneKnown;  // One that wakes somebody has left it.
  for (int i = 0; i < home.count(); ++i) isSceneKnown &= home.lookOf(i) != "fades";
  for (int i = 0; i < home.count(); ++i) {
    if (before[i].isEmpty() || !home.card(i).ready()) continue;
    const auto brightness = [](const QString& look) { return look.section(' ', 0, 0).toDouble(); };
    QString now = home.lookOf(i);
    if (now == "fades") continue;  // It wakes somebody, whatever was tried.
    if (now.endsWith("music") && before[i].endsWith("music"))
      continue;  // Nobody sees what is below.
    if (!isSceneKnown) {
      for (QString* look : {&now, &before[i]}) look->replace("moves", "rests");
    }
    EXPECT_TRUE(isSameContent(now.section(' ', 1), before[i].section(' ', 1)) &&
                std::abs(brightness(now) - brightness(before[i])) < 0.02)
        << what << ", " << qPrintable(home.card(i).name()) << "\n  shows " << qPrintable(now)
        << "\n  before " << qPrintable(before[i]);
  }
  if (isSceneKnown && tried.putOut.isEmpty()) {
    EXPECT_EQ(home.context.sceneRuntime.currentSceneId(), tried.scene) << what;
  }
}

void RandomEvening::pause() {
  home.wait(5s);
  note("pause");
  for (int i = 0; i < home.count(); ++i) {
    QStringList untruths = home.untruthsAbout(i);
    const bool isSceneSeen = page() == "/" || page() == "/area-detail";
    if (isSceneSeen && !isRadioBad) untruths << home.untruthsAboutTheScene(i);
    EXPECT_EQ(untruths, QStringList())
        << qPrintable(home.card(i).name()) << " shows " << qPrintable(home.lookOf(i));
    if (home.card(i).ready()) ++compared;
  }
  EXPECT_EQ(home.untruthsAboutAll(), QStringList()) << "all lights";
}

void RandomEvening::step() {
  if (isRare(25)) return useTheMains();
  if (isRare(12)) return useTheLampItself();
  if (page() == "/") return stepAtHome();
  if (page() == "/color-picker") return stepInPicker();
  if (page() == "/scene-pod") return stepInLibrary();
  if (page() == "/finish-create-scene") return stepInEditor();
  if (page() == "/effect-editor") return stepInEffectEditor();
  FAIL() << "Nobody knows what to do on " << qPrintable(page());
}

void RandomEvening::useTheMains() {
  const int i = dice(home.count());
  SimulatedLight& lamp = home.lamp(i);
  note((lamp.isPluggedIn() ? "unplug " : "plug in ") + lamp.model().name);
  for (Try* tried : {&before, &dragged, &unaffected, &untouched}) tried->isSceneKnown = false;
  // What nobody has borrowed, nobody puts back after a power cut.
  if (page() == "/scene-pod" && home.page<SceneLibraryView>().current() < 0) before.forget(i);
  if (!untouched.looks.isEmpty() && lamp.glow().music.isEmpty()) untouched.forget(i);
  if (page() == "/effect-editor" &&
      home.page<ColorPickerController>().activeId() != home.light(i)->deviceId()) {
    unaffected.forget(i);
  }
  if (lamp.isPluggedIn()) return lamp.unplug();
  lamp.plugIn();
  home.wait(40s);
}

void RandomEvening::useTheLampItself() {
  const int i = dice(home.count());
  SimulatedLight& lamp = home.lamp(i);
  if (!home.card(i).ready()) return;
  home.wait(300ms);                                 // Nobody is there so soon after a tap.
  if (home.card(i).on() != lamp.glow().on) return;  // A command is on its way.
  const QByteArray white = QByteArray::fromHex("0fa0"), pink = QByteArray::fromHex("8e9567ef");
  const LightFrame frames[] = {{light_command::Power, QByteArray(1, char(!lamp.glow().on))},
                               {light_command::Brightness, QByteArray(1, char(100))},
                               {light_command::Temperature, white},
                               {light_command::Color, pink}};
  const LightFrame& frame = frames[dice(lamp.model().colorPoints > 0 ? 4 : 3)];
  note(QString("at the lamp itself, %1: %2").arg(lamp.model().name).arg(frame.command));
  const Try tries[] = {before, dragged, unaffected, untouched};
  const QString shown = home.lookOf(i);
  lamp.operate(frame);
  const QString now = home.lookOf(i);
  home.wait(1s);
  before = tries[0], dragged = tries[1], unaffected = tries[2], untouched = tries[3];
  if (now == shown) return;  // Nobody can tell that it was touched.
  const bool isDimmed = now.section(' ', 0, 0) != shown.section(' ', 0, 0);
  const bool isSame = !isDimmed && isSameContent(now.section(' ', 1), shown.section(' ', 1));
  for (Try* tried : {&before, &dragged, &unaffected, &untouched}) {
    if (tried->looks.isEmpty()) continue;
    // What no eye sees, the lamp may tell: that it shows the scene's colour for itself now.
    isSame ? tried->forget(i) : expectAfterHand(*tried, i, frame.command, now);
  }
}

void RandomEvening::expectAfterHand(Try& tried, int light, uint16_t command, const QString& now) {
  const QString before = tried.looks[light];
  const bool wasPutOut = tried.putOut.contains(light);
  tried.forget(light);
  if (command == light_command::Power && now == "off") {
    tried.looks[light] = before;
    tried.putOut << light;
  } else if (command == light_command::Power && wasPutOut && before != "off") {
    tried.looks[light] = before;
  } else if (command == light_command::Temperature) {
    tried.looks[light] = now;
  }
}

void RandomEvening::stepAtHome() {
  const int i = dice(home.count());
  PairedLight& card = home.card(i);
  auto& all = home.page<SceneGlobalController>();
  switch (dice(16)) {
    default: {
      const SceneModel scene = anyScene();
      note("tap " + scene.name);
      return home.tap(scene);
    }
    case 0:
    case 1:
      note("switch " + card.name());
      return card.togglePower();
    case 2:
      note("dim " + card.name());
      return card.setBrightness(0.002 + dice(100) / 101.0);
    case 3:
      note("dim all");
      return all.setAllBrightness(0.002 + dice(100) / 101.0);
    case 4:
      note("switch all");
      return all.setDevicesOnOff(!all.anyLightOn());
    case 5:
    case 6:
      if (!card.ready()) return;
      note("open the picker of " + card.name());
      home.context.navigator.push("/color-picker", {.value = QVariant::fromValue(home.light(i))});
      return;
    case 7:
      before = looks();
      note("open the library");
      home.context.navigator.push("/scene-pod");
      return;
    case 8: {
      before = looks();
      const SceneModel scene = anyScene();
      note("edit " + scene.name);
      home.context.navigator.push("/finish-create-scene", {.parameters = {{"scene", scene.id}}});
      return;
    }
    case 9:
      if (home.context.scenes.scenes().size() < 4) home.keep(home.scene(dice(360)));
      note("delete a scene");
      untouched.isSceneKnown = false;
      return home.page<HomeSceneController>().deleteScene(anyScene().id);
    case 10:
      return useTheLampItself();
  }
}

void RandomEvening::drag(ColorPickerController& picker) {
  const PickerPage page = isRare(2) ? PickerPage::SpecialPage : PickerPage::StandardPage;
  picker.pinsOf(page);  // As the page does. It makes the wheel.
  picker.choosePage(int(page));
  const auto wheel = picker.activeWheelController();
  if (!wheel || !wheel->isReady()) return;
  wheel->palette()->setCanvas({.size = 400, .left = 10, .top = 60});
  const QList<WheelMarker> pins = wheel->palette()->pins();
  const WheelMarker pin = pins[dice(int(pins.size()))];
  const bool isGivenUp = isRare(4);
  dragged = isGivenUp ? looks() : Try();
  if (!wheel->beginDrag(pin.slot)) return;
  const QPointF to(dice(100) / 100.0 - 0.5, dice(100) / 100.0 - 0.5);
  for (int i = 1; i <= 10; ++i) {
    wheel->dragTo(pin.point.displayPoint + (to - pin.point.displayPoint) * i / 10);
    home.wait(16ms);
  }
  note(QString(isGivenUp ? "drag pin %1 and give up" : "drag pin %1").arg(pin.slot));
  if (!isGivenUp) return wheel->finishDrag(to);
  if (isRare(2)) useTheLampItself();
  wheel->cancelActiveInteraction("escape");
  expect(std::exchange(dragged, {}), "the drag was given up");
}

void RandomEvening::stepInPicker() {
  auto& picker = home.page<ColorPickerController>();
  switch (dice(15)) {
    default:
      return drag(picker);
    case 0: {
      auto& whites = home.page<TemperaturePickerController>();
      picker.choosePage(int(PickerPage::Temperature));
      if (!whites.beginDrag()) return;
      note("drag the white");
      for (int i = 0; i < 5; ++i) {
        whites.drag({0.5, dice(100) / 100.0});
        home.wait(30ms);
      }
      return whites.endDrag();
    }
    case 1:
      if (picker.candles().isEmpty()) return;
      note("candle");
      return picker.selectEffect(picker.candles()[dice(int(picker.candles().size()))].id);
    case 2:
      note("dim in the picker");
      return picker.setBrightness(0.002 + dice(100) / 101.0);
    case 3: {
      const int i = dice(home.count());
      if (!home.card(i).ready()) return;
      note("choose " + home.card(i).name());
      return picker.chooseLight(home.light(i)->deviceId());
    }
    case 4:
      note("update the scene " + picker.editedSceneName());
      before.isSceneKnown = false;  // The lights get back its old colours.
      return picker.savePickerScene();
    case 5:
      if (home.context.scenes.scenes().size() > 8 || picker.colorsToSave().isEmpty()) return;
      note("save as a new scene");
      picker.savePickerSceneAs(QString("Picked %1").arg(steps.size()));
      return;
    case 6:
    case 7:
      note("close the picker");
      return home.context.navigator.pop();
    case 8: {
      const int i = dice(home.count());
      note("in the picker, switch " + home.card(i).name());
      return home.card(i).togglePower();
    }
    case 9:
      if (!picker.hasColorSlots()) return;
      unaffected = looks();
      note("a new fireplace");
      return picker.addCustomEffect(EffectType::Fireplace);
    case 10:
      return leaveAll();
  }
}

void RandomEvening::stepInEffectEditor() {
  const auto editor = home.context.container.find<EffectEditorController>();
  const auto leave = [&](const char* how, void (EffectEditorController::*end)()) {
    note(how);
    (editor.get()->*end)();
    home.wait(3s);
    home.context.navigator.pop();
  };
  switch (dice(7)) {
    case 0:
      note("effect: brightness");
      return editor->setBrightness(1 + dice(255));
    case 1:
      note("effect: speed");
      return editor->setSpeed(1 + dice(12));
    case 2:
      note("effect: colour");
      return editor->tryColor({dice(100) / 50.0 - 1, dice(100) / 50.0 - 1});
    case 3:
      unaffected = {};
      return leave("effect: keep", &EffectEditorController::savePresetAndClose);
    case 4:
      return leaveAll();
    default:
      leave("effect: close", &EffectEditorController::close);
      return expect(std::exchange(unaffected, {}), "the effect was only tried");
  }
}

// As when somebody clicks on the tray's icon, or the light of the picker is removed.
void RandomEvening::leaveAll() {
  note("leave all pages");
  const bool isTry = home.context.container.isRegistered<SceneCreationController>();
  home.context.navigator.popUntil([](const QString& page) { return page == "/"; });
  if (isTry) expect(before, "all was left");
}

void RandomEvening::stepInLibrary() {
  auto& library = home.page<SceneLibraryView>();
  const QList<LibraryScene> scenes = home.page<ScenePodController>().allLibraryScenes();
  if (library.current() < 0 && isRare(4)) {
    note("close the library");
    return home.context.navigator.pop();
  }
  switch (dice(8)) {
    default: {
      const int place = dice(int(scenes.size()));
      if (scenes[place].presetId) return;  // Only the lights know how it looks.
      note("preview " + scenes[place].name);
      return library.preview(place);
    }
    case 0:
      note("shuffle");
      return library.shuffle();
    case 1:
    case 2:
      if (library.current() < 0) return;
      note("close the preview");
      library.cancel();
      return expect(before, "the preview has ended");
    case 3:
      note("show the preview once");
      return library.applyOnce();
    case 4:
      if (home.context.scenes.scenes().size() > 8) return;
      note("keep the preview");
      library.save();
      return waitWhile([&] { return page() == "/scene-pod" && library.isSaving(); });
  }
}

void RandomEvening::stepInEditor() {
  auto& editor = home.page<SceneCreationController>();
  const int i = dice(home.count());
  switch (dice(10)) {
    case 0:
      note("edit: brightness");
      return editor.setBrightnessPercent(1 + dice(99));
    case 1:
    case 2:
      note("edit: shuffle");
      return editor.shuffleColors();
    case 3:
    case 4: {
      const QString id = home.light(i)->deviceId();
      note("edit: tick or untick " + home.card(i).name());
      return editor.toggleDeviceChecked(id, !editor.checkedDeviceIds().contains(id));
    }
    case 5:
      note("edit: the colours of " + home.card(i).name());
      return editor.openColorPicker(&home.card(i));
    case 6:
      note("edit: moves or rests");
      return editor.setAutoPlay(!editor.autoPlay());
    case 7: {
      note("edit: save");
      const auto page = home.context.container.find<SceneCreationController>();
      editor.save();
      return waitWhile([&] { return page->isBusy(); });
    }
    case 8:
      note("edit: delete");
      return editor.deleteScene();
    case 9:
      note("edit: leave");
      home.context.navigator.pop();
      return expect(before, "the editor was left");
  }
}

void RandomEvening::spend() {
  constexpr int kSteps = 300;
  for (int i = 0; i < kSteps && !HasFailure(); ++i) {
    step();
    isRare(4) ? pause() : home.wait(Clock::Milliseconds(dice(400)));
  }
  if (HasFailure()) {
    ADD_FAILURE() << "after " << steps.size() << " steps, the last of them:\n"
                  << qPrintable(steps.mid(std::max<qsizetype>(0, steps.size() - 25)).join('\n'));
  }
  EXPECT_GT(compared, 30);
}

// One command in ten gets lost. A scene may then rest on one of its lights and move on the others.
class RandomEveningWithBadRadio : public RandomEvening {
 protected:
  RandomEveningWithBadRadio() {
    isRadioBad = true;
    for (int i = 0; i < home.count(); ++i) home.lamp(i).faults.losesOneWriteIn = 10;
  }
};

// Now and then the program is closed, whatever was just being tried, and starts anew.
class RandomEveningWithRestarts : public RandomEvening {
 protected:
  void step() override { isRare(40) ? restart() : RandomEvening::step(); }
  void restart();
};

void RandomEveningWithRestarts::restart() {
  const bool isTry =
      page() == "/scene-pod" || home.context.container.isRegistered<SceneCreationController>();
  Try shown = isTry ? before : page() == "/effect-editor" ? unaffected : looks();
  note("close the program and start it");
  shown.isSceneKnown = false;  // Lights have no names for them.
  for (int i = 0; i < home.count(); ++i) {
    if (!home.lamp(i).isPluggedIn()) shown.forget(i);  // Now they are.
  }
  const EveningAtHome::Folder folder = home.folder();
  std::destroy_at(&home);
  std::construct_at(&home, roster(), folder);
  home.letRepeat(home.count() - 1);
  expect(shown, "the program has started anew");
}

// Some lights are in one room, some in another, and one in none. Each room has a switch, a slider
// and a page with the scenes.
class RandomEveningInRooms : public RandomEvening {
 protected:
  RandomEveningInRooms() {
    home.context.areas.saveArea("hall", "Hall", "stair", idsOf({0, 1, 2}));
    home.context.areas.saveArea("bedroom", "Bedroom", "bed", idsOf({3}));
  }

  void step() override;
  void stepInRoom(AreaLights& room);
  void playInRoom(const AreaLights& room);
  QStringList idsOf(const QList<int>& lights) {
    QStringList ids;
    for (const int i : lights) ids << home.light(i)->deviceId();
    return ids;
  }
};

void RandomEveningInRooms::step() {
  if (page() == "/area-detail") return stepInRoom(*home.page<AreaController>().area());
  if (page() != "/" || !isRare(3)) return RandomEvening::step();
  const QVariantList rooms = home.page<AreaCards>().areas();
  AreaLights& room = *rooms[dice(int(rooms.size()))].value<AreaLights*>();
  if (!isRare(3)) return stepInRoom(room);
  note("open " + room.name());
  home.context.navigator.push("/area-detail", {.value = room.areaId()});
}

void RandomEveningInRooms::stepInRoom(AreaLights& room) {
  switch (dice(6)) {
    case 0:
      note("switch " + room.name());
      return room.setDevicesOnOff(!room.anyLightOn());
    case 1:
      note("dim " + room.name());
      return room.setAllBrightness(0.002 + dice(100) / 101.0);
    case 2: {
      note("another light for " + room.name());
      const QString id = home.light(dice(home.count()))->deviceId();
      QStringList ids = home.context.areas.areaDeviceIds().value(room.areaId());
      if (!ids.removeOne(id)) ids << id;
      return home.context.areas.saveArea(room.areaId(), room.name(), "bed", ids);
    }
    case 3:
      if (page() != "/area-detail") return;
      note("leave the room");
      return home.context.navigator.pop();
    default:
      if (page() == "/area-detail") playInRoom(room);
  }
}

void RandomEveningInRooms::playInRoom(const AreaLights& room) {
  const SceneModel scene = anyScene();
  Try elsewhere = looks();
  bool isForRoom = false;
  for (int i = 0; i < home.count(); ++i) {
    if (!room.members().contains(home.light(i))) continue;
    elsewhere.forget(i);
    isForRoom |= home.card(i).ready() && !scene.activeDeviceIds;
  }
  note("in " + room.name() + ", tap " + scene.name);
  home.page<AreaController>().playScene(scene.id);
  expect(elsewhere, "a scene was played in a room");
  if (!isForRoom) return;
  for (const AreaScene& each : home.page<AreaController>().scenes()) {
    EXPECT_EQ(each.isCurrent, each.id == scene.id) << qPrintable(each.name);
  }
}

// Lights wake somebody or lull them to sleep, whatever else is done with them.
class RandomEveningWithPrograms : public RandomEvening {
 protected:
  RandomEveningWithPrograms();
  void step() override;
  void forget(int light);
  void setProgram();
  void letPass(Clock::Milliseconds time);
  void pause() override;

 private:
  QObject listener_;
  QMultiMap<int64_t, int> bedtimes_;  // Of lamps that may be kept dark by an editor then.
};

// A program may also begin while somebody drags a pin. The light says so then.
RandomEveningWithPrograms::RandomEveningWithPrograms() {
  for (int i = 0; i < home.count(); ++i) {
    QObject::connect(&home.lamp(i), &SimulatedLight::bytesTravelled, &listener_,
                     [this, i](bool toTheLight, const QByteArray& bytes) {
                       const auto told = LightFrame::open(bytes);
                       if (toTheLight || !told || told->command != light_command::Mode) return;
                       if (isFade(LightMode(told->payload.back()))) forget(i);
                     });
  }
}

void RandomEveningWithPrograms::forget(int light) {
  for (Try* tried : {&before, &dragged, &unaffected, &untouched}) {
    if (!tried->looks.isEmpty()) tried->forget(light);
  }
}

void RandomEveningWithPrograms::step() {
  const int64_t now = home.clock().now().toSecsSinceEpoch();
  while (!bedtimes_.isEmpty() && bedtimes_.firstKey() <= now)
    forget(bedtimes_.take(bedtimes_.firstKey()));
  if (page() == "/" && isRare(10)) return setProgram();
  if (isRare(15)) return letPass(std::chrono::minutes(1 + dice(12)));
  RandomEvening::step();
}

void RandomEveningWithPrograms::setProgram() {
  const int i = dice(home.count());
  if (!home.card(i).ready()) return;
  const auto kind = isRare(2) ? WakeOrSleep::Wake : WakeOrSleep::Sleep;
  note((kind == WakeOrSleep::Wake ? "wake with " : "sleep with ") + home.card(i).name());
  const int64_t now = home.clock().now().toSecsSinceEpoch();
  const int64_t start = now + 60 * (1 + dice(5));
  if (kind == WakeOrSleep::Sleep) bedtimes_.insert(start, i);
  toFuture(home.light(i)->saveTimerWakeSleepSlot(
      {.timestamp = start, .wakeOrSleep = kind, .enabled = true}));
}

void RandomEveningWithPrograms::pause() {
  letPass(10s);
  RandomEvening::pause();
}

// Nobody touches anything: a light that wakes somebody goes on until it is bright.
void RandomEveningWithPrograms::letPass(Clock::Milliseconds time) {
  home.wait(3s);  // What was done last has arrived.
  note(QString("%1 minutes pass").arg(time / 1min));
  QStringList looks;
  for (int i = 0; i < home.count(); ++i) looks << home.lookOf(i);
  home.wait(time);
  for (int i = 0; i < home.count(); ++i) {
    const QString now = home.lookOf(i);
    const bool hasRung = now == "fades" || (now == "off" && looks[i] != "off");
    EXPECT_TRUE(looks[i] != "fades" || hasRung) << "now " << qPrintable(now);
    if (hasRung) forget(i);
  }
}

// Now and then lights follow music. Afterwards they must show what they did before, but for what
// somebody has changed meanwhile.
class RandomEveningWithMusic : public RandomEvening {
 protected:
  RandomEveningWithMusic() {
    home.context.navigator.embed("/tab/sync");
    const LightServices& lights = home.context.lightServices;
    QObject::connect(&lights, &LightServices::deviceControlHook, &listener,
                     [this](const HandChange& byHand) { onChanged(byHand.deviceId); });
    QObject::connect(&lights, &LightServices::sceneRuntimeReleaseHook, &listener,
                     [this](const QStringList& ids) {
                       for (const QString& id : ids) onChanged(id);
                     });
  }

  void step() override;
  void pause() override;
  void stepInLightsSheet();
  void start();
  void stop();
  void switchOff();
  void play();
  void onChanged(const QString& deviceId);  // By somebody, not by the music.

  DesktopSyncSession& sync() { return home.page<DesktopSyncSession>(); }

  Timer beat{home.clock()};
  QObject listener;
};

void RandomEveningWithMusic::onChanged(const QString& deviceId) {
  for (int i = 0; i < untouched.looks.size(); ++i) {
    if (home.light(i)->deviceId() == deviceId) untouched.forget(i);
  }
}

void RandomEveningWithMusic::play() {
  if (!sync().isRunning()) return;
  home.capture.play();
  beat.start(50ms, [this] { play(); });
}

void RandomEveningWithMusic::step() {
  if (page() == "sync-lights") return stepInLightsSheet();
  if (page() != "/" || !isRare(5)) return RandomEvening::step();
  if (sync().isRunning()) return isRare(3) ? stop() : switchOff();
  if (!isRare(3)) return start();
  before = looks();
  note("choose lights for music");
  sync().chooseDevices();
}

// In the sheet lights glow blue and pink, and nobody sees home.
void RandomEveningWithMusic::pause() {
  if (page() != "sync-lights") RandomEvening::pause();
}

void RandomEveningWithMusic::stepInLightsSheet() {
  auto& sheet = home.page<MusicSyncDevicePicker>();
  if (isRare(4)) {
    note("the lights are chosen");
    home.context.navigator.pop(sheet.result(false));
    return expect(before, "the lights are chosen");
  }
  auto lights = sheet.lights();
  SyncPickerLight* const light = lights.at(&lights, dice(int(lights.count(&lights))));
  note("with or without " + light->name());
  sheet.toggle(light);
}

void RandomEveningWithMusic::start() {
  before = untouched = looks();  // Without lights it asks for some.
  note("music");
  sync().toggleSync(true);
  home.wait(1s);
  play();
}

void RandomEveningWithMusic::stop() {
  note("silence");
  sync().toggleSync(false);
  expect(untouched, "the music has ended");
}

// Of all lights one that dances.
void RandomEveningWithMusic::switchOff() {
  const int i = dice(home.count());
  if (!home.card(i).on() || home.lamp(i).glow().music.isEmpty()) return;
  note("switch off in the music: " + home.card(i).name());
  home.wait(300ms);  // Nobody is there so soon after the first beat.
  home.card(i).togglePower();
  home.wait(1s);
  EXPECT_FALSE(home.lamp(i).glow().on && home.lamp(i).isPluggedIn()) << "A frame has woken it";
}

}  // namespace

TEST_P(RandomEvening, HomeSaysWhatTheLightsShow) { spend(); }
TEST_P(RandomEveningWithBadRadio, HomeSaysWhatTheLightsShow) { spend(); }
TEST_P(RandomEveningWithRestarts, HomeSaysWhatTheLightsShow) { spend(); }
TEST_P(RandomEveningInRooms, HomeSaysWhatTheLightsShow) { spend(); }
TEST_P(RandomEveningWithPrograms, HomeSaysWhatTheLightsShow) { spend(); }
TEST_P(RandomEveningWithMusic, HomeSaysWhatTheLightsShow) { spend(); }

// EVENINGS=500 spends as many others, to look for faults that nobody knows yet.
static std::vector<int> andOthers(std::vector<int> seeds) {
  for (int i = 1; i <= qEnvironmentVariableIntValue("EVENINGS"); ++i) seeds.push_back(1000 + i);
  return seeds;
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomEvening,
                         testing::ValuesIn(andOthers({5, 1003, 1024, 1056, 1094, 1097, 1106, 1113,
                                                      1119, 1133, 1759})));
INSTANTIATE_TEST_SUITE_P(Seeds, RandomEveningWithBadRadio,
                         testing::ValuesIn(andOthers({1, 2, 3, 1031, 1032, 3164, 3321})));
INSTANTIATE_TEST_SUITE_P(Seeds, RandomEveningWithRestarts,
                         testing::ValuesIn(andOthers({1, 1004, 1017})));
INSTANTIATE_TEST_SUITE_P(Seeds, RandomEveningInRooms, testing::ValuesIn(andOthers({1, 2, 3})));
INSTANTIATE_TEST_SUITE_P(Seeds, RandomEveningWithPrograms,
                         testing::ValuesIn(andOthers({1, 3, 1006, 1179, 1206, 1230, 1332, 1348,
                                                      1533, 2047})));
INSTANTIATE_TEST_SUITE_P(Seeds, RandomEveningWithMusic,
                         testing::ValuesIn(andOthers({1,    2,    1001, 1004, 1005, 1014, 1016,
                                                      1018, 1081, 1094, 1207, 1209, 1231, 1284,
                                                      1326, 1489, 1582, 1637, 2655, 3270})));
