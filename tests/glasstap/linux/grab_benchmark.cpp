// What it costs to look at a screen of 1920 x 1080.
#include <benchmark/benchmark.h>

#include <cstring>

#include "hidden_screen.h"
#include "x_picture.h"

namespace {

using namespace desktop_capture;

void Grab(benchmark::State& state) {
  state.SetLabel("at most 1.5 times PlainCopy");
  const XConnection x;
  const xcb_screen_t& screen = x.screen();
  XPicture picture(x, x.root(), screen.root_visual,
                   {0, 0, screen.width_in_pixels, screen.height_in_pixels});
  for (auto _ : state) benchmark::DoNotOptimize(picture.Fetch());
}
// Real time, because the X server does part of the work in a process of its own, which this one's
// CPU time leaves out.
BENCHMARK(Grab)->UseRealTime()->Unit(benchmark::kMillisecond);

void PlainCopy(benchmark::State& state) {
  // As many bytes as a screen of that size has at four a pixel, about 8.3 million, to give Grab
  // its measure.
  const std::vector<uint8_t> screen(1920 * 1080 * 4, 1);
  std::vector<uint8_t> copy(screen.size());
  for (auto _ : state) {
    std::memcpy(copy.data(), screen.data(), screen.size());
    benchmark::ClobberMemory();
  }
}
BENCHMARK(PlainCopy)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
  const HiddenScreen screen;
  const XConnection held;  // Or it ends between two benchmarks.
  benchmark::Initialize(&argc, argv);
  // A filter that matches no benchmark makes the program fail.
  return benchmark::RunSpecifiedBenchmarks() > 0 ? 0 : 1;
}
