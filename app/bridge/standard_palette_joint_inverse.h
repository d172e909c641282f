#pragma once

#include <QColor>
#include <QPointF>
#include <map>
#include <vector>

#include "color_maths.h"

class HueCppPickerMapper;

// Finds the place of a colour on the standard wheel where the colour library only answers "the
// middle": greys and very pale colours. Compares what the wheel shows at thousands of points with
// the colour, so an answer takes a while. Each is kept for the rest of the run.
//
// Throws where the colour library has no answer.
class StandardPaletteJointInverse {
 public:
  explicit StandardPaletteJointInverse(HueCppPickerMapper& mapper) : mapper_(mapper) {}

  QPointF search(XyPoint xy, const QColor& color);

 private:
  struct Sample {
    QPointF point;
    RgbColor rgb;
    XyPoint xy;
  };
  struct Target;

  Sample sampleAt(QPointF point) const;
  const std::vector<Sample>& coarseGrid();
  QPointF refine(QPointF seed, const Target& target) const;
  QPointF find(XyPoint xy, const QColor& color);

  HueCppPickerMapper& mapper_;
  std::vector<Sample> coarseGrid_;
  std::map<std::tuple<QRgb, double, double>, QPointF> answers_;
};

// Where a colour lies on the standard wheel by its hue and saturation alone.
struct TargetPolar {
  double angle;   // Turns, clockwise from the right.
  double radius;  // 0..1
};
TargetPolar standardPaletteTargetPolar(const QColor& color);
