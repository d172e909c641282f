#include "route_parts.h"
#include "routes.h"
#include "scene_library_view.h"

void defineSceneRoutes(AppContext& context) {
  Navigator& navigator = context.navigator;
  navigator.define(plainRoute("/finish-create-scene", "createScene"));
  navigator.define({.name = QStringLiteral("/scene-pod"),
                    .page = pageUrl("scene_ui/library/SceneLibraryPage.qml"),
                    .binding =
                        [&context](Container& container, const RouteArguments&) {
                          container.lazy<ScenePodController>([&context] {
                            return makeController<ScenePodController>(
                                ScenePodController::Services{.library = context.sceneLibrary,
                                                             .covers = context.libraryCovers,
                                                             .previews = context.previews,
                                                             .scenes = context.scenes,
                                                             .runtime = context.sceneRuntime});
                          });
                          container.lazy<SceneLibraryView>([&context, &container] {
                            return makeController<SceneLibraryView>(
                                container.find<ScenePodController>(),
                                SceneLibraryView::Services{.runtime = context.sceneRuntime,
                                                           .devices = context.devices,
                                                           .status = context.deviceStatus,
                                                           .navigator = context.navigator,
                                                           .notices = context.notices,
                                                           .clock = *context.clock});
                          });
                        },
                    .properties = controllerOf<SceneLibraryView>});
}
