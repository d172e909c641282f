/*
 * Reduces a weighted palette to one white. Both mappers check their pointers and hand over to
 * AverageWhite, which takes the temperature of each colour, limits it to the range of the mapper
 * and averages. WhiteMapperSp first has its target mapper move each colour; WhiteMapperCt passes
 * none and uses the colours directly.
 */
#include "color/white_mapping.h"

#include <algorithm>
#include <array>

#include "color/plane.h"
#include "color/temperature.h"

namespace hue_recovered {
namespace {

struct KelvinRange {
  double low, high;
};

Status AverageWhite(std::span<const WeightedXyb> colors, KelvinRange range,
                    const IWhiteTargetMapper* target_mapper, WhiteResult* out) {
  double weight = 0.0, mired = 0.0, brightness = 0.0;
  for (const WeightedXyb& color : colors) {
    // Written so that a NaN weight is skipped along with zero and negative ones.
    if (!(color.weight > 0.0)) continue;
    Xy xy{color.x, color.y};
    if (target_mapper != nullptr) {
      const Status status = target_mapper->CalcTargetColor({color.x, color.y}, &xy);
      // One failure ends the whole calculation, and *out keeps its old content.
      if (!status.ok()) return status;
    }
    // CctFromXy returns 0 for an impossible chromaticity, which the clamp turns into the low end
    // of the range.
    const double kelvin = std::clamp(ColorTemperature::CctFromXy(xy), range.low, range.high);
    weight += color.weight;
    // Averaged in mired, not in kelvin: 2500 K and 5000 K in equal parts are 400 and 200 mired, so
    // 300 mired or 3333 K, not 3750 K.
    mired += color.weight * ColorTemperature::TemperatureToMired(kelvin);
    brightness += color.weight * color.b;
  }
  if (!(weight > 0.0)) {
    *out = {4000.0, ColorTemperature::TemperatureToMired(4000.0), 1.0};
  } else {
    *out = {ColorTemperature::MiredToTemperature(mired / weight), mired / weight,
            brightness / weight};
  }
  return Status::Ok();
}

}  // namespace

Status SaturationWhiteTargetMapper::CalcTargetColor(const Xy& xy, Xy* out) const {
  if (out == nullptr) return Status::Failed("out target xy is null");
  // A chain of six segments, computed at the first call and kept.
  static const std::array<Xy, 7> locus = {PlanckianLocusPoint(6500), PlanckianLocusPoint(6000),
                                          PlanckianLocusPoint(5200), PlanckianLocusPoint(4500),
                                          PlanckianLocusPoint(3500), PlanckianLocusPoint(3000),
                                          PlanckianLocusPoint(2700)};
  Xy nearest = locus[0];
  for (size_t i = 0; i + 1 < locus.size(); ++i) {
    const Xy candidate = ClosestPointOnSegment(locus[i], locus[i + 1], xy);
    // The strict comparison keeps the earlier, colder candidate on a tie.
    if (SquaredDistance(candidate, xy) < SquaredDistance(nearest, xy)) nearest = candidate;
  }
  *out = nearest;
  return Status::Ok();
}

Status WhiteMapperSp::CalculateWhite(std::span<const WeightedXyb> colors, WhiteResult* out) const {
  if (out == nullptr) return Status::Failed("out white result is null");
  if (target_mapper_ == nullptr) return Status::Failed("white target mapper is null");
  return AverageWhite(colors, {2200.0, 6500.0}, target_mapper_, out);
}

Status WhiteMapperCt::CalculateWhite(std::span<const WeightedXyb> colors, WhiteResult* out) const {
  if (out == nullptr) return Status::Failed("out white result is null");
  return AverageWhite(colors, {2700.0, 6500.0}, nullptr, out);
}

}  // namespace hue_recovered
