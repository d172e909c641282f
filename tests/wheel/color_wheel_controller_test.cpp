/*
 * Drives the colour wheel of an open picker against simulated lamps and compares three views of
 * the same colours: the pins in the palette, what the BleDevice believes, and what the lamp glows
 * with. A gesture runs from beginDrag through dragTo to finishDrag or a cancel, and settle lets
 * the resulting commands arrive before anything is compared. Time is a simulated clock, so slow
 * writes and long waits can be placed exactly within a drag. The last test mixes all of this at
 * random and asks that no gesture stays open.
 */
#include <random>

#include "picker_at_home.h"

using namespace std::chrono_literals;

namespace {

// In units of the disc's radius, with y growing downwards.
constexpr QPointF kTop{0, -1}, kRight{1, 0}, kBottom{0, 1};

class ColorWheelTest : public PickerAtHome {
 protected:
  // Its first, third and fifth colour on the rim.
  void spread() {
    // A slot may still share a pin with others, so it is split out before it is dragged; otherwise
    // its companions would come along.
    for (const auto& [slot, place] : {std::pair(0, kTop), std::pair(2, kRight), {4, kBottom}}) {
      wheel->splitSlotOut(slot, place);
      drag(slot, place);
      settle();
    }
    // Arranging the pins sends commands too, and they must not count in a test that looks at its
    // own.
    heard.clear();
  }
  ColorPickerElementId element(int light, int slot = 0) const {
    return {lights[light]->deviceId(), slot};
  }
  void replug(int light) {
    lamp(light).unplug();
    home.clock.advance(1s);
    lamp(light).plugIn();
  }
  // Its owner removes it, and adds it again.
  void removeAndFindAgain(int light) {
    // The lamp stays the same but gets a new BleDevice, so the entry in lights has to be replaced.
    // If the picker held the old object, its selection is no longer ready, and it must be closed
    // and opened anew.
    home.devices.removeDevice(lights[light]);
    home.clock.advance(1s);
    lights[light] = home.know(lamp(light));
    home.clock.advance(30s);
    if (picker().selectionReady()) return;
    close();
    open(light);
  }
};

TEST_F(ColorWheelTest, TheLightFollowsThePins) {
  open(strip);
  spread();
  expectGlow(strip, {0xA32A584C, 0x7D1D7535, 0x6526876A, 0x2B1CA353, 0x27DF2575});
  EXPECT_EQ(lights[strip]->pickedColors(), wheel->palette()->wheelColorPoints());

  wheel->setPointMode(PointMode::Mirrored);
  settle();
  // Mirrored, slots 0 to 2 can be placed and the other two repeat them backwards: top, right,
  // bottom, right, top.
  for (const auto& [slot, place] : {std::pair(0, kTop), std::pair(1, kRight), {2, kBottom}}) {
    drag(slot, place);
    settle();
  }
  expectGlow(strip, {0xA32A584C, 0x6526876A, 0x27DF2575, 0x6526876A, 0xA32A584C});
  EXPECT_EQ(preferences.text("device_point_mode_" + lights[strip]->deviceId()), "mirrored");

  // A new session has to read the style back from the preference stored under this light's id.
  close();
  open(strip);
  EXPECT_EQ(wheel->palette()->pointMode(), PointMode::Mirrored);
}

// Mirrored, a light shows only three of its colours.
TEST_F(ColorWheelTest, WhoOnlyLooksAtThePinStylesLosesNoColor) {
  open(strip);
  QList<PickedColor> own;
  for (const char* color : {"#FF2080", "#3040FF", "#FFD0A0", "#20C040", "#FF6000"}) {
    own << bridge.mapper.colorToColorPoint(QColor(color));
  }
  lights[strip]->setColors(own);
  settle();
  const QByteArray before = lamp(strip).glow().colors;
  using enum PointMode;
  // Each round starts from Bracket and returns to it, by way of Mirrored alone or together with
  // Scatter in either order. The five colours must be the same afterwards, though fewer were shown
  // in between.
  for (const QList<PointMode>& looks :
       {QList{Mirrored}, {Scatter, Mirrored}, {Mirrored, Scatter}}) {
    for (const PointMode mode : looks) {
      wheel->setPointMode(mode);
      settle();
      wheel->flipOrientation();
      settle();
    }
    wheel->setPointMode(Bracket);
    settle();
    EXPECT_EQ(lamp(strip).glow().colors.toHex(), before.toHex());
  }

  wheel->setPointMode(Mirrored);
  settle();
  EXPECT_NE(lamp(strip).glow().colors, before) << "each choice takes effect at once";
  drag(0, kTop);
  settle();
  // A colour takes four bytes, so this is the first one. Dragging it makes the mirrored
  // arrangement the person's own, and going back to Bracket must not bring the earlier colour
  // back.
  const QByteArray dragged = lamp(strip).glow().colors.left(4);
  wheel->setPointMode(Bracket);
  settle();
  EXPECT_EQ(lamp(strip).glow().colors.left(4), dragged) << "that was no mere look";
}

TEST_F(ColorWheelTest, TheLastColorIsToldOnce) {
  open(bulb);
  // Three radii out is brought back to the rim, so the lamp shows the same as for kRight. The move
  // and the end name the same place, and one command must do for both.
  const QPointF farOut{3, 0};
  ASSERT_TRUE(wheel->beginDrag(0));
  wheel->dragTo(farOut);
  wheel->finishDrag(farOut);
  settle();
  EXPECT_EQ(commandsTo(bulb), QStringList{"0003"});
  expectGlow(bulb, {0x6526876A});
}

TEST_F(ColorWheelTest, ASlowLightGetsFewColorsAndTheLastOne) {
  open(strip);
  spread();
  // At 200 ms a write, a drag of one second has room for about five. Sending every step would
  // exceed the limit of 7 or leave a queue that lags behind the pointer.
  lamp(strip).faults.writeTime = 200ms;
  drag(0, {-0.4, -0.9}, 1s);
  settle();
  EXPECT_LE(commandsTo(strip).count("0003"), 7);
  EXPECT_EQ(lights[strip]->pickedColors(), wheel->palette()->wheelColorPoints());
}

TEST_F(ColorWheelTest, ADarkLightIsColoredBeforeItIsSwitchedOn) {
  open(strip);
  spawn(lights[strip]->setPower(false), "[Test]");
  settle();
  heard.clear();
  drag(0, kRight, 0ms);
  EXPECT_TRUE(picker().poweringOn().contains(lights[strip]->deviceId()));
  settle();
  // The order matters: switched on first, the lamp would shine in its old colour for a moment.
  EXPECT_EQ(commandsTo(strip), (QStringList{"0003", "0009"}));
  EXPECT_TRUE(picker().poweringOn().isEmpty());
}

TEST_F(ColorWheelTest, ASecondLightJoinsByItsPinAndPartsAgain) {
  open(bulb);
  drag(0, kTop, 100ms, {element(strip, 0)});
  settle();
  EXPECT_EQ(picker().selectedDevices(), (DeviceList{lights[bulb], lights[strip]}));
  drag(0, kRight);
  settle();
  expectGlow(bulb, {0x6526876A});
  EXPECT_EQ(glowOf(strip), glowOf(bulb));

  const QString before = glowOf(strip);
  // Takes the bulb out of the shared pin and puts it down at the right. From here on the strip
  // must not follow, which the next drag of the bulb shows.
  EXPECT_EQ(wheel->dropPointOnLight(lights[bulb], 0, {element(bulb), element(strip)}, 0, kRight),
            0);
  drag(0, kBottom);
  settle();
  expectGlow(bulb, {0x27DF2575});
  EXPECT_EQ(glowOf(strip), before);
}

TEST_F(ColorWheelTest, ACancelledDragPutsBackWhatTheLightShowed) {
  open(strip);
  home.whites.pick(lights[strip], 3000);
  settle();
  const auto before = wheel->palette()->state();
  ASSERT_TRUE(wheel->beginDrag(0));
  wheel->dragTo(kRight);
  // Gives the drag time to turn the light from white to colour; without that the cancel would have
  // nothing to undo.
  home.clock.advance(100ms);
  EXPECT_EQ(lights[strip]->lightMode(), LightMode::Color);
  wheel->cancelActiveInteraction("drag_cancelled");
  settle();
  EXPECT_EQ(wheel->palette()->state(), before);
  EXPECT_EQ(lights[strip]->lightMode(), LightMode::Temperature);
  EXPECT_EQ(lamp(strip).glow().kelvin, 3000);
}

TEST_F(ColorWheelTest, ADarkLightIsDarkAgainWhenADragIsGivenUp) {
  open(strip);
  spawn(lights[strip]->setPower(false), "[Test]");
  settle();
  lamp(strip).faults.writeTime = 150ms;
  // Waking a dark light takes two writes, colour and then power. At 150 ms each, sent one after
  // the other, 10 ms falls within the first, 200 ms within the second and 400 ms after both, so
  // the cancel has to undo three different states.
  for (const auto held : {10ms, 200ms, 400ms}) {
    ASSERT_TRUE(wheel->beginDrag(0));
    wheel->dragTo(kRight);
    home.clock.advance(held);
    wheel->cancelActiveInteraction("drag_cancelled");
    settle();
    EXPECT_FALSE(lamp(strip).glow().on || lights[strip]->power()) << held.count() << " ms";
  }
}

TEST_F(ColorWheelTest, NewsOfTheLightDisturbNoDrag) {
  open(strip);
  spread();
  ASSERT_TRUE(wheel->beginDrag(0));
  wheel->dragTo(kRight);
  // Any change of the stored info will do. It comes between two moves, and the pin must stay with
  // the pointer instead of jumping back to the light's colours.
  DeviceInfo info = *lights[strip]->deviceInfo();
  ++info.softwareVersion;
  lights[strip]->storeDeviceInfo(info);
  wheel->dragTo(kBottom);
  wheel->finishDrag(kBottom);
  settle();
  EXPECT_EQ(wheel->palette()->pin(0)->point.displayPoint, kBottom);
  EXPECT_EQ(lights[strip]->pickedColors(), wheel->palette()->wheelColorPoints());
}

TEST_F(ColorWheelTest, PinsFollowTheirLight) {
  open(strip);
  spread();
  const auto elsewhere = QList<PickedColor>(5, bridge.mapper.pickedColorFromXy(XyPoint{0.4, 0.4}));
  lights[strip]->storePickedColors(elsewhere);
  EXPECT_EQ(wheel->palette()->pins().first().point.displayPoint, elsewhere[0].displayPoint());

  lamp(strip).faults.writeTime = 1h;  // It takes nothing any more.
  drag(0, kTop);
  home.plugin->light(strip).faults = {};
  // Long enough for the write of one hour to run out. The pin may not stay where it was dropped
  // unless the light's stored colour is there too.
  home.clock.advance(2h);
  EXPECT_EQ(wheel->palette()->pins().first().point.displayPoint,
            lights[strip]->pickedColors()->first().displayPoint());
}

// By another app, while its wheel is open or that of another light.
TEST_F(ColorWheelTest, MergedPinsPartWhenTheirLightGetsOtherColors) {
  QByteArray told;
  for (const QPointF place : {QPointF(0.5, 0), {0.3, 0.2}, {0, 0.5}, {-0.3, 0.2}, {-0.5, 0}}) {
    told += encodeBleXyColor(bridge.mapper.pickerDisplayPointToXy(place));
  }
  for (const int shown : {strip, bulb}) {
    open(strip);
    spread();
    // Spread leaves three pins, for slots 0, 2 and 4; dropping 2 on 0 leaves two groups.
    drag(2, kTop, 100ms, {element(strip, 0)});
    settle();
    ASSERT_EQ(wheel->palette()->grouping().groups().size(), 2);
    // With the bulb shown, the strip gets its new colours while its wheel is out of sight, and the
    // merge must be found outdated on the way back.
    picker().switchDevice(lights[shown], PickerSelectionMode::LampList);
    lamp(strip).operate({light_command::Color, told});
    settle();
    picker().switchDevice(lights[strip], PickerSelectionMode::LampList);
    drag(4, kBottom);
    settle();
    // The drag of slot 4 sends the strip's colours anew. Were 0 and 2 still merged, both would get
    // one colour here instead of the two that the other app chose.
    for (const int slot : {0, 2}) {
      EXPECT_EQ(lamp(strip).glow().colors.mid(slot * 4, 4).toHex(), told.mid(slot * 4, 4).toHex());
    }
    close();
  }
}

TEST_F(ColorWheelTest, ALightThatIsGoneEndsTheDrag) {
  open(strip);
  ASSERT_TRUE(wheel->beginDrag(0));
  wheel->dragTo(kRight);
  home.devices.removeDevice(lights[strip]);
  EXPECT_FALSE(picker().selectionReady());
  // The pointer knows nothing of the loss and goes on moving; these calls must neither fail nor
  // start a new drag.
  wheel->dragTo(kTop);
  wheel->finishDrag(kTop);
  settle();
  EXPECT_EQ(wheel->fsm().state(), ColorWheelFSMState());
  EXPECT_FALSE(wheel->beginDrag(0));
}

TEST_F(ColorWheelTest, AGradientSceneHasAWheelOfItsOwn) {
  open(strip);
  const auto special =
      container.find<ColorWheelController>(PickerSession::tagOf(WheelKind::Special));
  EXPECT_FALSE(special->isReady());
  SceneModel scene{.id = 100, .sceneType = SceneType::Gradient};
  for (const QColor& color : {QColor(0xff, 0x20, 0x80), QColor(Qt::blue)}) {
    scene.colors.append(bridge.mapper.colorToColorPoint(color).point);
  }
  // The lambda captures nothing and takes the light and the scene as parameters: a coroutine keeps
  // copies of those in its frame, while captures would be gone with the temporary lambda at the
  // first suspension.
  spawn(
      [](std::shared_ptr<BleDevice> light, SceneModel scene) -> QCoro::Task<void> {
        const auto shown = std::make_shared<SceneViewModel>(scene);
        co_await light->applySceneWithResult(shown, false);
      }(lights[strip], scene),
      "[Test]");
  settle();
  picker().bindSpecialSource(bridge, scene, *lights[strip], false, true);
  special->refreshOnPageEntry();
  ASSERT_TRUE(special->isReady());
  ASSERT_TRUE(special->beginDrag(0));
  special->finishDrag(kTop);
  settle();
  EXPECT_EQ(lights[strip]->pickedColors(), special->palette()->wheelColorPoints());
  EXPECT_TRUE(lights[strip]->currentScene()) << "its colours are still those of the scene";

  // The ordinary wheel can reach colours outside the scene, so a drag there ends the scene, unlike
  // the one on the special wheel above.
  drag(0, kTop);
  settle();
  EXPECT_FALSE(lights[strip]->currentScene()) << "any colour may have left it";

  drag(0, {0.5, -0.5});
  settle();
  const PickedColor yellow = lights[strip]->pickedColors()->first();
  special->refreshOnPageEntry();
  // Slot 4 moves, but the first colour, chosen on the ordinary wheel, is carried along. Its
  // coordinates and the colour shown for it must both survive, and not be looked up on this wheel.
  ASSERT_TRUE(special->beginDrag(4));
  special->finishDrag(kRight);
  settle();
  const PickedColor still = lights[strip]->pickedColors()->first();
  ASSERT_EQ(still.xy(), yellow.xy());
  EXPECT_EQ(still.color().name(), yellow.color().name()) << "this wheel has none like it";
}

TEST_F(ColorWheelTest, NothingIsLeftOpenWhateverPeopleDo) {
  // A fixed seed, so that a failure at gesture i can be repeated. upTo includes its limit, and
  // anywhere reaches from -1.2 to 1.2, a little beyond the rim.
  std::mt19937 random(7);
  const auto upTo = [&](int most) { return int(random() % (most + 1)); };
  const auto anywhere = [&] { return QPointF(upTo(240) / 100. - 1.2, upTo(240) / 100. - 1.2); };
  open(strip);
  for (int i = 0; i < 10'000; ++i) {
    const auto other = lights[upTo(1)];
    const int slot = upTo(4);
    switch (upTo(13)) {
      case 0:
      case 1:
      case 2:
        // The result is ignored on purpose: gestures come in any order, and many are refused.
        wheel->beginDrag(slot);
        break;
      case 3:
      case 4:
      case 5:
        wheel->dragTo(anywhere());
        break;
      case 6:
        wheel->finishDrag(anywhere(), {{other->deviceId(), slot}});
        break;
      case 7:
        wheel->finishDrag(anywhere());
        break;
      case 8:
        wheel->splitSlotOut(slot, anywhere());
        wheel->beginDrag(slot);
        break;
      case 9:
        wheel->selectLightFromWheel(other, slot, {}, {});
        wheel->beginDrag(slot);
        break;
      case 10:
        picker().cancelGestures("page_mode_changed");
        wheel->refreshOnPageEntry();
        break;
      case 11:
        picker().switchDevice(other, PickerSelectionMode::LampList);
        break;
      case 12:
        wheel->setPointMode(PointMode(upTo(2)));
        break;
      case 13:
        // Rare, because recovery takes long: of 10,000 rounds about 714 come here, which makes
        // some 34 replugs and 7 removals.
        if (upTo(20) == 0) replug(upTo(1));
        if (upTo(100) == 0) removeAndFindAgain(upTo(1));
        break;
    }
    // At most 60 ms, so the next gesture often meets writes that are still under way.
    home.clock.advance(Clock::Milliseconds(upTo(60)));
    const WheelPalette& palette = *wheel->palette();
    ASSERT_TRUE(
        palette.grouping().fits(arrangementSlotIndices(palette.pointMode(), palette.slotCount())))
        << "gesture " << i;
  }
  picker().cancelGestures("page_mode_changed");
  // Lets pending writes and reconnections come to an end, since what is left after that would stay
  // for good.
  home.clock.advance(2min);
  EXPECT_EQ(wheel->fsm().state().draggedSlot, std::nullopt);
  EXPECT_EQ(picker().gestureOwner(), nullptr);
  EXPECT_TRUE(picker().poweringOn().isEmpty());
  expectPinsTellTheTruth();
  // A wheel that merely looks idle could still be stuck, so one ordinary drag has to work as well.
  drag(0, kRight);
  settle();
  expectPinsTellTheTruth();
}

}  // namespace
