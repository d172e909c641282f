// A drag asks for two conversions at each of its events.
#include <benchmark/benchmark.h>

#include <cmath>
#include <vector>

#include "tintmill.h"

namespace {

// Another point at every call, as in a drag.
struct Drag {
  // The angle grows by 0.01 radians a call, so a full turn takes about 628 calls. The radius stays
  // at 0.8, which keeps the points inside a wheel of radius 1 and off its rim.
  double angle = 0;
  HuePoint Next() {
    angle += 0.01;
    return {0.8 * std::cos(angle), 0.8 * std::sin(angle)};
  }
};

// The converter is a template argument, so one body measures both output types and calls the
// function directly, not through a pointer chosen at run time.
template <typename Out, int32_t (*Convert)(const HuePickerPointRequest*, Out*)>
void DragOnTheWheel(benchmark::State& state) {
  state.SetLabel("at most 5000 ns");
  Drag drag;
  HuePickerPointRequest request{};
  // The value comes from Arg below and is read once, before the timed loop.
  request.special = static_cast<int32_t>(state.range(0));
  Out out;
  for (auto _ : state) {
    const HuePoint point = drag.Next();
    request.x = point.x;
    request.y = point.y;
    benchmark::DoNotOptimize(Convert(&request, &out));
  }
}
BENCHMARK(DragOnTheWheel<HueRgb, hue_recovered_picker_display_point_to_rgb>)
    ->Name("DragOnTheWheel/rgb")
    ->Arg(0)
    ->Arg(1);
BENCHMARK(DragOnTheWheel<HueXy, hue_recovered_picker_display_point_to_xy>)
    ->Name("DragOnTheWheel/xy")
    ->Arg(0)
    ->Arg(1);

constexpr char kPalette[] = "benchmark";

// The two anchors face each other across the wheel. This runs again whenever a benchmark function
// is entered, and the library enters it several times while it looks for an iteration count, so
// the session is stored repeatedly under the same token.
void MakeAPalette() {
  HueSpecialSessionDescriptor palette{};
  palette.token = kPalette;
  palette.anchor_count = 2;
  palette.anchor_points[0] = {1, 0};
  palette.anchor_points[1] = {-1, 0};
  palette.anchor_colors[0] = {1, 0, 0, 0};
  palette.anchor_colors[1] = {0, 0, 1, 0};
  hue_recovered_special_session_upsert(&palette);
}

void DragOnAPalette(benchmark::State& state) {
  // The label is only printed beside the result; a slower run does not fail.
  state.SetLabel("at most 5000 ns");
  MakeAPalette();
  Drag drag;
  HueXy xy;
  for (auto _ : state) {
    const HuePoint point = drag.Next();
    const HueSpecialPointRequest request{kPalette, point.x, point.y, 0};
    benchmark::DoNotOptimize(hue_recovered_special_session_display_point_to_xy(&request, &xy));
  }
}
BENCHMARK(DragOnAPalette);

void FindAPin(benchmark::State& state) {
  HuePoint out;
  // Unlike the drags, this asks for the same colour in every round.
  const HuePickerXyRequest request{0.4, 0.45, 0, static_cast<int32_t>(state.range(0))};
  for (auto _ : state) {
    benchmark::DoNotOptimize(hue_recovered_picker_xy_to_display_point(&request, &out));
  }
}
BENCHMARK(FindAPin)->Arg(0)->Arg(1);

void FindAPinOnAPalette(benchmark::State& state) {
  MakeAPalette();
  HuePoint out;
  const HueSpecialXyRequest request{kPalette, 0.4, 0.25, 0};
  for (auto _ : state) {
    benchmark::DoNotOptimize(hue_recovered_special_session_xy_to_display_point(&request, &out));
  }
}
BENCHMARK(FindAPinOnAPalette);

void DrawAPath(benchmark::State& state) {
  Drag drag;
  HuePickerFrameRequest request{};
  request.path = {3, 5, 0, 7, 1.0, 75.0 / 37, 0, 3, {{0.9, 0}, {0, 0.5}, {-0.9, 0}}};
  HuePickerFrameResult frame;
  for (auto _ : state) {
    // Only the middle one of the three points moves, so successive frames are built from different
    // paths.
    request.path.points[1] = drag.Next();
    benchmark::DoNotOptimize(hue_recovered_build_picker_frame(&request, &frame));
  }
}
BENCHMARK(DrawAPath);

// The CPU time of all threads, so it is the time of one core.
void DrawAWheel(benchmark::State& state) {
  state.SetLabel("at most 40 ms");
  PickerRenderRequest request{};
  request.mode = static_cast<int32_t>(state.range(0));
  request.size = 512;
  // Four bytes a pixel make 1,048,576 bytes. They are allocated before the loop, so the time is
  // that of drawing alone.
  std::vector<uint8_t> pixels(512 * 512 * 4);
  for (auto _ : state) {
    hue_recovered_render_picker_rgba(&request, pixels.data(), static_cast<int32_t>(pixels.size()));
  }
}
BENCHMARK(DrawAWheel)
    ->Arg(0)
    ->Arg(1)
    ->Arg(2)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();

}  // namespace

BENCHMARK_MAIN();
