#pragma once

#include <QString>
#include <optional>

// Brightness on a slider. People mostly need 1 to 100 %, the upper four fifths; the lowest fifth is
// for the night, down to the least a light can do.
struct BrightnessScale {
  double minimum = 0.001;

  double clamped(double brightness) const;
  double toPosition(double brightness) const;
  double fromPosition(double position) const;  // 0 at the bottom, 1 at the top.
  QString label(double brightness) const;      // "0.3%", "56%"
};

// Turns the way of a pointer into brightness. Past an end it waits there, so that the way back
// counts from the first pixel.
class BrightnessDragTracker {
 public:
  BrightnessDragTracker(double trackLength, BrightnessScale scale = {})
      : trackLength_(trackLength), scale_(scale) {}

  double start(double y, double brightness);
  std::optional<double> update(double y);
  std::optional<double> finish(std::optional<double> y = {});
  void reset() { drag_.reset(); }
  std::optional<double> lastValue() const;

 private:
  struct Drag {
    double y;
    double position;
    double value;
  };

  double trackLength_;
  BrightnessScale scale_;
  std::optional<Drag> drag_;
};
