/*
 * Raises the lightness of palette colours in Oklab. LiftOf first condenses the whole palette into
 * one Lift, which says how strongly and how far to go; a strength of 0 ends the work there. Then
 * each colour becomes an Entry, which weighs its own coolness, darkness, chroma and role, decides
 * whether it needs the lift, and computes the new colour. Environment variables are read again on
 * each call and can scale the palette's measures or narrow the choice of colours.
 */
#include "reverse/light_remap.h"

#include <algorithm>
#include <cmath>

#include "color/hue.h"
#include "color/oklab.h"
#include "color/rgb.h"
#include "palette/smooth_step.h"
#include "reverse/environment_texts.h"
#include "reverse/hue_classes.h"

namespace hue_reverse {
namespace {

using hue_palette::SmoothStep;
using hue_recovered::Clamp01;
using hue_recovered::Oklab;

// The shorter way round the circle, for angles from 0 to 360: 350 and 10 are 340 apart on the line
// and 20 here.
double DegreesApart(double a, double b) {
  const double distance = std::abs(a - b);
  return distance > 180 ? 360 - distance : distance;
}

// 1 at the centre, and fading out around it.
double Bell(double degrees, double center, double width) {
  const double distance = DegreesApart(degrees, center) / width;
  return std::exp(-distance * distance);
}

struct Switches {
  double sceneScale = 1, lowEndpointScale = 1, muddyScale = 1;
  double alreadyLightScale = 1, compactBrightScale = 1, compactReadyScale = 1;
  bool onlyCoolEndpoints, onlyCoolSteps, onlyRightEndpoint;

  Switches()
      : onlyCoolEndpoints(IsEnvFlagSet("HUE_NATIVE_LIGHT_REMAP_ONLY_COOL_ENDPOINTS")),
        onlyCoolSteps(IsEnvFlagSet("HUE_NATIVE_LIGHT_REMAP_ONLY_COOL_STEPS")),
        onlyRightEndpoint(IsEnvFlagSet("HUE_NATIVE_LIGHT_REMAP_ONLY_RIGHT_ENDPOINT")) {
    ReadEnvNumber("HUE_NATIVE_LIGHT_REMAP_SCENE_SCALE", sceneScale);
    ReadEnvNumber("HUE_NATIVE_LIGHT_REMAP_LOW_ENDPOINT_SCALE", lowEndpointScale);
    ReadEnvNumber("HUE_NATIVE_LIGHT_REMAP_MUDDY_SCALE", muddyScale);
    ReadEnvNumber("HUE_NATIVE_LIGHT_REMAP_ALREADY_LIGHT_SOURCE_SCALE", alreadyLightScale);
    ReadEnvNumber("HUE_NATIVE_LIGHT_REMAP_COMPACT_BRIGHT_SCALE", compactBrightScale);
    ReadEnvNumber("HUE_NATIVE_LIGHT_REMAP_COMPACT_READY_SCALE", compactReadyScale);
  }
};

// The palette as a whole.
struct Statistics {
  // The least values start at 1 and the greatest at 0, so that the first colour replaces them.
  // LiftOf divides by the count, so the palette must not be empty.
  double count = 0;
  double meanL = 0, minL = 1, maxL = 0;
  double meanChroma = 0;
  double lightCount = 0;
  double minHue = 1, maxHue = 0;

