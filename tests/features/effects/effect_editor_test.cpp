/*
 * Drives the effect editor above a colour picker that works on a simulated strip. A test opens a
 * preset with edit, changes it through the controller and lets settle carry the changes to the
 * lamp. It then compares the last effect frame that the strip heard, or its glow, with what the
 * editor and the picker claim. The editor is made from the picker, so a picker must be open before
 * edit is called. A table of the names for the levels of speed ends the file.
 */
#include "effect_editor_controller.h"

#include "effect_speed_grade.h"
#include "picker_at_home.h"
#include "scene_manager.h"
#include "translation_store.h"

using namespace std::chrono_literals;

namespace {

// The editor above an open colour picker, judged by what the strip receives and shows.
class EffectEditorTest : public PickerAtHome {
 protected:
  // The tests compare English texts, and edit looks up built-in presets, so the language and the
  // presets must be there before the first test line.
  EffectEditorTest() {
    initTranslations();
    translationStore().setLocale({"en", {}});
    presets.syncBuiltIns();
    openPicker();
  }
  ~EffectEditorTest() override {
    // The editor was made from the picker, so it is let go first.
    editor.reset();
    picker.reset();
  }

  // Also called in the middle of a test, to open the picker anew. The wheels and pins are null,
  // because no view is attached here.
  void openPicker() {
    open(strip);
    picker = makeController<ColorPickerController>(
        session->coordinator(), ColorPickerController::Services{
                                    .picker = services,
                                    .presets = presets,
                                    .scenes = scenes,
                                    .navigator = navigator,
                                    .notices = notices,
                                    .bluetooth = bluetooth,
                                    .wheelIf = [](WheelKind) { return nullptr; },
                                    .pins = [](WheelKind) -> ColorWheelPins* { return nullptr; }});
    container.put(picker);
  }
  // Replaces the editor of an earlier call, so one test can open several in turn. hasLeft is set
  // back here and speaks only of the newest one.
  void edit(const EffectPresetModel& preset) {
    container.remove<EffectEditorController>();
    editor = makeController<EffectEditorController>(
        picker, preset,
        EffectEditorController::Services{presets, bridge, loans, home.services, notices});
    container.put(editor);
    hasLeft = false;
    QObject::connect(editor.get(), &EffectEditorController::left, &listener,
                     [this] { hasLeft = true; });
  }
  // The name must be that of a built-in preset, for the result is dereferenced unchecked.
  void edit(const QString& preset) { edit(*presets.builtInPreset(preset)); }
  static EffectPresetModel ownCandle() {
    return {.id = "candle-runtime-1",
            .titleKey = "today",  // Also the key of a text.
            .defaultBrightness = 100,
            .defaultSpeed = 3,
            .defaultColor = PickedColor::create({0.4, 0.4}, {0, 0}, Qt::yellow)};
  }
  // Searches from the newest frame back, so that colours or switches sent later do not hide the
  // effect. The answer is the payload in capital hex digits, or empty if the strip heard no effect
  // since heard was cleared.
  QByteArray lastEffect() {
    const QList<LightFrame>& frames = heard[lamp(strip).address()];
    for (qsizetype i = frames.size() - 1; i >= 0; --i) {
      if (CommandType(frames[i].command) == CommandType::Effect) {
        return frames[i].payload.toHex().toUpper();
      }
    }
    return {};
  }

