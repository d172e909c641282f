#include <algorithm>

#include "palette/greedy_picker.h"
#include "reverse/hue_classes.h"
#include "reverse/refinements.h"
#include "reverse/trace.h"

namespace hue_reverse {

using hue_palette::HueDistance;

bool SelectSplitSources(Bins& selection, const Bins& sources) {
  if (selection.size() != 5) return false;
  const auto count = [&](bool (*isOfFamily)(const Bin&)) {
    return static_cast<int>(std::count_if(sources.begin(), sources.end(), isOfFamily));
  };
  const int cool = count(IsVividBlueBin);
  const int warmSoft = count(IsSoftRedBin);
  const int warmStrong = count(IsStrongOrangeBin);
  const int yellowTail = count(IsYellowTailBin);
  PrintExtractorTrace("split-select source cool=%d warm_soft=%d warm_strong=%d yellow_tail=%d",
                      cool, warmSoft, warmStrong, yellowTail);
  if (cool < 2 || warmSoft < 1 || warmStrong < 1 || yellowTail < 1) return false;

  // Both exist by the counts. The families do not overlap, so no pick can take another's bin.
  const int dark = ArgmaxUnusedBin(sources, IsVividBlueBin, [](const Bin& bin) {
    return 0.42 * BaseBinScore(bin) + 0.38 * bin.s + 0.34 * (1 - bin.v);
  });
  const int strong = ArgmaxUnusedBin(sources, IsStrongOrangeBin, [](const Bin& bin) {
    return BaseBinScore(bin) + 0.22 * bin.s + 0.12 * bin.v;
  });
  const auto fromDark = [&](const Bin& bin) { return HueDistance(bin.h, sources[dark].h); };
  const auto fromStrong = [&](const Bin& bin) { return HueDistance(bin.h, sources[strong].h); };

  const int light = ArgmaxUnusedBin(
      sources,
      [&](const Bin& bin) {
        return IsVividBlueBin(bin) && fromDark(bin) <= 0.04 && bin.v >= sources[dark].v - 0.02;
      },
      [](const Bin& bin) { return BaseBinScore(bin) + 0.22 * bin.v + 0.08 * (1 - bin.s); }, {dark});
  const int soft = ArgmaxUnusedBin(
      sources, [&](const Bin& bin) { return IsSoftRedBin(bin) && fromStrong(bin) >= 0.015; },
      [&](const Bin& bin) {
        return BaseBinScore(bin) + 0.18 * bin.v - 0.20 * bin.s + 0.22 * fromStrong(bin);
      });
  const int yellow = ArgmaxUnusedBin(sources, IsYellowTailBin, [](const Bin& bin) {
    return BaseBinScore(bin) + 0.18 * bin.v + 0.10 * bin.s;
  });
  if (light < 0 || soft < 0) return false;

  selection = {sources[dark], sources[light], sources[soft], sources[strong], sources[yellow]};
  PrintExtractorTrace(
      "split-select chosen cool_dark=%d cool_light=%d warm_soft=%d warm_strong=%d yellow_tail=%d",
      dark, light, soft, strong, yellow);
  return true;
}

}  // namespace hue_reverse