  explicit Statistics(const Palette& palette) : count(static_cast<double>(palette.size())) {
    for (const WeightedRgb& color : palette) {
      const Oklab lab = SrgbToOklab(color);
      meanL += lab.L / count;
      minL = std::min(minL, lab.L);
      maxL = std::max(maxL, lab.L);
      meanChroma += lab.chroma() / count;
      lightCount += lab.L >= 0.72 ? 1 : 0;
      minHue = std::min(minHue, lab.turn());
      maxHue = std::max(maxHue, lab.turn());
    }
  }
  // In turns along the line from 0 to 1, not round the circle: hues of 0.98 and 0.02 span 0.96.
  double HueRange() const { return maxHue - minHue; }
};

// How strongly to lift, and how far.
struct Lift {
  double strength = 0;  // 0 leaves the palette as it is.
  double cap = 0;
  double ceiling = 0;
  double chroma = 0;
  double exponent = 1;
};

// How much a palette is light and of one hue. Each number is where a share begins and how wide it
// is.
double Compactness(const Statistics& all, double meanL, double minL, double chroma,
                   double chromaWidth, double hueRange, double hueWidth) {
  // The shares are multiplied, so a single one of 0 brings the whole to 0.
  return SmoothStep((all.meanL - meanL) / 0.12) * SmoothStep((all.minL - minL) / 0.12) *
         SmoothStep((all.meanChroma - chroma) / chromaWidth) *
         (1 - SmoothStep((all.HueRange() - hueRange) / hueWidth));
}

Lift LiftOf(const Palette& palette, const Switches& switches) {
  const Statistics all(palette);
  // At a scale of 1, this is 0 from a mean lightness of 0.72 up and 1 from 0.42 down; a mean of
  // 0.57 gives 0.5. The next two work alike on the darkest colour (0.46 to 0.28) and on the mean
  // chroma (0.14 to 0.05).
  const double scene = Clamp01(switches.sceneScale * Clamp01((0.72 - all.meanL) / 0.3));
  const double lowEnd = Clamp01(switches.lowEndpointScale * Clamp01((0.46 - all.minL) / 0.18));
  const double muddy = Clamp01(switches.muddyScale * Clamp01((0.14 - all.meanChroma) / 0.09));
  const double alreadyLight =
      Clamp01(switches.alreadyLightScale * SmoothStep((all.meanL - 0.66) / 0.14) *
              SmoothStep((all.maxL - 0.74) / 0.14) *
              (0.45 + 0.55 * SmoothStep((all.meanChroma - 0.15) / 0.07)) *
              (0.35 + 0.65 * all.lightCount / all.count));
  const double compactBright =
      Clamp01(switches.compactBrightScale * Compactness(all, 0.62, 0.5, 0.14, 0.08, 0.04, 0.16) *
              Clamp01(all.lightCount / 3));
  const double compactReady =
      Clamp01(switches.compactReadyScale * Compactness(all, 0.6, 0.48, 0.14, 0.07, 0.08, 0.22) *
              Clamp01(all.lightCount / 2));

  // The strongest reason counts, not their sum: scene 0.5, lowEnd 0.2 and muddy 0 give max(0.36,
  // 0.19, 0) = 0.36.
  const double need = std::max({0.72 * scene, 0.95 * lowEnd, 0.7 * muddy});
  // A compact light palette is left alone unless the need is great.
  if (compactReady >= 0.72 && need <= 0.62) return {};
  Lift lift;
  // Lightness already there damps the need but cannot cancel it fully, as the factors stay at 0.18
  // and 0.08 or above. With neither present, a need of 0.36 is the strength itself, and scene 0.5
  // with lowEnd 0.2 then gives a cap of 0.61 * 0.36 = 0.22.
  lift.strength = Clamp01((1 - 0.82 * alreadyLight) * need * (1 - 0.92 * compactBright));
  if (compactReady >= 0.48) {
    lift.strength = std::min(lift.strength, 0.14 + 0.18 * scene + 0.1 * lowEnd);
  }
  if (lift.strength < 0.08) return {};
  lift.cap = std::clamp((0.42 + 0.3 * scene + 0.2 * lowEnd) * lift.strength, 0.0, 0.72);
  lift.ceiling = std::clamp(0.84 + 0.05 * lift.strength + 0.03 * scene + 0.02 * muddy, 0.84, 0.91);
  lift.chroma = std::clamp((0.1 + 0.08 * scene + 0.08 * muddy) * lift.strength, 0.0, 0.34);
  lift.exponent = 1 + 0.15 * scene * lift.strength;
  return lift;
}

// Blues and violets keep more of their chroma when they are lifted, yellows and greens less.
double LiftChromaFactor(double degrees, double chroma, double lifted, double strength) {
  // The width divides the squared distance, unlike in Bell: 968 is 2 * 22 * 22, a bell curve with
  // a standard deviation of 22 degrees.
  const auto bump = [&](double center, double width) {
    const double distance = DegreesApart(degrees, center);
    return std::exp(-distance * distance / width);
  };
  const double keeps =
      std::clamp(1 + 0.18 * bump(228, 968) + 0.16 * bump(292, 1800) + 0.04 * bump(8, 648) -
                     0.05 * bump(58, 648) - 0.08 * bump(112, 1568),
                 0.76, 1.16);
  // A colour that was not lifted keeps its chroma, since the power is 0. At lifted 1, strength
  // 0.22, chroma 0.32 and keeps 1 the factor is 1 - 0.22 * 0.98 = 0.78.
  const double factor = 1 - std::pow(std::max(lifted, 0.0), 0.9) * strength *
                                (0.78 + 0.2 * std::min(chroma / 0.32, 1.0)) * (2 - keeps);
  return std::clamp(factor, 0.68, 1.0);
}

// Tested in linear light before any clamping, which would hide a channel out of range.
bool IsShownBySrgb(const Oklab& color) {
  const hue_recovered::Rgb linear = OklabToLinear(color);
  const auto inRange = [](double channel) { return channel >= 0 && channel <= 1; };
  return inRange(linear.red) && inRange(linear.green) && inRange(linear.blue);
}

// Lightness and hue stay; only the chroma gives way.
WeightedRgb OklchToRgbInGamut(double lightness, double chroma, double turn) {
  const double angle = 2 * hue_recovered::kPi * turn;
  Oklab color = hue_recovered::OklabFromPolar(lightness, chroma, angle);
  if (!IsShownBySrgb(color)) {
    double low = 0;
    double high = chroma;
    // Halves the interval 18 times. `low` is 0 or a chroma that passed the test, so the result
    // takes `low` and not `high`; it lies within chroma / 2^18 of the limit found.
    for (int i = 0; i < 18; ++i) {
      const double middle = (low + high) / 2;
      const bool shown = IsShownBySrgb(hue_recovered::OklabFromPolar(lightness, middle, angle));
      (shown ? low : high) = middle;
    }
    color = hue_recovered::OklabFromPolar(lightness, low, angle);
  }
  // The weight becomes 0; the one of the original colour is not carried over.
  return {OklabToSrgb(color), 0};
}

// One colour of the palette on its way up.
class Entry {
 public:
  // Hue is measured in Oklab here. Coolness is the strongest of three bells, around 225, 188 and
  // 286 degrees, not their sum. Darkness grows from 0 at a lightness of 0.78 to 1 at 0.5, presence
  // from 0 at a chroma of 0.05 to 1 at 0.21.
  Entry(const WeightedRgb& color, PaletteRole role)
      : color_(color),
        role_(role),
        lab_(SrgbToOklab(color)),
        degrees_(360 * lab_.turn()),
        warm_(IsWarmHue(lab_.turn())),
        coolness_(Clamp01(std::max({Bell(degrees_, 225, 26), 0.82 * Bell(degrees_, 188, 24),
                                    0.75 * Bell(degrees_, 286, 28)}))),
        darkness_(Clamp01((0.78 - lab_.L) / 0.28)),
        presence_(Clamp01((lab_.chroma() - 0.05) / 0.16)) {}

