/*
 * Writes rooms to a temporary database and reads them back, first intact, then with damaged rows,
 * then from damaged JSON text. Damage is contained at two levels: loading leaves out a light whose
 * row cannot be read and keeps the others, while decoding judges the geometry, the channels and
 * the logical channels separately. To cause damage, the tests go past the repository and change
 * its rows through the DAO.
 */
#include "spatial_layout_repository.h"

#include <gmock/gmock.h>

#include "channel_locations_json.h"
#include "desktop_rhythm_layout_placements_dao.h"
#include "temporary_database.h"

namespace {

// The key under which the repository keeps its rows; the tests need it to reach them directly.
const QString session = QStringLiteral("desktop-rhythm-default");

struct StoredRoom : testing::Test {
  // The values are awkward on purpose: 0.1 + 0.2 is not exactly 0.3 as a double and would show
  // lost digits, and the quotes and %1 would upset text that is put together without escaping. One
  // channel also lacks its last value.
  StoredPlacement strip{
      .deviceId = QStringLiteral("strip"),
      .position = {-0.4, 0.1 + 0.2, 0},
      .mountingPose = MountingPose::Upright,
      .planarHeading = PlanarHeading::YAxis,
      .isCableNear = true,
      .serviceGeometry = ServiceGeometry{.serviceId = QStringLiteral("a \"b\" %1"),
                                         .start = {-1, 0, 0},
                                         .end = {0.2, 0, 0},
                                         .physicalSegments = {{0, 3}}},
      .channels = {{QStringLiteral("strip:0"), 0, {-0.8, 0, 0}, 3},
                   {QStringLiteral("strip:1"), 1, {0.1, 0, 0}, std::nullopt}}};
  // The counterpart to the strip, with neither geometry nor channels.
  StoredPlacement lamp{.deviceId = QStringLiteral("lamp"),
                       .position = {0.5, 0.5, 0.23},
                       .serviceGeometry = std::nullopt,
                       .channels = {}};

  TemporaryDatabase database;
  SteppedClock clock;
  SpatialLayoutRepository rooms{*database, clock};
  DesktopRhythmLayoutPlacementsDao rows{*database};
};

}  // namespace

TEST_F(StoredRoom, ComesBackAsItWas) {
  const SpatialLayoutRecord room({lamp, strip}, {{3, {-0.8, 0, 0}, {{QStringLiteral("x"), 0}}}});
  rooms.save(room);
  EXPECT_EQ(rooms.loadDefaultDesktopRhythmLayout(), room);

  // Saving an empty room has to remove the old rows, not leave them behind.
  rooms.save({});
  EXPECT_TRUE(rows.selectSessionRows(session).isEmpty());
}

TEST_F(StoredRoom, LeavesOutOnlyTheLightsThatItCannotRead) {
  rooms.save(SpatialLayoutRecord({lamp, strip}, {{3, {-0.8, 0, 0}, {}}}));
  QList<db::DesktopRhythmLayoutPlacement> damaged = rows.selectSessionRows(session);
  // Three copies of a good row become rows 2 to 4. Each gets its own id and a single fault, so
  // each fault is tested alone.
  damaged << damaged[0] << damaged[0] << damaged[0];
  damaged[2].deviceId = QStringLiteral("x-hangs");
  damaged[2].mountingPose = QStringLiteral("hanging");
  damaged[3].deviceId = QStringLiteral("y-outside");
  // Just past the wall at 1.
  damaged[3].positionX = 1.0000001;
  damaged[4].deviceId = QStringLiteral("z-disagrees");
  // Channel 3 is at x = 0.8 here, but at -0.8 in the room saved above.
  damaged[4].channelLocationsJson = encodeChannelLocationsJson({{}, {}, {{3, {0.8, 0, 0}, {}}}});
  rows.replaceSessionRows(session, damaged);

  const SpatialLayoutRecord room = rooms.loadDefaultDesktopRhythmLayout();
  EXPECT_EQ(room.placements(), (QList<StoredPlacement>{lamp, strip}));
}

TEST_F(StoredRoom, IsReadPartByPart) {
  const QString vector = QStringLiteral(R"({"x":0,"y":0.5,"z":1})");
  // arg() puts the same vector in place of every %1.
  const QString whole =
      QStringLiteral(R"({"version":2,"serviceGeometry":{"start":%1,"end":%1},)"
                     R"("channels":[{"channelId":"a","channelIndex":0,"mixerPosition":%1}],)"
                     R"("logicalChannels":[{"channelId":1,"mixerPosition":%1}]})")
          .arg(vector);
  // A wrong version or a text cut short loses everything, while a renamed key or an impossible
  // number costs only the part it stands in. Each case edits a copy, because replace() changes the
  // string it is called on.
  const struct {
    const char* what;
    QString text;
    bool hasGeometry, hasChannels, hasLogicalChannels;
  } cases[] = {
      {"all", whole, true, true, true},
      {"as a new row has it", QStringLiteral("[]"), false, false, false},
      {"an older version", QString(whole).replace("\"version\":2", "\"version\":1"), false, false,
       false},
      {"half a text", whole.left(80), false, false, false},
      {"a channel without a place", QString(whole).replace("\"channelIndex\"", "\"index\""), true,
       false, true},
      {"a light without an end", QString(whole).replace("\"end\"", "\"last\""), false, true, true},
      {"a number that is none",
       QString(whole).replace("\"logicalChannels\":[{\"channelId\":1",
                              "\"logicalChannels\":[{\"channelId\":1e99"),
       true, true, false},
  };
  for (const auto& c : cases) {
    const ChannelLocations found = decodeChannelLocationsJson(c.text);
    EXPECT_EQ(found.serviceGeometry.has_value(), c.hasGeometry) << c.what;
    EXPECT_EQ(!found.channels.isEmpty(), c.hasChannels) << c.what;
    EXPECT_EQ(!found.logicalChannels.isEmpty(), c.hasLogicalChannels) << c.what;
  }
}
