#pragma once

#include <vector>

#include "color/mapper.h"
#include "color/status.h"
#include "color/white_mapping.h"
#include "recovered/extractor_params.h"
#include "recovered/extractor_records.h"

namespace hue_recovered {

class IPaletteExtractor {
 public:
  virtual ~IPaletteExtractor() = default;
  // At most `count` colours, the best first. `metric` and `debug` may be null.
  virtual Status Extract(const ImageView& image, int32_t count, const ExtractorParams& params,
                         Palette* out, double* metric, ExtractionDebug* debug) const = 0;
};

class IPaletteSorter {
 public:
  virtual ~IPaletteSorter() = default;
  virtual Status Sort(Palette* palette) const = 0;
};

class IOutputRemapper {
 public:
  virtual ~IOutputRemapper() = default;
  virtual Status Remap(Palette* palette) const = 0;
};

class IPaletteExtender {
 public:
  virtual ~IPaletteExtender() = default;
  virtual Status Extend(const Palette& palette, int32_t count, Palette* out) const = 0;
};

struct PalettePackage {
  Palette palette;
  std::vector<WeightedXyb> xybPalette;  // What the lights show for each colour.
  WhiteResult white;
  double extractorMetric = 0;
};

// Turns pictures into palettes with whatever parts it is given, which must outlive it.
class PalettePipeline {
 public:
  // Remapper and extender may be null.
  PalettePipeline(const IPaletteExtractor* extractor, const IPaletteSorter* sorter,
                  const IOutputRemapper* remapper, const IColorSpaceMapper* colorSpaceMapper,
                  const IWhiteMapper* whiteMapper, const IPaletteExtender* extender)
      : extractor_(extractor),
        sorter_(sorter),
        remapper_(remapper),
        colorSpaceMapper_(colorSpaceMapper),
        whiteMapper_(whiteMapper),
        extender_(extender) {}

  // After a failure the package may be half filled.
  Status ProcessImage(const ImageView& image, int32_t count, const ExtractorParams& params,
                      PalettePackage* out) const;

 private:
  const IPaletteExtractor* extractor_;
  const IPaletteSorter* sorter_;
  const IOutputRemapper* remapper_;
  const IColorSpaceMapper* colorSpaceMapper_;
  const IWhiteMapper* whiteMapper_;
  const IPaletteExtender* extender_;
};

// The steps that a pipeline shares with the export for photos.

// Whether HUE_RECOVERED_ENTRYPOINT asks for the usual way.
bool IsDefaultEntryPoint();
// Brings every colour to full brightness; black becomes white.
void SetMax(Palette& palette);
Status BuildWeightedXybPalette(const Palette& palette, const IColorSpaceMapper& mapper,
                               std::vector<WeightedXyb>* out);
Status FindWhite(const std::vector<WeightedXyb>& colors, const IWhiteMapper& mapper,
                 WhiteResult* out);

}  // namespace hue_recovered
