#include "route_parts.h"
#include "routes.h"

void defineSyncRoutes(AppContext& context) {
  Navigator& navigator = context.navigator;
  navigator.define(plainRoute("/tab/sync", "rhythmPageTitle"));
  navigator.define(plainRoute("/music-sync", "rhythmPageTitle"));
  navigator.define(plainRoute("/area-detail", "rhythmPageTitle"));
  navigator.define(plainRoute("/desktop-sync-debug", "rhythmPageTitle"));
  navigator.define(plainRoute("/entertainment-space", "rhythmPageTitle"));
}
