/*
 * Brightens a palette in place. It fills in missing roles, measures the palette as a whole in
 * Oklab, derives from that how much the scene needs, and then moves single colours by amounts that
 * also depend on their own hue, lightness, chroma and role. Roles must be settled before the
 * entries are remapped, since they alter need, lift, target and cut. A scene lift of zero ends the
 * work before a colour is touched.
 */
#include "recovered/hue_output_remapper.h"

#include <algorithm>
#include <cmath>

#include "color/hue.h"
#include "color/oklab.h"
#include "color/rgb.h"
#include "palette/smooth_step.h"
#include "recovered/color_scores.h"

namespace hue_recovered {

using hue_palette::SmoothStep;

namespace {

void AssignDefaultRoles(Palette& palette) {
  using enum PaletteRole;
  static const std::vector<PaletteRole> kRoles[] = {
      {},
      {Middle},
      {FirstEnd, LastEnd},
      {FirstEnd, Middle, LastEnd},
      {FirstEnd, FirstStep, LastStep, LastEnd},
      {FirstEnd, FirstStep, Middle, LastStep, LastEnd},
  };
  const bool hasRoles = std::any_of(palette.begin(), palette.end(),
                                    [](const PaletteEntry& entry) { return entry.role != None; });
  if (hasRoles) return;
  // Palettes beyond five use the row for five and the rest become LastStep: of seven entries, the
  // last two do.
  const auto& roles = kRoles[std::min<size_t>(palette.size(), 5)];
  for (size_t i = 0; i < palette.size(); ++i) {
    palette[i].role = i < roles.size() ? roles[i] : LastStep;
  }
  // Below five entries the fourth is an end or absent; from five on it is a LastStep and may
  // become the accent.
  if (palette.size() < 5) return;
  const Hsv fourth = RgbToHsv(palette[3]);
  const Bin bin{.h = fourth.h, .s = fourth.s, .v = fourth.v};
  if (IsStrongOrange(bin)) palette[3].role = Accent;
}

// What the scene needs as a whole.
struct SceneNeeds {
  double lift = 0;  // Towards `target`.
  double target = 0;
  double power = 1;
  double chromaCut = 0;
};

struct SceneStatistics {
  double meanLightness = 0, meanChroma = 0;
  double darkest = 1, lightest = 0;
  double lowestHue = 1, highestHue = 0;
  int bright = 0;
  int count = 0;
};

SceneStatistics Look(const Palette& palette) {
  SceneStatistics scene;
  scene.count = static_cast<int>(palette.size());
  for (const PaletteEntry& entry : palette) {
    const Oklab color = SrgbToOklab(entry);
    scene.meanLightness += color.L / scene.count;
    scene.meanChroma += color.chroma() / scene.count;
    scene.darkest = std::min(scene.darkest, color.L);
    scene.lightest = std::max(scene.lightest, color.L);
    scene.lowestHue = std::min(scene.lowestHue, color.turn());
    scene.highestHue = std::max(scene.highestHue, color.turn());
    scene.bright += color.L >= 0.72;
  }
  return scene;
}

// No lift means that the scene stays as it is.
SceneNeeds Judge(const SceneStatistics& scene) {
  // All three run from 0 to 1. A mean lightness of 0.57 gives dark 0.5 and a darkest colour of
  // 0.37 gives deep 0.5; with dull at 0, need is the larger of 0.36 and 0.475.
  const double dark = Clamp01((0.72 - scene.meanLightness) / 0.3);
  const double deep = Clamp01((0.46 - scene.darkest) / 0.18);
  const double dull = Clamp01((0.14 - scene.meanChroma) / 0.09);
  const double need = std::max({0.72 * dark, 0.95 * deep, 0.7 * dull});
  // A product, so one factor at zero rules vividness out. The last factor is 0.5 with one bright
  // colour and 1 from two on.
  const double vivid = SmoothStep((scene.darkest - 0.48) / 0.12) *
                       SmoothStep((scene.meanLightness - 0.6) / 0.12) *
                       SmoothStep((scene.meanChroma - 0.14) / 0.07) *
                       (1 - SmoothStep((scene.highestHue - scene.lowestHue - 0.08) / 0.22)) *
                       Clamp01(0.5 * scene.bright);
  if (vivid >= 0.72 && need <= 0.62) return {};

  // Relies on a palette that is not empty; Remap returns earlier for an empty one.
  const double brightShare = Clamp01(double(scene.bright) / scene.count);
  const double brilliance = (0.55 * SmoothStep((scene.meanChroma - 0.15) / 0.07) + 0.45) *
                            SmoothStep((scene.lightest - 0.74) / 0.14) *
                            SmoothStep((scene.meanLightness - 0.66) / 0.14) *
                            (0.65 * brightShare + 0.35) * 0.82;
  const double strength = Clamp01((1 - brilliance) * need * (1 - 0.78 * vivid));
  if (strength < 0.08) return {};
  // From a strength of 0.08 on, the lift is above zero, so zero stands for the two early returns
  // alone. With dark and deep at 0.5 and a strength of 0.475 it is 0.67 * 0.475, about 0.32.
  return {.lift = std::clamp((0.3 * dark + 0.42 + 0.2 * deep) * strength, 0.0, 0.72),
          .target = std::clamp(0.05 * strength + 0.84 + 0.03 * dark + 0.02 * dull, 0.84, 0.91),
          .power = 0.15 * dark * strength + 1,
          .chromaCut = std::clamp((0.08 * dark + 0.1 + 0.08 * dull) * strength, 0.0, 0.34)};
}

// Lighter and a little less colourful. What is light enough keeps its lightness.
Rgb LiftLightnessAndChroma(const Rgb& rgb, double lift, double power, double target, double cut,
                           double saturationExponent) {
  const Oklab color = SrgbToOklab(rgb);
  const double distance = target - color.L;
  // Above the target the share is 0, and so is the step. At a lightness of 0.4 with a target of
  // 0.8, a power of 1 and a lift of 0.5, the share is 0.5 and the result is 0.4 + 0.5 * 0.5 * 0.4
  // = 0.5.
  const double share = Clamp01(distance / std::max(target, 0.05));
  const double lightness =
      Clamp01(color.L + std::pow(share, std::max(power, 0.4)) * Clamp01(lift) * distance);
  const double chroma =
      std::max(0.0, (1 - (0.68 * lightness + 0.32) * Clamp01(cut)) * color.chroma());
  Hsv hsv = RgbToHsv(OklabToSrgb(OklabFromPolar(lightness, chroma, color.hue())));
  // An exponent below 1 gives back some saturation: with 0.88, 0.5 becomes about 0.54.
  hsv.s = std::pow(Clamp01(hsv.s), std::max(saturationExponent, 0.55));
  return HsvToRgb(hsv);
}

// One colour on its way through the remapper.
class EntryRemapper {
 public:
  // Measured once from the colour as it came in; the steps of Remap change entry_ but not these
  // figures. The hue here is Oklab's, while IsVividAccent and WarmUp test HSV degrees.
  EntryRemapper(PaletteEntry& entry, const SceneNeeds& scene) : entry_(entry), scene_(scene) {
    const Oklab color = SrgbToOklab(entry);
    const double hue = color.turn() * 360;
    blue_ = Clamp01(0.84 * HueBell(hue, 272, 28) + 0.92 * HueBell(hue, 228, 34));
    isWarm_ = hue >= 8 && hue <= 60;
    shade_ = Clamp01((0.78 - color.L) / 0.28);
    chroma_ = Clamp01((color.chroma() - 0.05) / 0.16);
  }

