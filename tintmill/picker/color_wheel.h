#pragma once

#include "color/mapper.h"
#include "color/status.h"
#include "color/values.h"

namespace hue_recovered {

// A place on a wheel: an angle in turns, anticlockwise from the right, and a radius from 0 to 1.
struct PolarPoint {
  double turn = 0, radius = 0;
};

// Points outside the disc count as their nearest point on the rim. The centre has turn 0.
PolarPoint DiscToPolar(const Point2d& point);
Point2d PolarToDisc(const PolarPoint& point);
Point2d MoveIntoDisc(const Point2d& point);

// The brightest colour of a hue and saturation; the hue may be any number of turns.
Rgb FullValueRgb(double hue, double saturation);

// Which colour lies where. Wheels know no brightness: every colour they show has a channel at 1.
// They have no state, so one may serve any number of callers.
class IColorWheel {
 public:
  virtual ~IColorWheel() = default;
  virtual Status PositionToRgb(const PolarPoint& position, Rgb* out) const = 0;
  // Greys lie in the centre.
  virtual Status RgbToPosition(const Rgb& color, PolarPoint* out) const = 0;
};

// The standard wheel. Its rim gives more room to the hues in which people tell more colours apart,
// and pale colours fill more of the disc than saturated ones.
class PtColorWheel : public IColorWheel {
 public:
  Status PositionToRgb(const PolarPoint& position, Rgb* out) const override;
  Status RgbToPosition(const Rgb& color, PolarPoint* out) const override;
};

// The angle is the hue, the radius the saturation.
class HsvColorWheel : public IColorWheel {
 public:
  Status PositionToRgb(const PolarPoint& position, Rgb* out) const override;
  Status RgbToPosition(const Rgb& color, PolarPoint* out) const override;
};

// A wheel for points of the unit disc, with the chromaticities of its colours. Both objects must
// outlive it; where one is missing, the operations that need it fail.
class PickerMapper {
 public:
  PickerMapper(const IColorWheel* wheel, const IColorSpaceMapper* mapper)
      : wheel_(wheel), mapper_(mapper) {}

  Status PointToRgb(const Point2d& point, Rgb* out) const;
  Status RgbToPoint(const Rgb& color, Point2d* out) const;
  Status RgbToXy(const Rgb& color, Xy* out) const;
  Status XyToRgb(const Xy& xy, Rgb* out) const;

 private:
  const IColorWheel* wheel_;
  const IColorSpaceMapper* mapper_;
};

}  // namespace hue_recovered
