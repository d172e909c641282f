#pragma once

#include <algorithm>

#include "observable.h"

// What the person has asked of every program on this computer: calm screens, strong contrasts,
// larger letters. Followed while the program runs.
class UiPrefs : public QObject {
  Q_OBJECT
  // Nothing moves by itself, and changes show at once.
  OBSERVABLE(UiPrefs, bool, reducedMotion, setReducedMotion, false)
  // Solid surfaces instead of glass, and stronger borders.
  OBSERVABLE(UiPrefs, bool, highContrast, setHighContrast, false)
  // A factor for every size of letters, 1 to 1.35: beyond that our pages break.
  OBSERVABLE(UiPrefs, double, textScale, storeTextScale, 1)

 public:
  using QObject::QObject;
  void setTextScale(double scale) { storeTextScale(std::clamp(scale, 1.0, 1.35)); }
};
