/*
 * Opens the room editor on simulated lights and checks where it puts them, what it stores and what
 * the lights show meanwhile. open() creates the controller in the container and close() removes
 * it, after which the lights get their former look back. The clock is stepped by hand, so each
 * wait for a connection, a blink or a restore is an explicit advance. Drags go through press, drag
 * and release on a canvas of fixed size, and places are read both from the open session and from
 * the repository.
 */
#include "spatial_layout_controller.h"

#include "room_projection.h"
#include "sync_fixture.h"

namespace {

MATCHER_P3(IsAt, x, y, z, "") {
  return std::abs(arg.x - x) < 0.001 && std::abs(arg.y - y) < 0.001 && std::abs(arg.z - z) < 0.001;
}

class RoomEditor : public testing::Test, public SyncFixture {
 protected:
  static constexpr size_t kStrip = 0, kBulb = 1, kTvStrip = 4;  // Of ten, one and three segments.

  RoomEditor() : SyncFixture(std::make_unique<SteppedClock>()) {}
  // Closing starts work on the lights that needs time; the minute lets it finish while the devices
  // and the output still exist.
  ~RoomEditor() override {
    close();
    stepped().advance(60s);
  }
  // The cast holds because the constructor hands a SteppedClock to the fixture.
  SteppedClock& stepped() { return static_cast<SteppedClock&>(*clock); }

  std::shared_ptr<BleDevice> readyLight(size_t place) {
    const auto light = addLight(place);
    stepped().advance(20s);
    return light;
  }
  SpatialLayoutController& open(SpatialSyncMode mode = SpatialSyncMode::Tv,
                                std::optional<QStringList> deviceIds = {}) {
    // The factory keeps copies of mode and deviceIds, so it does not depend on when the container
    // runs it. The returned reference is good until close().
    container.lazy<SpatialLayoutController>([this, mode, deviceIds] {
      return makeController<SpatialLayoutController>(
          SpatialLayoutController::Services{devices, output, notices, rooms}, mode, deviceIds);
    });
    return *container.find<SpatialLayoutController>();
  }
  void close() { container.remove<SpatialLayoutController>(); }

  // Only for a light that the session shows, since the index is used without a check.
  static Vector3D placeOf(const SpatialLayoutController& room, const BleDevice& light) {
    return room.session().placements[room.session().indexOf(light.deviceId())].position;
  }
  Vector3D storedPlaceOf(const BleDevice& light) {
    const SpatialLayoutRecord stored = rooms.loadDefaultDesktopRhythmLayout();
    const StoredPlacement* const placement = stored.placementOf(light.deviceId());
    // A light without a stored place gives NaN. Comparisons with NaN are false, so IsAt then
    // fails.
    return placement ? placement->position : Vector3D{NAN, NAN, NAN};
  }
  static void drag(SpatialLayoutController& room, QPointF from, QPointF way, int steps = 30) {
    room.press(from, true);
    // Each point is computed from the start, so no rounding adds up and the last one is exactly
    // from + way.
    for (int i = 1; i <= steps; ++i)
      room.drag(from + way * i / steps, canvas, room.tab() == room.Height);
    room.release(canvas);
  }

  static constexpr QSizeF canvas{388, 282.6};
  SpatialLayoutRepository rooms{*database, *clock};
  std::shared_ptr<LayoutPreviewOutput> output =
      std::make_shared<LayoutPreviewOutput>(*clock, devices, status, loans);
};

}  // namespace

TEST_F(RoomEditor, AChannelIsChosenWithItsLight) {
  const auto strip = readyLight(kStrip), bulb = readyLight(kBulb);
  auto& room = open();
  room.selectDevice(strip->deviceId());
  // value(2) gives an empty channel if there are fewer than three, which the ASSERT below catches.
  const QString channel = room.session().placements[0].effectiveChannels().value(2).channelId;
  ASSERT_FALSE(channel.isEmpty());
  room.setSelectedChannelId(channel);
  // Choosing the same light again keeps its channel; choosing another light clears it.
  room.selectDevice(strip->deviceId());
  EXPECT_EQ(room.selectedChannelId(), channel);
  room.selectDevice(bulb->deviceId());
  EXPECT_EQ(room.selectedChannelId(), "");
}

