#include "sound_samples.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>

namespace desktop_capture {
namespace {

template <typename Number>
Number Read(const uint8_t* bytes) {
  Number number;
  std::memcpy(&number, bytes, sizeof(number));
  return number;
}

template <typename Number>
float FromFloat(Number number) {
  return std::isfinite(number) ? float(std::clamp<Number>(number, -1, 1)) : 0;
}

// Of 32 stored bits the lowest may be meaningless.
float FromInt32(int32_t number, int valid_bits) {
  const int valid = valid_bits > 0 && valid_bits < 32 ? valid_bits : 32;
  return float(std::ldexp(double(number >> (32 - valid)), 1 - valid));
}

float SampleAt(const uint8_t* bytes, const SoundFormat& format) {
  if (format.is_float && format.bits_per_sample == 32) return FromFloat(Read<float>(bytes));
  if (format.is_float && format.bits_per_sample == 64) return FromFloat(Read<double>(bytes));
  switch (format.bits_per_sample) {
    case 8:
      return float(bytes[0] - 128) / 128;
    case 16:
      return float(Read<int16_t>(bytes)) / 32768;
    case 24: {
      const uint32_t top = uint32_t(bytes[0]) << 8 | bytes[1] << 16 | uint32_t(bytes[2]) << 24;
      return FromInt32(int32_t(top), 24);
    }
    case 32:
      return FromInt32(Read<int32_t>(bytes), format.valid_bits);
  }
  return 0;
}

bool MakesSense(const SoundFormat& format) {
  return format.sample_rate > 0 && format.channels > 0 && format.bits_per_sample >= 8 &&
         format.bytes_per_frame >= format.channels * (format.bits_per_sample / 8);
}

}  // namespace

StereoSamples SamplesOf(const SoundPacket& packet) {
  const SoundFormat& format = packet.format;
  if (!MakesSense(format)) return {};
  StereoSamples samples{std::vector<float>(packet.frames), std::vector<float>(packet.frames)};
  if (!packet.data) return samples;
  const size_t to_right = format.channels > 1 ? format.bits_per_sample / 8 : 0;
  const auto* frame = static_cast<const uint8_t*>(packet.data);
  for (size_t i = 0; i < packet.frames; ++i, frame += format.bytes_per_frame) {
    samples.left[i] = SampleAt(frame, format);
    samples.right[i] = SampleAt(frame + to_right, format);
  }
  return samples;
}

}  // namespace desktop_capture
