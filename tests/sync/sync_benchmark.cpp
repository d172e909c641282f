// How late and how often a light follows the screen, while our window is hidden. A hidden screen of
// 1920 x 1080 flips between black and white. Times are in frames of 33 ms, until nine tenths of the
// change have arrived; late is the slowest in twenty.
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

constexpr size_t kStrip = 0, kBulb = 1, kFloorLamp = 4;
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

// Watches the first of the lights.
void follow(benchmark::State& state, SyncMode mode, const std::vector<size_t>& places,
            const std::string& wantedMedian) {
  SyncFixture fixture(std::make_unique<SystemClock>());
  GlasstapCApiRegisterWithRegistrar(fixture.plugins.registrar());
  QStringList ids;
  for (const size_t place : places) {
    const auto light = fixture.addLight(place);
    const int segments = fixture.radio->light(place).model().segments;
    const auto isReady = [&] { return light->capabilities().rhythmSegmentCount() == segments; };
    if (!QTest::qWaitFor(isReady, 60'000)) return state.SkipWithError("no light");
    ids << light->deviceId();
  }
  QTest::qWait(3000);  // Until the lights have told all about themselves.
  SyncSettingsStore(fixture.preferences).saveDeviceIds(ids);
  FilledWindow screen(kBlack, 0, 0, 1920, 1080);
  const auto session = fixture.openSession();
  session->setMode(mode);
  session->setVideoWithAudio(false);
  session->toggleSync(true);
  QTest::qWait(1000);
  if (!session->isRunning()) return state.SkipWithError("no capture");

  double brightness = 0;  // 0..1
  int frames = 0;
  const int size = 6 * fixture.radio->light(places.front()).model().segments + 1;
  fixture.onHeard = [&](const QByteArray& payload) {
    if (payload.size() != size) return;  // Another light.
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
  state.counters["median, " + wantedMedian] = delays[delays.size() / 2] / kFrameSeconds;
  state.counters["late, at most 2.5 in a game"] = delays[delays.size() * 95 / 100] / kFrameSeconds;
  state.counters["fps, at least 27 while the picture moves"] = frames / seconds;
  state.counters["processor_percent, at most 6"] =
      100.0 * double(std::clock() - processor) / CLOCKS_PER_SEC / seconds;
  fixture.closeSession();
}

BENCHMARK_CAPTURE(follow, game, SyncMode::Game, {kStrip}, "at most 1.5")
    ->UseManualTime()
    ->Iterations(60)
    ->Unit(benchmark::kMillisecond);
// A still picture leaves the lights free.
BENCHMARK_CAPTURE(follow, game_on_three, SyncMode::Game, {kStrip, kBulb, kFloorLamp},
                  "at most 1.2 times that of one light")
    ->UseManualTime()
    ->Iterations(60)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(follow, film, SyncMode::Video, {kStrip}, "at most 7")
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
