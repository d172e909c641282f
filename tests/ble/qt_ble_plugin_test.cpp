/*
 * Runs the real Qt plugin, and in one test the whole stack above it, against the fake Bluetooth
 * service on a private bus. Main starts that bus before any test, and each test gets a new fake
 * service, plugin and adapter. The service answers from another thread, in real time, so results
 * are awaited by running the event loop until a condition holds or a limit passes. Whatever a test
 * wants from the light goes through letLight, which runs on the service's thread.
 */
#include "qt_ble_plugin.h"

#include <gmock/gmock.h>

#include <QCoreApplication>
#include <QElapsedTimer>

#include "fake_bluez.h"
#include "reconnect_scheduler.h"
#include "temporary_database.h"
#include "windows_ble_adapter.h"

// The road to a real light, up to the door of the system's Bluetooth service.

using namespace std::chrono_literals;

namespace {

// Set by main before the tests run, as the fixture needs its address.
PrivateSystemBus* bus = nullptr;

class QtBlePluginTest : public testing::Test {
 protected:
  // Lets the event loop run until something is true.
  static bool becomes(const std::function<bool()>& isTrue, std::chrono::milliseconds limit = 10s) {
    QElapsedTimer time;
    time.start();
    while (!isTrue() && time.elapsed() < limit.count()) {
      QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 10);
    }
    // Asked once more, so that something which came true in the last round before the limit still
    // counts.
    return isTrue();
  }

  // Turns the end of a task into text that can be compared: "done", the message of its error, or
  // "still waits" when the limit has passed.
  static std::string outcomeOf(QFuture<void> work) {
    if (!becomes([&work] { return work.isFinished(); })) return "still waits";
    try {
      // The task has finished, so this does not wait. It is called because it throws the error
      // that the task has kept.
      work.waitForFinished();
      return "done";
    } catch (const std::exception& error) {
      return error.what();
    }
  }

  // Comes first, so that the service is on the bus before the plugin looks for it and leaves after
  // the plugin has gone.
  FakeBluez bluez{bus->address()};
  SystemClock clock;
  BleAdapterFactory adapters{std::make_shared<QtBlePlugin>(clock), clock};
  std::shared_ptr<BleAdapter> adapter = adapters.create();
};

TEST_F(QtBlePluginTest, ALightIsFoundConnectedAndTalksBack) {
  auto state = adapter->bluetoothState();
  ASSERT_TRUE(becomes([&state] { return state.isFinished(); }));
  EXPECT_EQ(state.result(), AdapterBluetoothState::On);

  std::optional<AdapterScanResult> found;
  const auto scan =
      adapter->startScan().listen([&found](const AdapterScanResult& result) { found = result; });
  ASSERT_TRUE(becomes([&found] { return found.has_value(); }));
  EXPECT_EQ(found->name, "vantrel (1A2B)");
  // The service sends this id in lower case and the plugin reports it in upper case. The expected
  // data is a single byte with the value 2, which the fake fills from the model's icon.
  EXPECT_EQ(found->serviceData.value("0000DDCC-0000-1000-8000-00805F9B34FB"), QByteArray(1, 2));
  EXPECT_EQ(outcomeOf(adapter->stopScan()), "done");

  QList<AdapterConnectionState> states;
  const auto link = adapter->connectToDevice(found->id, 8s)
                        .listen([&states](const AdapterConnectionStateUpdate& update) {
                          states.append(update.state);
                        });
  ASSERT_TRUE(becomes([&states] { return states.contains(AdapterConnectionState::Connected); }));

  auto services = adapter->discoverServices(found->id);
  ASSERT_TRUE(becomes([&services] { return services.isFinished(); }));
  ASSERT_EQ(services.result().size(), 1);
  EXPECT_EQ(services.result().first().uuid, light_gatt::kService);
  EXPECT_EQ(services.result().first().characteristics.size(), 2);

  auto mtu = adapter->getMtu(found->id);
  ASSERT_TRUE(becomes([&mtu] { return mtu.isFinished(); }));
  // The size that the fake gives with its notifying characteristic.
  EXPECT_EQ(mtu.result(), 247);

  QByteArray heard;
  const auto values =
      adapter->subscribeToCharacteristic({found->id, light_gatt::kService, light_gatt::kNotify})
          .listen([&heard](const QByteArray& value) { heard = value; });
  const AdapterQualifiedCharacteristic commands{found->id, light_gatt::kService,
                                                light_gatt::kWrite};
  EXPECT_EQ(outcomeOf(adapter->writeWithResponse(commands, "\1")), "done");
  const QByteArray challenge = LightFrame{0x0001, QByteArray(8, 1)}.seal();
  EXPECT_EQ(outcomeOf(adapter->writeWithoutResponse(commands, challenge)), "done");
  // The reply comes as a notification, and the fake passes those on only after StartNotify, so
  // this also proves that the subscription reached the service.
  EXPECT_TRUE(becomes([&heard] { return heard.size() == 13; })) << heard.toHex().toStdString();

  bluez.letLight([](SimulatedLight& light) { light.unplug(); });
  EXPECT_TRUE(becomes([&states] { return states.contains(AdapterConnectionState::Disconnected); }));
  // The whole link, with its services, subscription and writes, must be reported as connected just
  // once.
  EXPECT_EQ(states.count(AdapterConnectionState::Connected), 1);
}

