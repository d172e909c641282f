/*
 * Drives the adapter from above through its streams and futures, and checks from below which calls
 * reach the recording plugin and what becomes of the simulated lights. The clock, the plugin and
 * the adapter are shared by the helpers, and time passes only when a test advances the clock. A
 * test therefore starts some work, advances far enough for it, and then compares what was heard
 * with the list of calls. The lengths of these steps matter, since many of them aim at a moment
 * within a search or a connection attempt.
 */
#include "windows_ble_adapter.h"

#include <gmock/gmock.h>

#include "enum_names.h"
#include "recording_plugin.h"

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

class WindowsBleAdapterTest : public testing::Test {
 protected:
  ~WindowsBleAdapterTest() override {
    adapter.reset();
    clock.advance(5min);  // Whatever still waits ends while its clock exists.
  }

  // Listens to a link and returns the list of what is heard, which goes on growing after the
  // return. "end" is added when the stream closes.
  QStringList* follow(const QString& id, Clock::Milliseconds limit = 8s) {
    auto* heard = &heard_.emplace_back();
    subscriptions_.push_back(adapter->connectToDevice(id, limit).listen(
        {.value =
             [heard](const AdapterConnectionStateUpdate& update) {
               // Drops what stands before the first dot of the name and appends the error text
               // without a space, as in "disconnectedConnection lost".
               heard->append(enumText(update.state).section('.', 1) + update.errorText);
             },
         .end = [heard] { heard->append("end"); }}));
    return heard;
  }

  void connectTo(SimulatedLight& light) {
    follow(light.address());
    // Longer than the five seconds a light is listened for. The calls made on the way are then
    // cleared, so a test lists only its own.
    clock.advance(6s);
    ASSERT_TRUE(light.isConnected());
    plugin->calls.clear();
  }

  QString outcomeOf(const QFuture<void>& work, Clock::Milliseconds time = 1s) {
    clock.advance(time);
    // Waiting here would block for good, as nobody else advances the clock.
    if (!work.isFinished()) return "still waits";
    try {
      // Throws what the future failed with. The copy is needed because waitForFinished() is not
      // const.
      QFuture<void>(work).waitForFinished();
      return "done";
    } catch (const std::exception& error) {
      return error.what();
    }
  }

  static AdapterQualifiedCharacteristic commandsOf(const SimulatedLight& light) {
    return {light.address(), light_gatt::kService, light_gatt::kWrite};
  }
  static AdapterQualifiedCharacteristic valuesOf(const SimulatedLight& light) {
    return {light.address(), light_gatt::kService, light_gatt::kNotify};
  }

  // The order matters: the adapter needs the plugin and both need the clock, and the two lights
  // belong to the plugin.
  SteppedClock clock;
  std::shared_ptr<RecordingPlugin> plugin = std::make_shared<RecordingPlugin>(clock);
  std::shared_ptr<WindowsBleAdapter> adapter = WindowsBleAdapter::create(plugin, clock);
  SimulatedLight& strip = plugin->light(0);
  SimulatedLight& bulb = plugin->light(1);

 private:
  // A list, because listeners and tests hold on to its elements while more are added. It is
  // declared before the subscriptions so that it is destroyed after them.
  std::list<QStringList> heard_;
  std::vector<Subscription> subscriptions_;
};

TEST(BleDeviceId, HasOneKeyInAllItsSpellings) {
  for (const char* id : {"aa-bb-cc-dd-ee-ff", "AA:BB:CC:DD:EE:FF", " aabbccddeeff "}) {
    EXPECT_EQ(bleDeviceKey(id), "aa:bb:cc:dd:ee:ff") << id;
  }
  // What is not an address stays as it is, capitals and hyphen included.
  EXPECT_EQ(normalizeBleDeviceId("Lamp-12345"), "Lamp-12345");
}

TEST(TimeoutFailureText, KnowsTheWordsOfDifferentSystems) {
  for (const char* text : {"Connection timed out", "time out", "GATT_CONN_TIMEOUT",
                           "connection status: 8", "disconnected with status 8"}) {
    EXPECT_TRUE(isTimeoutFailureText(text)) << text;
  }
  // The status must be exactly 8, so 80 does not count although it begins with the same digit.
  for (const char* text : {"", "connection status 80", "outtimed"}) {
    EXPECT_FALSE(isTimeoutFailureText(text)) << text;
  }
}

