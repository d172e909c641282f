#pragma once

#include "light_loans.h"
#include "lights_watch.h"

class Preferences;

// Lights over which frames of music or a film lie. Where the program ends without a goodbye, or
// while it can't reach them, they would show the last one for ever. So they are remembered, and the
// next start lets them show again what lies below it.
class CoveredLights {
 public:
  CoveredLights(Preferences& preferences, DeviceManager& devices, LightLoans& loans, Clock& clock);
  ~CoveredLights();

 private:
  void refresh();
  void refresh(BleDevice& light);
  void save();

  Preferences& preferences_;
  DeviceManager& devices_;
  LightLoans& loans_;
  // By id: all that show frames. Some have been dark before.
  QHash<QString, bool> isLitBelow_;
  QSet<QString> left_;  // Those since the last time, and not lit since.
  Timer afterAnswer_;
  Timer saving_;  // Once for all lights that join or leave a film.
  LightsWatch watch_{{.look = {&BleDevice::hasToldLookChanged, &BleDevice::powerChanged,
                               &BleDevice::isCoveredChanged}},
                     [this] { refresh(); }};
};
