// How long people wait, from the start of the process: for the window, beside that of an empty
// program, and for the first frame in which they can switch a light, beside a plain page with 16
// cards. And how much memory the program holds at rest, beside the empty one.
#include <benchmark/benchmark.h>

#include <QBuffer>
#include <QElapsedTimer>
#include <QFile>
#include <QGuiApplication>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QThread>
#include <algorithm>
#include <memory>
#include <stdexcept>

#include "app_context.h"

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

QByteArray thumbnail(QColor color) {
  QImage picture(192, 192, QImage::Format_RGB32);
  picture.fill(color);
  QBuffer png;
  png.open(QIODevice::WriteOnly);
  picture.save(&png, "PNG");
  return png.data();
}

// Lights that are always there, and scenes with a picture each.
void moveIn(const QTemporaryDir& home, int lights, int scenes) {
  AppContext context(Storage(home.filePath("vantrel"), home.path()));
  for (int i = 1; i <= lights; ++i) {
    const QString id = QStringLiteral("mock-lamp-%1").arg(i, 2, 10, QLatin1Char('0'));
    context.devices.addDevice(
        BleDevice::create(i % 8 + 1, id, QStringLiteral("Light %1").arg(i), context.lightServices));
  }
  for (int i = 0; i < scenes; ++i) {
    const QColor color = QColor::fromHsv(i * 37 % 360, 200, 250);
    context.scenes.createCustomScene(
        {.name = QStringLiteral("Scene %1").arg(i),
         .colors = {{.rgbValue = color.rgb()}, {.rgbValue = color.darker().rgb()}},
         .speed = 6},
        thumbnail(color));
  }
}

// A program that has said `sign`.
class Started {
 public:
  Started(const QString& program, const QByteArray& sign) {
    qputenv("VANTREL_LIGHTS", "simulated");
    qputenv("QT_LOGGING_RULES", "qt.scenegraph.time.renderloop.debug=true");
    process_.setProcessChannelMode(QProcess::MergedChannels);
    QElapsedTimer time;
    time.start();
    process_.start(kPrograms + program, QStringList());
    QByteArray output;
    while (!output.contains(sign)) {
      if (!process_.waitForReadyRead(10'000)) throw std::runtime_error("no frame");
      output += process_.readAll();
    }
    seconds_ = double(time.nsecsElapsed()) / 1e9;
  }
  ~Started() {
    process_.terminate();
    process_.waitForFinished();
  }

  double seconds() const { return seconds_; }

  // With its libraries.
  double megabytesAtRest() const {
    QThread::sleep(3);
    QFile status(QStringLiteral("/proc/%1/status").arg(process_.processId()));
    if (!status.open(QIODevice::ReadOnly)) throw std::runtime_error("it has ended");
    static const QRegularExpression held(R"(VmRSS:\s+(\d+) kB)");
    return held.match(QString::fromUtf8(status.readAll())).captured(1).toDouble() / 1024;
  }

 private:
  QProcess process_;
  double seconds_ = 0;
};

// What is measured, and what it is measured against.
struct Race {
  QByteArray sign;  // What both say when they are there.
  QString plain;    // The other program.
  bool isFirstStart = false;
  int lights = 0;
  int scenes = 0;
};

// Both programs in turns: whatever else the machine does slows them alike.
void start(benchmark::State& state, const Race& race) try {
  std::vector<double> ratios;
  auto home = makeHome(race.isFirstStart);
  moveIn(*home, race.lights, race.scenes);
  for ([[maybe_unused]] auto _ : state) {
    if (race.isFirstStart) home = makeHome(true);
    const double plain = Started(race.plain, race.sign).seconds();
    if (race.isFirstStart) home = makeHome(true);
    const double ours = Started("vantrel", race.sign).seconds();
    ratios.push_back(ours / plain);
    state.SetIterationTime(ours);
  }
  const auto middle = ratios.begin() + std::ssize(ratios) / 2;
  std::ranges::nth_element(ratios, middle);
  state.counters["times_a_plain_one"] = *middle;
} catch (const std::exception& error) {
  state.SkipWithError(error.what());
}

double megabytesOf(const QString& program) {
  return Started(program, "first_frame_rendered").megabytesAtRest();
}

void rest(benchmark::State& state) try {
  const auto home = makeHome(false);
  moveIn(*home, 50, 50);
  Started("vantrel", "first_frame_rendered");  // The graphics driver keeps what it compiles.
  for ([[maybe_unused]] auto _ : state) {
    const double empty = megabytesOf("empty_window");
    const double ours = megabytesOf("vantrel");
    // Here the driver computes every picture itself, and needs much of the memory for that.
    qputenv("QT_QUICK_BACKEND", "software");
    const double own = megabytesOf("vantrel") - megabytesOf("empty_window");
    qunsetenv("QT_QUICK_BACKEND");
    state.counters["megabytes"] = ours;
    state.counters["times_an_empty_one"] = ours / empty;
    state.counters["without_what_the_driver_adds"] = (empty + own) / empty;
  }
} catch (const std::exception& error) {
  state.SkipWithError(error.what());
}

void measure(const char* name, const Race& race) {
  benchmark::RegisterBenchmark(name, start, race)
      ->UseManualTime()
      ->Iterations(10)
      ->Unit(benchmark::kMillisecond);
}

}  // namespace

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  const QByteArray page = "first_frame_rendered";
  measure("window", {.sign = kFrame, .plain = "empty_window"});
  measure("window/first_start", {.sign = kFrame, .plain = "empty_window", .isFirstStart = true});
  measure("home/no_lights", {.sign = page, .plain = "plain_page"});
  measure("home/4_lights", {.sign = page, .plain = "plain_page", .lights = 4, .scenes = 8});
  measure("home/50_lights", {.sign = page, .plain = "plain_page", .lights = 50, .scenes = 50});
  benchmark::RegisterBenchmark("memory/50_lights", rest)
      ->Iterations(1)
      ->Unit(benchmark::kMillisecond);
  benchmark::RunSpecifiedBenchmarks();
}
