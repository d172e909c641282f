/*
 * Runs the device and area managers against a real database and checks that memory and table agree
 * after each change, each failure and each restart. A Session holds everything the program builds
 * at its start, and the fixture keeps the database and clock that outlive it. Tests change lights
 * through the manager or the light object itself, read the table directly, and start a new Session
 * to see what was really saved. The last test follows the status of one light without a database.
 */
#include "device_manager.h"

#include <gtest/gtest.h>

#include "area_manager.h"
#include "desktop_rhythm_layout_placements_dao.h"
#include "light_registry.h"
#include "temporary_database.h"

using namespace std::chrono_literals;

namespace {

// The program from one start to the next.
struct Session {
  // Lights are loaded before rooms, and the area manager is built last because it works on the
  // device manager.
  explicit Session(AppDatabase& database, SteppedClock& clock) : services{clock} {
    manager = std::make_unique<DeviceManager>(database, services, status);
    areas = std::make_unique<AreaManager>(database, clock, *manager);
    manager->loadDevices();
    areas->loadAreasFromDb();
  }

  // Makes a new object that the manager does not know yet, even if the id is already in its list;
  // this is how a light that is paired again looks.
  std::shared_ptr<BleDevice> light(const QString& id, const QString& name = "Lamp") {
    return BleDevice::create(3, id, name, services);
  }
  QStringList ids() const {
    QStringList ids;
    for (const auto& device : manager->devices()) ids << device->deviceId();
    return ids;
  }

  // The order of these members matters: status takes its clock from services, and members are
  // destroyed in reverse, so areas goes before the manager it was given.
  LightServices services;
  DeviceStatusService status{services.clock};
  std::unique_ptr<DeviceManager> manager;
  std::unique_ptr<AreaManager> areas;
};

class DeviceManagerTest : public testing::Test {
 protected:
  // Reopens the database first, so the new Session knows only what was saved. It is returned as a
  // temporary and thus built directly in the caller's variable, which keeps references to its
  // members valid.
  Session start() {
    database_.reopen();
    return Session(*database_, clock_);
  }
  // Reads the table directly, so the result does not depend on what the manager holds in memory.
  QList<db::Device> rows() { return DevicesDao(*database_, clock_).selectAllOrdered(); }
  // Makes every row-changing statement of this kind on devices fail with a SqliteError. Such a
  // trigger fires per row, so a statement that matches no row still succeeds.
  void failOn(const QString& event) {
    database_->sqlite().execute("CREATE TRIGGER no_" + event + " BEFORE " + event +
                                " ON devices BEGIN SELECT RAISE(ABORT, 'disk full'); END");
  }

