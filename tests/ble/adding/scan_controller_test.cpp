/*
 * Drives a scan controller against simulated lights on a clock that is moved by hand, from the
 * start of a search to the row in the database. A test plugs lamps in, gives them faults, starts a
 * scan and lets time pass, then looks at the controller, the lamp and the stored rows. The
 * controller sits in a container so that a test can take it away halfway, as when its page is
 * left, while the home and its database stay. The last two tests need no controller: one feeds
 * advertisements straight into the list of candidates, the other compares icons and names with
 * categories.
 */
#include "scan_controller.h"

#include <gmock/gmock.h>

#include "device_category.h"
#include "lights_at_home.h"

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

class ScanControllerTest : public testing::Test {
 protected:
  ScanControllerTest() {
    // Every light starts out of reach, so a test meets only those that it plugs in itself.
    for (const auto& light : home.plugin->lights()) light->unplug();
    container.lazy<ScanController>([this] {
      return makeController<ScanController>(home.services, home.devices, home.reconnects,
                                            home.permissions, home.refused);
    });
  }
  SimulatedLight& lamp(size_t index = 0) { return home.plugin->light(index); }
  ScanController& controller() { return *container.find<ScanController>(); }
  // The time covers the search and what follows it. After 20s a nearby light has also been let in
  // and stored; after 5300ms the search has just ended and the pairing is still going on.
  void scanFor(Clock::Milliseconds time) {
    controller().startScan();
    home.clock.advance(time);
  }
  // All that is written to the lamp from now on: the command and the length of its payload.
  void noteWrites() {
    QObject::connect(
        &lamp(), &SimulatedLight::bytesTravelled, &notes_,
        [this](bool toTheLight, const QByteArray& bytes) {
          if (!toTheLight) return;
          // The fourth byte holds the payload's length, and the cast keeps lengths above 127 from
          // turning negative where char is signed. A single byte is noted as "01", a frame with
          // command 0001 and eight bytes of payload as "0001/8".
          const int payload = bytes.size() > 3 ? uint8_t(bytes[3]) : 0;
          writes << (bytes.size() == 1
                         ? QString(bytes.toHex())
                         : QStringLiteral("%1/%2").arg(bytes.mid(1, 2).toHex()).arg(payload));
        });
  }

  // Members go in reverse order, so the container with the controller is destroyed before the home
  // whose parts the controller was given.
  LightsAtHome home;
  Container container;
  QStringList writes;

 private:
  // Receiver of the connection made in noteWrites. Being the last member it is destroyed first,
  // which cuts the connection before the list of writes goes.
  QObject notes_;
};

TEST_F(ScanControllerTest, TheNearestLightIsLetInAskedAndStored) {
  lamp(0).plugIn();
  lamp(1).plugIn();
  lamp().operate({0x0003, QByteArray::fromHex("50000d54") + QByteArray(16, '\x30')});
  noteWrites();
  scanFor(20s);

  EXPECT_EQ(controller().scanPhase(), ScanFlowPhase::Ready);
  EXPECT_EQ(controller().scanIssue(), CommissioningProblem::None);
  ASSERT_EQ(controller().commissionedDevices().size(), 1);
  EXPECT_EQ(controller().candidates().size(), 1) << "the other one waits for the next run";
  EXPECT_TRUE(lamp().glow().on) << "it shows that it is the one";

  ASSERT_EQ(home.rows().size(), 1);
  const db::Device row = home.rows()[0];
  EXPECT_EQ(row.id, lamp().address());
  EXPECT_EQ(row.name, lamp().model().name);
  EXPECT_EQ(row.colorPointCount, 5);
  EXPECT_EQ(row.supports2ByteBrightness, 1);
  EXPECT_EQ(row.phoneMicrophoneRhythmAvailability, 1);
  EXPECT_EQ(row.rhythmSegmentCount, lamp().model().segments);

  // Switching it on, which is done with a payload, and the question after that may come anywhere.
  writes.remove(writes.indexOf("0009/1"));
  // The last one is taken out because an earlier 0009/0 belongs to the fixed order below.
  writes.remove(writes.lastIndexOf("0009/0"));
  // The seventeenth entry is compared with itself, so only the first sixteen are fixed. A shorter
  // list still fails, because ElementsAre also wants the count to be right.
  EXPECT_THAT(writes.mid(0, 17),
              ElementsAre("01", "0001/8", "0001/4", "0010/4", "0012/0", "0009/0", "0002/0",
                          "0003/0", "0005/0", "0006/0", "0007/0", "0008/0", "0013/1", "0013/1",
                          "000b/0", "0018/0", writes.value(16)));
  // Seven more writes follow the sixteen, 23 once the two above are taken out, and their order is
  // left open.
  EXPECT_EQ(writes.size(), 16 + 7);
}

