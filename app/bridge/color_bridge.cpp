/*
 * Asks the colour library first and turns any standard exception from it into an answer of the
 * built-in formulas, so callers need no handling.
 */
#include "color_bridge.h"

#include "color_maths.h"

QColor ColorBridge::colorOfKelvin(int kelvin) {
  try {
    return temperatures.kelvinToDisplayColor(kelvin);
  } catch (const std::exception&) {
    return xyToColor(whiteToXy(kelvin));
  }
}

PickedColor ColorBridge::colorOfXy(XyPoint xy) {
  try {
    return mapper.pickedColorFromXy(xy);
  } catch (const std::exception&) {
    const XyPoint shown = clampToGamutTriangle(xy);
    return PickedColor::create(shown, {0, 0}, xyToColor(shown));
  }
}
