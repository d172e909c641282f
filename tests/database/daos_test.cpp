/*
 * Checks what the data access objects promise beyond plain SQL: which columns an upsert leaves
 * alone, the order in which rows come back, and that rows belonging together are replaced together
 * or not at all. The tests write through a DAO and read back through it, on a new temporary
 * database each time.
 */
#include <gtest/gtest.h>

#include "area_dao.h"
#include "devices_dao.h"
#include "program_schedules_dao.h"
#include "scenes_dao.h"
#include "temporary_database.h"

using namespace std::chrono_literals;

namespace {

// Turns one field of each row into text, so numbers are compared as "0" or "8" and the order of
// rows is checked along with their values.
template <typename Row, typename Member>
QStringList listOf(const QList<Row>& rows, Member Row::*member) {
  QStringList values;
  for (const Row& row : rows) values << QVariant(row.*member).toString();
  return values;
}

// Members are built in the order they are declared, so the database and the clock must stay above
// the DAOs that receive them.
class DaosTest : public testing::Test {
 protected:
  TemporaryDatabase database_;
  SteppedClock clock_;
  DevicesDao devices_{*database_, clock_};
  AreaDao areas_{*database_, clock_};
};

TEST_F(DaosTest, AKnownLightKeepsItsRoomAndSkillsWhenItIsRenamed) {
  areas_.upsertArea({.id = "attic", .name = "Attic"});
  db::Device light{.id = "A1",
                   .name = "Desk",
                   .areaId = "attic",
                   .sortOrder = 1,
                   .colorPointCount = 5,
                   .createdAt = 10,
                   .updatedAt = 10};
  devices_.upsertRecord(light);
  // The second record names neither a room nor a point count. The stored "attic" and 5 must
  // survive, and createdAt stays 10 although 20 is passed. The quote and the emoji in the name
  // must come back unchanged.
  devices_.upsertRecord({.id = "A1",
                         .name = "Robert'); DROP TABLE devices;-- 💡",
                         .sortOrder = 2,
                         .protocolVersion = 7,
                         .createdAt = 20,
                         .updatedAt = 20});
  light.name = "Robert'); DROP TABLE devices;-- 💡";
  light.sortOrder = 2;
  light.protocolVersion = 7;
  light.updatedAt = 20;
  EXPECT_EQ(devices_.selectAllOrdered(), QList({light}));
}

TEST_F(DaosTest, LightsComeInTheirOrderAndTheSameOrderById) {
  // "c" is stored before "b" with the same order 2, so only sorting by id can bring "b" first.
  for (const auto& [id, order] : {std::pair("c", 2), std::pair("b", 2), std::pair("a", 3)}) {
    devices_.upsertRecord({.id = id, .name = id, .sortOrder = order});
  }
  EXPECT_EQ(listOf(devices_.selectAllOrdered(), &db::Device::id), QStringList({"b", "c", "a"}));
  // "gone" has no row and is passed over. "a" gets 1 and moves ahead of the other two, which keep
  // 2.
  devices_.writeSortOrders({{"a", 1}, {"gone", 2}});
  EXPECT_EQ(listOf(devices_.selectAllOrdered(), &db::Device::id), QStringList({"a", "b", "c"}));
}

TEST_F(DaosTest, CapabilitiesAreWrittenForKnownLightsOnly) {
  devices_.upsertRecord({.id = "a", .name = "Desk"});
  EXPECT_EQ(devices_.updateCapabilities({.id = "a", .name = "ignored", .colorPointCount = 5}), 1);
  // The result is the number of rows changed; an unknown light gives 0 and is not added.
  EXPECT_EQ(devices_.updateCapabilities({.id = "b"}), 0);
  const QList<db::Device> stored = devices_.selectAllOrdered();
  ASSERT_EQ(stored.size(), 1);
  EXPECT_EQ(stored[0].name, "Desk");
  EXPECT_EQ(stored[0].colorPointCount, 5);
}

TEST_F(DaosTest, ANewRoomIsSavedTogetherWithItsLights) {
  for (const char* id : {"a", "b", "c"}) devices_.upsertRecord({.id = id, .name = id});
  areas_.saveAreaWithDevices({.id = "attic", .name = "Attic"}, {"a", "b"});
  areas_.saveAreaWithDevices({.id = "cellar", .name = "Cellar"}, {"b", "c"});
  // A light missing from the new list loses its room and does not return to an earlier one, so "b"
  // ends up in neither.
  areas_.saveAreaWithDevices({.id = "cellar", .name = "Cave"}, {"c"});
  EXPECT_EQ(listOf(areas_.listAreas(), &db::Area::name), QStringList({"Attic", "Cave"}));
  EXPECT_EQ(listOf(areas_.listAreaDevices("attic"), &db::Device::id), QStringList({"a"}));
  EXPECT_EQ(listOf(areas_.listAreaDevices("cellar"), &db::Device::id), QStringList({"c"}))
      << "b was moved there and then taken out";
}

TEST_F(DaosTest, AScenesColorsAreReplacedWithIt) {
  ScenesDao scenes(*database_);
  const auto color = [](int scene, int position) {
    return db::SceneColor{.sceneId = scene, .position = position};
  };
  scenes.upsertScene({{.id = 101, .name = "Dawn", .sortOrder = 2}, {color(101, 0)}});
  // The colours are passed with position 1 first, so loading has to sort them.
  scenes.upsertScene({{.id = 100, .name = "Dusk", .sortOrder = 1}, {color(100, 1), color(100, 0)}});
  // Replacing a scene with an empty list also removes the colour it had before.
  scenes.upsertScene({{.id = 101, .name = "Noon", .sortOrder = 2}, {}});
  QList<SceneRowBundle> stored = scenes.loadAll();
  EXPECT_EQ(stored[0].scene.name, "Dusk");
  EXPECT_EQ(listOf(stored[0].colors, &db::SceneColor::position), QStringList({"0", "1"}));
  EXPECT_EQ(stored[1].scene.name, "Noon");
  EXPECT_TRUE(stored[1].colors.isEmpty());
  // Scene 100 still has colours that refer to it, so they have to go along with it.
  scenes.deleteScenes({100});
  EXPECT_EQ(scenes.loadAll().size(), 1);

  // Two colours at position 0 break the UNIQUE pair of scene and position. By then the scene
  // itself may be written, so the failure must undo that too.
  const SceneRowBundle twice{{.id = 101, .name = "Broken"}, {color(101, 0), color(101, 0)}};
  EXPECT_THROW(scenes.upsertScene(twice), SqliteError);
  EXPECT_EQ(scenes.loadAll()[0].scene.name, "Noon") << "half of a scene is never saved";
}

TEST_F(DaosTest, ProgramsOfOneLightAreReplacedTogether) {
  ProgramSchedulesDao programs(*database_);
  programs.replaceDeviceRows("b", {{.deviceId = "b", .slotIndex = 4}});
  // The second row leaves slotIndex at 0 and is given last, yet comes back first. The row of "b"
  // shows that replacing one light's programs leaves the others alone.
  programs.replaceDeviceRows("a", {{.deviceId = "a", .slotIndex = 8}, {.deviceId = "a"}});
  EXPECT_EQ(listOf(programs.selectDeviceRows("a"), &db::ProgramSchedule::slotIndex),
            QStringList({"0", "8"}));
  programs.replaceDeviceRows("a", {});
  EXPECT_TRUE(programs.selectDeviceRows("a").isEmpty());
  EXPECT_EQ(programs.selectDeviceRows("b").size(), 1);
}

}  // namespace