  // Each switch that is set narrows the choice further. No role is both an end and a step, so the
  // two cool switches together choose nothing.
  bool IsChosen(const Switches& switches) const {
    return (!switches.onlyCoolEndpoints || (IsEnd() && !warm_)) &&
           (!switches.onlyCoolSteps || (IsStep() && !warm_)) &&
           (!switches.onlyRightEndpoint || role_ == PaletteRole::LastEnd);
  }

  bool NeedsLift() const { return Need() >= 0.12 && !IsVividOrange(); }

  WeightedRgb Lifted(const Lift& lift) const {
    const double ceiling = Ceiling(lift);
    // A colour lighter than its ceiling comes down to it; it has no room left.
    const double start = std::min(ceiling, lab_.L);
    const double room = ceiling - start;
    // The darker the start, the larger the part of the room it gains. From 0.4 with a ceiling of
    // 0.9, an amount of 0.6 and an exponent of 1: 0.4 + 0.5 * 0.6 * 0.6 = 0.58.
    const double lightness = std::min(
        ceiling, start + room * Amount(lift) * std::pow(std::max(1 - start, 0.0), lift.exponent));
    const double lifted = room > 1e-6 ? (lightness - start) / room : 0;
    const double chroma =
        lab_.chroma() * LiftChromaFactor(degrees_, lab_.chroma(), lifted, ChromaStrength(lift));
    WeightedRgb color = OklchToRgbInGamut(lightness, chroma, lab_.turn());
    // Warm hues reach a coolness of about 0.06 at most, so this step and the next do not meet in
    // one colour.
    if (IsAccent() && warm_) color = WarmedAccent(color);
    if (coolness_ >= 0.22 || (IsMiddle() && coolness_ >= 0.1)) color = Brightened(color);
    return color;
  }

 private:
  bool IsEnd() const { return role_ == PaletteRole::FirstEnd || role_ == PaletteRole::LastEnd; }
  bool IsStep() const { return role_ == PaletteRole::FirstStep || role_ == PaletteRole::LastStep; }
  bool IsMiddle() const { return role_ == PaletteRole::Middle; }
  bool IsAccent() const { return role_ == PaletteRole::Accent; }

  // Against the 0.12 that NeedsLift asks for, a warm end or step stays too low: its first term is
  // at most 0.15 * 0.18 = 0.027, and its coolness is about 0.06 at most.
  double Need() const {
    double base = 0.18;
    if (!warm_) {
      base = 1;
    } else if (IsMiddle()) {
      base = 0.56;
    } else if (IsAccent()) {
      base = 0.1;
    }
    const double need = std::max(0.15 * base * darkness_ * presence_,
                                 coolness_ * Clamp01(0.55 + 0.35 * darkness_ + 0.2 * presence_));
    const double warm = warm_ ? 1 : 0;
    // A warm middle has at least 0.32 and so is lifted.
    if (IsMiddle()) {
      return std::max(need, Clamp01(0.34 * darkness_ + 0.32 * warm + 0.18 * presence_));
    }
    // A warm accent passes only when dark or colourful enough: darkness 1 and presence 0.5 give
    // 0.05 + 0.06 + 0.02 = 0.13.
    if (IsAccent()) {
      return std::max(need, std::min(0.05 * darkness_ + 0.06 * warm + 0.04 * presence_, 0.14));
    }
    return need;
  }

