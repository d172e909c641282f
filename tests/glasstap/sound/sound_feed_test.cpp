/*
 * Drives a SoundFeed with a clock that moves only when a test moves it. Play sends a packet at the
 * current time; Step goes on by 20 ms, lets the feed fill in silence and then asks for a rhythm.
 * Taking turns with both imitates live sound, and Step alone a device that sends nothing.
 * FillSilence runs before Tick, so silence that is filled in can count in the same step.
 */
#include "sound_feed.h"

#include <gtest/gtest.h>

#include <limits>

#include "tones.h"

namespace desktop_capture {
namespace {

using namespace std::chrono_literals;

constexpr float kNan = std::numeric_limits<float>::quiet_NaN();

class SoundFeedTest : public testing::Test {
 protected:
  // A packet of 20 ms.
  std::optional<SoundLevels> Play(float amplitude, int sample_rate = 48000) {
    // A fiftieth of a second is 960 samples at 48000 Hz and 882 at 44100 Hz. Starting at sample_
    // keeps the tone free of jumps between packets.
    const std::vector<float> tone = Tone(100, amplitude, sample_rate / 50, sample_, sample_rate);
    sample_ += int64_t(tone.size());
    return feed_.Process({{1, sample_rate, 4, 32, 32, true}, tone.data(), tone.size()}, now_);
  }

  // As a session does every 20 ms.
  std::optional<Rhythm> Step() {
    now_ += 20ms;
    silence_ = feed_.FillSilence(now_);
    return feed_.Tick(20ms);
  }

  SoundFeed feed_;
  std::chrono::nanoseconds now_ = 1h;
  std::optional<SoundLevels> silence_;
  int64_t sample_ = 0;
};

TEST_F(SoundFeedTest, MeasuresEachPacket) {
  const auto levels = Play(0.5f);
  ASSERT_TRUE(levels);
  EXPECT_NEAR(levels->peak, 0.5, 0.001);
  EXPECT_EQ(levels->captured_at, now_);
  EXPECT_FALSE(feed_.Process({{0, 48000, 4, 32, 32, true}, &now_, 1}, now_)) << "no channels";
}

// Windows sends nothing while nothing plays. The last loud moment must not stay on the lights.
TEST_F(SoundFeedTest, HearsSilenceWhenNoPacketsCome) {
  feed_.SetSensitivity(2);
  std::optional<Rhythm> rhythm;
  for (int i = 0; i < 50; ++i) {
    Play(0.5f);
    rhythm = Step();
    EXPECT_FALSE(silence_);
  }
  ASSERT_TRUE(rhythm);
  EXPECT_EQ(rhythm->segments[0].brightness, 1);

  // The last packet is already 20 ms old here, so these steps stand 40, 60 and 80 ms after it. The
  // step after them, at 100 ms, is the first that fills in silence.
  for (int i = 0; i < 3; ++i) Step();
  EXPECT_FALSE(silence_) << "packets may be late";
  Step();
  ASSERT_TRUE(silence_);
  EXPECT_EQ(silence_->peak, 0);
  // Four seconds of silence bring the light down to 0.1, the silent level of sensitivity 2.
  for (int i = 0; i < 200; ++i) rhythm = Step();
  EXPECT_NEAR(rhythm->segments[0].brightness, 0.1f, 0.001f);

  now_ += 10h;  // The machine slept.
  EXPECT_TRUE(Step());
  Play(0.5f);
  // The comma runs Step first, so silence_ is the answer of that very step: a real packet ends the
  // filling.
  EXPECT_FALSE((Step(), silence_));
}

TEST_F(SoundFeedTest, ShowsARhythmAlsoWhenNothingHasPlayedYet) {
  // The first step has no block to show yet. Eleven more, 240 ms in all, must have filled one with
  // silence.
  EXPECT_FALSE(Step());
  for (int i = 0; i < 10; ++i) Step();
  EXPECT_TRUE(Step());
}

TEST_F(SoundFeedTest, GivesTheAnalyserWholeBlocks) {
  const std::vector<float> samples(700);
  const auto hear = [&](size_t count, int sample_rate = 48000) {
    feed_.Process({{1, sample_rate, 4, 32, 32, true}, samples.data(), count}, now_);
    return feed_.Tick(20ms).has_value();
  };
  EXPECT_FALSE(hear(511));
  EXPECT_TRUE(hear(1));
  // The first device has already given a rhythm, yet after the change of sample rate there is none
  // until 511 + 1 new samples make a block.
  EXPECT_FALSE(hear(511, 44100)) << "another device begins anew";
  EXPECT_TRUE(hear(1, 44100));
}

TEST_F(SoundFeedTest, KeepsItsSettingsForEveryDevice) {
  feed_.SetSensitivity(9);
  feed_.SetMasterBrightness(0.5f);
  // The last 0.5 has no partner. Only the whole pair counts, so the colour must be the one at x =
  // 0.64.
  feed_.SetPalette({0.64f, 0.33f, 0.5f}, {});
  // The second rate makes the feed begin anew, so its round passes only if the settings are
  // applied again. With a master of 0.5 the light must stay below 0.9, which it would exceed at
  // full brightness.
  for (const int sample_rate : {48000, 44100}) {
    std::optional<Rhythm> rhythm;
    for (int i = 0; i < 20; ++i) {
      Play(0.5f, sample_rate);
      rhythm = Step();
    }
    ASSERT_TRUE(rhythm);
    EXPECT_NEAR(rhythm->segments[0].x, 0.64f, 0.001f);
    EXPECT_GT(rhythm->segments[0].brightness, 0.5f);
    EXPECT_LT(rhythm->segments[0].brightness, 0.9f);
  }
}

TEST_F(SoundFeedTest, TakesNoSettingThatMakesNoSense) {
  // Comparisons with NaN are false, so a plain range check can let it through. Full brightness and
  // a high level below show that the values from before still hold.
  feed_.SetMasterBrightness(kNan);
  feed_.SetBaseScale(kNan);
  std::optional<SoundLevels> levels;
  for (int i = 0; i < 60; ++i) {
    levels = Play(0.5f);
    Step();
  }
  EXPECT_EQ(Step()->segments[0].brightness, 1);
  EXPECT_GT(levels->right, 4) << "the top level";
}

}  // namespace
}  // namespace desktop_capture
