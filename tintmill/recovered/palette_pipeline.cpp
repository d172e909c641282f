/*
 * Turns a picture into a palette, the light values of its colours and a matching white, by running
 * the parts the pipeline was given one after another. One Status runs through ProcessImage: each
 * step starts only while it is ok, so the first failure skips the rest and is what the caller
 * gets. The helpers share no state, but two environment variables decide whether colours are
 * brightened before sorting.
 */
#include "recovered/palette_pipeline.h"

#include <cstdlib>
#include <string_view>

#include "color/rgb.h"
#include "color/temperature.h"
#include "recovered/environment.h"

namespace hue_recovered {
namespace {

// Unset or empty, the variable leaves the choice to IsDefaultEntryPoint. Otherwise only its first
// character counts: "0" and "01" mean no, "false" means yes.
bool SetsMaxBeforeSorting() {
  const char* value = std::getenv("HUE_RECOVERED_PRE_SORT_SETMAX");
  return value == nullptr || *value == '\0' ? IsDefaultEntryPoint() : *value != '0';
}

}  // namespace

bool IsDefaultEntryPoint() {
  const char* value = std::getenv("HUE_RECOVERED_ENTRYPOINT");
  return value == nullptr || *value == '\0' ||
         std::string_view(value) == "extract_palette_and_white";
}

void SetMax(Palette& palette) {
  // The cast assigns only the colour part of the entry, so its weight stays.
  for (PaletteEntry& entry : palette) static_cast<Rgb&>(entry) = RescaleToBrightness(entry, 1);
}

Status BuildWeightedXybPalette(const Palette& palette, const IColorSpaceMapper& mapper,
                               std::vector<WeightedXyb>* out) {
  if (out == nullptr) return Status::Failed("out xyb palette is null");
  out->clear();
  out->reserve(palette.size());
  for (const PaletteEntry& entry : palette) {
    Xyb xyb;
    const Status status = mapper.RgbToXyb(entry, &xyb);
    if (!status.ok()) return status;
    out->push_back({xyb.x, xyb.y, xyb.brightness, entry.weight});
  }
  return Status::Ok();
}

Status FindWhite(const std::vector<WeightedXyb>& colors, const IWhiteMapper& mapper,
                 WhiteResult* out) {
  const Status status = mapper.CalculateWhite(colors, out);
  // Mired is a reciprocal of kelvin, so a temperature of 0 must not be converted.
  if (status.ok() && out->kelvin > 0) {
    out->mired = ColorTemperature::TemperatureToMired(out->kelvin);
  }
  return status;
}

Status PalettePipeline::ProcessImage(const ImageView& image, int32_t count,
                                     const ExtractorParams& params, PalettePackage* out) const {
  if (out == nullptr) return Status::Failed("out package is null");
  if (extractor_ == nullptr || sorter_ == nullptr || colorSpaceMapper_ == nullptr ||
      whiteMapper_ == nullptr) {
    return Status::Failed("pipeline dependency is null");
  }
  *out = {};
  Status status =
      extractor_->Extract(image, count, params, &out->palette, &out->extractorMetric, nullptr);
  // The size is compared as a signed number, so a negative count never calls the extender.
  if (status.ok() && extender_ != nullptr && static_cast<int64_t>(out->palette.size()) < count) {
    Palette extended;
    status = extender_->Extend(out->palette, count, &extended);
    if (status.ok()) out->palette = std::move(extended);
  }
  if (status.ok() && SetsMaxBeforeSorting()) SetMax(out->palette);
  if (status.ok()) status = sorter_->Sort(&out->palette);
  if (status.ok() && remapper_ != nullptr) status = remapper_->Remap(&out->palette);
  if (status.ok()) {
    // Comes after sorting and remapping, so that both palettes have the same order.
    status = BuildWeightedXybPalette(out->palette, *colorSpaceMapper_, &out->xybPalette);
  }
  if (status.ok()) status = FindWhite(out->xybPalette, *whiteMapper_, &out->white);
  return status;
}

}  // namespace hue_recovered
