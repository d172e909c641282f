#include "reverse/strong_pixels.h"

#include <algorithm>
#include <cmath>

#include "color/hue.h"
#include "color/oklab.h"
#include "color/rgb.h"
#include "palette/greedy_picker.h"
#include "palette/smooth_step.h"
#include "reverse/environment_texts.h"

namespace hue_reverse {
namespace {

using hue_palette::HueDistance;
using hue_palette::SmoothStep;
using hue_recovered::Clamp01;

// The mean direction; where the hues cancel out, the hue of the strongest pixel.
double MeanHue(double cos, double sin, double peak) {
  constexpr double kNone = 1e-12;
  if (std::abs(cos) <= kNone && std::abs(sin) <= kNone) return peak;
  return hue_recovered::TurnOf(cos, sin);
}

}  // namespace

BrightAnchor::BrightAnchor() {
  ReadEnvNumber("HUE_NATIVE_BRIGHT_ANCHOR_LIGHT_MIN", lightMin_);
  ReadEnvNumber("HUE_NATIVE_BRIGHT_ANCHOR_LIGHT_WEIGHT", lightWeight_);
  ReadEnvNumber("HUE_NATIVE_BRIGHT_ANCHOR_BRIGHTNESS_EXP", brightnessExponent_);
  lightWeight_ = Clamp01(lightWeight_);
  for (int i = 0; i < 256; ++i) linear_[i] = hue_recovered::SrgbDecode(i / 255.0);
}

double BrightAnchor::WeightOf(const hue_palette::PixelSample& pixel) const {
  const Hsv& hsv = pixel.color;
  const hue_recovered::Oklab lab =
      hue_recovered::LinearToOklab({linear_[pixel.red], linear_[pixel.green], linear_[pixel.blue]});
  const double light = SmoothStep((lab.L - lightMin_) / std::max(0.92 - lightMin_, 1e-12));
  const double bright = SmoothStep((hsv.v - 0.58) / 0.38);
  const double vivid = std::max(SmoothStep((hsv.s - 0.18) / (0.82 - 0.18)),
                                SmoothStep((lab.chroma() - 0.045) / 0.155));
  const double brightness = bright * (1 - lightWeight_) + light * lightWeight_;
  return Clamp01(std::pow(brightness, brightnessExponent_) * (0.28 + 0.72 * vivid));
}

void StrongPixels::Add(const Hsv& color, double weight) {
  const double angle = 2 * hue_recovered::kPi * color.h;
  const double cos = std::cos(angle);
  const double sin = std::sin(angle);
  cos_ += cos;
  sin_ += sin;
  weightedCos_ += weight * cos;
  weightedSin_ += weight * sin;
  weightedS_ += weight * color.s;
  weightedV_ += weight * color.v;
  weight_ += weight;

  if (weight <= samples_.back().weight) return;
  const auto place = std::find_if(samples_.begin(), samples_.end(),
                                  [&](const Sample& sample) { return sample.weight < weight; });
  std::move_backward(place, samples_.end() - 1, samples_.end());
  *place = {weight, color};
  sampleCount_ = std::min<int>(sampleCount_ + 1, samples_.size());
}

Hsv StrongPixels::Exemplar(const Hsv& anchor) const {
  const int middle = (sampleCount_ - 1) / 2;
  const auto cost = [&](int i) {
    const Hsv& color = samples_[i].color;
    return 1.6 * HueDistance(color.h, anchor.h) + 0.9 * std::abs(color.s - anchor.s) +
           1.1 * std::abs(color.v - anchor.v) + 0.012 * std::abs(i - middle);
  };
  int best = 0;
  for (int i = 1; i < sampleCount_; ++i) {
    if (cost(i) < cost(best)) best = i;
  }
  return samples_[best].color;
}

void StrongPixels::Describe(Bin& bin) const {
  const Hsv& peak = samples_.front().color;
  Hsv anchor = peak;
  if (weight_ > 1e-12) {
    anchor = {MeanHue(weightedCos_, weightedSin_, peak.h), weightedS_ / weight_,
              weightedV_ / weight_};
  }
  const Hsv exemplar = Exemplar(anchor);
  bin.meanH = MeanHue(cos_, sin_, peak.h);
  bin.peakH = peak.h, bin.peakS = peak.s, bin.peakV = peak.v;
  bin.anchorH = anchor.h, bin.anchorS = anchor.s, bin.anchorV = anchor.v;
  bin.exemplarH = exemplar.h, bin.exemplarS = exemplar.s, bin.exemplarV = exemplar.v;

  bin.splitGateVGap = bin.exemplarV - bin.meanV;
  bin.brightnessGain = std::max(0.0, bin.splitGateVGap);
  bin.saturationGain = std::max(0.0, bin.exemplarS - bin.meanS);
  bin.hueShift = HueDistance(bin.exemplarH, bin.meanH);
  bin.splitSignal = 0.35 * bin.saturationGain + 0.85 * bin.brightnessGain + 0.2 * bin.hueShift;
}

void StrongPixels::PullToAnchor(Bin& bin) const {
  bin.anchorPresence = weight_ / std::sqrt(bin.count);
  bin.anchorMix = SmoothStep((bin.anchorPresence - 0.1) / 0.62);
  bin.salientOccurrence = weight_ / bin.count;
  bin.h = hue_recovered::LerpTurn(bin.meanH, bin.anchorH, bin.anchorMix);
  bin.s = (1 - bin.anchorMix) * bin.meanS + bin.anchorMix * bin.anchorS;
  bin.v = (1 - bin.anchorMix) * bin.meanV + bin.anchorMix * bin.anchorV;
}

}  // namespace hue_reverse
