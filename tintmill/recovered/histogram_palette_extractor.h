#pragma once

#include "recovered/palette_pipeline.h"

namespace hue_recovered {

// The palette that a person would have picked from a picture. The usual way is strict: colour by
// colour, the strongest first. HUE_RECOVERED_STRICT_EXTRACTOR=0 picks five colours as a whole
// instead.
class HistogramPaletteExtractor : public IPaletteExtractor {
 public:
  Status Extract(const ImageView& image, int32_t count, const ExtractorParams& params, Palette* out,
                 double* metric, ExtractionDebug* debug) const override;
};

}  // namespace hue_recovered
