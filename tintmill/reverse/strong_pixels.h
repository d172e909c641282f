#pragma once

#include <array>

#include "palette/histogram_pass.h"
#include "reverse/records.h"

namespace hue_reverse {

// How much a pixel stands out: light, vivid ones do, 0..1.
class BrightAnchor {
 public:
  // Reads its numbers from the environment.
  BrightAnchor();

  double WeightOf(const hue_palette::PixelSample& pixel) const;

 private:
  // Of each byte: a photo asks for millions.
  std::array<double, 256> linear_;
  double lightMin_ = 0.56;
  double lightWeight_ = 0.58;
  double brightnessExponent_ = 1.65;
};

// The pixels of one cell by how much they stand out.
class StrongPixels {
 public:
  void Add(const Hsv& color, double weight);

  // Fills in the mean, peak, anchor and exemplar colours of the cell's bin, whose mean saturation
  // and value are known.
  void Describe(Bin& bin) const;
  // Pulls the bin's colour to the anchor, the more the stronger the pixels are.
  void PullToAnchor(Bin& bin) const;

 private:
  struct Sample {
    double weight = -1;
    Hsv color;
  };

  Hsv Exemplar(const Hsv& anchor) const;

  // Hues are summed up as directions.
  double cos_ = 0, sin_ = 0;
  double weightedCos_ = 0, weightedSin_ = 0;
  double weightedS_ = 0, weightedV_ = 0;
  double weight_ = 0;
  // The strongest, strongest first.
  std::array<Sample, 6> samples_;
  int sampleCount_ = 0;
};

}  // namespace hue_reverse
