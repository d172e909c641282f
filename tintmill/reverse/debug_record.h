#pragma once

#include <string>
#include <vector>

#include "palette/image_view.h"
#include "reverse/records.h"
#include "reverse/run_configuration.h"

namespace hue_reverse {

inline constexpr char kExtractorVersion[] =
    "reverse-v3 extract2-cluster-calcbin-pick-sort pure-hsv-greedy";

// All that one extraction did, so that it can be replayed and compared elsewhere.
struct ExtractionRecord {
  const hue_palette::ImageView& image;
  int32_t paletteSize;
  const ExtractorParams& params;
  double avgV;
  const Bins& rawBins;
  const Bins& sourceBins;
  const std::vector<PickStepDebug>& pickSteps;
  const Bins& pickedBins;
  const Palette& inputColors;  // As they went into the last stages.
  const Palette& palette;
  const WrapperSettings& settings;
  bool sorted;
  bool keptPickedOrder;
};

// Extractions are recorded while the path, in UTF-8, is not empty.
void SetDebugJsonlPath(const std::string& path);
bool IsRecording();

// Appends one line of JSON to the file. One that cannot be opened disturbs nobody.
void WriteExtractionDebugRecord(const ExtractionRecord& record);

}  // namespace hue_reverse