TEST_F(WindowsBleAdapterTest, AScanFindsWhatAdvertises) {
  bulb.unplug();
  std::map<QString, AdapterScanResult> found;
  const auto scan = adapter->startScan().listen(
      [&found](const AdapterScanResult& result) { found[result.id] = result; });
  clock.advance(1s);
  ASSERT_EQ(found.size(), simulatedRoster().size() - 1);
  const AdapterScanResult& result = found[strip.address()];
  EXPECT_EQ(result.name, "vantrel (1A2B)") << "a shorter name does not replace a longer one";
  EXPECT_EQ(result.advName, "Shelf strip") << "but it can be seen";
  EXPECT_EQ(result.rssi, -48);
  // QByteArray(1, 2) is a single byte with the value 2.
  EXPECT_EQ(result.serviceData.value("0000DDCC-0000-1000-8000-00805F9B34FB"), QByteArray(1, 2));
}

TEST_F(WindowsBleAdapterTest, OnlyTheLastOfSeveralScansStarts) {
  adapter->startScan();
  adapter->startScan();
  adapter->startScan();
  EXPECT_TRUE(adapter->isScanning());
  clock.advance(1s);
  // Three requests in a row reach the system as two starts, with no stop between them.
  EXPECT_THAT(plugin->calls, ElementsAre("startScan", "startScan"));
  plugin->calls.clear();
  adapter->startScan();
  // Asked for before the clock has moved since the scan was requested. The stop must still be the
  // last call, or the system would go on scanning.
  EXPECT_EQ(outcomeOf(adapter->stopScan()), "done");
  EXPECT_FALSE(adapter->isScanning());
  EXPECT_EQ(plugin->calls.last(), "stopScan");
}

TEST_F(WindowsBleAdapterTest, AScanThatCannotStartSaysSo) {
  plugin->refusesScans = true;
  QString problem;
  const auto scan = adapter->startScan().listen(
      {.error = [&problem](const std::exception_ptr& error) { problem = describe(error); }});
  clock.advance(1s);
  EXPECT_EQ(problem,
            "AdapterException: Failed to start scan: busy Try later [type: "
            "AdapterErrorType.scanFailed]");
  EXPECT_FALSE(adapter->isScanning());
}

TEST_F(WindowsBleAdapterTest, ALinkIsFollowedByAllWhoAskForIt) {
  const QStringList& first = *follow(strip.address());
  clock.advance(1s);
  EXPECT_THAT(first, ElementsAre("connecting", "connected"));
  // The same address in another spelling must lead to the same link. Whoever comes late hears the
  // present state, not the way to it.
  const QStringList& second = *follow(strip.address().toLower().replace(':', '-'));
  clock.advance(1s);
  EXPECT_THAT(second, ElementsAre("connected"));
  // The filter would find a "disconnect" as well, so one match also means that nothing was
  // disconnected.
  EXPECT_EQ(plugin->calls.filter("connect").size(), 1);

  strip.unplug();
  clock.advance(1s);
  EXPECT_THAT(first, ElementsAre("connecting", "connected", "disconnectedConnection lost", "end"));
  EXPECT_THAT(second, ElementsAre("connected", "disconnectedConnection lost", "end"));
  EXPECT_FALSE(adapter->isConnected(strip.address()));
}

TEST_F(WindowsBleAdapterTest, ALightIsHeardBeforeItIsConnected) {
  follow(strip.address());
  clock.advance(1s);
  // The scan ends before the connection begins. The 8 s asked for reach the system as 15000 ms,
  // while the 20 s below are passed on unchanged.
  EXPECT_THAT(plugin->calls, ElementsAre("startScan", "stopScan", "connect 15000"));

  const auto scan = adapter->startScan();
  clock.advance(1s);
  plugin->calls.clear();
  follow(bulb.address(), 20s);
  clock.advance(1s);
  EXPECT_THAT(plugin->calls, ElementsAre("connect 20000")) << "the application's scan has heard it";
}

TEST_F(WindowsBleAdapterTest, ASilentLightIsTriedTwice) {
  strip.unplug();
  bulb.unplug();
  const QStringList& heard = *follow(strip.address());
  follow(bulb.address());
  // Just short of the five seconds after which an unheard light is tried all the same.
  clock.advance(4900ms);
  EXPECT_THAT(plugin->calls, ElementsAre("startScan")) << "one scan for both";
  clock.advance(100ms);
  EXPECT_EQ(plugin->calls.count("connect 15000"), 2);
  // Now at 40 s, with the second try still open. It has to be over at 50 s, after two connects for
  // each of the two lights.
  clock.advance(35s);
  EXPECT_THAT(heard, ElementsAre("connecting"));
  clock.advance(10s);
  EXPECT_THAT(heard, ElementsAre("connecting", "disconnectedConnection timed out", "end"));
  EXPECT_EQ(plugin->calls.count("connect 15000"), 4);
  EXPECT_EQ(plugin->calls.count("startScan"), plugin->calls.count("stopScan"));
}

