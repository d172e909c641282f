/*
 * Measures how much time the firmware client adds to the bare writes of a transfer. One light is
 * updated by the client while NotingPlugin records the writes; a second light, prepared in the
 * same way, gets the recorded list replayed. Both durations are read from the simulated clock, so
 * the speed of the computer does not enter into them. The result is the client's time and its
 * ratio to the replay, where 1.0 would mean no overhead.
 */
#include <benchmark/benchmark.h>

#include <QGuiApplication>

#include "dfu_package.h"
#include "firmware_image.h"
#include "light_session.h"
#include "lights_at_home.h"
#include "windows_dfu_service.h"

// What 100 kB take to a light, in the light's own time: by the client, and by somebody who already
// knows every packet and request and only waits until the light has taken it.

using namespace std::chrono_literals;

namespace {

struct Write {
  AdapterQualifiedCharacteristic target;
  QByteArray bytes;
  BleWriteMode mode;
};

// Notes all that is written, on its way to the lights.
class NotingPlugin final : public SimulatedBlePlugin {
 public:
  using SimulatedBlePlugin::SimulatedBlePlugin;
  QFuture<void> write(const AdapterQualifiedCharacteristic& target, const QByteArray& bytes,
                      BleWriteMode mode, Milliseconds limit) override {
    writes << Write{target, bytes, mode};
    return SimulatedBlePlugin::write(target, bytes, mode, limit);
  }
  QList<Write> writes;
};

class WaitingLight {
 public:
  WaitingLight() {
    const auto light = home_.know(home_.plugin->light(0));
    home_.reconnects.onFirstFrameDisplayed();
    home_.clock.advance(20s);
    light->beginFirmwareUpdate({});
    timeOf(light->setFirmwareType(FirmwareType::Zigbee));
    timeOf(light->session().disconnect());
    // Getting the light to wait for firmware has caused writes too; what is replayed later must
    // hold the transfer alone.
    plugin().writes.clear();
  }

  QString id() const { return home_.plugin->light(0).address(); }
  NotingPlugin& plugin() const { return static_cast<NotingPlugin&>(*home_.plugin); }
  bool isUpdated() const { return home_.plugin->light(0).firmware().version == 261; }

  // Advances the clock in steps of 1 ms until the work is finished, so that is the resolution. A
  // failure also finishes the future and is not rethrown here; bringFirmware() notices it through
  // isUpdated().
  double timeOf(QCoro::Task<void> work) {
    const Clock::Milliseconds start = home_.clock.elapsed();
    const QFuture<void> done = toFuture(std::move(work));
    while (!done.isFinished()) home_.clock.advance(1ms);
    return std::chrono::duration<double>(home_.clock.elapsed() - start).count();
  }

  double bringImage() {
    const FirmwareImage image{"LS05", FirmwareImage::Zigbee, 261};
    const DfuPackage package = readDfuPackage(firmwarePackage(image.bytes()));
    const auto dfu = std::make_shared<WindowsDfuService>(home_.adapters, home_.clock);
    return timeOf(dfu->startSecureDfuSession(id(), package, {}, false));
  }

  // Connecting and subscribing stay outside the returned time, whereas bringImage() includes the
  // client's own connecting.
  double repeat(const QList<Write>& writes) {
    timeOf(meet());
    return timeOf(writeAll(writes));
  }

 private:
  QCoro::Task<void> meet() {
    co_await plugin().connectDevice(id(), 10s);
    const AdapterQualifiedCharacteristic control{id(), dfu_gatt::kService, dfu_gatt::kControl};
    co_await plugin().subscribe(control, BleSubscription::Notifications, 10s);
  }
  // Takes the list by value: a coroutine keeps its parameters in its frame, while a reference
  // could dangle across a suspension.
  QCoro::Task<void> writeAll(QList<Write> writes) {
    Deferred<void> answer;
    QObject listener;
    QObject::connect(&plugin(), &BlePlugin::valueReceived, &listener,
                     [&answer] { answer.complete(); });
    for (const Write& write : writes) {
      // Renewed before the write, because the answer may arrive before the write itself has
      // finished. Writes without response are not followed by a wait.
      answer = Deferred<void>();
      co_await plugin().write(write.target, write.bytes, write.mode, 10s);
      if (write.mode == BleWriteMode::WithResponse) co_await answer.future();
    }
  }

  LightsAtHome home_{[](Clock& clock) -> std::shared_ptr<SimulatedBlePlugin> {
    return std::make_shared<NotingPlugin>(clock);
  }};
};

void bringFirmware(benchmark::State& state) {
  for (auto _ : state) {
    WaitingLight light;
    const double time = light.bringImage();
    WaitingLight other;
    // A fresh light is needed since the first already has its firmware. The recorded targets are
    // used unchanged, so light(0) must have the same address in both homes.
    const double alone = other.repeat(light.plugin().writes);
    if (!light.isUpdated() || !other.isUpdated()) state.SkipWithError("The light is as before");
    state.SetIterationTime(time);
    state.counters["times_the_writes_alone, at most 1.1"] = time / alone;
  }
}
BENCHMARK(bringFirmware)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1);

}  // namespace

int main(int argc, char** argv) {
  const QGuiApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
