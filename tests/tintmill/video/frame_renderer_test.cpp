/*
 * Checks the path from a video frame to the colours of the lights, first through FrameRenderer and
 * then through the exported C functions. Screen wraps a renderer with two lights and a clock that
 * moves only when Wait is called, so fading can be tested without real time. A renderer carries
 * its state from frame to frame, so tests that need a fresh start make a new Screen. The exports
 * are checked for their status codes and for what they leave untouched in the caller's memory.
 */
#include "video/frame_renderer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "test_frame.h"

using namespace hue_recovered::video;
using namespace std::chrono_literals;

namespace {

// A screen with a light to its left and one to its right, and a clock that the test moves.
class Screen {
 public:
  explicit Screen(ScreenContent content)
      : renderer_(content, [this] { return std::chrono::steady_clock::time_point(now_); }) {}

  struct Lights {
    RenderFixtureColor left, right;
  };
  // Without levels the frame is rendered with no sound at all, which is not the same as levels of
  // zero.
  Lights Show(const TestFrame& frame, const GraphicsAudioLevels* levels = nullptr) {
    const RenderFixture fixtures[] = {{"left", -0.8, 0, 0}, {"right", 0.8, 0, 0}};
    RenderFixtureColor colors[2];
    renderer_.Render(frame.View(), fixtures, levels, colors);
    return {colors[0], colors[1]};
  }
  void Wait(std::chrono::nanoseconds time) { now_ += time; }

 private:
  // Stands before the renderer because members are built in this order, and the renderer's clock
  // reads it.
  std::chrono::nanoseconds now_{1s};
  FrameRenderer renderer_;
};

TestFrame RedAndBlue() {
  return TestFrame(640, 360, {255, 0, 0}).Fill(320, 0, 640, 360, {0, 0, 255});
}

}  // namespace

TEST(FrameRenderer, GamesColorTheLightsAtOnce) {
  Screen screen(ScreenContent::kGame);
  const auto lights = screen.Show(RedAndBlue());
  EXPECT_NEAR(lights.left.x, 0.6915, 5e-4);
  EXPECT_NEAR(lights.left.y, 0.3083, 5e-4);
  EXPECT_NEAR(lights.right.x, 0.1534, 5e-4);
  EXPECT_NEAR(lights.right.y, 0.0544, 5e-4);
  EXPECT_NEAR(lights.left.brightness, 1, 1e-3);
  EXPECT_STREQ(lights.right.id, "right");

  screen.Wait(33ms);
  // One frame later nothing of the red is left: a game's colours are not faded.
  const auto yellow = screen.Show(TestFrame(640, 360, {255, 255, 0})).left;
  EXPECT_NEAR(yellow.x, 0.4496, 5e-4);
  EXPECT_NEAR(yellow.y, 0.4900, 5e-4);
}

TEST(FrameRenderer, FilmsFadeInWhateverTheFrameRate) {
  const TestFrame white(640, 360, {255, 255, 255});
  Screen screen(ScreenContent::kVideo);
  EXPECT_NEAR(screen.Show(white).left.brightness, 0.271, 1e-3);
  // The clock stands still, so a second frame must not carry the fade any further.
  EXPECT_NEAR(screen.Show(white).left.brightness, 0.271, 1e-3) << "no time has passed";

  Screen slow(ScreenContent::kVideo), fast(ScreenContent::kVideo);
  slow.Show(white);
  fast.Show(white);
  slow.Wait(100ms);
  // Nine steps here and a tenth below bring the fast screen to the same 100 ms that the slow one
  // passes in a single step. Equal brightness means that the fade follows the time and not the
  // number of frames.
  for (int i = 0; i < 9; ++i) {
    fast.Wait(100ms / 10);
    fast.Show(white);
  }
  fast.Wait(100ms / 10);
  EXPECT_NEAR(fast.Show(white).left.brightness, slow.Show(white).left.brightness, 1e-3);
  slow.Wait(2s);
  EXPECT_NEAR(slow.Show(white).left.brightness, 1, 1e-3);
}

TEST(FrameRenderer, ABlackFrameLeavesAGlimmer) {
  Screen screen(ScreenContent::kVideo);
  EXPECT_NEAR(screen.Show(TestFrame(640, 360)).left.brightness, 0.013, 1e-3);
}

