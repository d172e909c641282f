/*
 * Throws random advertisements, power cuts and failing radio calls at the Bluetooth code and
 * checks that it recovers. The first test feeds made-up advertisements into a scan and looks at
 * the resulting list. The other two use a radio that sometimes reports failure for calls that took
 * effect, then make it honest, give the lights power and time, and expect all of them ready or
 * added. The randomness comes from the generator that Fuzz passes in, which the radio shares with
 * the test's own steps.
 */
#include "../../tintmill/fuzz.h"
#include "lights_at_home.h"

using namespace std::chrono_literals;

namespace {

// Joins up to three parts, so the text may be empty, blank, very long, or an unfinished version of
// the default name. The count is drawn once, before the loop.
QString randomText(std::mt19937& random) {
  static const QStringList parts{"vantrel (1A2B)", "vantrel (", " ",  "\n", "灯带",
                                 "\u202e",         "<b>",       "%1", "💡",  "",
                                 QString(300, 'x')};
  QString text;
  for (unsigned i = random() % 4; i > 0; --i) text += parts[random() % parts.size()];
  return text;
}

BleAdvertisement randomAdvertisement(std::mt19937& random) {
  static const QStringList uuids{"0000DDCC-0000-1000-8000-00805F9B34FB", "ccdd", "180F", ""};
  // The first two spell one address in different ways, and the third differs from it in the last
  // digit.
  static const QStringList ids{"C4:5D:83:10:1A:2B", "c45d83101a2b", "C4-5D-83-10-1A-2C", "", "{7}"};
  BleAdvertisement heard{.deviceId = ids[random() % ids.size()],
                         .name = randomText(random),
                         .localName = randomText(random)};
  // From -200 to 99, which goes well beyond what a radio reports. One time in four there is no
  // value at all.
  if (random() % 4) heard.rssi = int(random() % 300) - 200;
  if (random() % 4 == 0) heard.pairable = random() % 2;
  for (unsigned i = random() % 3; i > 0; --i) {
    // Up to two entries of zero to two equal bytes. A service drawn twice keeps the later data.
    heard.serviceData[uuids[random() % uuids.size()]] = QByteArray(random() % 3, char(random()));
  }
  return heard;
}

TEST(RadioFuzz, AnythingMayAdvertise) {
  // Drops all messages of Qt while the rounds run. The former handler is put back at the end.
  const auto before = qInstallMessageHandler([](auto, const auto&, const auto&) {});
  Fuzz(20, [](std::mt19937& random) {
    // No lights of its own, so what the scan hears comes from the loop below.
    LightsAtHome home(QList<LightModel>{});
    ScanCandidates candidates(home.services, home.refused);
    const auto scan = home.adapters.create()->startScan().listen(
        [&candidates](const AdapterScanResult& result) { candidates.hear(result); });
    for (int i = 0; i < 200; ++i) {
      emit home.plugin->advertisementReceived(randomAdvertisement(random));
    }
    home.clock.advance(1s);
    EXPECT_FALSE(candidates.list().isEmpty());
    // Above any strength drawn here, so the first candidate passes. From then on none may be
    // stronger than the one before it.
    int nearest = 1000;
    for (const ScanCandidate& candidate : candidates.list()) {
      EXPECT_FALSE(candidate.device->name().trimmed().isEmpty());
      EXPECT_LE(candidate.device->rssi(), nearest);
      nearest = candidate.device->rssi();
    }
  });
  qInstallMessageHandler(before);
}

// A radio on a bad day: some calls fail at once, others only when their time is up.
class MoodyRadio : public SimulatedBlePlugin {
 public:
  MoodyRadio(Clock& clock, std::mt19937& random)
      : SimulatedBlePlugin(clock), clock_(clock), random_(random) {}

  bool isMoody = true;

  QFuture<BleAvailability> availability() override {
    // The argument is evaluated first, so the real call has been made before perhaps() decides
    // what to tell. Calls without a limit of their own use kLimit.
    return perhaps(kLimit, SimulatedBlePlugin::availability());
  }
  QFuture<void> startScan() override { return perhaps(kLimit, SimulatedBlePlugin::startScan()); }
  QFuture<void> stopScan() override { return perhaps(kLimit, SimulatedBlePlugin::stopScan()); }
  QFuture<void> connectDevice(const QString& id, Milliseconds limit) override {
    return perhaps(limit, SimulatedBlePlugin::connectDevice(id, limit));
  }
  QFuture<void> disconnectDevice(const QString& id, Milliseconds limit) override {
    return perhaps(limit, SimulatedBlePlugin::disconnectDevice(id, limit));
  }
  QFuture<QList<BleService>> discoverServices(const QString& id, Milliseconds limit) override {
    return perhaps(limit, SimulatedBlePlugin::discoverServices(id, limit));
  }
  QFuture<void> subscribe(const AdapterQualifiedCharacteristic& target, BleSubscription kind,
                          Milliseconds limit) override {
    return perhaps(limit, SimulatedBlePlugin::subscribe(target, kind, limit));
  }
  QFuture<void> write(const AdapterQualifiedCharacteristic& target, const QByteArray& bytes,
                      BleWriteMode mode, Milliseconds limit) override {
    return perhaps(limit, SimulatedBlePlugin::write(target, bytes, mode, limit));
  }

