#include "reconnect_scheduler.h"

#include <gtest/gtest.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "lights_at_home.h"

using namespace std::chrono_literals;

namespace {

// In bytes; 0 where the system's library doesn't tell.
size_t memoryInUse() {
#ifdef __GLIBC__
  return mallinfo2().uordblks;
#else
  return 0;
#endif
}

TEST(ReconnectScheduler, ALightComesBackByItself) {
  LightsAtHome home;
  SimulatedLight& lamp = home.plugin->light(0);
  const auto light = home.know(lamp);
  home.clock.advance(1min);
  EXPECT_FALSE(lamp.isConnected()) << "the first picture comes first";
  home.reconnects.onFirstFrameDisplayed();
  home.clock.advance(3s);
  EXPECT_TRUE(home.status.isDeviceReady(*light));

  for (const auto away : {10s, 1800s}) {
    lamp.unplug();
    home.clock.advance(away);
    EXPECT_EQ(light->linkPhase() == BleLinkPhase::Connected, false);
    lamp.plugIn();
    home.clock.advance(10s);
    EXPECT_TRUE(home.status.isDeviceReady(*light)) << "away for " << away / 1s << " s";
  }
}

TEST(ReconnectScheduler, ALightWithoutPowerIsOfflineBetweenTwoAttempts) {
  LightsAtHome home;
  home.plugin->light(0).unplug();
  const auto light = home.know(home.plugin->light(0));
  home.reconnects.onFirstFrameDisplayed();
  QList<DeviceAvailability> seen;
  for (auto time = 0s; time < 60s; time += 1s) {
    home.clock.advance(1s);
    const DeviceAvailability now = home.status.presenceOf(*light).availability;
    if (seen.isEmpty() || seen.last() != now) seen << now;
  }
  using enum DeviceAvailability;
  EXPECT_EQ(seen, QList({Connecting, Offline, Connecting}));
}

TEST(ReconnectScheduler, RestsWhileOthersNeedTheRadio) {
  LightsAtHome home;
  const auto light = home.know(home.plugin->light(0));
  home.reconnects.onFirstFrameDisplayed();

  home.plugin->setAvailability(BleAvailability::PoweredOff);
  home.clock.advance(10s);
  EXPECT_EQ(light->diagnosticTrailText(), "") << "Bluetooth is off";
  std::optional<ReconnectPause> first = home.reconnects.pause();
  std::optional<ReconnectPause> second = home.reconnects.pause();
  home.plugin->setAvailability(BleAvailability::PoweredOn);
  first.reset();
  home.clock.advance(10s);
  EXPECT_EQ(light->diagnosticTrailText(), "") << "one still holds it";
  home.reconnects.setVisible(false);
  second.reset();
  home.clock.advance(10s);
  EXPECT_EQ(light->diagnosticTrailText(), "") << "nobody is looking";
  home.reconnects.setVisible(true);
  home.clock.advance(100ms);
  ASSERT_EQ(light->linkPhase(), BleLinkPhase::Connecting);

  const ReconnectPause third = home.reconnects.pause();
  EXPECT_FALSE(third.quiet.isFinished());
  home.clock.advance(10s);
  EXPECT_TRUE(third.quiet.isFinished());
  EXPECT_TRUE(light->isAuthorized()) << "what has begun may end";
}

TEST(ReconnectScheduler, ARemovedLightIsLeftAlone) {
  LightsAtHome home;
  home.plugin->light(0).unplug();
  const auto light = home.know(home.plugin->light(0));
  home.reconnects.onFirstFrameDisplayed();
  home.clock.advance(1s);
  home.devices.removeDevice(light);
  home.plugin->light(0).plugIn();
  home.clock.advance(2min);
  EXPECT_FALSE(home.plugin->light(0).isConnected());
  EXPECT_EQ(home.clock.pending(), 0) << "nobody ticks for nothing";
}

// A large house, some of its lights behind a switched-off wall switch.
TEST(ReconnectScheduler, SilentLightsCostTheOthersNothing) {
  QList<LightModel> roster;
  for (int i = 0; i < 50; ++i) {
    LightModel model = simulatedRoster()[1];
    model.address = QStringLiteral("C4:5D:83:10:00:%1").arg(i, 2, 16, QLatin1Char('0')).toUpper();
    roster << model;
  }
  LightsAtHome home(roster);
  DeviceList lights;
  for (const auto& lamp : home.plugin->lights()) lights << home.know(*lamp);
  for (int i = 0; i < 20; ++i) home.plugin->light(i).unplug();
  home.reconnects.onFirstFrameDisplayed();
  home.clock.advance(10s);
  for (int i = 20; i < 50; ++i) EXPECT_TRUE(lights[i]->isAuthorized()) << i;

  home.clock.advance(5min);
  const int timers = home.clock.pending();
  const size_t memory = memoryInUse();
  for (int minute = 0; minute < 55; ++minute) {
    SimulatedLight& flickering = home.plugin->light(20 + minute % 30);
    flickering.unplug();
    flickering.plugIn();
    home.clock.advance(1min);
    EXPECT_TRUE(lights[20 + minute % 30]->isAuthorized()) << "after minute " << minute;
  }
  EXPECT_LT(home.clock.pending(), timers + 50);
  EXPECT_LT(double(memoryInUse()) - double(memory), 200'000.0) << "bytes";
}

}  // namespace
