/*
 * Checks how SamplesOf turns the raw bytes of a packet into left and right floats from -1 to 1.
 * The tables describe a packet by its SoundFormat: channels, sample rate, bytes per frame, bits,
 * valid bits and whether it holds floats. Results are compared exactly, which works because the
 * expected values are exact in binary.
 */
#include "sound_samples.h"

#include <gtest/gtest.h>

#include <bit>
#include <limits>

namespace desktop_capture {
namespace {

constexpr float kNan = std::numeric_limits<float>::quiet_NaN();

TEST(SoundSamples, UnderstandEveryKindOfNumber) {
  const struct {
    const char* what;
    int bits, valid_bits;
    bool is_float;
    // The lowest bytes come first in memory, so the address of this number serves for each width.
    // For 24 bits, 0xC00000 is -4194304, and divided by 8388608 that is -0.5. For 8 bits, 0x40 is
    // 64, and (64 - 128) / 128 is -0.5 too.
    uint64_t stored;
    float sample;
  } cases[] = {
      {"the lowest of 16 bits", 16, 16, false, 0x8000, -1},
      {"the highest of 16 bits", 16, 16, false, 0x7FFF, 32767 / 32768.f},
      {"8 bits have no sign", 8, 8, false, 0x40, -0.5f},
      {"24 bits, negative", 24, 24, false, 0xC00000, -0.5f},
      {"32 bits", 32, 32, false, 0x40000000, 0.5f},
      {"24 of 32 bits, noise below", 32, 24, false, 0x400000FF, 0.5f},
      {"0 valid bits mean all", 32, 0, false, 0x40000000, 0.5f},
      {"a float", 32, 32, true, std::bit_cast<uint32_t>(0.25f), 0.25f},
      {"a float that is too loud", 32, 32, true, std::bit_cast<uint32_t>(1.5f), 1},
      {"a float that is no number", 32, 32, true, std::bit_cast<uint32_t>(kNan), 0},
      {"a double", 64, 64, true, std::bit_cast<uint64_t>(-2.0), -1},
      {"a width that nobody has", 40, 40, false, 0xFFFFFFFFFF, 0},
  };
  for (const auto& c : cases) {
    const SoundPacket packet{
        {1, 48000, c.bits / 8, c.bits, c.valid_bits, c.is_float}, &c.stored, 1};
    EXPECT_EQ(SamplesOf(packet).left, std::vector{c.sample}) << c.what;
  }
}

TEST(SoundSamples, AreThoseOfTheFirstTwoChannels) {
  // Read as three channels this is two frames: 0x4000, -0x4000, 0x7FFF and 0x2000, 0, 0x7FFF. The
  // loud third channel must not show up in either result.
  const int16_t surround[] = {0x4000, -0x4000, 0x7FFF, 0x2000, 0, 0x7FFF};
  const StereoSamples both = SamplesOf({{3, 48000, 6, 16, 16, false}, surround, 2});
  EXPECT_EQ(both.left, (std::vector{0.5f, 0.25f}));
  EXPECT_EQ(both.right, (std::vector{-0.5f, 0.f}));

  const StereoSamples mono = SamplesOf({{1, 48000, 2, 16, 16, false}, surround, 2});
  EXPECT_EQ(mono.right, mono.left);

  // Without data the two frames still count and come out as zeros, not as an empty list.
  const StereoSamples silent = SamplesOf({{2, 48000, 4, 16, 16, false}, nullptr, 2});
  EXPECT_EQ(silent.left, (std::vector{0.f, 0.f}));
}

TEST(SoundSamples, AreNoneWhenTheLayoutDoesNotFit) {
  const int16_t data[8] = {};
  // In turn: no channels, frames of 0 bytes, samples of 7 bits, and frames of 3 bytes where two
  // channels of 16 bits need 4.
  const SoundFormat broken[] = {
      {0, 48000, 4, 16, 16, false},
      {2, 48000, 0, 16, 16, false},
      {2, 48000, 4, 7, 7, false},
      {2, 48000, 3, 16, 16, false},
  };
  for (const SoundFormat& format : broken) EXPECT_TRUE(SamplesOf({format, data, 1}).left.empty());
}

}  // namespace
}  // namespace desktop_capture
