// How long people wait, from the start of the process: for the window, which may take them 1.17
// times as long as that of an empty program (1.1 times when they start it first), and for the page
// in it.
#include <benchmark/benchmark.h>

#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <algorithm>
#include <memory>
#include <stdexcept>

namespace {

const QString kPrograms = QFile::symLinkTarget("/proc/self/exe").section('/', 0, -3) + "/bin/";

// Qt's own word for a frame that is on the screen.
constexpr char kFrame[] = "Frame prepared";

// Files and caches of a person who has agreed to the policy, or has just installed the program.
std::unique_ptr<QTemporaryDir> makeHome(bool isNew) {
  auto home = std::make_unique<QTemporaryDir>();
  qputenv("XDG_DATA_HOME", home->path().toUtf8());
  qputenv("XDG_CACHE_HOME", home->filePath("cache").toUtf8());
  if (isNew) return home;
  QDir(home->path()).mkdir("vantrel");
  QFile preferences(home->filePath("vantrel/preferences.json"));
  if (!preferences.open(QIODevice::WriteOnly)) throw std::runtime_error("no home");
  preferences.write(R"({"KQAccountMgr_agreedPolicy": true})");
  return home;
}

double secondsUntil(const QByteArray& sign, const QString& program) {
  qputenv("VANTREL_LIGHTS", "simulated");
  qputenv("QT_LOGGING_RULES", "qt.scenegraph.time.renderloop.debug=true");
  QProcess process;
  process.setProcessChannelMode(QProcess::MergedChannels);
  QElapsedTimer time;
  time.start();
  process.start(kPrograms + program, QStringList());
  QByteArray output;
  while (!output.contains(sign)) {
    if (!process.waitForReadyRead(60'000)) throw std::runtime_error("no frame");
    output += process.readAll();
  }
  const double seconds = double(time.nsecsElapsed()) / 1e9;
  process.terminate();
  process.waitForFinished();
  return seconds;
}

// Both programs in turns: whatever else the machine does slows them alike.
void window(benchmark::State& state, bool isFirstStart) try {
  std::vector<double> ratios;
  auto home = makeHome(isFirstStart);
  for ([[maybe_unused]] auto _ : state) {
    if (isFirstStart) home = makeHome(true);
    const double empty = secondsUntil(kFrame, "empty_window");
    if (isFirstStart) home = makeHome(true);
    const double ours = secondsUntil(kFrame, "vantrel");
    ratios.push_back(ours / empty);
    state.SetIterationTime(ours);
  }
  const auto middle = ratios.begin() + std::ssize(ratios) / 2;
  std::ranges::nth_element(ratios, middle);
  state.counters["times_an_empty_one"] = *middle;
} catch (const std::exception& error) {
  state.SkipWithError(error.what());
}

void page(benchmark::State& state) try {
  const auto home = makeHome(false);
  for ([[maybe_unused]] auto _ : state) {
    state.SetIterationTime(secondsUntil("first_frame_rendered", "vantrel"));
  }
} catch (const std::exception& error) {
  state.SkipWithError(error.what());
}

BENCHMARK_CAPTURE(window, each_day, false)
    ->UseManualTime()
    ->Iterations(20)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(window, first_start, true)
    ->UseManualTime()
    ->Iterations(20)
    ->Unit(benchmark::kMillisecond);
BENCHMARK(page)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