TEST(FrameRenderer, SoundBrightensTheSideItComesFrom) {
  constexpr float kInfinite = std::numeric_limits<float>::infinity();
  // Dim, so that there is room to grow brighter; a white frame already stands at 1.
  const TestFrame dim(640, 360, {16, 16, 16});
  // The measure for all cases: the brightness when no levels are passed.
  const double silence = Screen(ScreenContent::kGame).Show(dim).left.brightness;
  const struct {
    const char* what;
    GraphicsAudioLevels levels;
    // On the left and on the right light. In the first case the right side is silent and so grows
    // darker, as both do in the second.
    int left, right;  // 1 brighter than without sound, 0 alike, -1 darker.
  } cases[] = {
      {"loud on the left", {1, 1, 4, 0, 0}, 1, -1},
      {"silence dims a game a little", {1, 1, 0, 0, 0}, -1, -1},
      {"no levels", {1, 0, 4, 4, 0}, 0, 0},
      {"another version", {2, 1, 4, 4, 0}, 0, 0},
      {"not finite", {1, 1, 4, kInfinite, 0}, 0, 0},
  };
  const auto change = [&](double brightness) {
    // Gives the sign of the change, and 0 within a thousandth.
    return (brightness > silence + 1e-3) - (brightness < silence - 1e-3);
  };
  for (const auto& c : cases) {
    const auto lights = Screen(ScreenContent::kGame).Show(dim, &c.levels);
    EXPECT_EQ(change(lights.left.brightness), c.left) << c.what;
    EXPECT_EQ(change(lights.right.brightness), c.right) << c.what;
  }
}

TEST(VideoExports, RefuseWhatTheyCannotUse) {
  const TestFrame frame(64, 36, {255, 255, 255});
  const BgraFrame good = frame.View();
  BgraFrame shortRows = good;
  // A row of 64 pixels of four bytes needs 256, so this is one byte short.
  shortRows.stride = 255;
  BgraFrame noRows = good;
  noRows.height = 0;
  const RenderFixture fixture{"light", 0, 0, 0};
  RenderFixtureColor color{};
  // A mark that no valid colour has. It must survive each refused call and be gone after a good
  // one.
  color.red = 42;
  const struct {
    const char* what;
    const BgraFrame* frame;
    const RenderFixture* fixtures;
    int32_t count;
    // 1 for arguments that are missing or empty, 2 for a frame whose layout does not fit.
    int32_t status;
  } cases[] = {
      {"no frame", nullptr, &fixture, 1, 1},          {"no lights", &good, &fixture, 0, 1},
      {"lights missing", &good, nullptr, 1, 1},       {"an empty frame", &noRows, &fixture, 1, 1},
      {"rows too short", &shortRows, &fixture, 1, 2},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(hue_recovered_render_video_bgra(c.frame, c.fixtures, c.count, &color), c.status)
        << c.what;
    EXPECT_EQ(
        hue_recovered_render_game_bgra_with_audio(c.frame, c.fixtures, c.count, nullptr, &color),
        c.status)
        << c.what;
    EXPECT_EQ(color.red, 42) << c.what;
  }
  EXPECT_EQ(hue_recovered_render_game_bgra(&good, &fixture, 1, &color), 0);
  EXPECT_NE(color.red, 42);

  // One more than there are regions: room for 13 is refused, while room for 15 is accepted and the
  // last entry keeps its mark.
  RoiColor regions[15]{};
  regions[14].red = 42;
  EXPECT_EQ(hue_recovered_analyse_video_bgra(&good, regions, 13), 1);
  EXPECT_EQ(hue_recovered_analyse_video_bgra(&good, regions, 15), 0);
  EXPECT_EQ(regions[14].red, 42) << "there are fourteen regions";
}

TEST(VideoExports, SamplesOfTheCallersChoiceHaveTheirColor) {
  // The samples lie one after another in the order of the regions: the first pixel belongs to
  // region 1, the next two to region 3. The call is not told how long the samples are, so the
  // counts must not add up to more than there are.
  int32_t counts[14] = {0, 1, 0, 2};
  const uint8_t samples[] = {10, 20, 30, 255, 51, 0, 0, 255, 51, 0, 0, 255};
  RoiColor regions[14]{};
  ASSERT_EQ(hue_recovered_analyse_video_samples_bgra(samples, counts, 14, regions, 14), 0);
  EXPECT_EQ(regions[0].sample_count, 0u);
  EXPECT_DOUBLE_EQ(regions[1].red, 30 / 255.0);
  EXPECT_DOUBLE_EQ(regions[1].blue, 10 / 255.0);
  EXPECT_DOUBLE_EQ(regions[3].blue, 0.2);
  counts[5] = -1;
  EXPECT_EQ(hue_recovered_analyse_video_samples_bgra(samples, counts, 14, regions, 14), 1);
}
