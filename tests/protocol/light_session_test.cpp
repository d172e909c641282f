#include "light_session.h"

#include <gtest/gtest.h>

#include "bluetooth_errors.h"
#include "simulated_ble_plugin.h"

using namespace std::chrono_literals;

namespace {

class LightSessionTest : public testing::Test {
 protected:
  // The steps that every road to a light shares.
  QCoro::Task<void> meet() {
    LightSession& session = device->session();
    co_await session.connect();
    co_await session.setupProtocolChannel();
    co_await session.pairRequest();
    co_await session.authenticate();
    session.schedulePostAuthInit();
  }
  QString meetAndWait(Clock::Milliseconds time = 20s) {
    QString failure;
    const auto run = [](LightSessionTest* self, QString* failure) -> QCoro::Task<void> {
      try {
        co_await self->meet();
      } catch (const std::exception& error) {
        *failure = error.what();
      }
    };
    spawn(run(this, &failure), "[Test]");
    clock.advance(time);
    return failure;
  }
  SimulatedLight& lamp() { return plugin->light(0); }

  SteppedClock clock;
  std::shared_ptr<SimulatedBlePlugin> plugin =
      std::make_shared<SimulatedBlePlugin>(clock, Settings());
  BleAdapterFactory adapters{plugin, clock};
  LightServices services{.clock = clock, .adapters = &adapters};
  std::shared_ptr<BleDevice> device = BleDevice::create(1, lamp().address(), "Lamp", services);
};

TEST_F(LightSessionTest, LearnsAllThatTheLightIsAndShows) {
  EXPECT_EQ(meetAndWait(), "");
  EXPECT_TRUE(device->isAuthorized());
  EXPECT_TRUE(device->isLightModeConfirmed());
  ASSERT_TRUE(device->deviceInfo());
  EXPECT_EQ(device->deviceInfo()->modelNumber, QString::fromLatin1(lamp().model().number));
  EXPECT_EQ(device->pickedColors()->size(), 5);
  EXPECT_TRUE(device->capabilities().supports2ByteBrightness());
  EXPECT_EQ(device->capabilities().phoneMicrophoneRhythmSupport(), CapabilitySupport::Supported);
  EXPECT_EQ(device->capabilities().rhythmSegmentCount(), lamp().model().segments);
  EXPECT_FALSE(device->diagnosticTrailText().contains(*device->matterPairingCode()));
}

TEST_F(LightSessionTest, ASliderSendsSeldomAndItsLastValueArrives) {
  meetAndWait();
  int writes = 0;
  QObject::connect(&lamp(), &SimulatedLight::bytesTravelled, [&](bool toTheLight, QByteArray bytes) {
    if (toTheLight && bytes.startsWith(QByteArray::fromHex("ae0002"))) ++writes;
  });
  for (int i = 1; i <= 1000; ++i) {
    device->setBrightness(i / 1250.0);
    if (i % 10 == 0) clock.advance(20ms);
  }
  clock.advance(1s);
  EXPECT_LE(writes, 21);
  EXPECT_NEAR(lamp().glow().brightness, 0.8, 0.001);
}

TEST_F(LightSessionTest, TurnsAwayALightThatCannotProveItself) {
  lamp().faults.wrongProof = true;
  EXPECT_EQ(meetAndWait(), "Authentication rejected by device");
  EXPECT_FALSE(device->isAuthorized());
}

TEST_F(LightSessionTest, ALostLinkEndsEveryWait) {
  lamp().faults.losesLinkAtWrite = 2;  // The challenge.
  EXPECT_NE(meetAndWait(4s), "") << "without waiting for the answer's limit";
  EXPECT_EQ(device->sessionState(), BleDeviceState::Offline);
  EXPECT_TRUE(device->needsReconnect());
}

TEST_F(LightSessionTest, ADisconnectionOverridesAConnectionUnderWay) {
  lamp().unplug();
  QString failure;
  const auto run = [](LightSession& session, QString* failure) -> QCoro::Task<void> {
    try {
      co_await session.connect();
    } catch (const std::exception& error) {
      *failure = error.what();
    }
  };
  spawn(run(device->session(), &failure), "[Test]");
  clock.advance(1s);
  spawn(device->session().disconnect(), "[Test]");
  clock.advance(5s);
  EXPECT_EQ(failure, "Stale connection attempt");
  EXPECT_FALSE(device->needsReconnect());
}

TEST_F(LightSessionTest, TheLightHasTheLastWordOnItsPower) {
  meetAndWait();
  spawn(device->setPower(true), "[Test]");
  clock.advance(1s);
  EXPECT_TRUE(lamp().glow().on);
  lamp().operate({0x0009, QByteArray(1, 0)});
  clock.advance(1s);
  EXPECT_FALSE(device->power());
}

}  // namespace
