#include "light_enums.h"

DeviceKind light_enums::deviceKindOfType(int deviceType) {
  switch (deviceType) {
    case 1:
      return DeviceKind::Light;
    case 2:
      return DeviceKind::Socket;
    case 3:
    case 4:
      return DeviceKind::SwitchDevice;
    default:
      return DeviceKind::Other;
  }
}

bool light_enums::isAdjustableSwitch(int deviceType) { return deviceType == 4; }

#include "moc_light_enums.cpp"
