/*
 * Measures how soon the colour picker appears and how smoothly a pin moves on it. The first
 * benchmark opens either an empty page or the picker, so that the difference between the two is
 * the cost of the picker itself. The second carries one pin round the disc, waits for a frame
 * after each step, and reports the frame rate and the processor load.
 */
#include <benchmark/benchmark.h>

#include <cmath>
#include <ctime>

#include "color_picker_controller.h"
#include "lasting_home.h"

namespace {

void openPicker(LastingHome& home) {
  home.context.navigator.push("/color-picker",
                              {.value = QVariant::fromValue(home.context.devices.devices()[0])});
}

// From the first tap on a light's card to the first frame of its colour picker.
void firstFrame(benchmark::State& state, bool isEmpty) {
  if (!isEmpty) state.SetLabel("at most 60 ms more than empty_page");
  for (auto _ : state) {
    // Building the home and letting it come to rest stay out of the measured time, as does taking
    // it down at the end.
    state.PauseTiming();
    auto home = std::make_unique<LastingHome>(20);
    home->open();
    home->context.navigator.define({.name = "/empty",
                                    .page = QUrl("qrc:/benchmark/EmptyPage.qml"),
                                    .transition = Navigator::Transition::Fade});
    home->rest();
    state.ResumeTiming();
    isEmpty ? home->context.navigator.open("/empty") : openPicker(*home);
    home->waitForFrame();
    state.PauseTiming();
    home.reset();
    state.ResumeTiming();
  }
}
BENCHMARK_CAPTURE(firstFrame, empty_page, true)
    ->UseRealTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(firstFrame, picker, false)
    ->UseRealTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);

// A pin among those of thirty lights goes round the wheel.
void draggedPin(benchmark::State& state) {
  LastingHome home(30);
  home.open();
  openPicker(home);
  home.rest();
  const auto picker = home.context.container.find<ColorPickerController>();
  ColorWheelPins& pins = *picker->pinsOf(PickerPage::StandardPage);
  const QRectF disc = pins.disc();
  const auto placeAt = [&](double angle) {
    return disc.center() + 0.35 * disc.width() * QPointF(std::cos(angle), std::sin(angle));
  };
  const WheelPalette& palette = *picker->activeWheelController()->palette();
  pins.press(palette.canvas().displayPointToCanvasOffset(palette.pin(0)->point.displayPoint) -
             QPointF(0, 30));
  pins.move(placeAt(0));
  if (!pins.carrying()) return state.SkipWithError("no pin in hand");
  int step = 0;
  const auto drag = [&] {
    // A step is 0.02 radians, so the 300 measured steps make 6 radians, almost a full circle.
    pins.move(placeAt(0.02 * ++step));
    home.waitForFrame();
  };
  for (int warmUp = 0; warmUp < 30; ++warmUp) drag();
  const std::clock_t before = std::clock();
  for (auto _ : state) drag();
  const double seconds = double(std::clock() - before) / CLOCKS_PER_SEC;
  using benchmark::Counter;
  state.counters["frames/s, at least 60"] = Counter(double(state.iterations()), Counter::kIsRate);
  // Processor time divided by elapsed real time: 3 seconds of work within 6 seconds show as 0.5
  // cores.
  state.counters["cores, at most 1"] = Counter(seconds, Counter::kIsRate);
  pins.release();
}
BENCHMARK(draggedPin)->UseRealTime()->Iterations(300)->Unit(benchmark::kMillisecond);

}  // namespace
