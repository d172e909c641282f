#include "segment_colors.h"

#include <algorithm>
#include <cmath>

#include "random.h"
#include "rate.h"

namespace desktop_capture {
namespace {

constexpr int kPaletteLength = 30;
constexpr Lab kWhite{100, 0, 0};

// The white of sRGB.
constexpr float kWhiteX = 0.95047f, kWhiteZ = 1.08883f;

// CIE's curve of lightness, and its way back.
float LabCurve(float t) { return t > 0.008856452f ? std::cbrt(t) : t / 0.12841856f + 0.13793103f; }
float LabCurveBack(float t) {
  return t > 0.20689656f ? t * t * t : (t - 0.13793103f) * 0.12841856f;
}

Lab LabOfXyz(float X, float Y, float Z) {
  const float x = LabCurve(X / kWhiteX), y = LabCurve(Y), z = LabCurve(Z / kWhiteZ);
  return {116 * y - 16, 500 * (x - y), 200 * (y - z)};
}

float SrgbDecode(uint8_t byte) {
  const float c = float(byte) / 255;
  return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f);
}

}  // namespace

Lab LabOfSrgb(const uint8_t* rgb) {
  const float r = SrgbDecode(rgb[0]), g = SrgbDecode(rgb[1]), b = SrgbDecode(rgb[2]);
  return LabOfXyz(0.4124564f * r + 0.3575761f * g + 0.1804375f * b,
                  0.2126729f * r + 0.7151522f * g + 0.072175f * b,
                  0.0193339f * r + 0.119192f * g + 0.9503041f * b);
}

Lab LabOfXy(Xy color) {
  const auto [x, y] = color;
  if (!std::isfinite(x) || !std::isfinite(y) || y <= 0.000001f) return kWhite;
  return LabOfXyz(x / y, 1, std::max((1 - x - y) / y, 0.f));
}

Xy XyOfLab(const Lab& color) {
  const float y = (std::clamp(color.L, 0.f, 100.f) + 16) / 116;
  const float X = kWhiteX * LabCurveBack(y + color.a / 500);
  const float Y = LabCurveBack(y);
  const float Z = kWhiteZ * LabCurveBack(y - color.b / 200);
  const float sum = X + Y + Z;
  if (!(sum > 0.000001f)) return {0.3127f, 0.329f};
  return {X / sum, Y / sum};
}

void SegmentColors::SetPalette(std::span<const float> xy_pairs,
                               std::span<const uint8_t> rgb_bytes) {
  const size_t points = xy_pairs.size() / 2;
  if (points == 0) return;
  const bool first = palette_.empty();
  const bool with_rgb = rgb_bytes.size() >= 3 * points;
  palette_.clear();
  for (size_t i = 0; i < kPaletteLength; ++i) {
    const size_t point = i % points;
    palette_.push_back(with_rgb ? LabOfSrgb(&rgb_bytes[3 * point])
                                : LabOfXy({xy_pairs[2 * point], xy_pairs[2 * point + 1]}));
  }
  PickTargets();
  if (first) current_ = targets_;
}

void SegmentColors::Tick(float seconds, float rate, float power) {
  since_pick_ += seconds;
  if (since_pick_ >= 1) {
    if (!palette_.empty()) PickTargets();
    since_pick_ = 0;
  }
  const float share = ShareOfWay(rate, power);
  for (int i = 0; i < kSegments; ++i) {
    Lab& color = current_[i];
    color.L += (targets_[i].L - color.L) * share;
    color.a += (targets_[i].a - color.a) * share;
    color.b += (targets_[i].b - color.b) * share;
  }
}

// Walks through the palette: first all of it, then one third after the other.
void SegmentColors::PickTargets() {
  constexpr int kThird = kPaletteLength / 3;
  constexpr struct {
    int first, count;
  } kRanges[] = {{0, kPaletteLength}, {kThird, kThird}, {2 * kThird, kThird}, {0, kThird}};
  const auto range = kRanges[phase_];
  phase_ = (phase_ + 1) % 4;
  for (int i = 0; i < kSegments; ++i) {
    targets_[i] = PickAwayFrom(current_[i], range.first, range.count);
  }
}

// A change that one can see, if the palette has one.
Lab SegmentColors::PickAwayFrom(const Lab& color, int first, int count) {
  Lab picked;
  for (int draws = 0; draws < 11; ++draws) {
    picked = palette_[first + DrawBelow(uint32_t(count), generator_)];
    if (std::abs(picked.a - color.a) >= 25 || std::abs(picked.b - color.b) >= 25) break;
  }
  return picked;
}

}  // namespace desktop_capture
