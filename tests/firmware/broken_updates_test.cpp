/*
 * Breaks firmware updates of one simulated light in many ways and checks that the offered button
 * still brings it to the newest version. The world holds the lights and the simulated clock and
 * outlives the program, so kill() and start() can replace the program while the light stays in the
 * state it was in. The fixed tests each follow one path. The random one begins an update, lets
 * breakOnce() disturb it and has tapUntilSaved() act as a person would until isSaved() holds.
 */
#include <gmock/gmock.h>

#include <QRandomGenerator>

#include "mortal_program.h"

// Whatever breaks an update, and whatever people do then: the light gets its firmware, and nobody
// has to know more than the button that is offered.

using namespace std::chrono_literals;

namespace {

constexpr qsizetype kImageSize = 10'000;
// 10,000 bytes travel as 42 packets: 17 for each of two objects of 4,096 bytes and 8 for the
// remaining 1,808. Faults counted in packets are drawn from this number, so it has to follow when
// the image size changes.
constexpr int kPackets = 42;

// A world for one light.
class OneLight : public testing::Test {
 protected:
  // The other lights lose their power, which leaves lamp as the one to be found; light() relies on
  // that when it takes the first device.
  OneLight() {
    for (size_t other = 1; other < world.lights.lights().size(); ++other) {
      world.lights.light(other).unplug();
    }
    start();
  }

  // Outlives its test: somebody may still wait in it.
  static World& newWorld() {
    static std::vector<std::unique_ptr<World>> worlds;
    return *worlds.emplace_back(std::make_unique<World>());
  }

  void start() {
    // Never destroyed, not even when all tests have ended: nobody else holds what a killed program
    // waited for, and it would count as a leak.
    static auto& programs = *new std::vector<std::unique_ptr<MortalProgram>>;
    program = programs.emplace_back(std::make_unique<MortalProgram>(world)).get();
    // newest belongs to the fixture and not to the program, so a restarted program is offered the
    // same version as the killed one.
    program->offerNewest(newest);
    program->reconnects.onFirstFrameDisplayed();
  }
  void kill() {
    program->life.end();
    world.lights.disconnectDevice(lamp.address(), 1s);
  }

  std::shared_ptr<BleDevice> light() const { return program->devices.devices().first(); }
  // The version alone is not enough: the light must also be back and authorized, and the program
  // must have stopped offering an update for it.
  bool isSaved() const {
    return lamp.firmware().version == newest.version && light()->isAuthorized() &&
           !light()->updateModel();
  }
  // Else people read that it can't be reached, and wait.
  bool isReachable() const {
    // A light that waits for firmware is not authorized, but the program may have noted its
    // unfinished update and can then still go on with it.
    return light()->isAuthorized() || program->unfinished.contains(light()->deviceId());
  }

  void publishBetter() {
    ++newest.version;
    program->offerNewest(newest);
  }
  void removeAndFindAgain();
  // The light holds a part of its firmware, and the person has left the page.
  void breakInTheMiddle();

  World& world = newWorld();
  SimulatedLight& lamp = world.lights.light(0);
  MortalProgram* program = nullptr;
  FirmwareImage newest{"LS05", FirmwareImage::Zigbee, 260};
};

void OneLight::removeAndFindAgain() {
  program->devices.removeDevice(light());
  for (int searches = 0; program->devices.devices().isEmpty() && searches < 20; ++searches) {
    program->beginSearch();
    world.clock.advance(10s);
    program->endSearch();
  }
  ASSERT_FALSE(program->devices.devices().isEmpty());
}

void OneLight::breakInTheMiddle() {
  world.clock.advance(30s);
  publishBetter();
  FirmwareUpdateScreen* const page = program->offer(light());
  ASSERT_TRUE(page && page->canAct());
  // 42 - 5 = 37: two objects, 34 packets, are complete and the third has 3 of its 8 when the link
  // goes.
  lamp.firmwareFaults().losesLinkAfterPacket = kPackets - 5;
  page->act();
  world.clock.advance(2min);
  lamp.firmwareFaults() = {};
  ASSERT_TRUE(page->failed());
  ASSERT_TRUE(lamp.isAwaitingFirmware());
  program->navigator.pop();
}

class BrokenUpdates : public OneLight, public testing::WithParamInterface<int> {
 protected:
  void breakOnce();
  int tapUntilSaved(bool doesOtherThings);
  void doSomethingElse();

