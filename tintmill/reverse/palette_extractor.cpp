/*
 * Turns a picture into a short row of colours. Pixels are clustered into bins, the bins are rated
 * and the rare ones dropped, and then up to three searches compete: a greedy one, and a path and a
 * structured one that need several strong hues. The winner's bins may be refined once more before
 * they become colours. These are sorted, or keep their order and get roles, and are polished
 * unless the settings are strict.
 */
#include "reverse/palette_extractor.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "color/rgb.h"
#include "reverse/bin_values.h"
#include "reverse/clustering.h"
#include "reverse/debug_record.h"
#include "reverse/extraction_trace.h"
#include "reverse/greedy_selection.h"
#include "reverse/hue_classes.h"
#include "reverse/light_remap.h"
#include "reverse/palette_order.h"
#include "reverse/path_selection.h"
#include "reverse/refinements.h"
#include "reverse/run_configuration.h"
#include "reverse/selection_score.h"
#include "reverse/strong_bins.h"
#include "reverse/structured_palette.h"
#include "reverse/trace.h"

namespace hue_reverse {
namespace {

// What a run was asked for.
struct Order {
  int32_t paletteSize;
  ExtractorParams params;
  WrapperSettings settings;
};

// A selection that competes for the palette.
struct Contender {
  const char* strategy = "";
  Bins bins;
  // An empty result keeps minus infinity, and Choose gives the same value to a greedy palette that
  // is too short.
  double total = -std::numeric_limits<double>::infinity();
};

// A dark picture with too few colours is read again with its dark pixels.
ClusterResult Cluster(const hue_palette::ImageView& image, const Order& order) {
  const auto read = [&](double darkThreshold) {
    return ClusterImageToBins(image, order.params, darkThreshold, order.settings, IsRecording());
  };
  ClusterResult clusters = read(order.params.darkThreshold);
  const uint64_t pixels = uint64_t(image.width) * uint64_t(image.height);
  // A second reading can only help when the first left pixels out. With a threshold of 0 it
  // replaces the first, unless it comes back without bins.
  if (clusters.nonEmptyBins < order.paletteSize && clusters.acceptedPixels < pixels) {
    ClusterResult all = read(0);
    if (!all.bins.empty()) clusters = std::move(all);
  }
  return clusters;
}

// Occurrence is relative to the fullest cell: counts of 50 and 200 become 0.25 and 1. SourceBinsOf
// filters by it, so this runs first.
void RateBins(Bins& bins, const Order& order) {
  uint32_t fullest = 0;
  for (const Bin& bin : bins) fullest = std::max(fullest, bin.count);
  for (Bin& bin : bins) {
    bin.occurrence = static_cast<double>(bin.count) / fullest;
    bin.salientOccurrence = hue_recovered::Clamp01(bin.salientOccurrence);
  }
  CalcBinValues(bins, order.params, order.settings.salient);
}

// With the default threshold of 0.002 and 10000 pixels in the fullest cell, a bin needs at least
// 20 pixels. The fullest cell itself has an occurrence of 1 and stays for any threshold up to 1.
Bins SourceBinsOf(const Bins& rawBins, const ExtractorParams& params) {
  Bins sources;
  std::copy_if(rawBins.begin(), rawBins.end(), std::back_inserter(sources),
               [&](const Bin& bin) { return bin.occurrence >= params.minOccurrenceThreshold; });
  return sources;
}

// The score and the trace still need the bins, so these are moved into the result last.
Contender Judge(const char* strategy, Bins bins, const SourceSummary& sources, const Order& order,
                double structure) {
  const SelectionScore score =
      ScoreSelection(bins, sources, order.params, order.paletteSize, structure);
  TraceSelection(strategy, bins, sources, score);
  return {strategy, std::move(bins), score.total};
}

// Both ends of a searched palette, and its middle, must be colours that the picture really has.
bool StandsOnPicture(const Bins& bins, const SourceSummary& sources) {
  const SelectionSupport support = ComputeSelectionSupport(bins, sources);
  // With 3 regions and a hue span of 0.30 a bridge is wanted, so an endpoint validity of 0.6 with
  // a bridge validity of 0.3 fails. With a span of 0.25 the same values pass.
  const bool wantsBridge = support.significant_regions > 2 && support.source_hue_span >= 0.28;
  return support.endpoint_validity >= 0.55 && (!wantsBridge || support.bridge_validity >= 0.35);
}

// What the picture has to offer to the searches.
struct Variety {
  int strongRegions;
  double hueSpan;

