/*
 * Checks where a light's channels stand in the room and which stored layouts are refused. Both
 * tests start from one placement helper, change the field a case is about and run a table whose
 * text names the failing row. Positions are compared by x alone.
 */
#include "light_channels.h"

#include <gmock/gmock.h>

#include <limits>

namespace {

QList<double> xOf(const QList<Vector3D>& positions) {
  QList<double> x;
  for (const Vector3D& position : positions) x << position.x;
  return x;
}

StoredPlacement placed(const QString& id, QList<ChannelLocation> channels = {}) {
  return {.deviceId = id, .position = {0.5, 0.5, 0}, .channels = std::move(channels)};
}

}  // namespace

TEST(LightChannels, StandWhereThePersonHasPutThem) {
  StoredPlacement strip = placed("strip");
  // Four segments cut the length from -1 to 1 into pieces of 0.5, and a channel stands in the
  // middle of its piece: the first at -1 + 0.25 = -0.75.
  strip.serviceGeometry = ServiceGeometry{.start = {-1, 0, 0}, .end = {1, 0, 0}};
  // The channels are listed backwards, yet 0 must come out first. Channel 1 refers to entry 3 of
  // the layout's second list, so 0.9 replaces its own 0.2.
  StoredPlacement lamp = placed("lamp", {{"b", 1, {0.2, 0, 0}, 3}, {"a", 0, {0.1, 0, 0}, {}}});
  const SpatialLayoutRecord layout({strip, lamp}, {{3, {0.9, 0, 0}, {}}});
  const struct {
    const char* what;
    QString id;
    int segments;
    QList<double> x;
  } cases[] = {
      {"spread over its length", "strip", 4, {-0.75, -0.25, 0.25, 0.75}},
      {"in order, and with those that share a color", "lamp", 2, {0.1, 0.9}},
      {"it has got more segments since", "lamp", 3, {0.5, 0.5, 0.5}},
      {"nobody has placed it", "bulb", 2, {0.5, 0.5}},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(xOf(channelPositions(layout, c.id, c.segments, 2)), c.x) << c.what;
  }
}

TEST(SpatialLayoutRecord, RefusesARoomThatCannotBe) {
  StoredPlacement outside = placed("a");
  outside.position.z = 1.0000001;
  StoredPlacement nowhere = placed("a");
  // NaN compares false with both bounds, so checking only for too small or too large would let it
  // through.
  nowhere.position.x = std::numeric_limits<double>::quiet_NaN();
  StoredPlacement cut = placed("a");
  cut.serviceGeometry = ServiceGeometry{.physicalSegments = {{0, 0}}};
  const struct {
    const char* what;
    QList<StoredPlacement> placements;
  } cases[] = {
      {"beyond the ceiling", {outside}},
      {"nowhere", {nowhere}},
      {"a segment without length", {cut}},
      {"one light in two places", {placed("a"), placed("a")}},
      {"two channels with one number", {placed("a", {{"x", 0, {}, {}}, {"y", 0, {}, {}}})}},
      {"two channels with one name", {placed("a", {{"x", 0, {}, {}}, {"x", 1, {}, {}}})}},
  };
  for (const auto& c : cases) {
    EXPECT_THROW(SpatialLayoutRecord(c.placements, {}), InvalidLayoutError) << c.what;
  }
  // The bounds themselves still belong to the room.
  StoredPlacement corner = placed("a");
  corner.position = {1, -1, 1};
  EXPECT_NO_THROW(SpatialLayoutRecord({corner}, {}));
}
