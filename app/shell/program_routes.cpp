#include "route_parts.h"
#include "routes.h"

void defineProgramRoutes(AppContext& context) {
  Navigator& navigator = context.navigator;
  navigator.define(plainRoute("/tab/programs", "program"));
  navigator.define(plainRoute("/program/function-picker", "program"));
  navigator.define(plainRoute("/program/device-picker", "program"));
  navigator.define(plainRoute("/program/editor", "program"));
}