  void Remap() {
    const double need = Need();
    if (need < 0.12 || IsVividAccent()) return;
    // WarmUp and SetPeak work on the lifted colour, and SetPeak comes last because it settles the
    // largest channel.
    SetColor(LiftLightnessAndChroma(entry_, Lift(need), scene_.power, Target(), Cut(), 0.88));
    if (IsAccent() && isWarm_) WarmUp();
    if (blue_ >= 0.22 || (IsMiddle() && blue_ >= 0.1)) SetPeak();
  }

 private:
  bool IsMiddle() const { return entry_.role == PaletteRole::Middle; }
  bool IsAccent() const { return entry_.role == PaletteRole::Accent; }
  bool IsStep() const {
    return entry_.role == PaletteRole::FirstStep || entry_.role == PaletteRole::LastStep;
  }
  bool IsEnd() const {
    return entry_.role == PaletteRole::FirstEnd || entry_.role == PaletteRole::LastEnd;
  }
  void SetColor(const Rgb& color) { static_cast<Rgb&>(entry_) = color; }

  double Need() const {
    const double warmWeight = IsMiddle() ? 0.56 : IsAccent() ? 0.1 : 0.18;
    // The strongest reason counts, not the sum. A warm colour that is neither blue, middle nor
    // accent gets at most 0.15 * 0.18 = 0.027 and stays untouched, while a dark, colourful warm
    // accent reaches 0.14, just over the 0.12 that Remap asks for.
    double need = 0.15 * (isWarm_ ? warmWeight : 1) * shade_ * chroma_;
    need = std::max(need, blue_ * Clamp01(0.35 * shade_ + 0.55 + 0.2 * chroma_));
    if (IsMiddle()) {
      need = std::max(need, Clamp01(0.34 * shade_ + 0.32 * isWarm_ + 0.18 * chroma_));
    }
    if (IsAccent()) {
      need = std::max(need, std::min(0.05 * shade_ + 0.06 * isWarm_ + 0.04 * chroma_, 0.14));
    }
    return need;
  }