TEST_F(QtBlePluginTest, TheSwitchInTheSystemsSettingsIsHeard) {
  std::optional<AdapterBluetoothState> state;
  const auto states = adapter->adapterStateStream().listen(
      [&state](const AdapterBluetoothState& news) { state = news; });
  // Nothing has been switched yet: a new listener is first told the present state.
  EXPECT_TRUE(becomes([&state] { return state == AdapterBluetoothState::On; }));
  bluez.setPowered(false);
  EXPECT_TRUE(becomes([&state] { return state == AdapterBluetoothState::Off; }));
  bluez.setPowered(true);
  EXPECT_TRUE(becomes([&state] { return state == AdapterBluetoothState::On; }));
}

TEST_F(QtBlePluginTest, ALightThatRefusesTheUnpairedIsPairedUnlessItHasKeys) {
  bluez.letLight([](SimulatedLight& light) { light.faults.refusesUnpaired = true; });
  const QString id = simulatedRoster()[0].address;
  bool connected = false;
  const auto link =
      adapter->connectToDevice(id, 8s).listen([&](const AdapterConnectionStateUpdate& update) {
        connected = update.state == AdapterConnectionState::Connected;
      });
  ASSERT_TRUE(becomes([&connected] { return connected; }));
  // The round with keys has to come first. It must leave the light unpaired, whereas after the
  // other round the light would be paired and take the write in any case.
  for (const bool hasKeys : {true, false}) {
    bluez.setKeys(hasKeys);
    auto services = adapter->discoverServices(id);
    ASSERT_TRUE(becomes([&services] { return services.isFinished(); }));
    const std::string outcome =
        outcomeOf(adapter->writeWithResponse({id, {}, light_gatt::kWrite}, "\1"));
    EXPECT_THAT(outcome, testing::HasSubstr(hasKeys ? "keyboard" : "done"));
    // The check itself runs on the service's thread, while this one waits.
    bluez.letLight([=](SimulatedLight& light) { EXPECT_EQ(light.isPaired(), !hasKeys); });
  }
}

TEST_F(QtBlePluginTest, AKnownLightConnectsTakesColorsAndComesBackByItself) {
  LightServices services{clock, &adapters};
  TemporaryDatabase database;
  DeviceStatusService status{clock};
  DeviceManager devices{*database, services, status};
  ReconnectScheduler reconnects{devices, status, services};
  const auto light = BleDevice::create(2, simulatedRoster()[0].address, "Shelf strip", services);
  devices.addDevice(light);
  // Reconnecting begins only after this call, so without it the light would stay offline.
  reconnects.onFirstFrameDisplayed();
  ASSERT_TRUE(becomes([&light] { return light->isAuthorized(); }));

  light->setColors(QList{PickedColor::create({0.2, 0.3}, {0, 0}, Qt::blue)});
  EXPECT_TRUE(becomes([this] {
    QByteArray shown;
    bluez.letLight([&shown](SimulatedLight& lamp) { shown = lamp.glow().colors.toHex(); });
    // The point (0.2, 0.3) travels as two 16 bit numbers: 0.2 × 65535 = 13107 is 3333, and 0.3 ×
    // 65535 = 19660.5, rounded to 19661, is 4ccd. The one picked color fills all five points.
    return shown == QByteArray("33334ccd").repeated(5);
  }));

  bluez.letLight([](SimulatedLight& lamp) { lamp.unplug(); });
  EXPECT_TRUE(becomes([&light] { return !light->isAuthorized(); }));
  bluez.letLight([](SimulatedLight& lamp) { lamp.plugIn(); });
  // A longer limit than usual, as the light has to be noticed, connected and authorized again.
  EXPECT_TRUE(becomes([&light] { return light->isAuthorized(); }, 30s));

  int ended = 0;
  // Counted through the signal, because the light could be back before a look at isAuthorized
  // catches the gap. It is connected before the restart so that the loss cannot be missed.
  QObject::connect(light.get(), &BleDevice::wentOffline, [&ended] { ++ended; });
  bluez.restart();
  EXPECT_TRUE(becomes([&ended] { return ended > 0; }, 5s)) << "the service took the link with it";
  EXPECT_TRUE(becomes([&light] { return light->isAuthorized(); }, 30s));
  // Who still waits for something lets go of the light.
  for (int i = 0; i < 100 && clock.giveUp(); ++i) QCoreApplication::sendPostedEvents();
}

}  // namespace

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  QCoreApplication application(argc, argv);
  // Made after the application and before any test, since the first use of Bluetooth settles which
  // bus is taken. At the end the daemon goes before the application does.
  PrivateSystemBus ownBus;
  bus = &ownBus;
  return RUN_ALL_TESTS();
}
