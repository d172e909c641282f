#include "light_services.h"

#include "color_bridge.h"

void LightServices::askForColors(ColorBridge& colors) {
  kelvinToColor = [&colors](int kelvin) { return colors.colorOfKelvin(kelvin); };
  pickedColorFromXy = [&colors](XyPoint xy) { return colors.colorOfXy(xy); };
}
