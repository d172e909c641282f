#pragma once

#include <QMap>
#include <QString>
#include <optional>
#include <variant>

#include "color_values.h"

// Whole kelvin, more than none.
class KelvinTemperature {
 public:
  explicit KelvinTemperature(int kelvin);
  int kelvin() const { return kelvin_; }
  auto operator<=>(const KelvinTemperature&) const = default;

 private:
  int kelvin_;
};

class ColorTemperatureRange {
 public:
  ColorTemperatureRange(KelvinTemperature min, KelvinTemperature max);
  KelvinTemperature min() const { return min_; }
  KelvinTemperature max() const { return max_; }
  bool operator==(const ColorTemperatureRange&) const = default;

 private:
  KelvinTemperature min_;
  KelvinTemperature max_;
};

// A colour that exists: a point inside the CIE 1931 diagram's triangle.
class Chromaticity {
 public:
  Chromaticity(double x, double y);
  double x() const { return x_; }
  double y() const { return y_; }
  XyPoint xy() const { return {x_, y_}; }
  bool operator==(const Chromaticity&) const = default;

 private:
  double x_;
  double y_;
};

// For what a light reports: none instead of an error.
std::optional<Chromaticity> tryChromaticity(double x, double y);

// ---- What colour a light shows, or is asked to show

// None applies, or none is known.
struct NoColorTarget {
  bool operator==(const NoColorTarget&) const = default;
};

struct XyColorTarget {
  Chromaticity color;
  bool operator==(const XyColorTarget&) const = default;
};

struct TemperatureColorTarget {
  KelvinTemperature temperature;
  bool operator==(const TemperatureColorTarget&) const = default;
};

// Several colours side by side, by their slots.
class GradientColorTarget {
 public:
  explicit GradientColorTarget(QMap<int, Chromaticity> colors);
  const QMap<int, Chromaticity>& colors() const { return colors_; }
  bool operator==(const GradientColorTarget&) const = default;

 private:
  QMap<int, Chromaticity> colors_;
};

class EffectColorTarget {
 public:
  EffectColorTarget(const QString& effectKey, std::optional<Chromaticity> color);
  const QString& effectKey() const { return effectKey_; }
  const std::optional<Chromaticity>& color() const { return color_; }
  bool operator==(const EffectColorTarget&) const = default;

 private:
  QString effectKey_;
  std::optional<Chromaticity> color_;
};

using ColorTarget = std::variant<NoColorTarget, XyColorTarget, TemperatureColorTarget,
                                 GradientColorTarget, EffectColorTarget>;