  // The test parameter is the seed, so a failing run can be repeated with the same number. Adding
  // or reordering a draw changes what follows it.
  QRandomGenerator random{quint32(GetParam())};
  QString story;
};

// Something happens at a random moment of an update that has just begun.
void BrokenUpdates::breakOnce() {
  const auto within = [this](Clock::Milliseconds time) {
    return Clock::Milliseconds(random.bounded(int(time.count())));
  };
  // Most of it is in the first seconds; then the light restarts.
  const auto moment = random.bounded(4) == 0 ? within(60s) : within(7s);
  FirmwareFaults& faults = lamp.firmwareFaults();
  // Assigning the whole struct also resets the faults of the round before, such as refusesVersion.
  // The three flags come on top of the break chosen below, with chances of 1 in 2, 1 in 3 and 1 in
  // 10.
  faults = {.forgetsHalfAnObject = random.bounded(2) == 0,
            .restartsWithoutAnswer = random.bounded(3) == 0,
            .keepsOldVersion = random.bounded(10) == 0};
  switch (random.bounded(6)) {
    case 0:
      // Packets count from 1, so a draw of 0 to 41 becomes 1 to 42. The fault is set before the
      // clock advances, because the packets travel during that time.
      faults.losesPacket = 1 + random.bounded(kPackets);
      story = QStringLiteral("packet %1 was lost").arg(faults.losesPacket);
      return world.clock.advance(moment);
    case 1:
      faults.losesLinkAfterPacket = 1 + random.bounded(kPackets);
      story = QStringLiteral("the link was lost after packet %1").arg(faults.losesLinkAfterPacket);
      return world.clock.advance(moment);
    case 2: {
      const uint8_t requests[] = {1, 2, 3, 4, 6};
      world.clock.advance(moment);
      faults.silentOn = requests[random.bounded(5)];
      world.clock.advance(20s);
      story = QStringLiteral("no answers to request %1 from %2 ms on");
      story = story.arg(faults.silentOn).arg(moment.count());
      faults.silentOn = 0;
      return;
    }
    case 3:
      world.clock.advance(moment);
      world.lights.setAvailability(BleAvailability::PoweredOff);
      world.clock.advance(within(30s));
      world.lights.setAvailability(BleAvailability::PoweredOn);
      story = QStringLiteral("Bluetooth was off after %1 ms").arg(moment.count());
      return;
    case 4:
      world.clock.advance(moment);
      lamp.unplug();
      world.clock.advance(within(30s));
      lamp.plugIn();
      story = QStringLiteral("no power after %1 ms").arg(moment.count());
      return;
    default:
      world.clock.advance(moment);
      kill();
      world.clock.advance(within(5min));
      start();
      story = QStringLiteral("the program was killed after %1 ms").arg(moment.count());
  }
}

// Not while the page shows an update: nobody can leave it then.
void BrokenUpdates::doSomethingElse() {
  if (program->navigator.topName() != "/") program->navigator.pop();
  switch (random.bounded(4)) {
    case 0:
      story += "; left the page";
      return;
    case 1:
      story += "; removed the light";
      return removeAndFindAgain();
    case 2:
      story += "; restarted the program";
      kill();
      return start();
    default:
      // This is also the way out of a refused package, since refusesVersion still names the
      // version before.
      story += "; there was a better package";
      return publishBetter();
  }
}

// How many taps it took; too many when it never was.
int BrokenUpdates::tapUntilSaved(bool doesOtherThings) {
  // Serves as the limit of the loop and as the answer when time runs out, which is after an hour
  // or 720 rounds of 5 s.
  constexpr int kTooMany = 100;
  int taps = 0;
  for (auto waited = 0s; taps < kTooMany && waited < 1h; waited += 5s) {
    FirmwareUpdateScreen* const offer = program->offer(light());
    if (offer && offer->succeeded()) {
      program->navigator.pop();
    } else if (isSaved()) {
      return taps;
    } else if (doesOtherThings && !(offer && offer->updating()) && random.bounded(3) > 0) {
      doSomethingElse();
    } else if (offer && offer->canAct() && isReachable()) {
      ++taps;
      story += QStringLiteral("; %1: %2").arg(offer->message(), offer->actionText());
      // With this fault left on, the light would keep its old version after each tap and the loop
      // could not end well.
      lamp.firmwareFaults().keepsOldVersion = false;
      offer->act();
    }
    world.clock.advance(5s);
  }
  return kTooMany;
}

TEST_P(BrokenUpdates, EndWellWhateverPeopleDo) {
  constexpr int kUpdates = 125;
  std::map<int, int> taps;
  for (int i = 0; i < kUpdates; ++i) {
    world.clock.advance(30s);
    publishBetter();
    FirmwareUpdateScreen* const offer = program->offer(light());
    ASSERT_TRUE(offer && offer->canAct()) << i << ' ' << story.toStdString();
    offer->act();
    breakOnce();
    // Some know nothing but the button, and that is enough.
    const bool doesOtherThings = random.bounded(2) == 0;
    if (doesOtherThings && random.bounded(4) == 0) {
      // About one update in eight: 1/2 times 1/4. It is kept to people who do other things,
      // because the button alone cannot get past a package that the light refuses.
      lamp.firmwareFaults().refusesVersion = newest.version;
      story += "; the package is bad";
    }
    const int needed = tapUntilSaved(doesOtherThings);
    ++taps[needed];
    // With the button alone, two taps must do. Otherwise 99 stands for anything below kTooMany, so
    // the check fails just when the light was not saved.
    ASSERT_LE(needed, doesOtherThings ? 99 : 2) << i << ' ' << story.toStdString();
  }
  for (const auto& [count, times] : taps) {
    RecordProperty("taps_" + std::to_string(count), times);
  }
}

TEST_F(OneLight, ThatWasRemovedHalfUpdatedIsFoundAndOfferedTheRest) {
  breakInTheMiddle();
  removeAndFindAgain();
  FirmwareUpdateScreen* const page = program->offer(light());
  ASSERT_TRUE(page && page->canAct());
  page->act();
  world.clock.advance(2min);
  EXPECT_TRUE(page->succeeded()) << qPrintable(page->message());
  EXPECT_TRUE(isSaved());
}

TEST_F(OneLight, ThatRefusesAPackageIsOfferedItsSuccessor) {
  breakInTheMiddle();
  // breakInTheMiddle() has raised newest from 260 to 261, so 261 is refused. The loop below
  // publishes 262 and, after a restart, 263, which the light then takes.
  lamp.firmwareFaults().refusesVersion = newest.version;
  program->offer(light())->act();
  world.clock.advance(2min);
  ASSERT_TRUE(program->offer(light())->failed());
  program->navigator.pop();
  ASSERT_TRUE(lamp.isAwaitingFirmware());

  for (const bool isRestarted : {false, true}) {
    if (isRestarted) {
      kill();
      start();
      world.clock.advance(5s);
    }
    publishBetter();
    EXPECT_TRUE(light()->isHalfUpdated()) << "its card says why it is offline";
    ASSERT_TRUE(light()->updateModel());
    EXPECT_EQ(light()->updateModel()->firmware.version, newest.version);
  }
  program->offer(light())->act();
  world.clock.advance(2min);
  EXPECT_TRUE(isSaved());
  EXPECT_FALSE(light()->isHalfUpdated());
}

TEST_F(OneLight, WithoutPowerIsOfferedNothingAndSaysSoAtOnce) {
  world.clock.advance(30s);
  publishBetter();
  FirmwareUpdateScreen* const page = program->offer(light());
  ASSERT_TRUE(page);
  lamp.unplug();
  world.clock.advance(1s);
  EXPECT_FALSE(light()->updateModel()) << "its card must not ask for a tap";
  page->act();
  world.clock.advance(1s);
  EXPECT_TRUE(page->failed());
  EXPECT_THAT(page->message().toStdString(), testing::HasSubstr("connect"));
  program->navigator.pop();

  lamp.plugIn();
  world.clock.advance(30s);
  EXPECT_TRUE(light()->updateModel());
}

TEST_F(OneLight, IsFreeAndUntouchedWhenSomebodyLeavesDuringTheDownload) {
  world.clock.advance(30s);
  const int version = newest.version;
  publishBetter();
  // The download gets no answer, which keeps the update in the phase that can still be left.
  world.isVendorSilent = true;
  const auto tap = [this] {
    FirmwareUpdateScreen* const page = program->offer(light());
    page->act();
    world.clock.advance(10s);
    return page;
  };
  for (const bool byItself : {false, true}) {
    FirmwareUpdateScreen* const page = tap();
    ASSERT_TRUE(page->updating() && page->canLeave());
    // A page that stands below may close all above it.
    EXPECT_TRUE(byItself || page->leave());
    program->navigator.pop();
    // No simulated time passes here: closing the page must release the light at once.
    world.clock.advance(0s);
    ASSERT_FALSE(light()->activeFirmwareUpdate());
  }

  world.isVendorSilent = false;
  world.clock.advance(5min);
  EXPECT_EQ(lamp.firmware().version, version) << "nobody wants it any more";
  EXPECT_TRUE(light()->isAuthorized());

  FirmwareUpdateScreen* const page = tap();
  ASSERT_TRUE(page->updating());
  EXPECT_FALSE(page->canLeave()) << "now the light depends on it";
  EXPECT_FALSE(page->leave());
  world.clock.advance(2min);
  EXPECT_TRUE(isSaved());
}

TEST_F(OneLight, ThatBrokeOffASwitchIsOfferedTheRestOfIt) {
  world.clock.advance(30s);
  FirmwareUpdateTarget matter = FirmwareUpdateTarget::forLight(
      {.version = 10'000, .model = "LS05", .type = FirmwareType::Matter, .url = "10000"},
      *light()->deviceInfo());
  // The target is passed in directly, since the package given to offerNewest() is a Zigbee one and
  // this is a switch to Matter.
  spawn(program->updates.openFirmwareUpdatePage(light(), matter), "[Test]");
  lamp.firmwareFaults().losesLinkAfterPacket = kPackets - 5;
  program->container.find<FirmwareUpdateScreen>(light()->deviceId())->act();
  world.clock.advance(2min);
  lamp.firmwareFaults() = {};
  program->navigator.pop();
  world.clock.advance(1s);

  FirmwareUpdateScreen* const page = program->offer(light());
  ASSERT_TRUE(page) << "from its card, without a new start";
  page->act();
  world.clock.advance(2min);
  EXPECT_TRUE(page->succeeded()) << qPrintable(page->message());
  program->navigator.pop();
  world.clock.advance(1s);
  EXPECT_TRUE(program->devices.devices().isEmpty()) << "it has to be found anew";
}

// Seeds 1 to 8, as the end of Range is exclusive; 8 times 125 updates make the thousand.
INSTANTIATE_TEST_SUITE_P(AThousand, BrokenUpdates, testing::Range(1, 9));

}  // namespace
