#pragma once

#include <array>

#include "color/lookup.h"
#include "color/oklab.h"

namespace hue_recovered {

// How strongly colours come out between the centre and the rim, for palettes that are drawn from
// their hues.
constexpr std::array<CurvePoint, 13> kStandardChromaCurve{{{0.0, 0.0},
                                                           {0.03, 0.001},
                                                           {0.08, 0.008},
                                                           {0.15, 0.032},
                                                           {0.25, 0.075},
                                                           {0.4, 0.18},
                                                           {0.5, 0.3},
                                                           {0.6, 0.47},
                                                           {0.7, 0.65},
                                                           {0.8, 0.8},
                                                           {0.88, 0.92},
                                                           {0.95, 0.985},
                                                           {1.0, 1.0}}};

// How much of a rim colour's lightness the centre of a special wheel keeps.
constexpr double kCenterLightnessWeight = 0.035;

// How far a colour lies on the way from white to the colour of the rim, by sector and by radius.
struct StandardVisualPaletteInverseLut {
  static constexpr int kSectors = 18;
  static constexpr int kRadii = 33;
  std::array<std::array<double, kRadii>, kSectors> fractions;

  double FractionAt(double turn, double radius) const;
  double RadiusAt(double turn, double fraction) const;
};

// The wheel's hues in a form for drawing: rings of colours and curves over the radius, sampled
// evenly.
struct StandardVisualPaletteRuntimeDescriptor {
  std::array<double, 6> primary_turns;
  std::array<Oklab, 144> sharp_ring;
  std::array<Oklab, 144> soft_ring;
  std::array<double, 65> chroma_curve;
  std::array<double, 65> steep_falloff;
  std::array<double, 65> gentle_falloff;
  std::array<double, 65> lightness_curve;
};

struct StandardVisualPaletteAssets {
  StandardVisualPaletteInverseLut inverse;
  StandardVisualPaletteRuntimeDescriptor runtime;
};

// Made at the first call, which takes a few milliseconds, and never changed or destroyed.
const StandardVisualPaletteAssets& GetStandardVisualPaletteAssets();

}  // namespace hue_recovered
