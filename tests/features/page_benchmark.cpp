// From the tap to a page's first frame, the first time that it opens.
#include <benchmark/benchmark.h>

#include <QElapsedTimer>
#include <QEventLoop>
#include <QGuiApplication>
#include <QTemporaryDir>

#include "app_in_window.h"

namespace {

void waitForFrame(QQuickView& view) {
  QEventLoop loop;
  // Queued, because the signal may come from the thread that renders, while the loop must be ended
  // in its own. A frame that is swapped before exec then still ends the loop.
  QObject::connect(&view, &QQuickWindow::frameSwapped, &loop, &QEventLoop::quit,
                   Qt::QueuedConnection);
  // Asks for a frame; if nothing had changed, none might come and the loop would wait for ever.
  view.update();
  loop.exec();
}

// Each round builds a new program on an empty folder, since a page is slower only the first time.
// The empty page gives the base with which the others are compared.
void firstFrame(benchmark::State& state, const QString& route) {
  if (route != "/empty") state.SetLabel("at most 60 ms more than empty");
  for ([[maybe_unused]] auto _ : state) {
    const QTemporaryDir home;
    AppInWindow app{QDir(home.path())};
    const auto light = BleDevice::create(1, "mock-lamp", "Lamp", app.context.lightServices);
    app.context.devices.addDevice(light);
    app.context.effectPresets.syncBuiltIns();
    QVariant argument = QVariant::fromValue(light);
    app.context.navigator.open("/color-picker", argument);
    // Lets the colour picker finish its own drawing, so that it does not count as time of the page
    // above it.
    QTest::qWait(1000);
    if (route == "/effect-editor") {
      argument =
          QVariant::fromValue(*app.context.effectPresets.builtInPreset(QString("candle-default")));
    }
    QElapsedTimer time;
    time.start();
    app.context.navigator.open(route, argument);
    waitForFrame(app.view);
    // Manual time is given in seconds: 60 000 000 ns become 0.06. Building the program and the
    // waiting stay out of it.
    state.SetIterationTime(double(time.nsecsElapsed()) / 1e9);
    app.clock().advance(std::chrono::minutes(1));  // What the pages have begun comes to its end.
  }
}
BENCHMARK_CAPTURE(firstFrame, empty, QString("/empty"))
    ->UseManualTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(firstFrame, energy, QString("/power-stats"))
    ->UseManualTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(firstFrame, effect_editor, QString("/effect-editor"))
    ->UseManualTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  // Drops the messages of Qt, which would otherwise mix with the table of results.
  qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) {});
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