TEST_F(ScanControllerTest, AScanEndsSoonAfterALightIsFound) {
  const struct {
    const char* what;
    // Both count from the start of the scan. One hour lies far beyond the 30s at which a scan
    // gives up, so in that case the lamp never appears in time.
    Clock::Milliseconds pluggedInAfter, endsAfter;
    CommissioningProblem issue;
  } cases[] = {
      {"found early", 2s, 5s, CommissioningProblem::None},
      {"found late", 12400ms, 13s, CommissioningProblem::None},
      {"not at all", 1h, 30s, CommissioningProblem::ScanTimeout},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    controller().startScan();
    const Clock::Milliseconds begin = home.clock.elapsed();
    home.clock.schedule(c.pluggedInAfter, [this] { lamp().plugIn(); });
    while (controller().isScanning()) home.clock.advance(100ms);
    // Dividing by a second drops the fraction, so a scan that ends at 13.4s still counts as 13.
    // The loop above moves in steps of 100ms and could not be exact anyway.
    EXPECT_EQ((home.clock.elapsed() - begin) / 1s, c.endsAfter / 1s);
    EXPECT_EQ(controller().scanIssue(), c.issue);
    container.remove<ScanController>();  // The page is left before the light is stored.
    // The next round asks for a controller again, so the way to make one is registered anew.
    container.lazy<ScanController>([this] {
      return makeController<ScanController>(home.services, home.devices, home.reconnects,
                                            home.permissions, home.refused);
    });
    // Long enough for a pairing that had survived its controller to leave a row behind. The lamp
    // is unplugged afterwards so that the next round begins with nobody in range.
    home.clock.advance(5s);
    lamp().unplug();
    EXPECT_TRUE(home.rows().isEmpty());
  }
}

// The proof comes before all other questions, so a light that fails it gets no further command, no
// row and no lasting link.
TEST_F(ScanControllerTest, AStrangerIsTurnedAway) {
  lamp().plugIn();
  lamp().faults.wrongProof = true;
  noteWrites();
  scanFor(20s);
  EXPECT_EQ(controller().scanIssue(), CommissioningProblem::AuthorizationFailed);
  EXPECT_THAT(writes, ElementsAre("01", "0001/8")) << "nothing after the challenge";
  EXPECT_TRUE(home.rows().isEmpty());
  EXPECT_FALSE(lamp().isConnected());
  EXPECT_FALSE(controller().isPairingActive());
}

// Lamp 0 is the nearest and is tried first, so the first run stores nothing. It is then passed
// over as long as others are left: runs two to four add one row each, three in all, and the fifth
// returns to lamp 0, whose proof is right by then.
TEST_F(ScanControllerTest, AStrangerNearbyKeepsNoOtherOut) {
  for (const auto& light : home.plugin->lights()) light->plugIn();
  lamp().faults.wrongProof = true;
  // If another light were nearer, the first run would store that one and the test would say
  // nothing about refusals.
  ASSERT_GT(lamp(0).model().rssi, lamp(1).model().rssi);
  scanFor(20s);
  EXPECT_TRUE(home.rows().isEmpty());
  scanFor(20s);
  EXPECT_EQ(home.rows().size(), 1) << "the second search adds one";
  scanFor(20s);
  scanFor(20s);
  EXPECT_EQ(home.rows().size(), 3);
  lamp().faults.wrongProof = false;
  scanFor(20s);
  EXPECT_EQ(home.rows().size(), 4) << "it is asked again when nobody else is left";
}

