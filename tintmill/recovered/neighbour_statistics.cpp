/*
 * Compares accepted pixels with their neighbours during a single scan of an image, for which it
 * keeps the current and the previous row. Accept adds to the pixel's bin and to running totals,
 * Reject leaves a gap, and WriteTo copies the totals out at the end. Pixels have to arrive row by
 * row from the left, through one of the first two calls, since x == 0 is what starts a new row.
 */
#include "recovered/neighbour_statistics.h"

#include <algorithm>
#include <cmath>

#include "recovered/color_steps.h"

namespace hue_recovered {

using hue_palette::PixelSample;

// The two extra places form a border on both sides that no pixel is written to, so edge pixels
// need no special case.
NeighbourStatistics::NeighbourStatistics(const ExtractorParams& params, const BinSettings& settings,
                                         int32_t width)
    : params_(params), settings_(settings), above_(size_t(width) + 2), row_(size_t(width) + 2) {
  slots_.resize(settings.grid.hueBins);  // Without split pressure they stay at zero.
  if (settings.splitPressure) columnTrails_.resize(width);
}

void NeighbourStatistics::Accept(const PixelSample& pixel, Bin& bin) {
  if (pixel.x == 0) EnterRow();
  row_[pixel.x + 1] = {pixel.color, true};
  const Neighbours neighbours = NeighboursOf(pixel.x);
  const auto isMissing = [](const Pixel* neighbour) { return neighbour == nullptr; };
  // With no accepted pixel to the left or above, a new fragment starts.
  if (std::all_of(neighbours.begin(), neighbours.end(), isMissing)) ++fragmentStarts_;
  if (settings_.continuity) AddContinuity(pixel.color, neighbours, bin);
  if (settings_.splitPressure) AddSplitPressure(pixel);
  AddGradient(pixel.color, neighbours, bin);
}

void NeighbourStatistics::Reject(const PixelSample& pixel) {
  if (pixel.x == 0) EnterRow();
  row_[pixel.x + 1].accepted = false;
  if (!settings_.splitPressure) return;
  rowTrail_.gap = true;
  columnTrails_[pixel.x].gap = true;
}

void NeighbourStatistics::EnterRow() {
  // row_ now holds the row before last. Its places are overwritten from the left before
  // NeighboursOf reads them.
  std::swap(above_, row_);
  rowTrail_ = {};
}

NeighbourStatistics::Neighbours NeighbourStatistics::NeighboursOf(int32_t x) const {
  const auto accepted = [](const Pixel& pixel) { return pixel.accepted ? &pixel : nullptr; };
  // Left, up and the two diagonals: AddContinuity pairs its shares with this order.
  return {accepted(row_[x]), accepted(above_[x + 1]), accepted(above_[x]), accepted(above_[x + 2])};
}

bool NeighbourStatistics::GoesOn(const Hsv& a, const Hsv& b) const {
  return HueDistance(a.h, b.h) <= std::max(0.0, params_.contHueDist) &&
         std::abs(a.s - b.s) <= std::max(0.0, params_.contSatDist) &&
         std::abs(a.v - b.v) <= std::max(0.0, params_.contValDist);
}

void NeighbourStatistics::AddContinuity(const Hsv& color, const Neighbours& neighbours, Bin& bin) {
  const struct {
    double share;
    int32_t& matches;
  } places[] = {
      {1, leftMatches_}, {1, upMatches_}, {0.7, diagonalMatches_}, {0.7, diagonalMatches_}};
  // A match on the left and one on a diagonal add up to 1 + 0.7 = 1.7 at a scale of 1.
  double support = 0;
  for (size_t i = 0; i < neighbours.size(); ++i) {
    if (neighbours[i] == nullptr || !GoesOn(color, neighbours[i]->color)) continue;
    support += places[i].share * std::max(0.0, params_.contWeightScale);
    ++places[i].matches;
  }
  if (support <= 0) return;
  if (bin.continuitySupport <= 0) ++binsTouched_;
  bin.continuitySupport += support;
  supportSum_ += support;
  ++boostedPixels_;
}

void NeighbourStatistics::AddGradient(const Hsv& color, const Neighbours& neighbours,
                                      Bin& bin) const {
  double sum = 0;
  int samples = 0;
  for (const Pixel* neighbour : neighbours) {
    if (neighbour == nullptr) continue;
    const double step = HsvStepDifference(color, neighbour->color);
    // Skipped steps count neither in the sum nor as samples, so they do not lower the mean.
    if (step < settings_.edgeContactFloor) continue;
    sum += step;
    ++samples;
  }
  if (samples == 0) return;
  const double mean = sum / samples;
  bin.gradientSum += mean;
  ++bin.gradientSamples;
  if (mean <= settings_.lowGradient) ++bin.lowGradientSamples;
}

void NeighbourStatistics::AddSplitPressure(const PixelSample& pixel) {
  Trail& columnTrail = columnTrails_[pixel.x];
  // Both pairings read the old trails, so they come before the assignment.
  PairWith(pixel.color, rowTrail_);
  PairWith(pixel.color, columnTrail);
  rowTrail_ = columnTrail = {pixel.color, settings_.grid.HueSlotOf(pixel.cell), false};
}

void NeighbourStatistics::PairWith(const Hsv& color, const Trail& trail) {
  if (trail.hueSlot < 0) return;
  if (HueDistance(color.h, trail.color.h) >= settings_.splitPressureHueGate) return;
  // The score goes to the hue of the earlier pixel, not to that of the current one.
  SplitPressureSlot& slot = slots_[trail.hueSlot];
  const double step = HsvStepDifference(color, trail.color);
  const double edge = settings_.splitPressureEdge;
  // With an edge of 0.1, a step of 0.03 adds 0.1 to the boundary score across a gap and 0.03 to
  // the variation score without one.
  if (trail.gap) {
    slot.rawBoundaryScore += std::max(step, edge);
  } else {
    (step > edge ? slot.rawBoundaryScore : slot.rawVariationScore) += step;
  }
}

void NeighbourStatistics::WriteTo(BinsResult& result) const {
  result.splitPressureSlots = slots_;
  if (settings_.pathOwnership) result.pathOwnership.fragmentStartCount = fragmentStarts_;
  PickDiagnostics& diagnostics = result.diagnostics;
  diagnostics.continuityLeftMatches = leftMatches_;
  diagnostics.continuityUpMatches = upMatches_;
  diagnostics.continuityDiagMatches = diagonalMatches_;
  diagnostics.continuityBoostedPixels = boostedPixels_;
  diagnostics.continuityBinsTouched = binsTouched_;
  diagnostics.continuitySupportSum = supportSum_;
}

}  // namespace hue_recovered
