#include <benchmark/benchmark.h>

#include <ctime>

#include "lasting_home.h"
#include "scene_device_scope.h"

namespace {

// All of the cards move.
void setInMotion(LastingHome& home) {
  for (const auto& light : home.context.devices.devices()) {
    SceneModel scene{.speed = 12};
    const QList<PickedColor> colors = *light->pickedColors();
    for (const PickedColor& color : colors) scene.colors << color.point;
    const auto shown = std::make_shared<SceneViewModel>(scene);
    shown->storePlaying(true);
    light->storeCurrentScene(shown);
  }
}

void addScenes(LastingHome& home, int64_t count) {
  SceneModel scene{.name = "Sunset", .speed = 9, .sceneType = SceneType::Gradient};
  for (const double x : {0.2, 0.3, 0.4, 0.5, 0.6}) scene.colors << SceneColorPoint{x, 0.3};
  for (int64_t i = 0; i < count; ++i) home.context.scenes.createCustomScene(scene);
}

void firstFrame(benchmark::State& state) {
  if (state.range(0) + state.range(1) > 0) state.SetLabel("at most 1.3 times that with none");
  for (auto _ : state) {
    state.PauseTiming();
    auto home = std::make_unique<LastingHome>(int(state.range(0)));
    addScenes(*home, state.range(1));
    state.ResumeTiming();
    home->open();
    state.PauseTiming();
    home.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(firstFrame)
    ->ArgNames({"lights", "scenes"})
    ->Args({0, 0})
    ->Args({20, 0})
    ->Args({0, 50})
    ->UseRealTime()
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);

// All cards move, and somebody scrolls through them.
void scrollingStrip(benchmark::State& state) {
  LastingHome home(int(state.range(0)));
  setInMotion(home);
  home.open();
  auto* const scope = home.context.container.find<SceneDeviceScope>().get();
  auto scroll = [&, place = 0]() mutable {
    place = (place + 5) % 3000;
    scope->setScrollPosition(place);
    home.waitForFrame();
  };
  for (int warmUp = 0; warmUp < 30; ++warmUp) scroll();
  const std::clock_t before = std::clock();
  for (auto _ : state) scroll();
  using benchmark::Counter;
  state.counters["frames/s, at least 60"] = Counter(double(state.iterations()), Counter::kIsRate);
  state.counters["cores, at most 1"] =
      Counter(double(std::clock() - before) / CLOCKS_PER_SEC, Counter::kIsRate);
}
BENCHMARK(scrollingStrip)
    ->ArgName("lights")
    ->Arg(30)
    ->UseRealTime()
    ->Iterations(300)
    ->Unit(benchmark::kMillisecond);

}  // namespace
