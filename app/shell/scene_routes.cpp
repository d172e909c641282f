#include "route_parts.h"
#include "routes.h"

void defineSceneRoutes(AppContext& context) {
  Navigator& navigator = context.navigator;
  navigator.define(plainRoute("/scene-pod", "sceneLibrary"));
  navigator.define(plainRoute("/finish-create-scene", "createScene"));
}