TEST_F(WindowsBleAdapterTest, ALightThatComesBackDuringTheSecondTryIsConnected) {
  strip.unplug();
  const QStringList& heard = *follow(strip.address());
  // Five seconds of listening and a first connect of 15 s are over by then, so the light returns
  // in the second try.
  clock.advance(22s);
  strip.plugIn();
  clock.advance(2s);
  EXPECT_THAT(heard, ElementsAre("connecting", "connected"));
}

TEST_F(WindowsBleAdapterTest, WhoDisconnectsEndsAConnectionInTheMaking) {
  strip.unplug();
  const QStringList& heard = *follow(strip.address());
  clock.advance(1s);
  // One second in, the light is still being listened for and no connect has been made.
  EXPECT_EQ(outcomeOf(adapter->disconnectDevice(strip.address())), "done");
  EXPECT_THAT(heard, ElementsAre("connecting", "disconnected", "end"));
  strip.plugIn();
  // Longer than both tries together, so an attempt that had survived would show itself.
  clock.advance(1min);
  EXPECT_FALSE(strip.isConnected()) << "nothing revives the link";
  // The space keeps "disconnect" out of the count.
  EXPECT_EQ(plugin->calls.filter("connect ").size(), 0);
}

TEST_F(WindowsBleAdapterTest, ValuesArriveFromTheCharacteristicAskedFor) {
  connectTo(strip);
  QList<QByteArray> heard;
  const auto values =
      adapter->subscribeToCharacteristic(valuesOf(strip)).listen([&heard](const QByteArray& value) {
        heard.append(value);
      });
  // The subscription must be in place before the light speaks, or the value would have no way to
  // the listener.
  EXPECT_EQ(outcomeOf(adapter->awaitPendingSubscriptions(strip.address())), "done");
  strip.say("hello");
  clock.advance(1s);
  EXPECT_THAT(heard, ElementsAre("hello"));
}

TEST_F(WindowsBleAdapterTest, AWriteFailsWithTheSubscriptionBeforeIt) {
  connectTo(strip);
  plugin->refusesSubscriptions = true;
  adapter->subscribeToCharacteristic(valuesOf(strip));
  // The write is asked for while the subscription is still under way. It waits for it and fails
  // with its error, and the list of calls shows that the bytes were not sent.
  EXPECT_THAT(outcomeOf(adapter->writeWithResponse(commandsOf(strip), "x")).toStdString(),
              testing::HasSubstr("Subscribe call failed: busy"));
  EXPECT_THAT(plugin->calls, ElementsAre("subscribe"));

  plugin->refusesSubscriptions = false;
  // An earlier failure is not held against the next subscription, nor against the write after it.
  adapter->subscribeToCharacteristic(valuesOf(strip));
  EXPECT_EQ(outcomeOf(adapter->writeWithResponse(commandsOf(strip), "x")), "done");
}

TEST_F(WindowsBleAdapterTest, ALightThatWantsToBePairedIsPairedOnce) {
  connectTo(strip);
  strip.faults.refusesUnpaired = true;
  EXPECT_THAT(outcomeOf(adapter->writeWithResponse(commandsOf(strip), "\1\2")).toStdString(),
              testing::HasSubstr("Write with response failed"));
  EXPECT_EQ(outcomeOf(adapter->writeWithResponse(commandsOf(strip), "\1")), "done");
  // The refusal of 01 02 goes straight back to the caller. The refusal of 01 leads to one pairing
  // and a second write of the same bytes.
  EXPECT_THAT(plugin->calls, ElementsAre("write 0102", "write 01", "pair", "write 01"));
}

TEST_F(WindowsBleAdapterTest, AKeyboardIsNeverPaired) {
  connectTo(strip);
  strip.faults.refusesUnpaired = true;
  // Must be set before the services are asked for, because the plugin reads it at that call. The
  // adapter learns of the keys from the answer.
  plugin->hasKeys = true;
  const QFuture<QList<AdapterService>> services = adapter->discoverServices(strip.address());
  clock.advance(1s);
  ASSERT_TRUE(services.isFinished());
  EXPECT_THAT(outcomeOf(adapter->writeWithResponse(commandsOf(strip), "\1")).toStdString(),
              testing::HasSubstr("keyboard"));
  EXPECT_THAT(plugin->calls, ElementsAre("write 01"));
}

