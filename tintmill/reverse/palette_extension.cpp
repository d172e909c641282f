/*
 * Grows a palette to a wanted number of colours. Near twins are merged, then the colours are split
 * by their distance to the whites: if any is chromatic, those go on alone, otherwise all are
 * treated as whites. Either way the gaps between neighbours are filled first, and what is still
 * missing is added beyond the ends. The result is cut to the wanted number and brought to the mean
 * brightness of the given colours.
 */
#include "reverse/palette_extension.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "color/hue.h"
#include "color/mapper.h"
#include "color/rgb.h"
#include "color/temperature.h"
#include "reverse/luv.h"

namespace hue_reverse {
namespace {

using hue_recovered::ColorTemperature;
using hue_recovered::Rgb;
using hue_recovered::Xy;

struct ExtensionColor {
  Rgb rgb;
  double weight = 0;
  Luv luv;
  double brightness = 0;  // The largest channel.
  double kelvin = 0;

  // The other members are derived from the colour here, so a changed colour has to be built anew,
  // not assigned to rgb.
  ExtensionColor(const Rgb& color, double share)
      : rgb(color),
        weight(share),
        luv(RgbToLuv(color)),
        brightness(LargestChannel(color)),
        kelvin(ColorTemperature::CctFromXy(hue_recovered::Warp2021RgbToXy(color))) {}

