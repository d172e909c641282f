#pragma once

#include "picker/picker_replay.h"

namespace hue_recovered {

// The standard wheel with the chromaticities that its colours stand for. Points lie in the unit
// disc with y upwards.
class StandardVisualPaletteModel {
 public:
  explicit StandardVisualPaletteModel(const PickerReplay& replay) : replay_(replay) {}

  Rgb PointToDisplayRgb(const Point2d& point) const;
  Xy PointToXy(const Point2d& point) const;

  // False when there is no such point or nowhere to put it.
  bool DisplayRgbToPoint(const Rgb& color, Point2d* out) const;
  bool XyToPoint(const Xy& xy, Point2d* out) const;
  // Takes a search over the whole wheel (80 us) where that comes nearer to the chromaticity.
  bool XyToSeedPoint(const Xy& xy, Point2d* out) const;

 private:
  PickerReplay replay_;
};

// The wheel that ordinary lights show, ready for one call of the library.
struct StandardWheel {
  StandardWheel() = default;
  StandardWheel(const StandardWheel&) = delete;

  const PtColorWheel wheel{};
  const Warp2021Mapper mapper{};
  const StandardVisualPaletteModel model{PickerReplay(
      &wheel, &mapper, PickerPresentationGeometry::FlipY, PickerDisplayMode::ColorSpace)};
};

}  // namespace hue_recovered
