#include <gtest/gtest.h>

#include <QRandomGenerator>

#include "mortal_program.h"

// Whatever breaks an update, the button that is offered then brings the light its firmware.

using namespace std::chrono_literals;

namespace {

constexpr qsizetype kImageSize = 10'000;
constexpr int kPackets = 42;

// A world for one light, in which the user knows nothing but the button.
class BrokenUpdates : public testing::TestWithParam<int> {
 protected:
  BrokenUpdates() { start(); }

  // Never destroyed, nor is a killed program: both hold what somebody still waits for.
  static World& newWorld() {
    static std::vector<std::unique_ptr<World>> worlds;
    return *worlds.emplace_back(std::make_unique<World>());
  }

  void start() {
    static std::vector<std::unique_ptr<MortalProgram>> programs;
    program = programs.emplace_back(std::make_unique<MortalProgram>(world)).get();
    program->offerNewest(newest);
    program->reconnects.onFirstFrameDisplayed();
  }
  void kill() {
    program->life.end();
    world.lights.disconnectDevice(lamp.address(), 1s);
  }

  std::shared_ptr<BleDevice> light() const { return program->devices.devices().first(); }
  bool isSaved() const {
    return lamp.firmware().version == newest.version && light()->isAuthorized() &&
           !light()->updateModel();
  }

  void breakOnce();
  int tapUntilSaved();

  World& world = newWorld();
  SimulatedLight& lamp = world.lights.light(0);
  MortalProgram* program = nullptr;
  FirmwareImage newest{"LS05", FirmwareImage::Zigbee, 260};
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
  faults = {.forgetsHalfAnObject = random.bounded(2) == 0,
            .restartsWithoutAnswer = random.bounded(3) == 0,
            .keepsOldVersion = random.bounded(10) == 0};
  switch (random.bounded(6)) {
    case 0:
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

// How many taps it took; too many when it never was.
int BrokenUpdates::tapUntilSaved() {
  constexpr int kTooMany = 10;
  int taps = 0;
  for (auto waited = 0s; taps < kTooMany && waited < 1h; waited += 5s) {
    FirmwareUpdateScreen* const offer = program->offer(light());
    if (offer && offer->succeeded()) {
      program->navigator.pop();
    } else if (isSaved()) {
      return taps;
    } else if (offer && offer->canAct()) {
      ++taps;
      story += QStringLiteral("; %1: %2").arg(offer->message(), offer->actionText());
      lamp.firmwareFaults().keepsOldVersion = false;
      offer->act();
    }
    world.clock.advance(5s);
  }
  return kTooMany;
}

TEST_P(BrokenUpdates, EndWellByTheOfferedButtonAlone) {
  constexpr int kUpdates = 125;
  std::map<int, int> taps;
  for (int i = 0; i < kUpdates; ++i) {
    world.clock.advance(30s);
    ++newest.version;
    program->offerNewest(newest);
    FirmwareUpdateScreen* const offer = program->offer(light());
    ASSERT_TRUE(offer && offer->canAct()) << i << ' ' << story.toStdString();
    offer->act();
    breakOnce();
    const int needed = tapUntilSaved();
    ++taps[needed];
    ASSERT_LE(needed, 2) << i << ' ' << story.toStdString();
  }
  for (const auto& [count, times] : taps) {
    RecordProperty("taps_" + std::to_string(count), times);
  }
}

INSTANTIATE_TEST_SUITE_P(AThousand, BrokenUpdates, testing::Range(1, 9));

}  // namespace