// Whoever takes part in it: a keyboard's friend could type.
TEST_F(WindowsBleAdapterTest, APairingOutlastsItsConnectionOnlyWithALight) {
  // An unpaired light refuses this, which makes the adapter pair with it and write again.
  const auto ask = [this] { return adapter->writeWithResponse(commandsOf(strip), "\1"); };
  const struct {
    const char* what;
    std::function<void()> meet;
    // Whether the light is still paired after the disconnect that ends each case.
    bool staysPaired = false;
  } cases[] = {
      {"a light that has proved itself",
       [&] {
         EXPECT_EQ(outcomeOf(ask()), "done");
         adapter->keepPairing(strip.address());
       },
       true},
      {"a friend from before",
       [&] {
         // Paired before the adapter came, so the write succeeds at once and the pairing is not
         // the adapter's to undo.
         strip.setPaired(true);
         EXPECT_EQ(outcomeOf(ask()), "done");
       },
       true},
      {"it proves nothing", [&] { EXPECT_EQ(outcomeOf(ask()), "done"); }},
      {"it refuses once more",
       [&] {
         // The pairing itself succeeds but the repeated write is refused too, so the light is
         // paired at this point and must not stay so.
         plugin->refusesTrust = true;
         EXPECT_NE(outcomeOf(ask()), "done");
         EXPECT_TRUE(strip.isPaired());
       }},
      {"it leaves by itself",
       [&] {
         EXPECT_EQ(outcomeOf(ask()), "done");
         // The link breaks without the adapter's doing; the pairing must be undone all the same.
         strip.unplug();
         strip.plugIn();
       }},
      {"nobody waits for the end of the pairing",
       [&] {
         // Steps by single milliseconds up to the request to pair, so that the disconnect falls in
         // the middle of it.
         const QFuture<void> asked = ask();
         while (!plugin->calls.contains("pair")) clock.advance(1ms);
         adapter->disconnectDevice(strip.address());
         strip.setPaired(true);  // The system has gone on all the same.
         EXPECT_NE(outcomeOf(asked), "done");
       }},
  };
  strip.faults.refusesUnpaired = true;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    // All cases share one adapter and one light, so what the case before left behind is reset
    // before connecting.
    strip.setPaired(false);
    plugin->refusesTrust = false;
    connectTo(strip);
    c.meet();
    EXPECT_EQ(outcomeOf(adapter->disconnectDevice(strip.address())), "done");
    EXPECT_EQ(strip.isPaired(), c.staysPaired);
  }
}

TEST_F(WindowsBleAdapterTest, AnUnsupportedWriteIsTriedTheOtherWay) {
  connectTo(strip);
  plugin->unsupportedMode = BleWriteMode::WithoutResponse;
  EXPECT_EQ(outcomeOf(adapter->writeWithoutResponse(commandsOf(strip), "x")), "done");
  // 78 is "x" in hex: the same bytes go out again in the other mode.
  EXPECT_THAT(plugin->calls, ElementsAre("send 78", "write 78"));
}

TEST_F(WindowsBleAdapterTest, TellsWhetherBluetoothIsOn) {
  const QFuture<AdapterBluetoothState> first = adapter->bluetoothState();
  clock.advance(1s);
  EXPECT_EQ(first.result(), AdapterBluetoothState::On);
  QStringList heard;
  // A listener hears the change to off, not the state that was known before.
  const auto states = adapter->adapterStateStream().listen(
      [&heard](AdapterBluetoothState state) { heard.append(enumText(state)); });
  plugin->setAvailability(BleAvailability::PoweredOff);
  clock.advance(1s);
  EXPECT_THAT(heard, ElementsAre("AdapterBluetoothState.off"));
}

TEST_F(WindowsBleAdapterTest, ASystemThatWasBusyIsAskedAgain) {
  plugin->isBusy = true;
  // An adapter of its own, made while the system is already busy.
  const auto busy = WindowsBleAdapter::create(plugin, clock);
  QFuture<AdapterBluetoothState> state = busy->bluetoothState();
  clock.advance(1s);
  // A failed question counts as unknown and is not remembered, so the next one reaches the system
  // again.
  EXPECT_EQ(state.result(), AdapterBluetoothState::Unknown);
  plugin->isBusy = false;
  state = busy->bluetoothState();
  clock.advance(1s);
  EXPECT_EQ(state.result(), AdapterBluetoothState::On);
}

TEST_F(WindowsBleAdapterTest, AnHourOfSilentLightsLeavesNothingBehind) {
  clock.advance(1s);
  const int before = clock.pending();
  strip.unplug();
  // Each round outlasts both tries, so one link is given up before the next is asked for. Anything
  // left over would add up sixty times.
  for (int i = 0; i < 60; ++i) {
    follow(strip.address());
    clock.advance(1min);
  }
  EXPECT_EQ(clock.pending(), before);
}

}  // namespace
