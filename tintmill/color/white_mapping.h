#pragma once

#include <span>

#include "color/status.h"
#include "color/values.h"

// The one white that suits a weighted palette.
namespace hue_recovered {

struct WhiteResult {
  double kelvin = 0, mired = 0, brightness = 0;
};

// Pulls a chromaticity towards the whites before its temperature is taken.
class IWhiteTargetMapper {
 public:
  virtual ~IWhiteTargetMapper() = default;
  virtual Status CalcTargetColor(const Xy& xy, Xy* out) const = 0;
};

// The nearest point of the black body between 6500 and 2700 K.
class SaturationWhiteTargetMapper : public IWhiteTargetMapper {
 public:
  Status CalcTargetColor(const Xy& xy, Xy* out) const override;
};

class IWhiteMapper {
 public:
  virtual ~IWhiteMapper() = default;
  // Colours without weight do not count. A palette without any gets 4000 K at full brightness.
  virtual Status CalculateWhite(std::span<const WeightedXyb> colors, WhiteResult* out) const = 0;
};

// 2200 to 6500 K. The target mapper must outlive it.
class WhiteMapperSp : public IWhiteMapper {
 public:
  explicit WhiteMapperSp(const IWhiteTargetMapper* target_mapper) : target_mapper_(target_mapper) {}
  Status CalculateWhite(std::span<const WeightedXyb> colors, WhiteResult* out) const override;

 private:
  const IWhiteTargetMapper* target_mapper_;
};

// 2700 to 6500 K, from the colours as they are.
class WhiteMapperCt : public IWhiteMapper {
 public:
  Status CalculateWhite(std::span<const WeightedXyb> colors, WhiteResult* out) const override;
};

}  // namespace hue_recovered
