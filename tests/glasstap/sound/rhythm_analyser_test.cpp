/*
 * Feeds synthetic sine tones to a RhythmAnalyser and checks the brightness, colour, beats and
 * transition codes it answers. Most tests go through Listener, which turns seconds of sound into
 * Process and Tick calls on one running sample clock, so tones and silence follow each other as in
 * a live stream. The tests of the first tick and of the transition codes call the analyser
 * directly, because they need ticks of a chosen length.
 */
#include "rhythm_analyser.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "tones.h"

namespace desktop_capture {
namespace {

constexpr int kBlock = RhythmAnalyser::kBlock;

// Plays sounds to an analyser that is asked every 20 ms.
class Listener {
 public:
  explicit Listener(int sensitivity, int sample_rate = 48000)
      : sample_rate_(sample_rate), analyser_(sample_rate) {
    analyser_.SetSensitivity(sensitivity);
  }

  void Play(double hertz, float amplitude, double seconds) {
    // The end is counted from sample_, so successive calls carry on the same timeline. Only whole
    // blocks are processed, so a call may run past its end by less than one block, and the next
    // call starts from there.
    for (const int64_t end = sample_ + int64_t(seconds * sample_rate_); sample_ < end;) {
      analyser_.Process(Tone(hertz, amplitude, kBlock, sample_, sample_rate_));
      sample_ += kBlock;
      // Ticks are derived from the sample count in whole numbers, so they do not drift. At 48000
      // Hz one falls due every 960 samples, at 8000 Hz every 160, so a block can bring no tick or
      // several.
      for (; asked_ * sample_rate_ < sample_ * 50; ++asked_) Note(analyser_.Tick(0.02f));
    }
  }

  RhythmAnalyser& analyser() { return analyser_; }
  const Rhythm& shown() const { return shown_; }
  int beats() const { return beats_; }

 private:
  void Note(const Rhythm& rhythm) {
    shown_ = rhythm;
    // A beat between two checks would be lost in shown_, which keeps just the latest rhythm, so
    // beats are added up here.
    beats_ += rhythm.is_beat;
  }

