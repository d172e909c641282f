#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>

#include "brightness_scale.h"
#include "observable.h"

// A drag along a track, for QML:
//   BrightnessDrag { id: drag; trackLength: 180; onMoved: value => light.dim(value) }
//   drag.start(y, light.brightness) … drag.update(y) … drag.end()
// Positions go from 0 at the bottom to 1 at the top.
class BrightnessDrag : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool active READ isActive NOTIFY valueChanged)
  Q_PROPERTY(double value READ value NOTIFY valueChanged)  // While it is active.

 public:
  ADJUSTABLE(BrightnessDrag, double, trackLength, setTrackLength, 180)
  ADJUSTABLE(BrightnessDrag, double, minimum, setMinimum, 0.001)

  Q_INVOKABLE void start(double y, double brightness);
  Q_INVOKABLE void update(double y);
  Q_INVOKABLE void end();

  Q_INVOKABLE double toPosition(double brightness) const { return scale().toPosition(brightness); }
  Q_INVOKABLE double fromPosition(double position) const { return scale().fromPosition(position); }
  Q_INVOKABLE QString label(double brightness) const { return scale().label(brightness); }

  bool isActive() const { return tracker_.lastValue().has_value(); }
  double value() const { return tracker_.lastValue().value_or(0); }

 signals:
  void valueChanged();
  void moved(double brightness);

 private:
  BrightnessScale scale() const { return {minimum()}; }

  BrightnessDragTracker tracker_{0};
};