 private:
  // The call has its effect all the same: the system only tells a different story.
  template <typename T>
  QFuture<T> perhaps(Milliseconds limit, QFuture<T> truth) {
    Deferred<T> lie;
    // Of twelve draws one fails at once, one fails when the limit is over, and ten tell the truth.
    // When not moody it takes the value 12, which leads to the truth without drawing a number.
    switch (isMoody ? random_() % 12 : 12) {
      case 0:
        lie.fail(std::make_exception_ptr(BlePluginError("busy", "Try later")));
        return lie.future();
      case 1:
        // The closure holds its own copy, since the local one is gone by the time the limit is
        // over.
        clock_.schedule(limit, [lie]() mutable {
          lie.fail(std::make_exception_ptr(TimeoutError("Timed out")));
        });
        return lie.future();
      default:
        return truth;
    }
  }

  Clock& clock_;
  std::mt19937& random_;
};

TEST(RadioFuzz, LightsComeBackAfterABadDay) {
  const auto before = qInstallMessageHandler([](auto, const auto&, const auto&) {});
  Fuzz(10, [](std::mt19937& random) {
    LightsAtHome home(
        [&random](Clock& clock) { return std::make_shared<MoodyRadio>(clock, random); });
    // The cast holds because the function given to home makes this very type.
    const auto radio = static_cast<MoodyRadio*>(home.plugin.get());
    DeviceList lights;
    for (const auto& lamp : radio->lights()) lights << home.know(*lamp);
    home.reconnects.onFirstFrameDisplayed();
    for (int i = 0; i < 60; ++i) {
      SimulatedLight& lamp = radio->light(random() % lights.size());
      // Each round switches one light over, so some are cut off in the middle of connecting. Sixty
      // rounds of up to five seconds come to about two and a half minutes.
      lamp.isPluggedIn() ? lamp.unplug() : lamp.plugIn();
      if (random() % 10 == 0) {
        radio->setAvailability(random() % 2 ? BleAvailability::PoweredOn
                                            : BleAvailability::PoweredOff);
      }
      home.clock.advance(std::chrono::milliseconds(random() % 5000));
    }
    radio->isMoody = false;
    radio->setAvailability(BleAvailability::PoweredOn);
    // Lights that already have power are not disturbed, as plugIn() then returns at once.
    for (const auto& lamp : radio->lights()) lamp->plugIn();
    // All lights share these two minutes, whatever state the bad day left them in.
    home.clock.advance(2min);
    for (const auto& light : lights) {
      EXPECT_TRUE(home.status.isDeviceReady(*light)) << light->diagnosticTrailText().toStdString();
    }
  });
  qInstallMessageHandler(before);
}

TEST(RadioFuzz, LightsCanBeAddedAfterABadDay) {
  const auto before = qInstallMessageHandler([](auto, const auto&, const auto&) {});
  Fuzz(10, [](std::mt19937& random) {
    LightsAtHome home(
        [&random](Clock& clock) { return std::make_shared<MoodyRadio>(clock, random); });
    const auto radio = static_cast<MoodyRadio*>(home.plugin.get());
    home.reconnects.onFirstFrameDisplayed();
    Container container;
    container.lazy<ScanController>([&home] {
      return makeController<ScanController>(home.services, home.devices, home.reconnects,
                                            home.permissions, home.refused);
    });
    const auto scan = container.find<ScanController>();
    for (int i = 0; i < 30; ++i) {
      // Two rounds in three ask for a scan, often while an earlier one still runs, and one in five
      // shows or hides the page.
      if (random() % 3) scan->startScan(random() % 2);
      if (random() % 5 == 0) scan->setVisible(random() % 2);
      home.clock.advance(std::chrono::milliseconds(random() % 8000));
    }
    radio->isMoody = false;
    scan->setVisible(true);
    // One more minute and one more search for each light, so that a light missed in one search has
    // another chance. Three lights get four minutes in all, with the one after the loop.
    for (qsizetype left = qsizetype(radio->lights().size()); left > 0; --left) {
      home.clock.advance(1min);
      scan->startScan();
    }
    home.clock.advance(1min);
    // Equal numbers also rule out that a light was added twice while none is missing.
    EXPECT_EQ(home.devices.devices().size(), qsizetype(radio->lights().size()));
    EXPECT_FALSE(scan->isPairingActive());
  });
  qInstallMessageHandler(before);
}

}  // namespace
