/*
 * Ties the scene editor and the scene library to their routes. Opening the editor turns the
 * route's parameters into a controller, either from a stored scene or from a photo with its
 * colours, and puts it into the context's container, where the page's properties look for it.
 * Wrong parameters throw on the way; openSceneEditor() catches that, warns the person and closes
 * the page again. The library makes its two controllers lazily, one on top of the other. The
 * lambdas keep references to the context, which has to outlive the routes.
 */
#include <QFileInfo>

#include "log.h"
#include "route_parts.h"
#include "routes.h"
#include "scene_creation_controller.h"
#include "scene_device_scope.h"
#include "scene_library_view.h"
#include "translate.h"

using namespace std::chrono_literals;

namespace {

const QString editorRoute = QStringLiteral("/finish-create-scene");

// Needs a SceneDeviceScope in the context's container before an editor is opened, since the light
// cards come from it.
SceneCreationController::Services editorServices(AppContext& context) {
  return {.devices = context.devices,
          .previews = context.previews,
          .scenes = context.scenes,
          .runtime = context.sceneRuntime,
          .navigator = context.navigator,
          .notices = context.notices,
          .lightServices = context.lightServices,
          .lightCards = context.container.find<SceneDeviceScope>()->lights()};
}

// The texts of what is thrown here are keys: a person reads them in their own language.
SceneCreationController::Photo photoOf(AppContext& context, const QVariantMap& parameters) {
  const auto require = [](bool isRight, const char* text) {
    if (!isRight) throw std::runtime_error(text);
  };
  // Reading before the checks does no harm: the map is const, so a missing key gives an empty
  // value and is not inserted.
  const QString file = parameters[QStringLiteral("imageFile")].toString();
  const auto colors = parameters[QStringLiteral("colors")].value<QList<QColor>>();
  // The order decides which text is read. No parameters at all give the first, "imageFile" without
  // "colors" the second, a path that is no file the third, and an existing file with an empty list
  // of colours the last.
  require(!parameters.isEmpty(), "缺少必要参数");
  require(!file.isEmpty() && parameters.contains(QStringLiteral("colors")), "缺少图片或颜色数据");
  require(QFileInfo(file).isFile(), "图片文件不存在");
  require(!colors.isEmpty(), "没有提取到颜色数据");
  SceneCreationController::Photo photo{
      .file = file,
      .colors = {},
      .colorTemperature = parameters.value(QStringLiteral("colorTemperature"), 4000).toInt()};
  // One point for each colour, in the same order and with duplicates kept: three colours give
  // three points.
  for (const QColor& color : colors) {
    photo.colors << context.colors.mapper.colorToColorPoint(color).point;
  }
  return photo;
}

std::shared_ptr<SceneCreationController> makeEditor(AppContext& context,
                                                    const QVariantMap& parameters) {
  // "scene" wins when a photo is given as well. Its value goes through toInt(), so text that is no
  // number looks for id 0; an id that isn't found ends like a missing parameter.
  const SceneCreationController::Services services = editorServices(context);
  const auto sceneId = parameters.find(QStringLiteral("scene"));
  if (sceneId == parameters.end()) {
    return makeController<SceneCreationController>(services, photoOf(context, parameters));
  }
  const std::optional<SceneModel> scene = context.scenes.findById(sceneId->toInt());
  if (!scene) throw std::runtime_error("缺少必要参数");
  return makeController<SceneCreationController>(services, *scene);
}

// Without a controller the page stays empty, and goes after a moment.
void openSceneEditor(AppContext& context, const QVariantMap& parameters) {
  // Outside the try and before it: if makeEditor() throws, the properties would otherwise hand the
  // former page's controller to the new one.
  context.container.remove<SceneCreationController>();  // Of a page that is still sliding out.
  try {
    context.container.put(makeEditor(context, parameters));
  } catch (const std::exception& error) {
    const QString problem = QString::fromUtf8(error.what());
    appLog(QStringLiteral("SceneCreationBinding: 创建控制器失败 - ") + problem);
    context.notices.warn(translate(QStringLiteral("Error")), translate(problem));
    // Half a second later the person may have gone back or on to another page. Only an editor that
    // is still on top is popped, or the wrong page would close.
    context.clock->schedule(500ms, [&context] {
      if (context.navigator.topName() == editorRoute) context.navigator.pop();
    });
  }
}

// The editor of a scene. Its parameters are either
//   "scene": the id of one of the user's scenes, or
//   "imageFile", "colors" and "colorTemperature": a photo and what was found in it.
void defineSceneEditor(AppContext& context) {
  context.navigator.define(
      {.name = editorRoute,
       .page = pageUrl("scene_ui/editor/SceneEditorPage.qml"),
       .binding =
           [&context](Container&, const RouteArguments& arguments) {
             openSceneEditor(context, arguments.parameters);
           },
       .properties =
           [](Container& container, const RouteArguments&) {
             // Runs after a failed opening, too. Then there is no controller to find and the page
             // gets a null one, which it has to cope with.
             return QVariantMap{
                 {QStringLiteral("controller"),
                  QVariant::fromValue(container.findIf<SceneCreationController>().get())}};
           }});
}

}  // namespace

void defineSceneRoutes(AppContext& context) {
  defineSceneEditor(context);
  Navigator& navigator = context.navigator;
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
                          // Its factory asks the container for the ScenePodController, so that one
                          // has to be registered by the time the view is first wanted. The
                          // container is held by reference and must still be there then.
                          container.lazy<SceneLibraryView>([&context, &container] {
                            return makeController<SceneLibraryView>(
                                container.find<ScenePodController>(),
                                SceneLibraryView::Services{.navigator = context.navigator,
                                                           .notices = context.notices,
                                                           .clock = *context.clock});
                          });
                        },
                    .properties = controllerOf<SceneLibraryView>});
}
