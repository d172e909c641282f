/*
 * Offers two functions that return codes: one turns a picture into a palette with its light values
 * and white, the other sets where a report on it is written. ProcessImage checks the format, lets
 * MakePalette run the colour steps, writes the report if a path is set, and copies the palette out
 * last, so a failed step leaves the caller's result untouched. The path is the only state kept
 * between calls, and a mutex guards it.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <optional>
#include <string>

#include "color/guarded.h"
#include "recovered/debug_document.h"
#include "recovered/environment.h"
#include "recovered/histogram_palette_extractor.h"
#include "recovered/hue_output_remapper.h"
#include "recovered/hue_palette_sorter.h"
#include "tintmill.h"

using namespace hue_recovered;

namespace {

// Codes for the caller; 0 means success.
constexpr int32_t kInvalidArgument = 1;
constexpr int32_t kUnknownFormat = 2;
constexpr int32_t kFailed = 3;

// Where the newest palette is explained; empty for nowhere.
class DebugJsonPath {
 public:
  // Null and an empty text both turn the report off.
  void Set(const char* path) {
    const std::lock_guard lock(mutex_);
    path_ = path == nullptr ? "" : path;
  }
  // Returns a copy, because a reference would be read after the lock is gone.
  std::string Get() {
    const std::lock_guard lock(mutex_);
    return path_;
  }

 private:
  std::mutex mutex_;
  std::string path_;
};

DebugJsonPath& DebugPath() {
  static DebugJsonPath path;
  return path;
}

// The usual way was made for two formats only.
std::optional<PixelFormat> FormatOf(int32_t code) {
  // With the strict setting off, every format for which BytesPerPixel gives a size is accepted.
  const bool strict = IsOnUnlessZero("HUE_RECOVERED_STRICT_EXTRACTOR");
  const auto format = static_cast<PixelFormat>(code);
  const bool isKnown = strict ? format == PixelFormat::kBgr || format == PixelFormat::kRgba
                              : hue_palette::BytesPerPixel(format) != 0;
  return isKnown ? std::optional(format) : std::nullopt;
}

struct PhotoPalette {
  Palette colors;
  std::vector<WeightedXyb> xyb;
  WhiteResult white;
  double metric = 0;
};

// `report` may be null.
Status MakePalette(const ImageView& image, int32_t count, PhotoPalette& out, PhotoReport* report) {
  // One switch for three choices that belong together. The usual way brightens the colours, skips
  // the remapper and uses WarpMapper; the other leaves brightness alone, remaps and uses
  // Warp2021Mapper.
  const bool isUsualWay = IsDefaultEntryPoint();
  Palette& colors = out.colors;
  Status status = HistogramPaletteExtractor().Extract(
      image, count, ExtractorParams::FromEnvironment(), &colors, &out.metric,
      report != nullptr ? &report->extraction : nullptr);
  if (!status.ok()) return status;
  // The later steps change the colours in place, so the report needs a copy after each one.
  if (report != nullptr) report->picked = colors;

  if (isUsualWay) SetMax(colors);
  if (report != nullptr) report->afterSetMax = colors;

  status = HuePaletteSorter().Sort(&colors);
  if (!status.ok()) return status;
  if (report != nullptr) report->afterSort = colors;

  // When the remapper is skipped, the status is still the ok one from sorting.
  if (!isUsualWay) status = HueOutputRemapper().Remap(&colors);
  if (!status.ok()) return status;
  if (report != nullptr) report->afterRemap = colors;

  status = isUsualWay ? BuildWeightedXybPalette(colors, WarpMapper(), &out.xyb)
                      : BuildWeightedXybPalette(colors, Warp2021Mapper(), &out.xyb);
  if (!status.ok()) return status;
  // Its address is handed on, so it must live until FindWhite returns.
  const SaturationWhiteTargetMapper whites;
  return FindWhite(out.xyb, WhiteMapperSp(&whites), &out.white);
}

// The path is read as UTF-8, whatever the system's own narrow encoding is.
void WriteReport(const std::string& path, PhotoReport& report, const PhotoPalette& palette) {
  report.extractorMetric = palette.metric;
  report.xybPalette = palette.xyb;
  report.white = palette.white;
  // A file that cannot be written is lost without a word; the palette counts.
  std::ofstream(std::filesystem::path(std::u8string(path.begin(), path.end())))
      << ToJson(report) << '\n';
}

void CopyTo(ProcessImageResult& out, const PhotoPalette& palette) {
  // The caller's arrays have a fixed size, so further colours are dropped. Entries from `count` on
  // are not written.
  const size_t count = std::min(palette.colors.size(), std::size(out.colors));
  out.count = static_cast<int32_t>(count);
  out.extractorMetric = palette.metric;
  out.whiteKelvin = palette.white.kelvin;
  out.whiteMired = palette.white.mired;
  out.whiteBrightness = palette.white.brightness;
  for (size_t i = 0; i < count; ++i) {
    const PaletteEntry& color = palette.colors[i];
    // One index serves both lists, because the light values were built from the final palette,
    // entry by entry.
    const WeightedXyb& xyb = palette.xyb[i];
    out.colors[i] = {color.red, color.green, color.blue, color.weight};
    out.xyb[i] = {xyb.x, xyb.y, xyb.b, xyb.weight};
  }
}

int32_t ProcessImage(const ProcessImageRequest& request, ProcessImageResult& out) {
  const auto format = FormatOf(request.pixelFormat);
  if (!format) return kUnknownFormat;
  const ImageView image{request.pixels, request.width, request.height, request.stride, *format};

  // Read once, so that a change from another thread cannot affect a run halfway.
  const std::string debugPath = DebugPath().Get();
  std::optional<PhotoReport> report;
  if (!debugPath.empty()) report.emplace();
  PhotoPalette palette;
  const Status status =
      MakePalette(image, request.paletteSize, palette, report ? &*report : nullptr);
  if (!status.ok()) return kFailed;
  if (report) WriteReport(debugPath, *report, palette);
  CopyTo(out, palette);
  return 0;
}

}  // namespace

int32_t hue_recovered_process_image(const ProcessImageRequest* request, ProcessImageResult* out) {
  if (request == nullptr || out == nullptr) return kInvalidArgument;
  return Guarded(kFailed, [&] { return ProcessImage(*request, *out); });
}

int32_t hue_recovered_set_debug_json_path(const char* path) {
  return Guarded(kFailed, [&] {
    DebugPath().Set(path);
    return 0;
  });
}
