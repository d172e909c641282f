#pragma once

#include <array>
#include <vector>

#include "recovered/bin_settings.h"
#include "recovered/extractor_records.h"

namespace hue_recovered {

// Compares every pixel with its neighbours before it: those to the left and in the row above. Feed
// it all pixels, row by row.
class NeighbourStatistics {
 public:
  NeighbourStatistics(const ExtractorParams& params, const BinSettings& settings, int32_t width);

  // Also adds to the bin what its pixel's neighbours say about it.
  void Accept(const hue_palette::PixelSample& pixel, Bin& bin);
  void Reject(const hue_palette::PixelSample& pixel);

  void WriteTo(BinsResult& result) const;

 private:
  struct Pixel {
    Hsv color;
    bool accepted = false;
  };
  // Left, above, above to the left, above to the right; null for those that were not accepted.
  using Neighbours = std::array<const Pixel*, 4>;

  // The last accepted pixel in one direction, and whether others lie between.
  struct Trail {
    Hsv color;
    int32_t hueSlot = -1;
    bool gap = false;
  };

  void EnterRow();
  Neighbours NeighboursOf(int32_t x) const;
  bool GoesOn(const Hsv& a, const Hsv& b) const;
  void AddContinuity(const Hsv& color, const Neighbours& neighbours, Bin& bin);
  void AddGradient(const Hsv& color, const Neighbours& neighbours, Bin& bin) const;
  void AddSplitPressure(const hue_palette::PixelSample& pixel);
  void PairWith(const Hsv& color, const Trail& trail);

  const ExtractorParams& params_;
  const BinSettings& settings_;
  // Two more than the picture is wide, so that every pixel has neighbours on both sides.
  std::vector<Pixel> above_, row_;
  Trail rowTrail_;
  std::vector<Trail> columnTrails_;
  std::vector<SplitPressureSlot> slots_;

  int32_t fragmentStarts_ = 0;
  int32_t leftMatches_ = 0, upMatches_ = 0, diagonalMatches_ = 0;
  int32_t boostedPixels_ = 0, binsTouched_ = 0;
  double supportSum_ = 0;
};

}  // namespace hue_recovered