// When all in range have refused, the signal alone must not decide, or the same lamp would be
// asked in every run. After one refusal each, two more runs have to reach both, and so find the
// lamp that was reset.
TEST_F(ScanControllerTest, ThoseThatHaveRefusedAreAskedInTurn) {
  for (const int light : {0, 1}) {
    lamp(light).plugIn();
    lamp(light).faults.wrongProof = true;
  }
  scanFor(20s);
  scanFor(20s);
  lamp(1).faults.wrongProof = false;  // Its owner has reset it.
  scanFor(20s);
  scanFor(20s);
  EXPECT_EQ(home.rows().size(), 1);
}

TEST_F(ScanControllerTest, ALightThatWantsToBePairedIsPairedOnce) {
  lamp().plugIn();
  lamp().faults.refusesUnpaired = true;
  noteWrites();
  scanFor(20s);
  EXPECT_TRUE(lamp().isPaired());
  // The first is refused, then the lamp is paired and the same byte is sent again. A third would
  // mean that one pairing was not enough.
  EXPECT_EQ(writes.count("01"), 2);
  EXPECT_EQ(home.rows().size(), 1);
}

// Pairing happens before the proof can be asked for, so a wrong proof has to undo the pairing as
// well as the link.
TEST_F(ScanControllerTest, AStrangerDoesNotStayPaired) {
  lamp().plugIn();
  lamp().faults.refusesUnpaired = true;
  lamp().faults.wrongProof = true;
  noteWrites();
  scanFor(20s);
  EXPECT_EQ(writes.count("01"), 2) << "it was paired on the way";
  EXPECT_FALSE(lamp().isPaired());
  EXPECT_TRUE(home.rows().isEmpty());
}

TEST_F(ScanControllerTest, ALightThatCannotBeStoredCanBeFoundAgain) {
  lamp().plugIn();
  // SQLite now fails each insert into this table, while reading it still works.
  home.database->sqlite().execute(
      "CREATE TRIGGER full BEFORE INSERT ON devices BEGIN SELECT RAISE(ABORT, 'disk full'); END");
  scanFor(20s);
  EXPECT_EQ(controller().scanIssue(), CommissioningProblem::NotStored);
  EXPECT_FALSE(controller().isPairingActive()) << "or nobody could leave the page";
  EXPECT_FALSE(lamp().isConnected());

  home.database->sqlite().execute("DROP TRIGGER full");
  scanFor(20s);
  EXPECT_EQ(controller().scanIssue(), CommissioningProblem::None);
  EXPECT_EQ(home.rows().size(), 1);
}

TEST_F(ScanControllerTest, AForgottenLightCanBeFoundAgain) {
  lamp().plugIn();
  scanFor(20s);
  controller().forgetDevice(home.devices.devices().at(0));
  // A whole minute, so that a link which came back by itself would be noticed too.
  home.clock.advance(1min);
  EXPECT_TRUE(home.rows().isEmpty());
  EXPECT_FALSE(lamp().isConnected());
  scanFor(20s);
  EXPECT_EQ(home.rows().size(), 1);
}

TEST_F(ScanControllerTest, WhoLeavesThePageTakesNoLightAlong) {
  const auto known = home.know(lamp(1));
  home.reconnects.onFirstFrameDisplayed();
  home.clock.advance(1s);
  lamp().plugIn();
  // A scan that finds a light early ends at about 5s, so 300ms later the pairing is under way and
  // can be interrupted.
  scanFor(5300ms);
  ASSERT_TRUE(controller().isPairingActive());
  lamp(1).plugIn();
  container.remove<ScanController>();
  home.clock.advance(30s);
  EXPECT_FALSE(lamp().isConnected());
  // The one row is that of the light known from the start; the interrupted one left none.
  EXPECT_EQ(home.rows().size(), 1);
  EXPECT_TRUE(known->isAuthorized()) << "known lights come back again";
}

TEST_F(ScanControllerTest, AScanAskedForMeanwhileComesAfterTheLight) {
  lamp(0).plugIn();
  lamp(1).plugIn();
  scanFor(5300ms);
  ASSERT_TRUE(controller().isPairingActive());
  // The request is neither dropped nor carried out at once. It waits until the light in hand is
  // done, and the second lamp is then found without another call.
  controller().startScan(false);
  EXPECT_FALSE(controller().isScanning());
  home.clock.advance(30s);
  EXPECT_EQ(controller().commissionedDevices().size(), 2);
}

