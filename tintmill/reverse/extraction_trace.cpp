/*
 * Prints what an extraction saw and what it tried, without changing either. For the sources it
 * lists the strongest bins in detail, sums them up by hue, and then gives the hue masses of all
 * bins. For a palette it prints the score, the support and the source bins it came from. Bins are
 * labelled by their place in the source list, so lines from different stages can be matched.
 */
#include "reverse/extraction_trace.h"

#include <algorithm>
#include <array>

#include "color/mapper.h"
#include "color/plane.h"
#include "color/rgb.h"
#include "reverse/trace.h"

namespace hue_reverse {
namespace {

constexpr size_t kTopBins = 12;

hue_recovered::Xy LightXyOf(const Bin& bin) {
  return hue_recovered::Warp2021RgbToXy(hue_recovered::HsvToRgb(bin.Color()));
}

// A point is inside when none of its three corner weights is negative. The small tolerance keeps
// points on an edge inside despite rounding, and a point for which no weights can be computed
// counts as outside.
bool IsInsideGamutTriangle(const hue_recovered::Xy& xy) {
  const hue_recovered::Gamut& gamut = hue_recovered::kGamut2021;
  const auto weights = WeightsInTriangle(xy, gamut.red, gamut.green, gamut.blue);
  return weights && std::min({weights->a, weights->b, weights->c}) >= -1e-6;
}

// Hue is stored as a fraction of the circle and printed in degrees, so 0.25 appears as 90.0.
void TraceBin(const char* label, int index, const Bin& bin) {
  const hue_recovered::Rgb rgb = hue_recovered::HsvToRgb(bin.Color());
  const hue_recovered::Xy xy = LightXyOf(bin);
  PrintExtractorTrace(
      "%s bin[%d] count=%u occ=%.6f occ_w=%.6f importance=%.6f importance_v=%.6f "
      "importance_s=%.6f penalty=%.6f base=%.6f hsv=(%.1f, %.3f, %.3f) rgb=(%.3f, %.3f, %.3f) "
      "warp_xy=(%.4f, %.4f) in_gamut=%d",
      label, index, bin.count, bin.occurrence, bin.weightedOccurrence, bin.importance,
      bin.importanceValueTerm, bin.importanceSatTerm, bin.penalty, BaseBinScore(bin), bin.h * 360,
      bin.s, bin.v, rgb.red, rgb.green, rgb.blue, xy.x, xy.y, IsInsideGamutTriangle(xy));
}

// The strongest bins by tenths of the hue circle.
void TraceTopBinSummary(const Bins& top) {
  struct Corridor {
    int count = 0;
    double mass = 0;
    // The range starts crossed so that the first bin sets both ends.
    double minV = 1, maxV = 0;
  };
  std::array<Corridor, 10> corridors;
  double total = 0;
  int outside = 0;
  for (const Bin& bin : top) {
    // A hue of 0.37 falls into tenth 3. The clamp puts a hue of exactly 1.0 into tenth 9, where it
    // would otherwise index past the end of the array.
    Corridor& corridor = corridors[std::clamp(static_cast<int>(bin.h * 10), 0, 9)];
    ++corridor.count;
    corridor.mass += BaseBinScore(bin);
    corridor.minV = std::min(corridor.minV, bin.v);
    corridor.maxV = std::max(corridor.maxV, bin.v);
    total += BaseBinScore(bin);
    outside += IsInsideGamutTriangle(LightXyOf(bin)) ? 0 : 1;
  }
  PrintExtractorTrace("base top_summary limit=%zu total_mass=%.6f out_of_gamut=%d", top.size(),
                      total, outside);
  for (size_t i = 0; i < corridors.size(); ++i) {
    const Corridor& corridor = corridors[i];
    // An unused tenth would print its crossed starting range of 1 to 0.
    if (corridor.count == 0) continue;
    PrintExtractorTrace("base top_corridor[%zu] count=%d mass=%.6f v_range=%.3f..%.3f", i,
                        corridor.count, corridor.mass, corridor.minV, corridor.maxV);
  }
}

void TraceScore(const char* label, const SelectionScore& score) {
  PrintExtractorTrace(
      "%s score dominance=%.6f coverage=%.6f transition=%.6f endpoint_layer=%.6f "
      "source_support=%.6f missing_support=%.6f redundancy=%.6f structure=%.6f total=%.6f",
      label, score.dominance, score.coverage, score.transition, score.endpoint_layer,
      score.source_support, score.missing_support, score.redundancy, score.structure, score.total);
}

void TraceSupport(const char* label, const SelectionSupport& support) {
  PrintExtractorTrace(
      "%s support significant_total=%.6f covered=%.6f missing=%.6f left_endpoint=%.6f "
      "right_endpoint=%.6f bridge=%.6f endpoint_validity=%.6f bridge_validity=%.6f "
      "source_hue_span=%.6f significant_regions=%d",
      label, support.significant_total, support.covered, support.missing, support.left_endpoint,
      support.right_endpoint, support.bridge, support.endpoint_validity, support.bridge_validity,
      support.source_hue_span, support.significant_regions);
}

}  // namespace

void TraceSources(const Bins& sources, const std::vector<int>& byScore) {
  Bins top;
  // A picture may have fewer bins than the limit, so the shorter of the two ends the loop.
  for (size_t i = 0; i < std::min(kTopBins, byScore.size()); ++i) {
    top.push_back(sources[byScore[i]]);
    TraceBin("base", byScore[i], top.back());
  }
  TraceTopBinSummary(top);
  // Unlike the summary above, these masses cover all sources and not just the strongest.
  const std::array<double, 8> r = HueOctantMasses(sources);
  PrintExtractorTrace(
      "%s hue_region_mass r0=%.6f r1=%.6f r2=%.6f r3=%.6f r4=%.6f r5=%.6f r6=%.6f r7=%.6f",
      "source", r[0], r[1], r[2], r[3], r[4], r[5], r[6], r[7]);
}

void TraceSelection(const char* label, const Bins& selection, const SourceSummary& sources,
                    const SelectionScore& score) {
  TraceScore(label, score);
  // The score does not carry the support in full, so it is computed again for the log.
  TraceSupport(label, ComputeSelectionSupport(selection, sources));
  const Bins& bins = sources.AllBins();
  for (const Bin& bin : selection) {
    // A selection holds copies of bins without their places, so the place is found again by
    // comparing count and colour. Exact comparison of the doubles works because an unchanged copy
    // has the same values. Of identical bins the first is reported.
    const auto found = std::find_if(bins.begin(), bins.end(), [&](const Bin& source) {
      return source.count == bin.count && source.h == bin.h && source.s == bin.s &&
             source.v == bin.v;
    });
    // A bin whose values were changed after picking matches no source and is left out of the log.
    if (found != bins.end()) TraceBin(label, static_cast<int>(found - bins.begin()), *found);
  }
}

}  // namespace hue_reverse
