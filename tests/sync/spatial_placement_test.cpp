/*
 * Checks the geometry of a single light in the room: how its channels and ends are laid out, how
 * they follow a turn or a move, and where the walls stop it. Positions run from -1 to 1 between
 * the walls. The last test covers the projection that turns pointer movement on the canvas into
 * movement in the room and back.
 */
#include <gmock/gmock.h>

#include "room_projection.h"
#include "spatial_placement.h"
#include "sync_fixture.h"

// GoogleTest finds this through the argument's type, so it has to stay outside the unnamed
// namespace.
void PrintTo(const Vector3D& place, std::ostream* out) {
  *out << place.x << ", " << place.y << ", " << place.z;
}

namespace {

MATCHER_P3(IsAt, x, y, z, "") {
  // Wide enough for expected values that are rounded to five places, such as 0.26667.
  return std::abs(arg.x - x) < 1e-4 && std::abs(arg.y - y) < 1e-4 && std::abs(arg.z - z) < 1e-4;
}

struct Placement : testing::Test {
  // Leaves channels and span unset; whole() fills them in from the defaults.
  SpatialPlacement strip(int segments, Vector3D position = {}) {
    const auto light = BleDevice::create(2, QStringLiteral("mock-strip"), {}, services);
    light->capabilities().setRhythmSegmentCount(segments);
    return {.device = light, .kind = SpatialDeviceKind::Lightstrip, .position = position};
  }
  // As the room's editor holds it.
  static SpatialPlacement whole(SpatialPlacement placement) {
    placement.channels = placement.defaultChannels();
    placement.span = placement.defaultSpan();
    return placement;
  }

  // Declared before services, which is built from it.
  SteppedClock clock;
  LightServices services{clock};
};

}  // namespace

TEST_F(Placement, SpreadsTheChannelsFromTheCable) {
  // Channels spread over 0.8 in all. Seven of them are 0.8 / 6 = 0.13333 apart, and the strip ends
  // half a step beyond the outer ones, at 0.46667. With the cable at the other end the order is
  // reversed.
  SpatialPlacement strip = this->strip(7);
  EXPECT_THAT(strip.defaultChannels()[0].mixerPosition, IsAt(-0.4, 0, 0));
  EXPECT_THAT(strip.defaultChannels()[1].mixerPosition, IsAt(-0.26667, 0, 0));
  EXPECT_THAT(strip.defaultSpan().start, IsAt(-0.46667, 0, 0));
  EXPECT_THAT(strip.defaultSpan().end, IsAt(0.46667, 0, 0));
  strip.isCableNear = false;
  EXPECT_THAT(strip.defaultChannels()[0].mixerPosition, IsAt(0.4, 0, 0));
}

TEST_F(Placement, TurnsAroundItsMiddle) {
  const SpatialPlacement strip = whole(this->strip(3, {0.2, 0.1, 0}));
  const SpatialPlacement turned = strip.copyWith({.planarHeading = PlanarHeading::YAxis});
  // The first channel was 0.4 to the left of the middle at (0.2, 0.1). After the turn it is 0.4
  // along y instead, at 0.1 + 0.4 = 0.5.
  EXPECT_THAT(turned.channels[0].mixerPosition, IsAt(0.2, 0.5, 0));
  EXPECT_THAT(turned.channels[2].mixerPosition, IsAt(0.2, -0.3, 0));
  EXPECT_THAT(turned.span->start, IsAt(0.2, 0.7, 0));
  EXPECT_THAT(turned.span->end, IsAt(0.2, -0.5, 0));
}

TEST_F(Placement, TakesItsChannelsAlongWhenItMoves) {
  const SpatialPlacement moved = whole(strip(3)).copyWith({.position = Vector3D{0.1, 0.2, 0.3}});
  // The middle one of three channels sits at the position itself, so it must arrive exactly at the
  // target.
  EXPECT_THAT(moved.channels[1].mixerPosition, IsAt(0.1, 0.2, 0.3));
  EXPECT_THAT(moved.span->middle(), IsAt(0.1, 0.2, 0.3));
}

