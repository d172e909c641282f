// How late and how often a light follows the screen, while our window is hidden. A hidden screen of
// 1920 x 1080 flips between black and white. Times are in frames of 33 ms. Wanted:
//   game   median 1.5, late (the slowest in twenty) 2.5, 27 frames a second
//   film   7 until nine tenths of the change have arrived
//   processor: 6 % of one core
#include <benchmark/benchmark.h>

#include <QEventLoop>
#include <QGuiApplication>
#include <QRandomGenerator>
#include <QTimer>
#include <ctime>

#include "filled_window.h"
#include "glasstap_c_api.h"
#include "hidden_screen.h"
#include "sound_server.h"
#include "sync_fixture.h"

namespace {

using Time = std::chrono::steady_clock::time_point;

constexpr size_t kStrip = 0;
constexpr uint32_t kBlack = 0x000000, kWhite = 0xFFFFFF;
constexpr double kFrameSeconds = 0.033;

double secondsSince(Time start) {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// QTest::qWait looks a hundred times a second, which would count as ours.
void rest(int milliseconds) {
  QEventLoop loop;
  QTimer::singleShot(milliseconds, Qt::PreciseTimer, &loop, &QEventLoop::quit);
  loop.exec();
}

void follow(benchmark::State& state, SyncMode mode) {
  SyncFixture fixture(std::make_unique<SystemClock>());
  GlasstapCApiRegisterWithRegistrar(fixture.plugins.registrar());
  const auto light = fixture.addLight(kStrip);
  const auto isReady = [&] { return light->capabilities().rhythmSegmentCount() == 10; };
  if (!QTest::qWaitFor(isReady, 60'000)) return state.SkipWithError("no light");
  QTest::qWait(3000);  // Until the light has told all about itself.
  SyncSettingsStore(fixture.preferences).saveDeviceIds({light->deviceId()});
  FilledWindow screen(kBlack, 0, 0, 1920, 1080);
  const auto session = fixture.openSession();
  session->setMode(mode);
  session->setVideoWithAudio(false);
  session->toggleSync(true);
  QTest::qWait(1000);
  if (!session->isRunning()) return state.SkipWithError("no capture");

  double brightness = 0;  // 0..1
  int frames = 0;
  fixture.onHeard = [&](const QByteArray& payload) {
    brightness = uint8_t(payload[0]) / 255.0;
    ++frames;
  };
  std::vector<double> delays;
  const Time start = std::chrono::steady_clock::now();
  const std::clock_t processor = std::clock();
  bool isWhite = false;
  for ([[maybe_unused]] auto _ : state) {
    isWhite = !isWhite;
    screen.Fill(isWhite ? kWhite : kBlack);
    const Time flip = std::chrono::steady_clock::now();
    const auto hasArrived = [&] { return isWhite ? brightness >= 0.9 : brightness <= 0.1; };
    while (!hasArrived()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    delays.push_back(secondsSince(flip));
    state.SetIterationTime(delays.back());
    rest(300 + int(QRandomGenerator::global()->bounded(100)));
  }
  const double seconds = secondsSince(start);
  std::sort(delays.begin(), delays.end());
  state.counters["median"] = delays[delays.size() / 2] / kFrameSeconds;
  state.counters["late"] = delays[delays.size() * 95 / 100] / kFrameSeconds;
  state.counters["fps"] = frames / seconds;
  state.counters["processor_percent"] =
      100.0 * double(std::clock() - processor) / CLOCKS_PER_SEC / seconds;
  fixture.closeSession();
}

BENCHMARK_CAPTURE(follow, game, SyncMode::Game)
    ->UseManualTime()
    ->Iterations(60)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(follow, film, SyncMode::Video)
    ->UseManualTime()
    ->Iterations(40)
    ->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
  const HiddenScreen screen;
  const SoundServer sound;  // Without one nothing is captured.
  QGuiApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  return benchmark::RunSpecifiedBenchmarks() > 0 ? 0 : 1;
}
