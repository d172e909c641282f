#include <benchmark/benchmark.h>

#include <algorithm>
#include <vector>

#include "test_frame.h"
#include "tintmill.h"

namespace {

constexpr int kWidth = 640, kHeight = 360, kLights = 40;

// The measure: what it takes to touch the same pixels at all.
void PlainCopy(benchmark::State& state) {
  const TestFrame frame(kWidth, kHeight, {200, 100, 50});
  std::vector<uint8_t> copy(size_t{4} * kWidth * kHeight);
  for (auto _ : state) {
    std::copy_n(frame.Pixels(), copy.size(), copy.data());
    benchmark::DoNotOptimize(copy.data());
    benchmark::ClobberMemory();
  }
}
BENCHMARK(PlainCopy)->Unit(benchmark::kMicrosecond);

// A black frame is the slowest: the search for its bars has to look everywhere.
void RenderFrame(benchmark::State& state, TestFrame::Color color) {
  state.SetLabel("at most 1000 us");
  const TestFrame frame(kWidth, kHeight, color);
  const BgraFrame view = frame.View();
  std::vector<RenderFixture> fixtures(kLights);
  for (int i = 0; i < kLights; ++i) {
    fixtures[i].x = -1 + 2.0 * i / kLights;
    fixtures[i].z = i % 3 - 1;
  }
  std::vector<RenderFixtureColor> colors(kLights);
  for (auto _ : state) {
    if (hue_recovered_render_video_bgra(&view, fixtures.data(), kLights, colors.data()) != 0) {
      state.SkipWithError("no colours");
    }
    benchmark::DoNotOptimize(colors.data());
  }
}
BENCHMARK_CAPTURE(RenderFrame, Black, TestFrame::Color{0, 0, 0})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(RenderFrame, Orange, TestFrame::Color{200, 100, 50})
    ->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
