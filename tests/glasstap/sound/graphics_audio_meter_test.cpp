/*
 * Checks the levels that GraphicsAudioMeter makes from two channels of sound. ProcessBlock() sets
 * targets from one block and a time in milliseconds; Feed() takes shorter pieces as well, gathers
 * them into blocks and answers levels that follow the targets. Time is an argument, so twelve
 * seconds pass without waiting.
 */
#include "graphics_audio_meter.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "tones.h"

namespace desktop_capture {
namespace {

constexpr size_t kBlock = GraphicsAudioMeter::kBlock;

TEST(GraphicsAudioMeter, FollowsTheBalanceOfTheSound) {
  // Each side is divided by the louder one: 0.1 beside 0.4 gives 0.25 and 1. Silence has no louder
  // side and gives 0 and 1.
  const struct {
    const char* what;
    float left, right, left_level, right_level;
  } cases[] = {
      {"the louder side has all", 0.2f, 0.1f, 1, 0.5f},
      {"the right one, too", 0.1f, 0.4f, 0.25f, 1},
      {"one side only", 0.3f, 0, 1, 0},
      {"silence", 0, 0, 0, 1},
  };
  for (const auto& c : cases) {
    GraphicsAudioMeter meter;
    meter.ProcessBlock(std::vector(kBlock, c.left).data(), std::vector(kBlock, c.right).data(), 1);
    EXPECT_FLOAT_EQ(meter.targets().left, c.left_level) << c.what;
    EXPECT_FLOAT_EQ(meter.targets().right, c.right_level) << c.what;
  }
}

// Plays for this long, in blocks of 20 ms, and answers the highest level.
float Play(GraphicsAudioMeter& meter, uint64_t& now, float amplitude, uint64_t milliseconds) {
  const std::vector<float> sound = Tone(440, amplitude, kBlock);
  float highest = 0;
  for (const uint64_t end = now + milliseconds; now < end; now += 20) {
    meter.ProcessBlock(sound.data(), sound.data(), now);
    highest = std::max(highest, meter.targets().left);
  }
  return highest;
}

TEST(GraphicsAudioMeter, JumpsWhenSoundGetsLouderAfterTenSeconds) {
  GraphicsAudioMeter meter;
  uint64_t now = 1;
  EXPECT_EQ(Play(meter, now, 0.1f, 9'000), 1);
  // From 9 to 9.5 seconds the sound is three times as loud without a jump; at 11.5 seconds it
  // grows again and the level is 5 for one block.
  EXPECT_EQ(Play(meter, now, 0.3f, 500), 1) << "too early";
  EXPECT_EQ(Play(meter, now, 0.1f, 2'000), 1);
  EXPECT_EQ(Play(meter, now, 0.9f, 20), 5);
  EXPECT_EQ(Play(meter, now, 0.9f, 20), 1) << "no longer a change";
}

TEST(GraphicsAudioMeter, LearnsAnewAfterAPause) {
  GraphicsAudioMeter meter;
  uint64_t now = 1;
  Play(meter, now, 0.3f, 12'000);
  // After a pause of 1.5 seconds the twelve before no longer count, and the 5 that follow are
  // under ten, so there is no jump.
  now += 1'500;
  EXPECT_EQ(Play(meter, now, 0.9f, 5'000), 1);
}

TEST(GraphicsAudioMeter, AnswersLevelsThatRiseAtOnceAndFallSlowly) {
  GraphicsAudioMeter meter;
  meter.SetBaseScale(2);
  const std::vector<float> loud(kBlock, 0.5f), silence(kBlock);
  // 1000 samples are kept until the next 24 complete the block.
  EXPECT_EQ(meter.Feed({loud.data(), 1000}, {loud.data(), 1000}, 0).right, 0) << "not yet a block";
  EXPECT_FLOAT_EQ(meter.Feed({loud.data(), 24}, {loud.data(), 24}, 0).right, 2);
  // A fall takes a tenth of the level at each call, not each block: 2 to 1.8, then to 1.62 with a
  // single sample.
  EXPECT_FLOAT_EQ(meter.Feed({loud.data(), kBlock}, {silence.data(), kBlock}, 0).right, 1.8f);
  EXPECT_FLOAT_EQ(meter.Feed({loud.data(), 1}, {silence.data(), 1}, 0).right, 1.62f);
}

}  // namespace
}  // namespace desktop_capture
