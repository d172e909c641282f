#include "reverse/selection_score.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "color/rgb.h"
#include "palette/greedy_picker.h"
#include "reverse/greedy_selection.h"
#include "reverse/palette_order.h"

namespace hue_reverse {

using hue_palette::HueDistance;
using hue_recovered::Clamp01;

double HueOctantCoverage(const Bins& selection) {
  std::array<double, 8> covered{};
  double coverage = 0;
  for (const Bin& bin : selection) {
    const double mass = bin.occurrence * bin.importance * bin.penalty;
    double& octant = covered[HueOctant(bin.h)];
    coverage += octant > 0 ? 0.01 * mass : 0.11 + 0.12 * mass;
    octant += mass;
  }
  return coverage;
}

// Rewards bright colours beside an end that stands alone.
double EndpointLayerBonus(const Bins& selection) {
  constexpr double kClose = 0.035;
  constexpr double kFar = 0.14;
  if (selection.size() < 3) return 0;
  const auto [first, last] = std::minmax_element(
      selection.begin(), selection.end(), [](const Bin& a, const Bin& b) { return a.h < b.h; });
  double bonus = 0;
  for (const Bin* end : {&*first, &*last}) {
    const auto distance = [end](const Bin& bin) { return std::abs(bin.h - end->h); };
    const bool alone = std::none_of(selection.begin(), selection.end(), [&](const Bin& bin) {
      return &bin != end && distance(bin) < kClose;
    });
    if (!alone) continue;
    for (const Bin& bin : selection) {
      const double d = distance(bin);
      if (bin.v >= 0.55 && d >= kClose && d <= kFar) bonus += 0.055 * (1 - d / kFar);
    }
  }
  return bonus;
}

namespace {

// Rewards a colour that lies halfway between two distant ones.
double MidpointBridgeBonus(const Bins& selection) {
  double bonus = 0;
  for (size_t i = 0; i < selection.size(); ++i) {
    for (size_t j = i + 1; j < selection.size(); ++j) {
      const double apart = HueDistance(selection[i].h, selection[j].h);
      if (apart < 0.18) continue;
      for (size_t k = 0; k < selection.size(); ++k) {
        if (k == i || k == j) continue;
        const double first = HueDistance(selection[i].h, selection[k].h);
        const double second = HueDistance(selection[j].h, selection[k].h);
        if (apart <= first || apart <= second) continue;
        bonus += 0.03 * (1 - std::min(std::abs(first - second) / 0.12, 1.0));
      }
    }
  }
  return bonus;
}

// Grows when more than two colours share an eighth of the hue circle.
double Crowding(const Bins& selection) {
  std::array<int, 8> counts{};
  for (const Bin& bin : selection) ++counts[HueOctant(bin.h)];
  double crowding = 0;
  for (const int count : counts) {
    if (count > 2) crowding += 0.16 * (count - 2) * (count - 2);
  }
  return crowding;
}

double NearPairs(const Bins& selection) {
  constexpr double kNear = 0.12;
  double near = 0;
  for (size_t i = 0; i < selection.size(); ++i) {
    for (size_t j = i + 1; j < selection.size(); ++j) {
      const Bin& a = selection[i];
      const Bin& b = selection[j];
      const double distance = HueDistance(a.h, b.h);
      if (distance >= kNear) continue;
      const double likeness = 0.05 + 0.08 * (1 - std::min(std::abs(a.s - b.s), 1.0)) +
                              0.08 * (1 - std::min(std::abs(a.v - b.v), 1.0));
      near += likeness * std::pow(1 - distance / kNear, 1.8);
    }
  }
  return near;
}

}  // namespace

double SelectionRedundancy(const Bins& selection, const SelectionSupport& support) {
  // The fewer hues a picture has, the more a repeated one disturbs.
  double factor = 1;
  if (support.significant_regions <= 1 || support.source_hue_span < 0.1) {
    factor = 1.85;
  } else if (support.significant_regions == 2 || support.source_hue_span < 0.18) {
    factor = 1.3;
  }
  return factor * (NearPairs(selection) + Crowding(selection));
}

double SelectionTransition(const Bins& selection, const SelectionSupport& support,
                           const ExtractorParams& params, int paletteSize) {
  const double transition =
      PathLoopScore(selection, params, paletteSize) + MidpointBridgeBonus(selection);
  const bool wantsBridge = support.significant_regions >= 3 && support.source_hue_span >= 0.28 &&
                           support.endpoint_validity >= 0.6;
  if (!wantsBridge) return transition;
  return transition + 0.04 * support.bridge_validity -
         (1 - support.bridge_validity) * 0.14 * (0.7 * support.endpoint_validity + 0.3);
}

namespace {

// Strong colours count more when they differ from those before them.
double Dominance(const Bins& selection, const ExtractorParams& params) {
  const hue_palette::DifferenceTuning tuning = TuningOf(params);
  double dominance = 0;
  std::vector<hue_palette::Candidate> before;
  for (const Bin& bin : selection) {
    const double difference = DifferenceToPicked(CandidateOf(bin), before, tuning).difference;
    dominance += BaseBinScore(bin) * (0.75 + 0.55 * difference);
    before.push_back(CandidateOf(bin));
  }
  return dominance;
}

}  // namespace

SelectionScore ScoreSelection(const Bins& selection, const SourceSummary& sources,
                              const ExtractorParams& params, int paletteSize, double structure) {
  SelectionScore score;
  if (selection.empty()) {
    score.total = -std::numeric_limits<double>::infinity();
    return score;
  }
  const SelectionSupport support = ComputeSelectionSupport(selection, sources);
  score.dominance = Dominance(selection, params);
  score.coverage = HueOctantCoverage(selection);
  score.transition = SelectionTransition(selection, support, params, paletteSize);
  score.endpoint_layer = EndpointLayerBonus(selection) * (0.35 + 0.65 * support.endpoint_validity);
  score.source_support = 0.24 * Clamp01(support.CoveredShare());
  score.missing_support = 0.34 * Clamp01(support.MissingShare());
  score.redundancy = SelectionRedundancy(selection, support);
  score.structure = structure;
  score.total = score.coverage + score.dominance + score.transition + score.endpoint_layer +
                score.source_support - score.missing_support - score.redundancy + score.structure;
  return score;
}

double FiveColorStructure(const Bins& selection) {
  if (selection.size() != 5) return 0;
  std::array<std::pair<double, double>, 5> hueAndScore;
  for (size_t i = 0; i < 5; ++i) hueAndScore[i] = {selection[i].h, BaseBinScore(selection[i])};
  std::sort(hueAndScore.begin(), hueAndScore.end(),
            [](const auto& a, const auto& b) { return a.first < b.first; });
  const auto gap = [&](int i) { return hueAndScore[i + 1].first - hueAndScore[i].first; };
  const auto mass = [&](int i) { return hueAndScore[i].second; };

  double structure = 0;
  for (const double step : {gap(0), gap(3)}) structure += step > 0.02 && step < 0.16 ? 0.12 : -0.10;
  const bool bridged = gap(1) > 0.08 && gap(2) > 0.08;
  structure += bridged ? 0.14 + 0.1 * (1 - std::min(std::abs(gap(1) - gap(2)) / 0.14, 1.0)) : -0.14;
  const double imbalance = std::abs((mass(0) + mass(1)) - (mass(3) + mass(4)));
  structure += 0.08 * (1 - std::min(imbalance / 0.35, 1.0));
  structure += 0.05 * std::min(mass(2) / 0.18, 1.0);
  return structure;
}

}  // namespace hue_reverse