TEST_F(ScanControllerTest, AScanSurvivesBluetoothAndTheWindowGoingAway) {
  scanFor(2s);
  home.plugin->setAvailability(BleAvailability::PoweredOff);
  home.clock.advance(1s);
  EXPECT_FALSE(controller().isScanning());
  EXPECT_EQ(controller().readiness(), BleReadiness::BluetoothDisabled);
  home.plugin->setAvailability(BleAvailability::PoweredOn);
  home.clock.advance(1s);
  EXPECT_TRUE(controller().isScanning());
  EXPECT_EQ(controller().readiness(), BleReadiness::Available);

  controller().setVisible(false);
  // Longer than the 30s after which a scan gives up, so the time spent hidden must not use the
  // scan up.
  home.clock.advance(1min);
  EXPECT_FALSE(controller().isScanning());
  lamp().plugIn();
  controller().setVisible(true);
  home.clock.advance(20s);
  EXPECT_EQ(home.rows().size(), 1);

  controller().setVisible(false);
  controller().setVisible(true);
  home.clock.advance(1s);
  EXPECT_FALSE(controller().isScanning()) << "there was none to go on with";
}

TEST_F(ScanControllerTest, ALightIsListedUnderTheNameThatItsOwnerGave) {
  ScanCandidates candidates(home.services, home.refused);
  const auto hear = [&](const QString& id, const QString& name, int rssi = -60) {
    candidates.hear({.id = id,
                     .rssi = rssi,
                     .serviceData = {{"0000DDCC-0000-1000-8000-00805F9B34FB", "\x02"}},
                     .localName = name});
  };
  const auto names = [&] {
    QStringList names;
    for (const ScanCandidate& candidate : candidates.list()) names << candidate.device->name();
    return names;
  };
  hear("AA:01", "vantrel (1A2B)");
  hear("AA:02", "");
  home.clock.advance(300ms);
  EXPECT_THAT(names(), ElementsAre());
  // The address counts as the same in lower case, and a name given by the owner is listed at once,
  // without the wait that a missing or generic name brings.
  hear("aa:01", "Desk Lamp");
  EXPECT_THAT(names(), ElementsAre("Desk Lamp"));
  home.clock.advance(500ms);
  // After 800ms in all the nameless light is listed too, under a name made from the last four
  // digits of its address.
  EXPECT_THAT(names(), ElementsAre("Desk Lamp", "vantrel (AA02)")) << "it has no other";
  // The generic name does not push out the owner's. The signal does count: -80 is weaker than the
  // other's -60, so the lamp moves down.
  hear("AA:01", "vantrel (1A2B)", -80);
  EXPECT_THAT(names(), ElementsAre("vantrel (AA02)", "Desk Lamp")) << "the nearest first";

  // The watch sends two bytes of data instead of one, the phone uses another service. Both have
  // names of their own, which would be listed at once, so no time needs to pass before counting.
  candidates.hear({.id = "AA:03", .serviceData = {{"DDCC", "\x02\x02"}}, .localName = "Watch"});
  candidates.hear({.id = "AA:04", .serviceData = {{"ABCD", "\x02"}}, .localName = "Phone"});
  EXPECT_EQ(names().size(), 2) << "others advertise too";
}

// Icon and name both matter. Icon 1 gives a strip, a portable light or a bulb depending on the
// name, while the name Lamp gives a switch, a portable light or a bulb depending on the icon. With
// icon 2, a name that holds both strip and switch gives a switch.
TEST(DeviceCategory, ComesFromIconAndName) {
  const struct {
    int icon;
    const char* name;
    DeviceCategory category;
  } cases[] = {
      {7, "Lamp", DeviceCategory::SwitchDevice},
      {1, "Living room strip", DeviceCategory::LightStrip},
      {2, "Strip switch", DeviceCategory::SwitchDevice},
      {1, "Iris", DeviceCategory::PortableLight},
      {4, "Lamp", DeviceCategory::PortableLight},
      {5, "吸顶灯", DeviceCategory::CeilingLight},
      {1, "Lamp", DeviceCategory::Bulb},
  };
  for (const auto& c : cases)
    EXPECT_EQ(classifyDeviceCategory(c.icon, c.name), c.category) << c.name;
}

}  // namespace
