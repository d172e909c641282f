#pragma once

#include <vector>

#include "recovered/extractor_params.h"
#include "recovered/extractor_records.h"

namespace hue_recovered {

struct PoolSettings {
  bool keepCoverage = false;        // Makes room for cyan, violet and pink.
  bool reserveStructure = false;    // Keeps one place for what stands beside the reds.
  bool replaceWeakHeads = false;    // A weak colour gives way to a better one of its family.
  bool injectCoolIntoReds = false;  // A pool full of reds gets one cool colour.

  static PoolSettings FromEnvironment();
};

// A small and varied choice of a picture's colours: the strongest, and for each important region of
// hues somebody to speak for it. Counts what it does in `diagnostics`, which may be null.
std::vector<CandidatePoolEntry> BuildCandidatePool(const Bins& candidates, int32_t count,
                                                   const ExtractorParams& params,
                                                   const PoolSettings& settings,
                                                   PickDiagnostics* diagnostics);

}  // namespace hue_recovered