TEST_F(RoomEditor, KeepsThePlacesOfLightsThatItDoesNotShow) {
  const auto strip = readyLight(kStrip);
  strip->capabilities().setRhythmSegmentCount(3);
  const auto other = BleDevice::create(3, QStringLiteral("other"), QStringLiteral("Off"), services);
  devices.addDevice(other);
  // One stored light is unknown to the devices, the other is known but not shown. Opening the
  // editor must drop the first and keep the second where it was.
  const StoredPlacement gone{.deviceId = QStringLiteral("removed"), .serviceGeometry = {}};
  const StoredPlacement far{
      .deviceId = other->deviceId(), .position = {0.7, 0.7, 0}, .serviceGeometry = {}};
  rooms.save(SpatialLayoutRecord({far, gone}, {}));

  open(SpatialSyncMode::Tv, QStringList{strip->deviceId()});
  // With three segments the strip reaches 0.6 to each side, so its middle can go no further left
  // than -0.4, although the default is -0.5.
  EXPECT_THAT(storedPlaceOf(*strip), IsAt(-0.4, -0.25, 0)) << "A strip of 1.2 between the walls";
  EXPECT_THAT(storedPlaceOf(*other), IsAt(0.7, 0.7, 0));
  const SpatialLayoutRecord stored = rooms.loadDefaultDesktopRhythmLayout();
  EXPECT_FALSE(stored.placementOf(gone.deviceId));
}

TEST_F(RoomEditor, ALightFollowsThePointerAndTheOthersStay) {
  const auto strip = readyLight(kStrip);
  const auto bulb = readyLight(kBulb);
  SpatialLayoutController& room = open();
  const Vector3D bulbPlace = placeOf(room, *bulb);
  // Ten segments reach only about 0.444 to each side, so -0.5 fits between the walls.
  ASSERT_THAT(placeOf(room, *strip), IsAt(-0.5, -0.25, 0));

  const QPointF from = projectSpatialPoint(placeOf(room, *strip), canvas);
  // 97 is a quarter of the canvas width and moves a light by 0.5 in both x and y: from (-0.5,
  // -0.25) to (0, 0.25).
  drag(room, from, {97, 0});
  EXPECT_EQ(room.selectedDeviceId(), strip->deviceId());
  EXPECT_THAT(placeOf(room, *strip), IsAt(0, 0.25, 0));
  EXPECT_THAT(storedPlaceOf(*strip), IsAt(0, 0.25, 0));
  EXPECT_THAT(placeOf(room, *bulb), IsAt(bulbPlace.x, bulbPlace.y, bulbPlace.z));

  // A slow pointer gets it off a wall, too, and far outside is not farther than the wall.
  drag(room, {5, 5}, {0, -400});
  // The press at (5, 5) moves the strip because it is still selected.
  const double wall = placeOf(room, *strip).y;
  EXPECT_EQ(wall, 1);
  // Sixty steps of a fraction of a pixel are each too small to leave the zone where a wall pulls a
  // light back. The way must therefore add up over the drag, and the earlier overshoot must not
  // have to be undone first.
  drag(room, {5, 5}, {-20, 10}, 60);
  EXPECT_LT(placeOf(room, *strip).y, 0.95);

  room.setTab(SpatialLayoutController::Height);
  const double height = placeOf(room, *strip).z;
  // Up is negative on the canvas, and a quarter of its height stands for 1, so half of that raises
  // the light by 0.5.
  drag(room, {5, 5}, {30, -canvas.height() * 0.25013272311212814 / 2});
  EXPECT_NEAR(placeOf(room, *strip).z, height + 0.5, 0.001);
}

TEST_F(RoomEditor, TheStripBehindTheScreenStays) {
  const auto strip = readyLight(kTvStrip);
  SpatialLayoutController& room = open();
  int pulls = 0;
  QObject::connect(&room, &SpatialLayoutController::lockedPulled, [&] { ++pulls; });
  // The drag starts on the strip itself, so the pull is noticed and signalled, but the place does
  // not change.
  drag(room, projectSpatialPoint(kScreenAnchor, canvas), {50, 0});
  EXPECT_GT(pulls, 0);
  EXPECT_THAT(placeOf(room, *strip), IsAt(0, 0.8, 0));
}

