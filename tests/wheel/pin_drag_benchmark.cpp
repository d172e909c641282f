/*
 * Measures how smoothly a pin can be dragged among thirty, and what that costs the processor. A
 * step moves the pin, recolours it, hands the whole layout to the model and waits until the window
 * has shown a frame, so one iteration is one frame. The steps before the measurement use the same
 * path. The application object is made in main, before any window.
 */
#include <benchmark/benchmark.h>

#include <QEventLoop>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickView>
#include <cmath>
#include <ctime>

#include "wheel_pin_model.h"

namespace {

// The centre is (210, 258) and the radius 198.
constexpr QRectF kDisc(12, 60, 396, 396);

// Thirty lights all over the wheel, the first of them chosen.
WheelLayout thirtyLights() {
  WheelLayout layout;
  for (int i = 0; i < 30; ++i) {
    const ColorPickerElementId id{"light" + QString::number(i), 0};
    // From 30 to 175 pixels, so the outermost pin still lies within the disc. The angle grows by
    // one radian a light, which scatters them.
    const double radius = 30 + 5 * i;
    layout.elements.append({.id = id,
                            .name = id.deviceId,
                            .iconNumber = i % 5 + 1,
                            .lit = true,
                            .color = QColor::fromHsv(12 * i, 200, 255)});
    layout.positions.insert(id, kDisc.center() + radius * QPointF(std::cos(i), std::sin(i)));
  }
  layout.activeIds = {layout.elements.first().id};
  return layout;
}

}  // namespace

// A pin among those of thirty lights goes round the wheel and takes on a new colour with every
// frame. Wanted: 60 frames a second on no more than one processor core.
static void draggedPin(benchmark::State& state) {
  // Declared before the view, so it outlives the view that shows it.
  WheelPinModel pins;
  pins.setDisc(kDisc);
  WheelLayout layout = thirtyLights();
  pins.setLayout(layout, "light0");

  QQuickView view;
  view.engine()->addImportPath("qrc:/qt/qml");
  // The model lives on the stack, so the QML engine must not delete it.
  QQmlEngine::setObjectOwnership(&pins, QQmlEngine::CppOwnership);
  view.setInitialProperties({{"board", QVariant::fromValue(&pins)}});
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.resize(420, 780);
  view.setSource(QUrl("qrc:/benchmark/PinWheel.qml"));
  view.show();

  QEventLoop loop;
  // Queued, so that the loop's own thread is told to quit, whichever thread has drawn the frame.
  QObject::connect(&view, &QQuickWindow::frameSwapped, &loop, &QEventLoop::quit,
                   Qt::QueuedConnection);
  int step = 0;
  const auto drag = [&] {
    ++step;
    const double angle = 0.02 * step;
    // 0.02 radians at 150 pixels are 3 pixels a frame, and a full round takes about 314 frames.
    pins.move(kDisc.center() + 150 * QPointF(std::cos(angle), std::sin(angle)));
    layout.elements.first().color = QColor::fromHsv(step % 360, 200, 255);
    pins.setLayout(layout, "light0");
    loop.exec();
  };
  // A pin's position is its tip; 30 pixels higher is its head. For the first light that is (240,
  // 228).
  pins.press(layout.positions.value({"light0", 0}) - QPointF(0, 30));
  // Loading and the first drawing would distort the figures, so 30 frames pass unmeasured.
  for (int warmUp = 0; warmUp < 30; ++warmUp) drag();
  // Processor time of the process, not time on the wall.
  const std::clock_t before = std::clock();
  for (auto _ : state) drag();
  const double cpuSeconds = double(std::clock() - before) / CLOCKS_PER_SEC;
  state.counters["frames/s"] =
      benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
  // Processor seconds divided by elapsed seconds: 2.5 within 5 make half a core.
  state.counters["cores"] = benchmark::Counter(cpuSeconds, benchmark::Counter::kIsRate);
  state.counters["ms a frame"] = 1000 * cpuSeconds / double(state.iterations());
}
// The count is fixed, and real time is the measure because most of a frame may be spent waiting.
BENCHMARK(draggedPin)->UseRealTime()->Iterations(300)->Unit(benchmark::kMillisecond);

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
