#pragma once

#include <cstdint>

#include "picker/color_wheel.h"

namespace hue_recovered {

// Whether the y of the display runs against that of the wheel.
enum class PickerPresentationGeometry : int32_t { Direct = 0, FlipY = 1 };

// Where the shown colour comes from: the wheel, as its lights show it; the display hues; or the
// display hues pulled towards a warm white.
enum class PickerDisplayMode : int32_t { ColorSpace = 0, PlainHue = 1, SpecialPalette = 2 };

// A picker as it is drawn. The wheel and the mapper must outlive it.
class PickerReplay {
 public:
  PickerReplay(const IColorWheel* wheel, const IColorSpaceMapper* mapper,
               PickerPresentationGeometry geometry, PickerDisplayMode display_mode)
      : mapper_(wheel, mapper), geometry_(geometry), display_mode_(display_mode) {}

  Status DisplayPointToDisplayRgb(const Point2d& point, Rgb* out) const;
  Status DisplayPointToRgb(const Point2d& point, Rgb* out) const;
  Status DisplayPointToXy(const Point2d& point, Xy* out) const;
  Status DisplayRgbToXy(const Rgb& color, Xy* out) const;
  Status RgbToDisplayPoint(const Rgb& color, Point2d* out) const;
  Status XyToDisplayPoint(const Xy& xy, Point2d* out) const;
  Status XyToRgb(const Xy& xy, Rgb* out) const;

 private:
  Point2d Turned(const Point2d& point) const;  // From the display to the wheel, and back.

  PickerMapper mapper_;
  PickerPresentationGeometry geometry_;
  PickerDisplayMode display_mode_;
};

}  // namespace hue_recovered
