// How long people wait, from the start of the process: for the window, which may take them 1.17
// times as long as that of an empty program, and for the page in it.
#include <benchmark/benchmark.h>

#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

namespace {

const QString kPrograms = QFile::symLinkTarget("/proc/self/exe").section('/', 0, -3) + "/bin/";

void firstFrame(benchmark::State& state, const QString& program, const QByteArray& sign) {
  const QTemporaryDir home;
  QDir(home.path()).mkdir("vantrel");
  QFile preferences(home.filePath("vantrel/preferences.json"));
  if (!preferences.open(QIODevice::WriteOnly)) return state.SkipWithError("no home");
  preferences.write(R"({"KQAccountMgr_agreedPolicy": true})");
  preferences.close();
  qputenv("XDG_DATA_HOME", home.path().toUtf8());
  qputenv("VANTREL_LIGHTS", "simulated");
  qputenv("QT_LOGGING_RULES", "qt.scenegraph.time.renderloop.debug=true");

  for ([[maybe_unused]] auto _ : state) {
    QProcess process;
    process.setProcessChannelMode(QProcess::MergedChannels);
    QElapsedTimer time;
    time.start();
    process.start(kPrograms + program, QStringList());
    QByteArray output;
    while (!output.contains(sign)) {
      if (!process.waitForReadyRead(60'000)) return state.SkipWithError("no frame");
      output += process.readAll();
    }
    state.SetIterationTime(double(time.nsecsElapsed()) / 1e9);
    process.terminate();
    process.waitForFinished();
  }
}

// Qt's own word for a frame that is on the screen.
constexpr char kFrame[] = "Frame prepared";

BENCHMARK_CAPTURE(firstFrame, empty_window, QString("empty_window"), kFrame)
    ->UseManualTime()
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(firstFrame, window, QString("vantrel"), kFrame)
    ->UseManualTime()
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(firstFrame, page, QString("vantrel"), "first_frame_rendered")
    ->UseManualTime()
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
