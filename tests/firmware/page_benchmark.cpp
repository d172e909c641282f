// How long a page lets people wait after a click, from the click to its first frame.
#include <benchmark/benchmark.h>

#include <QGuiApplication>
#include <QTemporaryDir>

#include "app_in_window.h"
#include "program_editor_controller.h"

namespace {

const char* const routes[] = {
    "an empty page",       "/firmware-updates",        "/device-management",     "/device-setting",
    "/device-time-adjust", "/device-pow-setting",      "/device-switch-type",    "/device-protocol",
    "/tab/programs",       "/program/function-picker", "/program/device-picker", "/program/editor"};

void waitForFrame(QQuickView& view) {
  QEventLoop loop;
  // Frames may be swapped on the render thread, so quit() is queued to the loop's own thread. That
  // also keeps a frame that comes before exec() from being missed.
  QObject::connect(&view, &QQuickWindow::frameSwapped, &loop, &QEventLoop::quit,
                   Qt::QueuedConnection);
  // A still scene draws no frames by itself, and the loop would not end.
  view.update();
  loop.exec();
}

void firstFrame(benchmark::State& state, const char* route) {
  // Comparing pointers is enough, since main() passes the very entries of routes.
  if (route != routes[0]) state.SetLabel("at most 60 ms more than an empty page");
  for (auto _ : state) {
    const QTemporaryDir folder;
    AppInWindow app{QDir(folder.path())};
    const auto light = BleDevice::create(1, "mock-lamp", "Lamp", app.context.lightServices);
    app.context.devices.addDevice(light);
    const QVariant argument = qstrcmp(route, "/program/editor") == 0
                                  ? QVariant::fromValue(ProgramEditorArguments{.device = light})
                                  : QVariant::fromValue(light);
    // The window's own first frame comes before the timer starts, so building the app is not
    // counted.
    waitForFrame(app.view);
    QElapsedTimer time;
    time.start();
    app.context.navigator.push(route, {.value = argument});
    waitForFrame(app.view);
    // Nanoseconds become seconds: 45,000,000 are 0.045, reported as 45 ms.
    state.SetIterationTime(double(time.nsecsElapsed()) / 1e9);
  }
}

}  // namespace

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString&) {});
  benchmark::Initialize(&argc, argv);
  for (const char* route : routes) {
    benchmark::RegisterBenchmark(route, firstFrame, route)
        ->UseManualTime()
        ->Iterations(5)
        ->Unit(benchmark::kMillisecond);
  }
  benchmark::RunSpecifiedBenchmarks();
}
