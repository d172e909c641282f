#include "route_parts.h"
#include "routes.h"

void defineFirmwareRoutes(AppContext& context) {
  Navigator& navigator = context.navigator;
  navigator.define(plainRoute("/firmware-updates", "device_management_updates"));
  navigator.define(plainRoute("/device-management", "device_management_title"));
  navigator.define(plainRoute("/device-setting", "settings", Navigator::Transition::Sheet));
  navigator.define(plainRoute("/device-pow-setting", "settings"));
  navigator.define(plainRoute("/device-time-adjust", "settings"));
}
