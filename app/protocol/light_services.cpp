#include "light_services.h"

#include "ble_device.h"
#include "color_bridge.h"

LightServices::LightServices(Clock& clock, BleAdapterFactory* adapters, Settings settings)
    : clock(clock), adapters(adapters), settings(std::move(settings)) {}

void LightServices::askForColors(ColorBridge& colors) {
  kelvinToColor = [&colors](int kelvin) { return colors.colorOfKelvin(kelvin); };
  pickedColorFromXy = [&colors](XyPoint xy) { return colors.colorOfXy(xy); };
}

#include "moc_light_services.cpp"