TEST_F(RoomEditor, ATapTakesTheNearestLight) {
  const auto bulb = readyLight(kBulb);
  SpatialLayoutController& room = open();
  const QPointF place = projectSpatialPoint(placeOf(room, *bulb), canvas);
  // A tap reaches a light from 35 pixels away; one pixel more finds nothing and gives an empty id.
  EXPECT_EQ(room.hitTestPlacement(place + QPointF(0, 35), canvas), bulb->deviceId());
  EXPECT_EQ(room.hitTestPlacement(place + QPointF(0, 36), canvas), QString());
}

TEST_F(RoomEditor, TheLightsShowAgainWhatTheyShowed) {
  const auto strip = readyLight(kStrip);
  const auto bulb = readyLight(kBulb);
  // These are references, so later checks see the present glow; the colors to compare with are
  // copied into before.
  const SimulatedLamp::Glow& stripGlow = radio->light(kStrip).glow();
  const SimulatedLamp::Glow& bulbGlow = radio->light(kBulb).glow();
  whites.pick(bulb, 3000);
  strip->setColors(QList<PickedColor>(5, PickedColor::create({0.3, 0.5}, {}, Qt::green)));
  strip->confirmLightMode(LightMode::Color);
  strip->setBrightness(0.6);
  stepped().advance(5s);
  const QByteArray before = stripGlow.colors;

  SpatialLayoutController& room = open();
  room.selectDevice(strip->deviceId());
  stepped().advance(100ms);
  // During the blink the brightness falls to a quarter of 0.6.
  EXPECT_NEAR(stripGlow.brightness, 0.15, 0.01) << "It blinks, so that one finds it";
  stepped().advance(1s);
  EXPECT_NEAR(stripGlow.brightness, 0.6, 0.01);
  EXPECT_NE(stripGlow.colors, before);
  // The bulb is not selected, yet it shows a color too as long as the editor is open.
  EXPECT_EQ(bulbGlow.mode, SimulatedLamp::Mode::Color);

  // The editor closes right after a move and a new selection, with no time in between. Neither may
  // reach the lights after their old look.
  room.step(1, 0, false);
  room.selectDevice(bulb->deviceId());
  close();
  stepped().advance(10s);
  EXPECT_EQ(stripGlow.colors, before);
  EXPECT_NEAR(stripGlow.brightness, 0.6, 0.01);
  EXPECT_EQ(bulbGlow.mode, SimulatedLamp::Mode::White);
  EXPECT_EQ(bulbGlow.kelvin, 3000);
}

TEST_F(RoomEditor, ALightThatIsOffLightsUpOnlyForWhoeverLooksForIt) {
  const auto strip = readyLight(kStrip);
  const auto bulb = readyLight(kBulb);
  const SimulatedLamp::Glow& glow = radio->light(kBulb).glow();
  // Switched off at the lamp itself. Merely being in the room must not light it, being selected
  // does, and closing turns it off again.
  radio->light(kBulb).operate({light_command::Power, QByteArray(1, 0)});
  stepped().advance(5s);
  SpatialLayoutController& room = open();
  room.selectDevice(strip->deviceId());
  stepped().advance(1s);
  EXPECT_FALSE(glow.on);
  room.selectDevice(bulb->deviceId());
  stepped().advance(1s);
  EXPECT_TRUE(glow.on);
  close();
  stepped().advance(10s);
  EXPECT_FALSE(glow.on);
}

TEST_F(RoomEditor, ALightThatIsGoneShowsItOnItsReturn) {
  const auto bulb = readyLight(kBulb);
  SimulatedLight& lamp = radio->light(kBulb);
  lamp.operate({light_command::PowerReaction, QByteArray(1, 1)});  // It comes back as it went.
  whites.pick(bulb, 3000);
  stepped().advance(5s);
  open();
  stepped().advance(1s);
  ASSERT_EQ(lamp.glow().mode, SimulatedLamp::Mode::Color);

  lamp.unplug();
  stepped().advance(5s);
  // The light is out of reach now, so its white cannot be delivered and has to wait for the next
  // connection.
  close();
  stepped().advance(60s);
  lamp.plugIn();
  // Plugged in, the lamp still shows the editor's color, which proves that the white below is sent
  // after connecting and is not the lamp's own start.
  ASSERT_EQ(lamp.glow().mode, SimulatedLamp::Mode::Color);
  connectTo(bulb);
  stepped().advance(20s);
  EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White);
  EXPECT_EQ(lamp.glow().kelvin, 3000);
}
