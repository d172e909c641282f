/*
 * Renders a wheel as a PNG with a round, soft-edged outline. A request is checked first, because
 * the buffer size and the anchor copies rely on its limits. Then the native renderer fills the
 * pixels, their colours are made independent of alpha, the mask trims the alpha and the result is
 * encoded.
 */
#include "picker/wheel_image.h"

#include <algorithm>
#include <cmath>

#include "color/png_file.h"

namespace hue_reverse {
namespace {

PickerRenderRequest PickerRequestOf(const WheelImageRequest& request) {
  PickerRenderRequest picker = {};
  picker.mode = request.render_value_b;
  picker.size = request.size;
  picker.invert_y = request.render_value_a;
  picker.special_style = request.render_value_c;
  picker.anchor_count = static_cast<int32_t>(request.anchor_count);
  // The count must have passed ProblemOf, which allows at most 8. Slots beyond it keep the zeros
  // from the initialisation.
  std::copy_n(request.anchor_points, request.anchor_count, picker.anchor_points);
  std::copy_n(request.anchor_data, request.anchor_count, picker.anchor_colors);
  return picker;
}

int32_t Render(const WheelImageRequest& request, std::span<uint8_t> pixels) {
  // Fits, as the largest picture takes 4096 * 4096 * 4 = 67108864 bytes.
  const auto length = static_cast<int32_t>(pixels.size());
  // A temperature wheel uses only the size and render_value_a; anchors and the other render values
  // are ignored.
  if (request.temperature != 0) {
    const TemperatureRenderRequest temperature = {request.size, request.render_value_a};
    return hue_recovered_render_temperature_rgba(&temperature, pixels.data(), length);
  }
  const PickerRenderRequest picker = PickerRequestOf(request);
  return hue_recovered_render_picker_rgba(&picker, pixels.data(), length);
}

bool Fail(std::string* error, const std::string& message) {
  if (error != nullptr) *error = message;
  return false;
}

}  // namespace

// Null means that the request can be rendered. A radius too large for the picture is no problem,
// since the mask limits it.
const char* ProblemOf(const WheelImageRequest& request) {
  if (request.size < 1 || request.size > 4096) return "size must be in (0, 4096]";
  if (request.anchor_count > 8) return "anchor_count must be in [0, 8]";
  if (request.wheel_radius < 0) return "wheel_radius must be >= 0";
  return nullptr;
}

bool RenderWheelImagePng(const WheelImageRequest& request, std::vector<uint8_t>* png,
                         std::string* error) {
  if (const char* problem = ProblemOf(request)) return Fail(error, problem);
  std::vector<uint8_t> pixels(size_t(request.size) * request.size * 4);
  const int32_t code = Render(request, pixels);
  if (code != 0) return Fail(error, "native render failed with code " + std::to_string(code));
  // The mask changes the alpha alone, so the colours must not depend on it any more.
  hue_recovered::ConvertPremultipliedRgbaToStraight(pixels);
  ApplyCircularAlphaMask(request.size, request.wheel_radius, pixels);
  return hue_recovered::EncodeRgbaToPngBytes(request.size, request.size, pixels, png, error);
}

void ApplyCircularAlphaMask(int size, int wheelRadius, std::span<uint8_t> pixels) {
  // Pixel positions count from 0, so the middle of a picture of size 4 is 1.5, between two pixels.
  const float center = static_cast<float>(size - 1) * 0.5f;
  const float radius = std::min(static_cast<float>(wheelRadius), center);
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      const float dx = static_cast<float>(x) - center;
      const float dy = static_cast<float>(y) - center;
      // The edge fades over one pixel: with radius 100 the cover is 1 at distance 99.5, 0.5 at 100
      // and 0 from 100.5 on.
      const float covered = std::clamp(radius - std::sqrt(dx * dx + dy * dy) + 0.5f, 0.0f, 1.0f);
      uint8_t& alpha = pixels[(size_t(y) * size + x) * 4 + 3];
      // Scales the alpha that is there, so transparent pixels stay transparent; 255 at half cover
      // rounds to 128.
      alpha = static_cast<uint8_t>(std::round(static_cast<float>(alpha) * covered));
    }
  }
}

}  // namespace hue_reverse
