/*
 * Implements the C interface of the library. Each function turns plain structs into the internal
 * types, runs the work inside Guarded with kFailed as the fallback, and answers with a status
 * code. An extraction goes through the extractor, is extended if it found too few colours, and is
 * then written out together with one white and brightness for the whole palette. Arguments are
 * checked before pointers are followed or results written.
 */
#include <algorithm>

#include "color/guarded.h"
#include "color/mapper.h"
#include "color/rgb.h"
#include "color/temperature.h"
#include "reverse/debug_record.h"
#include "reverse/palette_extension.h"
#include "reverse/palette_extractor.h"
#include "tintmill.h"

namespace hue_reverse {
namespace {

using hue_palette::PixelFormat;
using hue_recovered::Guarded;
using hue_recovered::Rgb;
using hue_recovered::Xy;

constexpr int32_t kOk = 0;
constexpr int32_t kBadArgument = -1;
constexpr int32_t kFailed = -2;
// WriteEntries copies without a limit of its own, so larger counts have to be refused before the
// work starts.
constexpr int32_t kMaxColors = 16;

bool IsCount(int32_t count) { return count >= 1 && count <= kMaxColors; }

// Entries beyond `count` are not cleared and keep what the caller had there.
void WriteEntries(const Palette& palette, HuePaletteResult& out) {
  out.count = static_cast<int32_t>(palette.size());
  std::transform(palette.begin(), palette.end(), out.entries, [](const WeightedRgb& color) {
    return HueWeightedRgb{color.red, color.green, color.blue, color.weight};
  });
}

// The white that a colour is a tint of. Strong colours are taken for weak tints.
double KelvinOf(const Rgb& color) {
  constexpr double kWeakTint = 0.02;
  const Xy xy = hue_recovered::Warp2021RgbToXy(color);
  const double white = LocusReferenceX(xy);
  // With a white at x = 0.40, a strong red at 0.64 is pulled back to 0.42.
  const double x = std::clamp(xy.x, white - kWeakTint, white + kWeakTint);
  // A vivid green would end beyond all colours, where there is no temperature.
  const Xy tint = {x, std::min(xy.y, 0.999 - x)};
  // The limits also bound the average in WriteWhite, to between about 154 and 455 mired.
  return std::clamp(hue_recovered::ColorTemperature::CctCieFromXy(tint), 2200.0, 6500.0);
}

// The one white and brightness that suit the palette; 4000 K when no colour has a weight.
void WriteWhite(const Palette& palette, HuePaletteResult& out) {
  double weight = 0;
  double mired = 0;
  double brightness = 0;
  for (const WeightedRgb& color : palette) {
    // Written as a negation so that a weight that is not a number is skipped along with zero and
    // negative ones.
    if (!(color.weight > 0)) continue;
    weight += color.weight;
    // The mean is taken in mired, not in kelvin. Equal weights at 2500 K and 5000 K are 400 and
    // 200 mired, which gives 300 mired or 3333 K, where a mean of kelvins would give 3750 K.
    mired += color.weight * 1e6 / KelvinOf(color);
    brightness += color.weight * LargestChannel(color);
  }
  const bool known = weight > 1e-12;
  out.mired = known ? mired / weight : 250;
  out.kelvin = 1e6 / out.mired;
  out.brightness = known ? brightness / weight : 1;
}

bool IsComplete(const HueExtractPaletteRequest& request) {
  return request.pixels != nullptr && request.width > 0 && request.height > 0 &&
         request.stride > 0 && IsCount(request.paletteSize);
}

// Rows that overlap would be read beyond the end of the picture.
bool HoldsItsPixels(const HueExtractPaletteRequest& request) {
  // The 64-bit type makes the product below 64 bits wide too, so a huge width does not overflow.
  // At 4 bytes per pixel, a width of 100 needs a stride of at least 400.
  const int64_t bytes = BytesPerPixel(static_cast<PixelFormat>(request.pixelFormat));
  return request.stride >= request.width * bytes;
}

int32_t Extract(const HueExtractPaletteRequest& request, HuePaletteResult& out) {
  const hue_palette::ImageView image = {request.pixels, request.width, request.height,
                                        request.stride,
                                        static_cast<PixelFormat>(request.pixelFormat)};
  Palette palette = ExtractHueLikePalette(image, request.paletteSize, {});
  // An empty palette has no colour to extend from. It is returned with kOk, a count of 0 and the
  // default white.
  if (!palette.empty() && static_cast<int32_t>(palette.size()) < request.paletteSize) {
    palette = ExtendHueLikePalette(palette, request.paletteSize);
  }
  WriteEntries(palette, out);
  WriteWhite(palette, out);
  return kOk;
}

// Brightness is the largest channel as given, without clamping, and the weight of the colour is
// ignored. The converter is a parameter because both exported directions from RGB differ only in
// it.
int32_t RgbToXyb(const HueWeightedRgb* color, HueXy* out, double* brightness,
                 Xy (*convert)(const Rgb&)) {
  if (color == nullptr || out == nullptr || brightness == nullptr) return kBadArgument;
  const Rgb rgb = {color->red, color->green, color->blue};
  const Xy xy = convert(rgb);
  *out = {xy.x, xy.y};
  *brightness = std::max({rgb.red, rgb.green, rgb.blue});
  return kOk;
}

}  // namespace
}  // namespace hue_reverse

