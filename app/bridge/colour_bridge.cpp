#include "colour_bridge.h"

#include "colour_maths.h"
#include "light_services.h"

void ColourBridge::serve(LightServices& services) {
  services.kelvinToColor = [this](int kelvin) {
    try {
      return temperatures.kelvinToDisplayColor(kelvin);
    } catch (const std::exception&) {
      return xyToColor(kelvinToXy(kelvin));
    }
  };
  services.pickedColorFromXy = [this](XyPoint xy) {
    try {
      return mapper.pickedColorFromXy(xy);
    } catch (const std::exception&) {
      const XyPoint shown = clampToGamutTriangle(xy);
      return PickedColor::create(shown, {0, 0}, xyToColor(shown));
    }
  };
}