  EffectPresetCatalogue presets{*home.database, home.services};
  // The scenes are built with these thumbnails, so this must stand before them.
  SceneThumbnailCache thumbnails{[this] { return QDir(folder.path()); }};
  SceneManager scenes{*home.database, thumbnails, home.clock};
  Navigator navigator{container};
  Notices notices;
  BluetoothAvailabilityGate bluetooth{home.services};
  std::shared_ptr<ColorPickerController> picker;
  std::shared_ptr<EffectEditorController> editor;
  bool hasLeft = false;
};

TEST_F(EffectEditorTest, DoneKeepsThePresetAndPlaysIt) {
  edit("candle-default");
  editor->savePresetAndClose();
  settle();
  EXPECT_TRUE(hasLeft);
  EXPECT_EQ(lastEffect(), "01420C017D7068F5");

  edit("candle-default");
  // Brightness and speed are the second and third byte of the payload: 100.4 is rounded to 100,
  // which is 0x64, and speed 3 is 0x03. Hence the 016403 that is expected below.
  editor->setBrightness(100.4);
  editor->setSpeed(3);
  // The disc has a radius of 1, so a place at (2, 0) is drawn back to (1, 0).
  editor->tryColor({2, 0});
  EXPECT_EQ(editor->colorPlace(), QPointF(1, 0)) << "beside the disc is its rim";
  editor->savePresetAndClose();
  settle();
  EXPECT_TRUE(lastEffect().startsWith("01640301")) << lastEffect().toStdString();
  const EffectPresetModel kept = presets.presetsOfType(EffectType::Candle).first();
  EXPECT_EQ(kept.defaultBrightness, 100);
  EXPECT_EQ(kept.defaultSpeed, 3);
  EXPECT_EQ(picker->effectId(), "candle-default");

  // The preset was saved with brightness 100 and speed 3 just now. Reset must bring the built-in
  // values and not those saved last.
  edit("candle-default");
  editor->reset();
  EXPECT_EQ(editor->brightnessPercent(), 26);
  EXPECT_EQ(editor->speedText(), "12 - Extreme");
}

TEST_F(EffectEditorTest, WhoLeavesWithoutDoneFindsTheLightAsItWas) {
  home.whites.pick(lights[strip], 3000);
  settle();
  const SimulatedLamp::Glow white = lamp(strip).glow();
  // Forgets what the strip heard for the white, so that lastEffect can only find what the editor
  // sends.
  heard.clear();
  edit("candle-default");
  settle();
  EXPECT_EQ(lastEffect(), "01420C017D7068F5") << "it plays before anything is changed";
  EXPECT_EQ(picker->effectId(), "candle-default");
  EXPECT_EQ(picker->pageMode(), PickerPage::Effect);
  // Ten changes without settling in between, so the last is still waiting when the editor closes.
  // If it were sent after the white is restored, the effect would be back.
  for (int brightness = 50; brightness < 60; ++brightness) editor->setBrightness(brightness);
  editor->close();  // While the last brightness still waits for its turn.
  settle();
  EXPECT_TRUE(hasLeft);
  EXPECT_EQ(lamp(strip).glow().mode, white.mode);
  EXPECT_EQ(lamp(strip).glow().kelvin, white.kelvin);
  EXPECT_EQ(lamp(strip).glow().brightness, white.brightness);
  EXPECT_EQ(picker->effectId(), "");
  EXPECT_EQ(picker->pageMode(), PickerPage::Effect) << "from where the person came";
}

TEST_F(EffectEditorTest, BeginsWithTheEffectThatPlays) {
  // The candle that plays has brightness 100, and an editor for another candle preset takes it
  // over. A fireplace is another type, so there the 214 of its preset counts.
  lights[strip]->setEffect({.effectType = EffectType::Candle, .brightness = 100});
  settle();
  edit("candle-orange");
  EXPECT_EQ(editor->brightness(), 100);
  edit("fireplace-default");
  EXPECT_EQ(editor->brightness(), 214) << "another effect";
}

TEST_F(EffectEditorTest, PickerTellsWhichPresetPlays) {
  picker->selectEffect("fireplace-purple");
  settle();
  EXPECT_EQ(picker->effectId(), "fireplace-purple");
  // No settling here or below: the picker must tell the new effect at once, before the lamp has
  // answered.
  picker->chooseLight(lights[bulb]->deviceId());
  EXPECT_EQ(picker->effectId(), "") << "on another light";
  picker->chooseLight(lights[strip]->deviceId());
  EXPECT_EQ(picker->effectId(), "fireplace-purple");
  home.whites.pick(lights[strip], 3000);
  EXPECT_EQ(picker->effectId(), "");
}

TEST_F(EffectEditorTest, NoLightGlowsGrey) {
  picker->selectEffect("fireplace-custom");  // Nobody has chosen its colour yet.
  settle();
  // The value of a QColor goes up to 255, so more than 240 means a bright colour and no dull grey.
  EXPECT_GT(lights[strip]->displayColors().first().value(), 240);
}

// Choosing the preset that already plays stops it. Each look is shown, noted, covered by effects
// and then expected back, for a white, for colours, for a moving scene and for a light that is
// off.
TEST_F(EffectEditorTest, TheStopSignBringsBackWhatTheLightShowed) {
  const PickedColor red = bridge.mapper.colorToColorPoint(Qt::red);
  const PickedColor blue = bridge.mapper.colorToColorPoint(Qt::blue);
  const std::pair<const char*, std::function<void(BleDevice&)>> looks[] = {
      {"a white", [&](BleDevice& light) { home.whites.pick(light.shared_from_this(), 3000); }},
      {"its colours",
       [&](BleDevice& light) {
         light.setColors({{red, blue, red, blue, red}});
       }},
      {"a scene that moves",
       [&](BleDevice& light) {
         const SceneModel scene{.id = 100,
                                .colors = {red.point, blue.point},
                                .brightness = 0.3,
                                .sceneType = SceneType::Gradient};
         std::ignore = toFuture(light.setCustomScene(scene, true));
       }},
      {"nothing", [](BleDevice& light) { spawn(light.setPower(false), "[Test]"); }},
  };
  for (const auto& [what, show] : looks) {
    SCOPED_TRACE(what);
    show(*lights[strip]);
    settle();
    // Only for a light that is on, so that the case of the dark one stays as it is.
    if (lights[strip]->power()) lights[strip]->setBrightness(0.3);
    settle();
    const SimulatedLamp::Glow before = lamp(strip).glow();
    // Two effects follow each other before the stop. What comes back must be the look from before
    // the first, so the change from candle to fireplace must not be remembered as the look to
    // restore.
    picker->selectEffect("candle-default");
    settle();
    picker->selectEffect("fireplace-default");
    settle();
    ASSERT_EQ(lamp(strip).glow().mode, SimulatedLamp::Mode::Effect);
    // The same preset for the second time: this is the stop sign.
    picker->selectEffect("fireplace-default");
    settle();
    const SimulatedLamp::Glow now = lamp(strip).glow();
    EXPECT_EQ(now.on, before.on);
    EXPECT_EQ(now.mode, before.mode);
    EXPECT_EQ(now.kelvin, before.kelvin);
    EXPECT_EQ(now.colors, before.colors);
    EXPECT_EQ(now.scenePlays, before.scenePlays);
    EXPECT_NEAR(now.brightness, before.brightness, 0.01);
    EXPECT_EQ(picker->effectId(), "");
    EXPECT_EQ(picker->pageMode(), PickerPage::Effect) << "the person may go on to another one";
  }
}

TEST_F(EffectEditorTest, AnEffectOfYesterdayLeavesTheColorsOfItsLight) {
  // The parentheses matter: they make a list of five equal colours.
  lights[strip]->setColors(QList<PickedColor>(5, PickedColor::create({0.4, 0.4}, {}, Qt::yellow)));
  settle();
  picker->selectEffect("candle-default");
  settle();
  const SimulatedLamp::Glow before = lamp(strip).glow();
  // Picker and light object are thrown away while the lamp plays on. home.know makes a new object
  // for the same lamp, which has not seen the colours being set and must do with what it can learn
  // from the lamp.
  picker.reset();
  close();
  home.devices.removeDevice(lights[strip]);
  settle();
  lights[strip] = home.know(lamp(strip));
  home.clock.advance(20s);

  openPicker();
  settle();
  // Nobody has chosen an effect in this picker, so the name can only come from what the light is
  // playing.
  ASSERT_EQ(picker->effectId(), "candle-default");
  picker->selectEffect("candle-default");
  settle();
  EXPECT_EQ(lamp(strip).glow().mode, SimulatedLamp::Mode::Color);
  EXPECT_EQ(lamp(strip).glow().colors.toHex(), before.colors.toHex());
  EXPECT_NEAR(lamp(strip).glow().brightness, before.brightness, 0.01);
}

// tryColor shows a colour for the time being. takeColorBack returns to the one that was there at
// beginColor.
TEST_F(EffectEditorTest, AColorThatIsNotTakenGoesBack) {
  edit("fireplace-purple");
  const QColor purple = editor->color();
  editor->beginColor();
  editor->tryColor({0.3, -0.4});
  EXPECT_NE(editor->color(), purple);
  editor->takeColorBack();
  EXPECT_EQ(editor->color(), purple);
}

TEST_F(EffectEditorTest, AnOwnPresetHasANameAndCanGo) {
  edit(ownCandle());
  EXPECT_EQ(editor->title(), "today");
  // A name of nothing but spaces is ignored, and spaces around a name are cut off, so "  Desk "
  // becomes "Desk".
  editor->rename("   ");
  EXPECT_EQ(editor->title(), "today");
  editor->rename("  Desk ");
  editor->savePresetAndClose();
  // Saved twice, as by a double click. Had that kept two presets, four candles and not three would
  // be left after the deletion below.
  editor->savePresetAndClose();
  settle();
  EXPECT_EQ(picker->candles().last().title, "Desk");

  edit(presets.presetsOfType(EffectType::Candle).last());
  editor->deleteCustom();
  settle();
  EXPECT_TRUE(hasLeft);
  EXPECT_EQ(picker->candles().size(), 3);
  // After its own preset is gone the light does not stay on it but plays the default of the same
  // type.
  EXPECT_EQ(picker->effectId(), "candle-default");
  EXPECT_EQ(lastEffect(), "01420C017D7068F5");
}

TEST_F(EffectEditorTest, WhatTheLightDoesNotTakeSpringsBack) {
  edit("candle-default");
  editor->setSpeed(5);
  settle();
  lamp(strip).faults.writeTime = 20s;  // Longer than anybody waits.
  // The editor shows 9 at first. When the write has not come through in time, it returns to 5, the
  // last speed that the lamp has taken.
  editor->setSpeed(9);
  home.clock.advance(1min);
  EXPECT_EQ(editor->speed(), 5);
}

TEST(EffectSpeedGrade, NamesEveryLevel) {
  using enum EffectSpeedGrade;
  // The index is the level. Levels 1 to 12 climb from very slow to extreme; 0 and 13 lie outside
  // and both count as Fast.
  const QList<EffectSpeedGrade> grades{Fast,     VerySlow, VerySlow, Slow, Slow,
                                       Medium,   Medium,   Medium,   Fast, Fast,
                                       VeryFast, VeryFast, Extreme,  Fast};
  for (int level = 0; level <= 13; ++level) EXPECT_EQ(speedGradeOf(level), grades[level]) << level;
}

}  // namespace
