#include "reverse/selection_support.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "color/rgb.h"
#include "palette/greedy_picker.h"
#include "reverse/hue_classes.h"

namespace hue_reverse {

using hue_palette::HueDistance;
using hue_recovered::Clamp01;

SourceSummary::SourceSummary(const Bins& bins) : bins_(bins) {
  const std::array<double, 8> octants = HueOctantMasses(bins);
  const double sum = std::accumulate(octants.begin(), octants.end(), 0.0);
  if (!(sum > 0)) return;
  threshold_ = std::max(0.14 * LargestBaseScore(bins), 0.045 * sum);
  hueSpan_ = SourceHueSpan(bins, threshold_);

  const double largest = *std::max_element(octants.begin(), octants.end());
  const double regionThreshold = std::max(0.18 * largest, 0.09 * sum);
  regions_ = static_cast<int32_t>(std::count_if(
      octants.begin(), octants.end(), [&](double mass) { return mass >= regionThreshold; }));

  for (const Bin& bin : bins) {
    if (BaseBinScore(bin) >= threshold_) significant_.push_back({&bin, BaseBinScore(bin)});
  }
}

int HueOctant(double hue) { return std::min(static_cast<int>(HueDegrees(hue) / 45), 7); }

std::array<double, 8> HueOctantMasses(const Bins& bins) {
  std::array<double, 8> masses{};
  for (const Bin& bin : bins) masses[HueOctant(bin.h)] += BaseBinScore(bin);
  return masses;
}

double SourceHueSpan(const Bins& bins, double threshold) {
  std::vector<double> hues;
  for (const Bin& bin : bins) {
    if (BaseBinScore(bin) >= threshold) hues.push_back(bin.h);
  }
  if (hues.size() < 2) return 0;
  std::sort(hues.begin(), hues.end());
  double largestGap = hues.front() + 1 - hues.back();
  for (size_t i = 1; i < hues.size(); ++i) largestGap = std::max(largestGap, hues[i] - hues[i - 1]);
  return 1 - largestGap;
}

namespace {

// How well a selected colour stands for a source colour, 0..1.
double SourceBinMatch(const Bin& source, const Bin& selected) {
  constexpr double kNoMatch = 1.35;
  const double distance = HueDistance(source.h, selected.h);
  if (distance > 0.085) return 0;
  const double difference = std::abs(source.s - selected.s) / 0.45 * 0.6 + distance / 0.055 +
                            std::abs(source.v - selected.v) / 0.28 * 0.75;
  if (difference >= kNoMatch) return 0;

  double match = 1 - difference / kNoMatch;
  const bool darkForBright = source.v >= 0.8 && source.v > selected.v + 0.12;
  const bool strongForPale = source.s <= 0.45 && selected.s > source.s + 0.28;
  if (darkForBright) match *= 0.25;
  if (strongForPale) match *= 0.35;
  return Clamp01(match);
}

void AddCoverage(const Bins& selection, const SourceSummary& sources, SelectionSupport& support) {
  for (const auto& [bin, score] : sources.SignificantBins()) {
    double match = 0;
    for (const Bin& selected : selection) match = std::max(match, SourceBinMatch(*bin, selected));
    support.significant_total += score;
    support.covered += match * score;
    support.missing += (1 - match) * score;
  }
}

// In the order of their hues the first two colours are one end, the next the bridge, and the two
// after it the other end.
void AddEndsAndBridge(const Bins& selection, const SourceSummary& sources,
                      SelectionSupport& support) {
  if (selection.size() < 5) return;
  std::vector<const Bin*> byHue;
  for (const Bin& bin : selection) byHue.push_back(&bin);
  std::sort(byHue.begin(), byHue.end(), [](const Bin* a, const Bin* b) { return a->h < b->h; });

  for (const auto& [bin, score] : sources.SignificantBins()) {
    double distance[5], match[5];
    for (int k = 0; k < 5; ++k) {
      distance[k] = HueDistance(bin->h, byHue[k]->h);
      match[k] = SourceBinMatch(*bin, *byHue[k]);
    }
    const double toLeft = std::min(distance[0], distance[1]);
    const double toRight = std::min(distance[3], distance[4]);
    if (toLeft <= 0.065) support.left_endpoint += std::max(match[0], match[1]) * score;
    if (toRight <= 0.065) support.right_endpoint += std::max(match[3], match[4]) * score;
    if (std::min(toLeft, toRight) > 0.05) support.bridge += match[2] * score;
  }
}

}  // namespace

SelectionSupport ComputeSelectionSupport(const Bins& selection, const SourceSummary& sources) {
  SelectionSupport support;
  if (selection.empty()) return support;
  support.significant_regions = sources.Regions();
  support.source_hue_span = sources.HueSpan();
  AddCoverage(selection, sources, support);
  AddEndsAndBridge(selection, sources, support);

  const double enough = std::max(sources.SignificantScore(), 1e-12);
  if (support.significant_regions >= 2 && support.source_hue_span >= 0.18) {
    support.endpoint_validity =
        Clamp01(std::min(support.left_endpoint, support.right_endpoint) / (1.35 * enough));
  }
  if (support.significant_regions >= 3 && support.source_hue_span >= 0.28) {
    support.bridge_validity = Clamp01(support.bridge / (1.2 * enough));
  }
  return support;
}

}  // namespace hue_reverse
