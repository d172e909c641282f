/*
 * Wraps a tracker for QML: start fixes track length and minimum for the whole drag, update emits
 * moved only when the brightness changes, and end drops the value.
 */
#include "brightness_drag.h"

#include <cmath>

void BrightnessDrag::start(double y, double brightness) {
  tracker_ = {trackLength(), scale()};
  tracker_.start(y, brightness);
  emit valueChanged();
}

void BrightnessDrag::update(double y) {
  const double before = value();
  const auto now = tracker_.update(y);
  if (!now || std::abs(*now - before) <= 1e-9) return;
  emit valueChanged();
  emit moved(*now);
}

void BrightnessDrag::end() {
  if (!isActive()) return;
  tracker_.reset();
  emit valueChanged();
}

#include "moc_brightness_drag.cpp"