  // The bounds on kelvin keep the result between 10 and 600 mired, so no division by 0 can happen.
  double Mired() const { return 1e6 / std::clamp(kelvin, 1e6 / 600, 1e5); }
};

using Colors = std::vector<ExtensionColor>;

double Mix(double a, double b, double t) { return (1 - t) * a + t * b; }

// A colour takes in the later ones that look nearly like it.
Colors MergeCloseColors(const Colors& colors) {
  constexpr double kClose = 10;
  Colors merged;
  for (const ExtensionColor& color : colors) {
    // Compared with the colour that was kept, which does not move when it takes in others. If B
    // lies 8 from A, and C 8 from B but 16 from A, B joins A and C stays. The order of the input
    // therefore matters; the sum of the weights does not change.
    const auto twin = std::find_if(merged.begin(), merged.end(), [&](const ExtensionColor& kept) {
      return LuvDistance(kept.luv, color.luv) < kClose;
    });
    if (twin == merged.end()) {
      merged.push_back(color);
    } else {
      twin->weight += color.weight;
    }
  }
  return merged;
}

// In CIE 1960 u and v.
double DistanceToWhites(const ExtensionColor& color) {
  const auto u = [](const Xy& xy) { return 4 * xy.x / (-2 * xy.x + 12 * xy.y + 3); };
  const auto v = [](const Xy& xy) { return 6 * xy.y / (-2 * xy.x + 12 * xy.y + 3); };
  const Xy xy = hue_recovered::Warp2021RgbToXy(color.rgb);
  // Whites end at 2848 and 6500 K. A warmer or cooler colour is measured against the nearer end,
  // so it can count as chromatic even on the curve of glowing bodies.
  const Xy white = ColorTemperature::BblXyFromTemperature(std::clamp(color.kelvin, 2848.0, 6500.0));
  return std::hypot(u(xy) - u(white), v(xy) - v(white));
}

Colors SelectChromaticColors(const Colors& colors) {
  Colors chromatic;
  for (const ExtensionColor& color : colors) {
    if (DistanceToWhites(color) >= 0.007) chromatic.push_back(color);
  }
  return chromatic;
}

// How many new colours each gap gets: always the one with the longest steps is filled next, as long
// as its steps stay at least `minStep` long.
std::vector<int> AllocateGapInserts(const std::vector<double>& gaps, int count, double minStep) {
  std::vector<int> inserts(gaps.size());
  // The length of a gap's steps once it gets `more` further colours. Gaps of 60 and 30 with count
  // 3 and minStep 10: the first gets one (30, 30), wins the tie and gets another (20, 30), then
  // the second gets one (20, 15), which makes {2, 1}.
  const auto step = [&](size_t gap, int more) { return gaps[gap] / (inserts[gap] + 1 + more); };
  for (; count > 0; --count) {
    int longest = -1;
    for (size_t i = 0; i < gaps.size(); ++i) {
      if (step(i, 1) < minStep) continue;
      if (longest < 0 || step(i, 0) > step(longest, 0)) longest = static_cast<int>(i);
    }
    // No gap can be split further, so fewer than `count` are placed and the caller adds the rest
    // beyond the ends. A count of 0 or less places none.
    if (longest < 0) break;
    ++inserts[longest];
  }
  return inserts;
}

// Fills the gaps between neighbours, whose length is `gap`, with what `between` makes of both.
template <typename Gap, typename Between>
void FillGaps(Colors& colors, int targetCount, double minStep, Gap gap, Between between) {
  std::vector<double> gaps;
  for (size_t i = 1; i < colors.size(); ++i) gaps.push_back(gap(colors[i - 1], colors[i]));
  const int missing = targetCount - static_cast<int>(colors.size());
  const std::vector<int> inserts = AllocateGapInserts(gaps, missing, minStep);

  Colors filled;
  for (size_t i = 0; i < colors.size(); ++i) {
    filled.push_back(colors[i]);
    // There is one gap fewer than colours, so the last colour gets 0 and colors[i + 1] exists
    // wherever the loop below runs.
    const int count = i < inserts.size() ? inserts[i] : 0;
    for (int k = 1; k <= count; ++k) {
      // Three inserts stand at 0.25, 0.5 and 0.75 of the way.
      filled.push_back(between(colors[i], colors[i + 1], static_cast<double>(k) / (count + 1)));
    }
  }
  colors = std::move(filled);
}

// Two equally vivid colours are joined round the hue circle; the paler one of them is, the more the
// way leads straight through the greys.
ExtensionColor InterpolateLch(const ExtensionColor& a, const ExtensionColor& b, double t) {
  const double chromaA = a.luv.Chroma();
  const double chromaB = b.luv.Chroma();
  const double vivid = std::max(chromaA, chromaB);
  // The share of the way round the circle: 1 for equal chroma, 0 if one is grey and its hue means
  // nothing. Chromas of 20 and 80 give 0.25^0.8 = 0.33. Two greys would divide 0 by 0, hence the
  // test.
  const double round = vivid > 0 ? std::pow(std::min(chromaA, chromaB) / vivid, 0.8) : 0;
  const double angle =
      2 * hue_recovered::kPi * hue_recovered::LerpTurn(a.luv.Hue(), b.luv.Hue(), t);
  const double radius = Mix(chromaA, chromaB, t);
  const Luv mixed = {Mix(a.luv.L, b.luv.L, t),
                     Mix(Mix(a.luv.u, b.luv.u, t), radius * std::cos(angle), round),
                     Mix(Mix(a.luv.v, b.luv.v, t), radius * std::sin(angle), round)};
  return {LchUvToRgb(mixed.L, mixed.Chroma(), mixed.Hue()), Mix(a.weight, b.weight, t)};
}

ExtensionColor InterpolateWhite(const ExtensionColor& a, const ExtensionColor& b, double t) {
  // Mixed in mired because equal steps there look more even than equal steps in kelvin.
  return {hue_recovered::WhiteRgbFromMired(Mix(a.Mired(), b.Mired(), t),
                                           Mix(a.brightness, b.brightness, t)),
          Mix(a.weight, b.weight, t)};
}

// The next hue beyond an end, onwards from its neighbour; a palette of one colour grows to both
// sides.
double HueStepBeyond(const ExtensionColor& end, const ExtensionColor& neighbour) {
  // 0.0375 turns are 13.5 degrees. A single colour is its own neighbour, so the difference is 0
  // and the step positive; ExtendByHueSteps then turns the other side round.
  constexpr double kStep = 0.0375;
  return hue_recovered::SignedTurnDelta(neighbour.luv.Hue(), end.luv.Hue()) >= 0 ? kStep : -kStep;
}

ExtensionColor WithHueShifted(const ExtensionColor& color, double step) {
  const double hue = hue_recovered::WrapUnit(color.luv.Hue() + step);
  return {LchUvToRgb(color.luv.L, color.luv.Chroma(), hue), color.weight};
}

void ExtendByHueSteps(Colors& colors, int targetCount) {
  const int missing = targetCount - static_cast<int>(colors.size());
  if (missing <= 0) return;
  // Copies, since inserting moves the elements, and each step is counted from the original end. Of
  // 3 missing colours 2 go before and 1 behind, the farthest outermost.
  const ExtensionColor first = colors.front();
  const ExtensionColor last = colors.back();
  const bool single = colors.size() == 1;
  const double firstStep = HueStepBeyond(first, colors[single ? 0 : 1]);
  const double lastStep = single ? -firstStep : HueStepBeyond(last, colors[colors.size() - 2]);
  const int before = (missing + 1) / 2;
  for (int i = 1; i <= before; ++i) {
    colors.insert(colors.begin(), WithHueShifted(first, i * firstStep));
  }
  for (int i = 1; i <= missing - before; ++i) {
    colors.push_back(WithHueShifted(last, i * lastStep));
  }
}

// Whites grow towards 6500 K first, then towards warmer ones. Where even the cool end is very warm,
// both ends take turns.
void ExtendByMiredSteps(Colors& colors, int targetCount) {
  constexpr double kStep = 27;
  constexpr double kCoolest = 1e6 / 6500;
  constexpr double kWarmest = 1e6 / 2700;
  const ExtensionColor first = colors.front();
  const ExtensionColor last = colors.back();
  const double weight = (first.weight + last.weight) / 2;
  // Needs the colours sorted from cool to warm, as ExtendWhites leaves them.
  double cool = first.Mired();
  double warm = last.Mired();
  const int missing = targetCount - static_cast<int>(colors.size());
  for (int i = 0; i < missing; ++i) {
    const bool coolsTurn = i % 2 == 0 && warm + kStep > kWarmest;
    const double next = cool - kStep;
    // A single white of 4000 K is 250 mired: it gets 223, 196 and 169 in front, and as 142 would
    // pass the cool limit of 153.8, then 277 behind. The turns begin when the next cool step is
    // still at 370.4 mired or more and the warm end has no step left below that.
    if (next >= kCoolest && (next < kWarmest || coolsTurn)) {
      cool = next;
      colors.insert(colors.begin(),
                    {hue_recovered::WhiteRgbFromMired(cool, first.brightness), weight});
    } else {
      warm += kStep;
      colors.push_back({hue_recovered::WhiteRgbFromMired(warm, last.brightness), weight});
    }
  }
}

void ExtendColors(Colors& colors, int targetCount) {
  const auto distance = [](const ExtensionColor& a, const ExtensionColor& b) {
    return LuvDistance(a.luv, b.luv);
  };
  // Uses the order of the given palette as the path. The ends come after the gaps, because they
  // take whatever the gaps had no room for.
  FillGaps(colors, targetCount, 10, distance, InterpolateLch);
  ExtendByHueSteps(colors, targetCount);
}

void ExtendWhites(Colors& colors, int targetCount) {
  // Without this order a gap in mired could be negative and would not be filled.
  std::stable_sort(colors.begin(), colors.end(),
                   [](const auto& a, const auto& b) { return a.kelvin > b.kelvin; });
  const auto distance = [](const ExtensionColor& a, const ExtensionColor& b) {
    return b.Mired() - a.Mired();
  };
  FillGaps(colors, targetCount, 20, distance, InterpolateWhite);
  ExtendByMiredSteps(colors, targetCount);
}

}  // namespace

Palette ExtendHueLikePalette(const Palette& palette, int32_t targetCount) {
  if (targetCount <= 0 || palette.empty()) return {};
  Colors given;
  double brightness = 0;
  for (const WeightedRgb& color : palette) {
    given.emplace_back(color, color.weight);
    // Taken over the given colours before merging, so a twin still counts towards the mean.
    brightness += given.back().brightness / palette.size();
  }
  const Colors merged = MergeCloseColors(given);
  // One chromatic colour is enough to drop the whites, and their weights with them.
  Colors colors = SelectChromaticColors(merged);
  if (colors.empty()) {
    colors = merged;
    ExtendWhites(colors, targetCount);
  } else {
    ExtendColors(colors, targetCount);
  }

  Palette extended;
  for (const ExtensionColor& color : colors) {
    // Reached when there were more colours than wanted: the first ones in path order stay. The
    // weights are not scaled back to their former sum.
    if (static_cast<int32_t>(extended.size()) == targetCount) break;
    extended.push_back({hue_recovered::RescaleToBrightness(color.rgb, brightness), color.weight});
  }
  return extended;
}

}  // namespace hue_reverse