  // The hue here is that of HSV, not the Oklab angle in degrees_, so the two must not be swapped.
  bool IsVividOrange() const {
    if (!IsAccent()) return false;
    const Hsv hsv = hue_recovered::RgbToHsv(color_);
    const double hue = HueDegrees(hsv.h);
    return hue >= 16 && hue <= 34 && hsv.s >= 0.66 && hsv.v >= 0.88;
  }

  // The cool part does not depend on the palette's cap: a dark blue end with coolness 1 and
  // darkness 1 gets 0.54 + 0.26 + 0.06 = 0.86 under even a weak lift. The flags count as 0 or 1.
  double Amount(const Lift& lift) const {
    const double cool = coolness_ * (0.54 + 0.26 * darkness_ + 0.06 * IsEnd());
    const double any =
        lift.cap * (0.38 + 0.92 * Need() + 0.1 * IsMiddle() + 0.04 * IsStep() - 0.16 * IsAccent());
    return std::clamp(std::max(cool, any), 0.0, 0.96);
  }
  double Ceiling(const Lift& lift) const {
    const double any =
        lift.ceiling + 0.05 * coolness_ + 0.03 * IsMiddle() - 0.02 * warm_ - 0.07 * IsAccent();
    return std::clamp(std::max(0.86 + 0.08 * coolness_, any), 0.82, 0.97);
  }
  double ChromaStrength(const Lift& lift) const {
    return std::clamp(lift.chroma * (0.2 + 0.55 * coolness_ + 0.1 * darkness_ - 0.06 * IsMiddle() +
                                     0.08 * IsAccent()),
                      0.0, 0.22);
  }

  // An orange accent moves a little towards a fire's orange.
  WeightedRgb WarmedAccent(const WeightedRgb& color) const {
    constexpr double kFire = 0.058333;
    const Hsv hsv = hue_recovered::RgbToHsv(color);
    const double hue = HueDegrees(hsv.h);
    // The hue is tested again because the lift may have moved it. Outside this range the accent
    // stays as lifted.
    if (hue < 16 || hue > 42) return color;
    const double t = std::min(0.08 + 0.06 * presence_ + 0.05 * darkness_, 0.18);
    return PaletteColorOf(
        {hue_recovered::LerpTurn(hsv.h, kFire, t),
         Clamp01(hsv.s + (1 - hsv.s) * (0.06 + 0.08 * presence_ + 0.05 * darkness_)),
         Clamp01(std::max(hsv.v, 0.88 + 0.03 * darkness_))});
  }

  // One factor for all three channels keeps their ratios, and with them the HSV hue and
  // saturation. The largest channel lands on the target, so a colour above it gets darker. Black
  // has no ratios to keep and would divide by 0.
  WeightedRgb Brightened(const WeightedRgb& color) const {
    const double target = std::clamp(
        0.82 + 0.13 * coolness_ + 0.05 * darkness_ + 0.03 * presence_ + 0.02 * IsMiddle(), 0.82,
        0.98);
    const double largest = LargestChannel(color);
    if (largest <= 1e-12) return color;
    const double scale = target / largest;
    return {Clamp01(hue_recovered::Rgb{color.red * scale, color.green * scale, color.blue * scale}),
            0};
  }

  // Members are initialised in this order, and the later ones are computed from lab_ and degrees_.
  WeightedRgb color_;
  PaletteRole role_;
  Oklab lab_;
  double degrees_;
  bool warm_;
  double coolness_, darkness_, presence_;
};

}  // namespace

void ApplyLightRemap(PickedPalette& palette) {
  if (palette.colors.empty()) return;
  const Switches switches;
  // Measured once, before the loop overwrites colours, so that each is judged against the palette
  // as it was picked.
  const Lift lift = LiftOf(palette.colors, switches);
  if (lift.strength <= 0) return;
  for (size_t i = 0; i < palette.colors.size(); ++i) {
    const PaletteRole role = i < palette.roles.size() ? palette.roles[i] : PaletteRole::None;
    const Entry entry(palette.colors[i], role);
    if (entry.IsChosen(switches) && entry.NeedsLift()) palette.colors[i] = entry.Lifted(lift);
  }
}

}  // namespace hue_reverse