  explicit Variety(const Bins& sources) {
    const auto masses = HueOctantMasses(sources);
    strongRegions = static_cast<int>(
        std::count_if(masses.begin(), masses.end(), [](double mass) { return mass >= 0.18; }));
    hueSpan = SourceHueSpan(sources, 0.22 * LargestBaseScore(sources));
  }
};

Contender SearchPath(const SourceSummary& sources, const Variety& variety, const Order& order) {
  // Tested before the search, so a plain picture costs no search at all. The empty Contender has
  // no bins and can't be full, so Choose passes over it.
  if (order.settings.strictSo || order.settings.disablePathSelection || variety.strongRegions < 2 ||
      variety.hueSpan < 0.12) {
    return {};
  }
  Bins bins = SelectPathPalette(sources, order.params, order.paletteSize);
  if (bins.empty() || !StandsOnPicture(bins, sources)) return {};
  return Judge("path", std::move(bins), sources, order, 0);
}

Contender SearchStructure(const SourceSummary& sources, const Variety& variety,
                          const Order& order) {
  if (order.settings.strictSo || order.settings.disableStructuredSelection ||
      variety.strongRegions < 3 || variety.hueSpan < 0.18) {
    return {};
  }
  Bins bins = SelectStructuredPalette(sources, order.params, order.paletteSize);
  if (bins.empty() || !StandsOnPicture(bins, sources)) return {};
  const double structure = 0.1 * FiveColorStructure(bins);
  return Judge("structured", std::move(bins), sources, order, structure);
}

// Only a palette of the full size can win. A structured one may be a little worse than the others.
Contender Choose(const Contender& greedy, const Contender& path, const Contender& structured,
                 int32_t paletteSize) {
  const auto isFull = [&](const Contender& contender) {
    return static_cast<int32_t>(contender.bins.size()) == paletteSize;
  };
  Contender chosen = greedy;
  // A short greedy palette stays as the fallback, but a full one with a finite total beats it.
  if (!isFull(greedy)) chosen.total = Contender().total;
  if (isFull(path) && path.total + 0.02 > chosen.total) {
    chosen = path;
    chosen.total += 0.02;
  }
  // With greedy 1.00, path 0.99 and structured 0.95, the path takes over with 1.01; then 0.98 is
  // at least 0.97 and the structured palette wins. So it may trail greedy by 0.07, and the path,
  // which has its own 0.02, by 0.05.
  if (isFull(structured) && structured.total + 0.03 >= chosen.total - 0.04) {
    chosen = structured;
    chosen.total += 0.03;
  }
  // The same colours may have been found in several ways.
  for (const Contender* contender : {&path, &structured}) {
    // The name matters beyond the trace, because the caller treats "structured" differently. That
    // contender comes last in the list, so its name wins when all agree.
    if (!contender->bins.empty() && SameBinSelection(chosen.bins, contender->bins)) {
      chosen.strategy = contender->strategy;
    }
  }
  PrintExtractorTrace("selection final_strategy=%s score=%.6f", chosen.strategy, chosen.total);
  return chosen;
}

// True when the selection has become a split tail.
bool RefineSelection(Bins& selection, const SourceSummary& sources,
                     const WrapperSettings& settings) {
  if (settings.strictSo) return false;
  // The observed bridge works on what the yellow bridge left, and the split is tried on the result
  // of both.
  if (!settings.disableBridgeRefine) {
    InsertYellowBridge(selection, sources.AllBins());
    RefineObservedBridge(selection, sources);
  }
  return !settings.disableSplitSourceSelection && SelectSplitSources(selection, sources.AllBins());
}

// Five colours that already form a row keep their order.
bool HaveRoles(const Bins& selection, const SourceSummary& sources) {
  if (selection.size() != 5) return false;
  const auto count = [&](bool (*isOfFamily)(const Bin&)) {
    return std::count_if(selection.begin(), selection.end(), isOfFamily);
  };
  if (ContainsPaleWarmBin(selection) && count(IsCoolBlueBin) >= 2 && count(IsYellowGreenBin) >= 2) {
    return true;
  }
  const SelectionSupport support = ComputeSelectionSupport(selection, sources);
  return support.endpoint_validity >= 0.85 && support.bridge_validity >= 0.5;
}

// Colours and bins stay parallel, place by place, and the roles start empty. Brightening touches
// only the colours; their weights are carried over and the bins keep their values.
PickedPalette PaletteOf(const Bins& selection, const Order& order) {
  PickedPalette palette = {BinsToPaletteColors(selection, order.params), selection, {}};
  if (order.settings.normaliseToWhite) {
    for (WeightedRgb& color : palette.colors) {
      color = {hue_recovered::RescaleToBrightness(color, 1), color.weight};
    }
  }
  return palette;
}

// The order of the steps matters. Roles belong to places, so they are given after the cool-first
// turn. The default roles contain no Accent; ReorderSplitTail sets one, and RepresentRoleSource,
// which looks for it, must follow. The light remap works on what the other steps have left.
void Polish(PickedPalette& palette, const SourceSummary& sources, const WrapperSettings& settings,
            bool structured, bool haveRoles) {
  if (structured) ReorderStructuredCoolFirst(palette, sources);
  if (!settings.disableDominantFamilyRep) RepresentDominantFamily(palette, sources.AllBins());
  if (haveRoles) palette.roles = DefaultPaletteRoles(palette.colors.size());
  if (!settings.disableSplitTailReorder) ReorderSplitTail(palette);
  if (!settings.disableRoleSourceRep) RepresentRoleSource(palette, sources.AllBins());
  if (!settings.disableCorridorCompletion) CompletePickedCorridor(palette, sources.AllBins());
  if (!settings.disableLightRemap) ApplyLightRemap(palette);
}

void TraceStart(const hue_palette::ImageView& image, const Order& order, const Bins& sources,
                double avgV) {
  PrintExtractorTrace(
      "extract start version=%s width=%d height=%d palette_size=%d bins=%zu avg_v=%.6f",
      kExtractorVersion, image.width, image.height, order.paletteSize, sources.size(), avgV);
  TraceSources(sources, BinsByScore(sources));
}

}  // namespace

Palette ExtractHueLikePalette(const hue_palette::ImageView& image, int32_t paletteSize,
                              ExtractorParams params) {
  const WrapperSettings settings = ReadWrapperSettings(params);
  const Order order = {paletteSize, params, settings};
  // Checked before the size, so an unreadable view throws even when no colours are wanted.
  if (!image.IsReadable()) throw std::invalid_argument("invalid image");
  if (paletteSize <= 0) return {};

  ClusterResult clusters = Cluster(image, order);
  if (clusters.bins.empty()) return {};
  RateBins(clusters.bins, order);
  const Bins bins = SourceBinsOf(clusters.bins, params);
  const SourceSummary sources(bins);
  TraceStart(image, order, bins, clusters.avgV);

  const GreedySelection picks = PickGreedily(bins, params, paletteSize);
  const Contender greedy = Judge("greedy", picks.bins, sources, order, 0);
  const Variety variety(bins);
  const Contender path = SearchPath(sources, variety, order);
  const Contender structure = SearchStructure(sources, variety, order);
  const Contender chosen = Choose(greedy, path, structure, paletteSize);

  Bins selection = chosen.bins;
  const bool structured = std::string_view(chosen.strategy) == "structured";
  const bool split = RefineSelection(selection, sources, settings);
  // Only for the trace: the result is dropped. The structure is computed anew because the
  // refinements may have changed the bins.
  Judge("picked", selection, sources, order, structured ? 0.1 * FiveColorStructure(selection) : 0);

  PickedPalette palette = PaletteOf(selection, order);
  const Palette inputColors = palette.colors;
  // Roles depend on places, so a palette with roles is not sorted. In strict mode there are none,
  // and the sorted palette is returned unpolished.
  const bool haveRoles =
      !settings.strictSo && (structured || split || HaveRoles(selection, sources));
  if (!haveRoles) ApplyPaletteSort(palette);
  if (!settings.strictSo) Polish(palette, sources, settings, structured, haveRoles);

  WriteExtractionDebugRecord({image, paletteSize, params, clusters.avgV, clusters.bins, bins,
                              picks.steps, selection, inputColors, palette.colors, settings,
                              !haveRoles, haveRoles});
  return palette.colors;
}

}  // namespace hue_reverse
