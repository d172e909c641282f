/*
 * Measures how long the library takes to find the palette of a photo of 1000 by 1000 pixels. All
 * benchmarks share one generated photo, and a plain copy of its bytes serves as the yardstick for
 * the others.
 */
#include <benchmark/benchmark.h>

#include <cmath>
#include <random>

#include "../environment.h"
#include "test_photo.h"
#include "tintmill.h"

namespace {

// Soft areas of all hues with the noise of a camera.
TestPhoto Holiday(int size) {
  // The fixed seed repeats the same noise in every run. The normal distribution is not specified
  // bit by bit, so another standard library may give slightly different pixels.
  std::mt19937 random(1);
  std::normal_distribution<double> noise(0, 6);
  TestPhoto photo(size, size);
  const auto channel = [&](double wave) {
    // The wave alone reaches 238 and noise can carry it past 255. Converting such a number to a
    // byte would be undefined, so it is clamped first.
    return static_cast<uint8_t>(std::clamp(128 + 110 * std::sin(wave) + noise(random), 0.0, 255.0));
  };
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      const double u = 9.0 * x / size, v = 7.0 * y / size;
      photo.Set(x, y, {channel(u), channel(v + 0.5 * u), channel(u * v / 5)});
    }
  }
  return photo;
}

const TestPhoto& Photo() {
  // The photo is made at the first call and then kept. The benchmarks call this before their
  // loops, so making it is not timed.
  static const TestPhoto photo = Holiday(1000);
  return photo;
}

// The measure: what it takes to touch the same pixels at all.
void PlainCopy(benchmark::State& state) {
  const auto view = Photo().View();
  std::vector<uint8_t> copy(size_t(view.stride) * view.height);
  for (auto _ : state) {
    std::copy_n(view.pixels, copy.size(), copy.data());
    benchmark::DoNotOptimize(copy.data());
    // Makes the compiler treat the copied bytes as read, so it cannot drop the copy.
    benchmark::ClobberMemory();
  }
}
BENCHMARK(PlainCopy)->Unit(benchmark::kMillisecond);

void PhotoPalette(benchmark::State& state) {
  state.SetLabel("at most 100 ms, better 50");
  const ProcessImageRequest request = Photo().Request();
  ProcessImageResult result{};
  for (auto _ : state) {
    if (hue_recovered_process_image(&request, &result) != 0) state.SkipWithError("no palette");
    benchmark::DoNotOptimize(result);
  }
  state.counters["colors"] = result.count;
}
BENCHMARK(PhotoPalette)->Unit(benchmark::kMillisecond);

// The extractor for other programs, as it comes and with all its stages.
void ExtractedPalette(benchmark::State& state, const char* mode) {
  // The mode has to be set before the first call and holds until the function returns.
  const Environment set{{"HUE_NATIVE_WRAPPER_MODE", mode}};
  const auto view = Photo().View();
  const HueExtractPaletteRequest request = {view.pixels, view.width, view.height,
                                            view.stride, 1,          5};
  HuePaletteResult result{};
  for (auto _ : state) {
    if (hue_extract_palette(&request, &result) != 0) state.SkipWithError("no palette");
    benchmark::DoNotOptimize(result);
  }
  state.counters["colors"] = result.count;
}
BENCHMARK_CAPTURE(ExtractedPalette, Usual, "")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ExtractedPalette, AllStages, "full_local")->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
