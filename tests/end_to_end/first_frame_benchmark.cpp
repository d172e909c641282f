// How long people wait for the window, from the start of the process to its first frame. vantrel
// may take two and a half times as long as an empty window.
#include <benchmark/benchmark.h>

#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

namespace {

const QString kPrograms = QFile::symLinkTarget("/proc/self/exe").section('/', 0, -3) + "/bin/";

void firstFrame(benchmark::State& state, const QString& program) {
  const QTemporaryDir home;
  QDir(home.path()).mkdir("vantrel");
  QFile preferences(home.filePath("vantrel/preferences.json"));
  if (!preferences.open(QIODevice::WriteOnly)) return state.SkipWithError("no home");
  preferences.write(R"({"KQAccountMgr_agreedPolicy": true})");
  preferences.close();
  qputenv("XDG_DATA_HOME", home.path().toUtf8());

  for ([[maybe_unused]] auto _ : state) {
    QProcess process;
    process.setProcessChannelMode(QProcess::MergedChannels);
    QElapsedTimer time;
    time.start();
    process.start(kPrograms + program, QStringList());
    QByteArray output;
    while (!output.contains("first_frame_rendered")) {
      if (!process.waitForReadyRead(60'000)) return state.SkipWithError("no frame");
      output += process.readAll();
    }
    state.SetIterationTime(double(time.nsecsElapsed()) / 1e9);
    process.terminate();
    process.waitForFinished();
  }
}

BENCHMARK_CAPTURE(firstFrame, empty_window, QString("empty_window"))
    ->UseManualTime()
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(firstFrame, vantrel, QString("vantrel"))
    ->UseManualTime()
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