  TemporaryDatabase database_;
  SteppedClock clock_;
};

TEST_F(DeviceManagerTest, LeavesOutRoomsWithoutAnIdentity) {
  // An id made only of spaces counts as no identity, just like an empty one.
  for (const char* id : {"", " ", "attic"}) database_->insert(db::Area{.id = id, .name = id});
  const AreaList areas = start().areas->areas();
  ASSERT_EQ(areas.size(), 1);
  EXPECT_EQ(areas.first().id, "attic");
}

TEST_F(DeviceManagerTest, LoadsItsLightsAndClosesGapsInTheirOrder) {
  // "a" and "b" share order 3, so the id decides between them.
  for (const auto& [id, order] : {std::pair("b", 3), std::pair("c", 7), std::pair("a", 3)}) {
    database_->insert(db::Device{.id = id, .name = id, .sortOrder = order, .colorPointCount = 5});
  }
  database_->insert(db::Device{.id = " ", .name = "no address", .sortOrder = 1});
  Session run = start();
  EXPECT_EQ(run.ids(), QStringList({"a", "b", "c"}));
  const auto light = run.manager->devices()[0];
  EXPECT_TRUE(light->needsReconnect());
  EXPECT_EQ(light->capabilities().colorPointCount(), 5) << "known before it is connected";
  QList<int> orders;
  // The row without an address is skipped but stays in the table, and is shown here as 0. The
  // others go from 3, 3, 7 to 1, 2, 3.
  for (const db::Device& row : rows()) orders << (row.id == " " ? 0 : row.sortOrder);
  EXPECT_EQ(orders, QList<int>({0, 1, 2, 3}));
}

TEST_F(DeviceManagerTest, OneLightInTwoSpellingsIsOneLight) {
  database_->insert(db::Area{.id = "attic", .name = "Attic"});
  // All three have the same order, so they are read by id, capitals first. "AA:01" is therefore
  // the spelling that is kept.
  for (const char* id : {"AA:01", "AA:02", "aa:01"}) {
    database_->insert(db::Device{.id = id, .name = "Lamp", .areaId = "attic"});
  }
  Session run = start();
  EXPECT_EQ(run.ids(), QStringList({"AA:01", "AA:02"}));
  EXPECT_EQ(run.areas->areaDeviceIds()["attic"], run.ids());
  LightRegistry registry(*run.manager, run.status);
  EXPECT_EQ(registry.snapshot().lights.size(), 2);

  // Removal ignores letter case as well, and has to delete the rows of both spellings; a row left
  // behind would bring the light back at the next start.
  run.manager->removeDevice(run.light("aa:01"));
  EXPECT_EQ(run.ids(), QStringList({"AA:02"}));
  EXPECT_EQ(start().ids(), QStringList({"AA:02"}));
}

TEST_F(DeviceManagerTest, ALightThatIsPairedAgainTakesItsOldPlace) {
  Session run = start();
  run.manager->addDevice(run.light("AA:01", "Desk"));
  run.manager->addDevice(run.light("AA:02"));
  run.areas->saveArea("attic", "Attic", "bed", {"AA:01"});
  run.manager->devices()[0]->capabilities().applyDeviceInfo(5, 1);
  run.manager->persistCapabilities(*run.manager->devices()[0]);
  // Taken after the room and capabilities are saved, so the comparison below shows whether pairing
  // again loses them.
  db::Device expected = rows()[0];
  const int version = run.manager->deviceListVersion();
  // Moves the time on, so that the new updatedAt differs from the old one.
  clock_.advance(1h);
  const auto again = run.light("aa:01", "New name");
  run.manager->addDevice(again);
  EXPECT_EQ(run.manager->devices()[0], again);
  EXPECT_EQ(run.manager->findById("AA:01"), again);
  // One object took the place of another at the same position, and this does not count as a change
  // of the list.
  EXPECT_EQ(run.manager->deviceListVersion(), version);
  ASSERT_EQ(rows().size(), 2) << "letter case makes no other light";
  EXPECT_EQ(expected.areaId, "attic");
  EXPECT_EQ(expected.colorPointCount, 5);
  expected.name = "New name";
  expected.updatedAt = clock_.now().toMSecsSinceEpoch();
  EXPECT_EQ(rows()[0], expected) << "its room and what it can do stay";
  // The room lists the id of the new object, while the row, compared in full above, still has
  // "AA:01".
  EXPECT_EQ(run.areas->areaDeviceIds()["attic"], QStringList({"aa:01"})) << "as the light says it";
}

TEST_F(DeviceManagerTest, AChangeOfOneLightTouchesOneRow) {
  Session run = start();
  for (const char* id : {"a", "b", "c", "d"}) run.manager->addDevice(run.light(id));
  // The whole table is compared after each step, so a needless write to another light would show
  // in its updatedAt.
  QList<db::Device> expected = rows();
  clock_.advance(1h);
  const qint64 now = clock_.now().toMSecsSinceEpoch();

  // storeName changes only the object; the row follows with updateDevice.
  run.manager->devices()[1]->storeName("Desk");
  run.manager->updateDevice(run.manager->devices()[1]);
  expected[1].name = "Desk";
  expected[1].updatedAt = now;
  EXPECT_EQ(rows(), expected);

  // Here no call to the manager is needed: a change of capabilities reaches the row by itself.
  run.manager->devices()[3]->capabilities().setProtocolVersion(7);
  expected[3].protocolVersion = 7;
  expected[3].updatedAt = now;
  EXPECT_EQ(rows(), expected);

  DeviceList order = run.manager->devices();
  order.swapItemsAt(2, 3);
  run.manager->updateDeviceOrder(order);
  std::swap(expected[2], expected[3]);
  // A new order numbers all lights from 1 and stamps each of them, also those that keep their
  // place.
  for (int i = 0; i < 4; ++i) expected[i].sortOrder = i + 1, expected[i].updatedAt = now;
  EXPECT_EQ(rows(), expected);
  EXPECT_EQ(start().ids(), QStringList({"a", "b", "d", "c"}));
}

TEST_F(DeviceManagerTest, ARemovedLightStaysAway) {
  Session run = start();
  for (const char* id : {"a", "b", "c"}) run.manager->addDevice(run.light(id));
  run.areas->saveArea("attic", "Attic", "bed", {"a", "b"});
  ProgramSchedulesDao(*database_).replaceDeviceRows("a", {{.deviceId = "a", .slotIndex = 1}});
  DesktopRhythmLayoutPlacementsDao layout(*database_);
  layout.replaceSessionRows("desk", {{.sessionId = "desk", .deviceId = "a"}});

  const auto light = run.manager->devices()[0];
  // The link is made ready first, so that the check after the removal cannot pass merely because
  // the light was never connected.
  light->setSessionState(BleDeviceState::Authored);
  const int version = run.manager->deviceListVersion();
  run.manager->removeDevice(light);
  EXPECT_EQ(run.ids(), QStringList({"b", "c"}));
  EXPECT_EQ(run.manager->deviceListVersion(), version + 1);
  EXPECT_EQ(run.areas->areaDeviceIds()["attic"], QStringList({"b"}));
  EXPECT_FALSE(run.status.isDeviceReady(*light)) << "though its link still stands";
  // "b" moves up from 2 to 1 to close the gap.
  EXPECT_EQ(rows()[0].sortOrder, 1);
  EXPECT_TRUE(ProgramSchedulesDao(*database_).selectDeviceRows("a").isEmpty());
  EXPECT_EQ(layout.selectSessionRows("desk").size(), 1) << "its place waits for its return";

  // The test still holds the removed object, as a running connection might. Nothing it reports now
  // may write its row again or ask for a reconnect.
  light->storeName("Late answer");
  run.manager->updateDevice(light);
  light->capabilities().setProtocolVersion(9);
  light->transitionToOffline(true);
  EXPECT_FALSE(light->needsReconnect());
  EXPECT_EQ(start().ids(), QStringList({"b", "c"}));
}

TEST_F(DeviceManagerTest, WhatCannotBeSavedDoesNotHappen) {
  Session run = start();
  for (const char* id : {"a", "b"}) run.manager->addDevice(run.light(id));
  const DeviceList before = run.manager->devices();
  failOn("UPDATE");
  failOn("INSERT");
  EXPECT_THROW(run.manager->addDevice(run.light("c")), SqliteError);
  // Deleting is not blocked by the triggers, but moving "b" from 2 to 1 is. The removal then fails
  // as a whole, and both rows must still be there.
  EXPECT_THROW(run.manager->removeDevice(before[0]), SqliteError);
  EXPECT_THROW(run.manager->updateDeviceOrder({before[1], before[0]}), SqliteError);
  EXPECT_EQ(run.manager->devices(), before);
  EXPECT_EQ(rows().size(), 2);
  // No user waits for this change, so a failed write must not throw into the code that reports it.
  EXPECT_NO_THROW(before[0]->capabilities().setProtocolVersion(7)) << "comes from the radio";
}

TEST_F(DeviceManagerTest, ANewNameIsSavedOrTakenBack) {
  Session run = start();
  const auto light = run.light("a", "Lamp");
  run.manager->addDevice(light);
  run.manager->renameDevice(light, "Desk");
  EXPECT_EQ(rows()[0].name, "Desk");
  failOn("UPDATE");
  failOn("INSERT");
  // The object may already carry the new name when the write fails, so it has to return to "Desk".
  EXPECT_THROW(run.manager->renameDevice(light, "Shelf"), SqliteError);
  EXPECT_EQ(light->name(), "Desk");
}

TEST_F(DeviceManagerTest, TellsWhenALightMayWantItsLinkBack) {
  Session run = start();
  run.manager->addDevice(run.light("a"));
  int asked = 0;
  QObject::connect(run.manager.get(), &DeviceManager::reconnectDemandChanged, [&] { ++asked; });
  const auto light = run.manager->devices()[0];
  light->setSessionState(BleDeviceState::Authored);
  EXPECT_EQ(run.manager->connectedDevices(), DeviceList({light}));
  // Connecting may have raised the signal too, so only what follows is counted.
  asked = 0;
  light->transitionToOffline(true);
  EXPECT_EQ(asked, 2) << "the mark and the link";
  EXPECT_TRUE(run.manager->connectedDevices().isEmpty());
}

TEST_F(DeviceManagerTest, RoomsSurviveARestart) {
  Session run = start();
  for (const char* id : {"a", "b", "c"}) run.manager->addDevice(run.light(id));
  // "c" is given to both rooms and belongs to the one saved last, so the attic keeps only "a".
  run.areas->saveArea("attic", "Attic", "bed", {"c", "a"});
  run.areas->saveArea("cellar", "Cellar", "tv", {"b", "c"});
  run.areas->setActiveRhythmMode("cellar", "music");
  // There is no garden, so this must neither fail nor create a third room.
  run.areas->setActiveRhythmMode("garden", "music");

  Session next = start();
  ASSERT_EQ(next.areas->areas().size(), 2);
  const AreaModel cellar = next.areas->areas()[1];
  EXPECT_EQ(cellar.name, "Cellar");
  EXPECT_EQ(cellar.iconKey, "tv");
  EXPECT_EQ(cellar.activeRhythmMode, "music");
  EXPECT_EQ(next.areas->areaDeviceIds(), AreaDeviceIds({{"attic", {"a"}}, {"cellar", {"b", "c"}}}));
  const DeviceList devices = next.manager->devices();
  // Rooms list their lights in the order of the device list, not in the order they were saved, so
  // reversing the devices turns "b", "c" into "c", "b".
  next.manager->updateDeviceOrder({devices[2], devices[1], devices[0]});
  EXPECT_EQ(next.areas->areaDeviceIds()["cellar"], QStringList({"c", "b"}));
}

TEST(DeviceStatusService, RemembersWhenALightWasLastReady) {
  SteppedClock clock;
  LightServices services{clock};
  DeviceStatusService service(clock);
  const auto light = BleDevice::create(3, "a", "Lamp", services);
  // The reference stays current: the light's later signals change this same status.
  DeviceStatus& status = service.watchPresence(*light);
  int told = 0;
  QObject::connect(&status, &DeviceStatus::linkStateChanged, [&] { ++told; });
  EXPECT_EQ(status.presence().availability, DeviceAvailability::Offline);

  light->setPhases(BleAccessPhase::Unauthenticated, BleLinkPhase::Connected);
  EXPECT_EQ(status.linkState().phase, DeviceConnectionPhase::ProtocolPreparing);
  EXPECT_EQ(status.presence().availability, DeviceAvailability::Connecting);
  const QDateTime first = clock.now();
  light->setSessionState(BleDeviceState::Authored);
  clock.advance(1min);
  // Repeating the state keeps the first readySince, although a minute has passed, but still tells
  // listeners. With the phases before, that makes three signals.
  light->setSessionState(BleDeviceState::Authored);
  EXPECT_EQ(status.linkState().readySince, first);
  EXPECT_TRUE(service.isDeviceReady(*light));
  EXPECT_EQ(told, 3) << "also when a step is repeated";

  // The reason has to be set before the failure is announced, since the status picks it up with
  // the announcement.
  light->setLastConnectionFailureReason("out of reach");
  emit light->connectionPhaseAnnounced(DeviceConnectionPhase::Failed);
  EXPECT_EQ(status.linkState().failure, "out of reach");
  // Going offline clears the failure but keeps readySince, so the last time the light was ready
  // remains known.
  light->transitionToOffline(true);
  EXPECT_EQ(status.linkState().failure, std::nullopt);
  EXPECT_EQ(status.linkState().readySince, first);
  EXPECT_EQ(status.linkState().changedAt, clock.now());
}

}  // namespace
