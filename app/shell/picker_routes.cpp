#include "route_parts.h"
#include "routes.h"

void definePickerRoutes(AppContext& context) {
  Navigator& navigator = context.navigator;
  navigator.define(plainRoute("/color-picker", "color", Navigator::Transition::Fade));
}