  bool IsVividAccent() const {
    if (!IsAccent()) return false;
    const Hsv hsv = RgbToHsv(entry_);
    const double hue = hsv.h * 360;
    return hue >= 16 && hue <= 34 && hsv.s >= 0.66 && hsv.v >= 0.88;
  }

  double Lift(double need) const {
    // Does not depend on the scene's lift, so a full blue gets at least 0.54 even where the scene
    // needs little.
    const double blueLift = (0.26 * shade_ + 0.54 + 0.06 * IsEnd()) * blue_;
    const double sceneLift =
        (0.92 * need + 0.38 + 0.1 * IsMiddle() + 0.04 * IsStep() - 0.16 * IsAccent()) * scene_.lift;
    return std::clamp(std::max(blueLift, sceneLift), 0.0, 0.96);
  }

  double Target() const {
    const double sceneTarget =
        0.05 * blue_ + scene_.target + 0.03 * IsMiddle() - 0.02 * isWarm_ - 0.07 * IsAccent();
    return std::clamp(std::max(0.08 * blue_ + 0.86, sceneTarget), 0.82, 0.97);
  }

  double Cut() const {
    const double share = 0.55 * blue_ + 0.2 + 0.1 * shade_ - 0.06 * IsMiddle() + 0.08 * IsAccent();
    return std::clamp(share * scene_.chromaCut, 0.0, 0.22);
  }

  // Towards a full orange.
  void WarmUp() {
    Hsv hsv = RgbToHsv(entry_);
    const double hue = hsv.h * 360;
    if (hue >= 16 && hue <= 42) {
      hsv.h =
          LerpTurn(hsv.h, 21.0 / 360, std::clamp(0.06 * chroma_ + 0.08 + 0.05 * shade_, 0.0, 0.18));
    }
    // Closes a share of the gap to 1, so it cannot overshoot: with shade and chroma at 0, 0.5
    // becomes 0.53.
    hsv.s = Clamp01(hsv.s + (0.08 * chroma_ + 0.06 + 0.05 * shade_) * (1 - hsv.s));
    hsv.v = Clamp01(std::max(0.03 * shade_ + 0.88, hsv.v));
    SetColor(HsvToRgb(hsv));
  }

  void SetPeak() {
    const double peak = std::clamp(
        0.13 * blue_ + 0.82 + 0.05 * shade_ + 0.03 * chroma_ + 0.02 * IsMiddle(), 0.82, 0.98);
    const double largest = LargestChannel(entry_);
    if (largest <= 1e-12) return;
    // One factor for all channels keeps their ratio: with a peak of 0.9, the channels 0.6, 0.4 and
    // 0.2 become 0.9, 0.6 and 0.3. Black has left above, as it would divide by zero.
    const double scale = peak / largest;
    SetColor(Clamp01(Rgb{entry_.red * scale, entry_.green * scale, entry_.blue * scale}));
  }

  PaletteEntry& entry_;
  const SceneNeeds& scene_;
  double blue_, shade_, chroma_;
  bool isWarm_;
};

}  // namespace

Status HueOutputRemapper::Remap(Palette* palette) const {
  if (palette == nullptr) return Status::Failed("palette is null");
  if (palette->empty()) return Status::Ok();
  AssignDefaultRoles(*palette);
  const SceneNeeds needs = Judge(Look(*palette));
  if (needs.lift == 0) return Status::Ok();
  for (PaletteEntry& entry : *palette) EntryRemapper(entry, needs).Remap();
  return Status::Ok();
}

}  // namespace hue_recovered
