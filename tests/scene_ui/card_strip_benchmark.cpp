/*
 * Measures frames per second and processor use while a strip of cards is shown, at rest and
 * scrolling. One pass of the measured loop is one swapped frame.
 */
#include <benchmark/benchmark.h>

#include <QEventLoop>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <ctime>

// A strip of thirty lights, all with moving colours, that scrolls without end.
static void scrollingStrip(benchmark::State& state) {
  QQuickView view;
  view.engine()->addImportPath("qrc:/qt/qml");
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.resize(420, 780);
  view.setSource(QUrl("qrc:/benchmark/CardStrip.qml"));
  view.rootObject()->setProperty("scrolls", state.range(0) == 1);
  view.show();

  QEventLoop loop;
  // Queued, as the signal may come from the render thread and quit must run in the loop's own
  // thread.
  QObject::connect(&view, &QQuickWindow::frameSwapped, &loop, &QEventLoop::quit,
                   Qt::QueuedConnection);
  for (int warmUp = 0; warmUp < 30; ++warmUp) loop.exec();
  const std::clock_t before = std::clock();
  int64_t frames = 0;
  for (auto _ : state) {
    loop.exec();
    ++frames;
  }
  state.counters["frames/s, at least 60 while it scrolls"] =
      benchmark::Counter(double(frames), benchmark::Counter::kIsRate);
  // Processor time per second of real time is the number of busy cores.
  state.counters["cores, at most 1"] = benchmark::Counter(
      double(std::clock() - before) / CLOCKS_PER_SEC, benchmark::Counter::kIsRate);
}
BENCHMARK(scrollingStrip)
    ->ArgName("scrolls")
    ->Arg(0)
    ->Arg(1)
    ->UseRealTime()
    ->Iterations(300)
    ->Unit(benchmark::kMillisecond);
