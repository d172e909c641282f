#pragma once

#include "palette_source.h"
#include "point_arrangement.h"

// What the colour picker shows of a light that nobody is changing right now.

// It shows colours of the wheel, not a white, an effect or a sunrise.
bool isOnColorSpectrum(const BleDevice& light);
bool showsColorTemperature(const BleDevice& light);

// Where the colours of lights lie on one wheel. It is laid out with every move of a pin, and most
// lights are then as they were: only what has changed is placed anew.
class LightPointCache {
 public:
  // One for each of its colours, or a single one for a light that shows white. Throws where the
  // colour library has no answer.
  QList<PointColor> pointsOf(const BleDevice& light, const WheelColors& wheel);
  // For another palette.
  void clear() { known_.clear(); }

 private:
  struct Shown {
    std::optional<int> kelvin;
    QList<PaletteColorPoint> colors;
    bool operator==(const Shown&) const = default;
  };
  struct Placed {
    Shown shown;
    QList<PointColor> points;
  };
  static Shown shownBy(const BleDevice& light);
  static QList<PointColor> place(const Shown& shown, const WheelColors& wheel);

  QHash<QString, Placed> known_;  // By device id.
};

// Its colours after some of them were moved. Those that its point mode derives from others follow.
QList<PickedColor> lightColorsWithPointsAt(const BleDevice& light, const WheelColors& wheel,
                                           PointMode mode, const QMap<int, QPointF>& moved);