using namespace hue_reverse;

int32_t hue_extract_palette(const HueExtractPaletteRequest* request, HuePaletteResult* out) {
  // The order matters: the null tests must come before the request is dereferenced.
  if (request == nullptr || out == nullptr || !IsComplete(*request) || !HoldsItsPixels(*request)) {
    return kBadArgument;
  }
  const int32_t status = Guarded(kFailed, [&] { return Extract(*request, *out); });
  // Extract may have stopped after writing part of the result, so the totals are cleared. After
  // kBadArgument the result is not touched at all.
  if (status != kOk) {
    out->count = 0;
    out->kelvin = out->mired = out->brightness = 0;
  }
  return status;
}

int32_t hue_extend_palette(const HueWeightedRgb* colors, int32_t color_count, int32_t target_count,
                           HuePaletteResult* out) {
  if (colors == nullptr || out == nullptr || !IsCount(color_count) || !IsCount(target_count)) {
    return kBadArgument;
  }
  const int32_t status = Guarded(kFailed, [&] {
    Palette palette;
    for (int32_t i = 0; i < color_count; ++i) {
      palette.push_back({{colors[i].red, colors[i].green, colors[i].blue}, colors[i].weight});
    }
    // Only the entries and their count are written here; kelvin, mired and brightness keep the
    // caller's values.
    WriteEntries(ExtendHueLikePalette(palette, target_count), *out);
    return kOk;
  });
  if (status != kOk) out->count = 0;
  return status;
}

int32_t hue_rgb_to_xyb_2021(const HueWeightedRgb* color, HueXy* out, double* brightness_out) {
  return Guarded(kFailed, [&] {
    // The lambda captures nothing, so it converts to the function pointer that RgbToXyb takes.
    return RgbToXyb(color, out, brightness_out,
                    [](const Rgb& rgb) { return hue_recovered::Warp2021RgbToXy(rgb); });
  });
}

int32_t hue_rgb_to_xyb_legacy(const HueWeightedRgb* color, HueXy* out, double* brightness_out) {
  return Guarded(kFailed, [&] {
    return RgbToXyb(color, out, brightness_out, hue_recovered::ConvertRgbToXybLegacy);
  });
}

int32_t hue_xyb_to_rgb_2021(const HueXy* xy, double brightness, HueWeightedRgb* out) {
  if (xy == nullptr || out == nullptr || brightness < 0) return kBadArgument;
  return Guarded(kFailed, [&] {
    const Rgb rgb = hue_recovered::Warp2021XyToRgb({xy->x, xy->y}, brightness);
    *out = {rgb.red, rgb.green, rgb.blue, 0};
    return kOk;
  });
}

int32_t hue_set_debug_jsonl_path(const char* path) {
  return Guarded(kFailed, [&] {
    // A null path counts as the empty one, which ends the recording.
    SetDebugJsonlPath(path == nullptr ? "" : path);
    return kOk;
  });
}
