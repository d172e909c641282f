#pragma once

#include "color/hue.h"
#include "color/status.h"
#include "color/values.h"

namespace hue_recovered {

// Which chromaticity a light has to show for a colour, and the way back.
class IColorSpaceMapper {
 public:
  virtual ~IColorSpaceMapper() = default;
  virtual Status RgbToXyb(const Rgb& color, Xyb* out) const = 0;
  virtual Status XybToRgb(const Xyb& color, Rgb* out) const = 0;

  Status RgbToXy(const Rgb& color, Xy* out) const;
  Status XyToRgb(const Xy& xy, double brightness, Rgb* out) const;
};

// The lights' gamut. Its corners are the primaries of the mapping of 2021.
struct Gamut {
  Xy white, red, green, blue;
};
constexpr Gamut kGamut2021{
    {0.31272661, 0.32902313}, {0.6915, 0.3083}, {0.17, 0.7}, {0.1532, 0.0476}};

// The standard mapping, which evens out the hues of the wheel. Black has the chromaticity of white.
Xy Warp2021RgbToXy(const Rgb& color, AngleWrap wrap = AngleWrap::kFloor);
// Whatever lies outside the gamut is first moved to its edge. The largest channel is `brightness`.
Rgb Warp2021XyToRgb(const Xy& xy, double brightness, AngleWrap wrap = AngleWrap::kFloor);

// The same behind the interface. Make one for each call of the library: it reads the environment.
class Warp2021Mapper : public IColorSpaceMapper {
 public:
  explicit Warp2021Mapper(AngleWrap wrap = AngleWrapFromEnvironment()) : wrap_(wrap) {}
  Status RgbToXyb(const Rgb& color, Xyb* out) const override;
  Status XybToRgb(const Xyb& color, Rgb* out) const override;

 private:
  AngleWrap wrap_;
};

// The mapping of older lights. Its way back scales with the brightness as it stands, in linear
// light.
class WarpMapper : public IColorSpaceMapper {
 public:
  Status RgbToXyb(const Rgb& color, Xyb* out) const override;
  Status XybToRgb(const Xyb& color, Rgb* out) const override;
};

// The older mapping as palettes use it: black has the chromaticity of white, and what lies beyond
// the rim of its gamut stays there.
Xy ConvertRgbToXybLegacy(const Rgb& color);

}  // namespace hue_recovered
