// How long a page lets people wait after a click, from the click to its first frame.
#include <benchmark/benchmark.h>

#include <QTemporaryDir>

#include "app_in_window.h"
#include "program_editor_controller.h"

namespace {

using LightPtr = std::shared_ptr<BleDevice>;

// Asks for a repaint and blocks until a frame has been swapped. The signal may come from the
// render thread and even before exec(); being queued, quit() waits for the loop to run instead of
// being lost.
void waitForFrame(QQuickView& view) {
  QEventLoop loop;
  QObject::connect(&view, &QQuickWindow::frameSwapped, &loop, &QEventLoop::quit,
                   Qt::QueuedConnection);
  view.update();
  loop.exec();
}

QVariant argumentOf(const QString& route, const LightPtr& light, AppContext& context) {
  if (route == "/program/editor") {
    return QVariant::fromValue(ProgramEditorArguments{.device = light});
  }
  if (route == "/effect-editor") {
    return QVariant::fromValue(*context.effectPresets.builtInPreset(QString("candle-default")));
  }
  return QVariant::fromValue(light);
}

// Each round builds a whole app in a new folder, so no round profits from files an earlier one
// left. Only the span from open() to the next swapped frame is reported.
void firstFrame(benchmark::State& state, const QString& route, const char* wanted) {
  state.SetLabel(wanted);
  for (auto _ : state) {
    const QTemporaryDir folder;
    AppInWindow app{QDir(folder.path())};
    AppContext& context = app.context;
    const auto light = BleDevice::create(1, "mock-lamp", "Lamp", context.lightServices);
    context.devices.addDevice(light);
    context.effectPresets.syncBuiltIns();
    if (route == "/effect-editor") {  // It shows its effect on the lights of the page below.
      context.navigator.open("/color-picker", QVariant::fromValue(light));
      QTest::qWait(1000);
    }
    const QVariant argument = argumentOf(route, light, context);
    // What the preparation changed is painted before the timer starts, or the page would be
    // charged for it.
    waitForFrame(app.view);
    QElapsedTimer time;
    time.start();
    context.navigator.open(route, argument);
    waitForFrame(app.view);
    // The library wants seconds: 60,000,000 ns become 0.06.
    state.SetIterationTime(double(time.nsecsElapsed()) / 1e9);
    app.clock().advance(std::chrono::minutes(1));  // What the page has begun comes to its end.
  }
}

void measure(const char* route, const char* wanted) {
  // Manual time makes the library take the value from SetIterationTime() instead of timing the
  // loop, building of the app included.
  benchmark::RegisterBenchmark(route, firstFrame, QString(route), wanted)
      ->UseManualTime()
      ->Iterations(5)
      ->Unit(benchmark::kMillisecond);
}

// The flag exists for its initializer, which registers the benchmarks while the program's globals
// are set up.
[[maybe_unused]] const bool isListed = [] {
  measure("an empty page", "");
  for (const char* route :
       {"/firmware-updates", "/device-management", "/device-setting", "/device-time-adjust",
        "/device-pow-setting", "/device-switch-type", "/device-protocol", "/power-stats",
        "/tab/programs", "/program/function-picker", "/program/device-picker", "/program/editor",
        "/effect-editor"}) {
    measure(route, "at most 60 ms more than an empty page");
  }
  return true;
}();

}  // namespace
