/*
 * Converts between brightness and slider position by two straight lines that meet at the knee, 1 %
 * brightness at a fifth of the track. BrightnessDragTracker works in positions, so equal ways of
 * the pointer are equal ways on the slider, and turns them into brightness only for its result.
 */
#include "brightness_scale.h"

#include <algorithm>
#include <cmath>

#include "locale_formats.h"

namespace {
constexpr double kneePosition = 0.2;
constexpr double kneeBrightness = 0.01;

QString percent(double value, int decimals) { return formatMeasure(value, decimals) + '%'; }
}  // namespace

double BrightnessScale::clamped(double brightness) const {
  return std::clamp(brightness, minimum, 1.0);
}

double BrightnessScale::toPosition(double brightness) const {
  const double value = clamped(brightness);
  // With a minimum of 0.001, brightness 0.005 is at 0.2 * 0.004 / 0.009, about 0.09; above the
  // knee, 0.505 is at 0.6.
  if (value < kneeBrightness) {
    return kneePosition * (value - minimum) / (kneeBrightness - minimum);
  }
  return kneePosition + (1 - kneePosition) * (value - kneeBrightness) / (1 - kneeBrightness);
}

double BrightnessScale::fromPosition(double position) const {
  position = std::clamp(position, 0.0, 1.0);
  if (position < kneePosition) {
    return minimum + position / kneePosition * (kneeBrightness - minimum);
  }
  return kneeBrightness + (1 - kneeBrightness) * (position - kneePosition) / (1 - kneePosition);
}

QString BrightnessScale::label(double brightness) const {
  const double value = std::clamp(brightness, 0.0, 1.0);
  if (value <= 0) return percent(0, 0);
  if (value >= kneeBrightness) return percent(std::max(1.0, std::round(value * 100)), 0);
  // At least one unit of the last digit, so that a light that is on doesn't read as 0: 0.0034
  // gives 0.3 %. Smaller minimums need hundredths: 0.0003 gives 0.03 %.
  if (minimum >= 0.001) return percent(std::max(1.0, std::round(value * 1000)) / 10, 1);
  const double hundredths = std::max(1.0, std::round(value * 10000));
  if (hundredths < 10) return percent(hundredths / 100, 2);
  return percent(hundredths / 100, hundredths < 100 ? 1 : 0);
}

double BrightnessDragTracker::start(double y, double brightness) {
  const double value = scale_.clamped(brightness);
  drag_ = {y, scale_.toPosition(value), value};
  return value;
}

std::optional<double> BrightnessDragTracker::update(double y) {
  if (!drag_ || trackLength_ <= 0) return {};
  // y grows downwards: on a track of 180, 18 further up adds 0.1.
  const double wanted = drag_->position - (y - drag_->y) / trackLength_;
  const double position = std::clamp(wanted, 0.0, 1.0);
  // At position 0.9, 36 further up would be 1.1; this y becomes the origin for position 1.
  if (position != wanted) drag_->y = y, drag_->position = position;
  drag_->value = scale_.fromPosition(position);
  return drag_->value;
}

std::optional<double> BrightnessDragTracker::finish(std::optional<double> y) {
  const std::optional<double> value = y ? update(*y) : lastValue();
  reset();
  return value;
}

std::optional<double> BrightnessDragTracker::lastValue() const {
  return drag_ ? std::optional(drag_->value) : std::nullopt;
}