TEST_F(Placement, StaysBetweenTheWallsAndSnapsToThem) {
  const SpatialPlacement strip = whole(this->strip(3));  // Reaches 0.6 to both sides.
  // Reaching 0.6 to each side, the strip stops at x = 1 - 0.6 = 0.4. Along y it has no length and
  // can go to the wall itself, which catches it from 0.97 but not yet from 0.96.
  const struct {
    const char* what;
    Vector3D target, place;
  } cases[] = {
      {"in the middle of the room", {0.1, -0.2, 0.3}, {0.1, -0.2, 0.3}},
      {"through the right wall", {0.8, 0, 0}, {0.4, 0, 0}},
      {"far out of the left corner", {-9, -9, 0}, {-0.4, -1, 0}},
      {"almost at the back wall", {0, 0.97, 0}, {0, 1, 0}},
      {"not quite at the back wall", {0, 0.96, 0}, {0, 0.96, 0}},
  };
  for (const auto& c : cases) {
    const auto moved = strip.moveWithinRoom(SpatialSyncMode::Tv, c.target);
    ASSERT_TRUE(moved) << c.what;
    EXPECT_THAT(moved->position, IsAt(c.place.x, c.place.y, c.place.z)) << c.what;
    // Wherever a move ends, the result has to be a place that a stored record accepts.
    EXPECT_NO_THROW(SpatialLayoutRecord({moved->stored()}, {})) << c.what;
  }
  // A target that is not a number gives no placement at all.
  EXPECT_FALSE(strip.moveWithinRoom(SpatialSyncMode::Tv, Vector3D{NAN, 0, 0}));
}

TEST_F(Placement, AStripBehindTheScreenMovesForMusicOnly) {
  SpatialPlacement strip = this->strip(7);
  strip.kind = SpatialDeviceKind::TvLightstrip;
  // For a game the move still yields a placement, but at the fixed spot behind the screen,
  // whatever the target.
  EXPECT_THAT(strip.moveWithinRoom(SpatialSyncMode::Game, Vector3D{0, 0, 0})->position,
              IsAt(0, 0.8, 0));
  EXPECT_THAT(strip.moveWithinRoom(SpatialSyncMode::Music, Vector3D{0, 0.1, 0})->position,
              IsAt(0, 0.1, 0));
}

TEST_F(Placement, AFloorLampStandsOnTheFloor) {
  SpatialPlacement lamp = strip(3, {0.3, 0, 0.5});
  lamp.kind = SpatialDeviceKind::FloorLamp;
  lamp = lamp.normaliseFloorLamp();
  // The old height of 0.5 is replaced, while x and y stay. The new one is the middle of the
  // upright span: (1 - 0.53996) / 2 = 0.23002.
  EXPECT_THAT(lamp.position, IsAt(0.3, 0, 0.23002));
  EXPECT_THAT(lamp.span->start, IsAt(0.3, 0, -0.53996));
  EXPECT_THAT(lamp.span->end, IsAt(0.3, 0, 1));
  // Doing it again must change nothing, so it can be applied to a lamp that already stands right.
  EXPECT_EQ(lamp.normaliseFloorLamp(), lamp);
}

TEST(RoomProjection, FollowsThePointer) {
  const QSizeF canvas(388, 283);
  EXPECT_THAT(screenDeltaToRoomDelta(97, 0, canvas), IsAt(0.5, 0.5, 0));
  EXPECT_THAT(screenDeltaToHeightDelta(-283 * 0.25013272311212814, canvas), IsAt(0, 0, 1));
  // An empty canvas gives no movement instead of a division by zero.
  EXPECT_THAT(screenDeltaToRoomDelta(97, 5, {}), IsAt(0, 0, 0));

  const Vector3D place{0.3, -0.2, 0.1};
  const QPointF from = projectSpatialPoint(place, canvas);
  const Vector3D way = screenDeltaToRoomDelta(12, -7, canvas);
  // There and back: a pointer movement turned into room coordinates and projected again gives the
  // same pixels, so a dragged light stays under the pointer.
  const QPointF to = projectSpatialPoint(place + way, canvas);
  EXPECT_NEAR((to - from).x(), 12, 1e-9);
  EXPECT_NEAR((to - from).y(), -7, 1e-9);
}