  int64_t sample_rate_, sample_ = 0, asked_ = 0;
  RhythmAnalyser analyser_;
  Rhythm shown_;
  int beats_ = 0;
};

TEST(RhythmAnalyser, LightsTheFirstSegmentWithTheBass) {
  const struct {
    const char* what;
    int sensitivity;
    float loud, silent;
  } cases[] = {
      {"calm never gets dark", 0, 1, 1},
      {"usual", 1, 1, 0.24f},
      {"high", 2, 1, 0.1f},
      {"wild", 3, 1, 0},
      {"too high is wild", 7, 1, 0},
  };
  for (const auto& c : cases) {
    Listener listener(c.sensitivity);
    // Ten seconds of bass and twenty of silence give the brightness time to settle within 0.001 of
    // its final level.
    listener.Play(100, 0.5f, 10);
    EXPECT_NEAR(listener.shown().segments[0].brightness, c.loud, 0.001) << c.what;
    listener.Play(100, 0, 20);
    EXPECT_NEAR(listener.shown().segments[0].brightness, c.silent, 0.001) << c.what;
  }

  // In bytes, as a light gets it.
  Listener listener(2);
  listener.Play(100, 0.5f, 1);
  EXPECT_EQ(std::lround(listener.shown().segments[0].brightness * 255), 0xFF);
  // The silent level here is 0.1, and 0.1 * 255 = 25.5 rounds up to 26, which is 0x1A. Settling
  // slightly below 0.1 would give 25 and fail.
  listener.Play(100, 0, 4);
  EXPECT_EQ(std::lround(listener.shown().segments[0].brightness * 255), 0x1A);
}

TEST(RhythmAnalyser, HearsQuietMusicAsWellAsLoudMusic) {
  Listener quiet(2);
  quiet.Play(100, 0.02f, 2);
  EXPECT_EQ(quiet.shown().segments[0].brightness, 1);
}

TEST(RhythmAnalyser, FindsTheBeat) {
  Listener listener(2);
  // Twenty rounds of half a second, each a loud tenth and then a tone at a fortieth of its
  // amplitude, hold twenty beats. The bounds below allow five too few or too many.
  for (int i = 0; i < 20; ++i) {
    listener.Play(100, 0.8f, 0.1);
    listener.Play(100, 0.02f, 0.4);
  }
  EXPECT_GE(listener.beats(), 15);
  EXPECT_LE(listener.beats(), 25);

  const int before = listener.beats();
  listener.Play(100, 0, 10);
  EXPECT_LE(listener.beats() - before, 1) << "none in silence";
}

TEST(RhythmAnalyser, ShowsNothingBeforeTheFirstSound) {
  // The sample rate is 0, so the analyser must also cope with a rate that divides nothing.
  RhythmAnalyser analyser(0);
  // An x of 0 means that no colour is shown yet. It takes both a processed block, be it of zeros,
  // and a tick longer than 0 to change that.
  EXPECT_EQ(analyser.Tick(1).segments[0].x, 0);
  analyser.Process(std::vector<float>(kBlock));
  EXPECT_EQ(analyser.Tick(0).segments[0].x, 0) << "no time has passed";
  EXPECT_NE(analyser.Tick(1).segments[0].x, 0);
}

TEST(RhythmAnalyser, ChangesBrightnessTheFasterTheBiggerTheChange) {
  RhythmAnalyser analyser(48000);
  analyser.SetSensitivity(0);  // Shows 1.125 times the master brightness in silence.
  analyser.Process(std::vector<float>(kBlock));
  const struct {
    float change;
    int code;
  } cases[] = {{0.4f, 0},   {0.3f, 32},   {0.2f, 64},   {0.15f, 96},
               {0.1f, 128}, {0.06f, 160}, {0.03f, 192}, {0.01f, 224}};
  for (const auto& c : cases) {
    // Dividing by 1.125 cancels the factor of calm silence: for a change of 0.4 the master is 0.6
    // / 1.125 and the light shows 0.6. Each tick of 60 seconds reaches its target in one call, so
    // the second tick sees exactly the change from 0.2.
    analyser.SetMasterBrightness(0.2f / 1.125f);
    analyser.Tick(60);
    analyser.SetMasterBrightness((0.2f + c.change) / 1.125f);
    const Rhythm::Segment segment = analyser.Tick(60).segments[0];
    EXPECT_NEAR(segment.brightness, 0.2f + c.change, 0.001f);
    EXPECT_EQ(segment.transition_code, c.code) << c.change;
  }
  // Although 0.003 * 255 would still round to 1, the answer must be exactly 0.
  analyser.SetMasterBrightness(0.003f / 1.125f);
  EXPECT_EQ(analyser.Tick(60).segments[0].brightness, 0) << "too faint for a light";
}

TEST(RhythmAnalyser, SurvivesWhatIsNoSound) {
  Listener listener(2);
  // A NaN that entered a running value would stay there, since sums with it are NaN again. Silence
  // afterwards reaches the usual 0.1 of this sensitivity only if these blocks left no trace.
  listener.analyser().Process(std::vector(kBlock, std::numeric_limits<float>::quiet_NaN()));
  listener.analyser().Process(std::vector(kBlock, std::numeric_limits<float>::infinity()));
  listener.Play(100, 0, 4);
  EXPECT_NEAR(listener.shown().segments[0].brightness, 0.1f, 0.01f) << "it was silence";
}

// A headset in a call has no room for the highest notes.
TEST(RhythmAnalyser, WorksAtEverySampleRate) {
  // At 8000 Hz no tone above 4000 Hz can exist, so the 3000 Hz tone below still fits the lowest
  // rate.
  for (const int sample_rate : {8000, 16000, 44100, 192000}) {
    Listener listener(2, sample_rate);
    for (int i = 0; i < 10; ++i) {
      listener.Play(100, 0.5f, 0.2);
      listener.Play(3000, 0.5f, 0.2);
    }
    listener.Play(100, 0, 8);
    for (const auto& segment : listener.shown().segments) {
      EXPECT_LT(segment.brightness, 0.11f) << sample_rate;
    }
  }
}

// Bands change places with the beat, else two segments would show the same two bands all evening.
TEST(RhythmAnalyser, LetsBandsChangePlaces) {
  Listener listener(3);
  std::set<bool> second_is_lit;
  for (int i = 0; i < 60; ++i) {
    listener.Play(370, 0.5f, 0.2);
    // The set ends with two entries only if the second segment was bright after some tones and
    // dark after others. Were the bands fixed to their segments, the same tone would give the same
    // answer each round.
    second_is_lit.insert(listener.shown().segments[1].brightness > 0.5f);
    listener.Play(370, 0, 0.2);
  }
  EXPECT_EQ(second_is_lit.size(), 2u);
}

}  // namespace
}  // namespace desktop_capture
