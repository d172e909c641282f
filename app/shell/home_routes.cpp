#include "add_light_controller.h"
#include "area_cards.h"
#include "firmware_notice_controller.h"
#include "home_controller.h"
#include "home_scene_controller.h"
#include "photo_scene.h"
#include "route_parts.h"
#include "routes.h"
#include "scene_device_scope.h"
#include "scene_global_controller.h"

namespace {

QList<LibraryScene> libraryScenes(AppContext& context) {
  QList<LibraryScene> scenes;
  for (const SceneGroup& group : context.sceneLibrary.loadSnapshot().groups) {
    scenes << group.scenes;
  }
  return scenes;
}

HomeController::Services homeServices(AppContext& context) {
  return {.clock = *context.clock,
          .navigator = context.navigator,
          .visibility = context.routeVisibility,
          .notices = context.notices,
          .server = context.serverEnvironment,
          .permissions = context.blePermissions,
          .bluetooth = context.bluetoothGate,
          .adapters = context.lightServices.adapters,
          .allLights = context.container.find<SceneGlobalController>().get(),
          .scope = context.container.find<SceneDeviceScope>().get(),
          .firmwareNotice = context.container.find<FirmwareNoticeController>().get(),
          .areas = context.container.find<AreaCards>().get(),
          .scenes = context.container.find<HomeSceneController>(),
          .lights = context.container.find<EditableDeviceGridController>(),
          .libraryScenes = [&context] { return libraryScenes(context); },
          .openFirmwareUpdate =
              [&context](const std::shared_ptr<BleDevice>& light) {
                spawn(context.firmwarePages.openFirmwareUpdatePage(light), "[HomePage]");
              },
          .createSceneFromPhoto =
              [&context] {
                spawn(createSceneFromPhoto({.pickImages = context.pickImages,
                                            .colors = context.colors,
                                            .navigator = context.navigator,
                                            .notices = context.notices}),
                      "[HomePage]");
              }};
}

// What the four tabs share. It stays as long as the application.
void registerHomeControllers(AppContext& context) {
  Container& container = context.container;
  container.lazy<SceneDeviceScope>(
      [&context] {
        return makeController<SceneDeviceScope>(context.devices, context.deviceStatus,
                                                context.container);
      },
      true);
  container.lazy<SceneGlobalController>(
      [&context] {
        return makeController<SceneGlobalController>(context.devices, context.deviceStatus);
      },
      true);
  container.lazy<FirmwareNoticeController>(
      [&context] {
        return makeController<FirmwareNoticeController>(context.devices, context.preferences);
      },
      true);
  container.lazy<HomeSceneController>(
      [&context] {
        return makeController<HomeSceneController>(
            HomeSceneController::Services{.scenes = context.scenes,
                                          .runtime = context.sceneRuntime,
                                          .devices = context.devices,
                                          .status = context.deviceStatus,
                                          .navigator = context.navigator,
                                          .notices = context.notices});
      },
      true);
  container.lazy<EditableDeviceGridController>(
      [&context] {
        return makeController<EditableDeviceGridController>(context.devices, context.notices);
      },
      true);
  container.lazy<AreaCards>([&context] { return makeAreaCards(context); }, true);
  container.lazy<HomeController>(
      [&context] {
        context.launch.mark(QStringLiteral("home_page_init_state"));
        return makeController<HomeController>(homeServices(context));
      },
      true);
}

void defineMainTab(AppContext& context) {
  const std::pair<const char*, const char*> pages[] = {{"/", "home/MainTabPage.qml"},
                                                       {"/home", "home/HomePage.qml"}};
  for (const auto& [name, file] : pages) {
    context.navigator.define(
        {.name = QString::fromLatin1(name),
         .page = pageUrl(file),
         .properties =
             [&context](Container& container, const RouteArguments&) {
               context.launch.mark(QStringLiteral("main_tab_init_state"));
               const QVariantMap properties{
                   {QStringLiteral("home"),
                    QVariant::fromValue(container.find<HomeController>().get())}};
               context.launch.mark(QStringLiteral("main_tab_build"));
               context.launch.mark(QStringLiteral("home_page_build"));  // Its first tab.
               return properties;
             },
         .transition = Navigator::Transition::None});
  }
}

void defineAddingLights(AppContext& context) {
  context.navigator.define(
      {.name = QStringLiteral("/scan"),
       .page = pageUrl("ble/adding/AddLightPage.qml"),
       .binding =
           [&context](Container& container, const RouteArguments&) {
             container.lazy<ScanController>([&context] {
               const auto scan = makeController<ScanController>(
                   context.lightServices, context.devices, context.reconnects,
                   context.blePermissions, context.refusedLights, [&context](const QString& id) {
                     return context.unfinishedUpdates.contains(id);
                   });
               QObject::connect(&context.lifecycle, &AppLifecycle::isVisibleChanged, scan.get(),
                                [&context, scan = scan.get()] {
                                  scan->setVisible(context.lifecycle.isVisible());
                                });
               return scan;
             });
             container.lazy<AddLightController>([&context, &container] {
               return makeController<AddLightController>(container.find<ScanController>(),
                                                         context.blePermissions, context.notices);
             });
           },
       .properties = controllerOf<AddLightController>});
}

}  // namespace

void defineHomeRoutes(AppContext& context) {
  registerHomeControllers(context);
  defineMainTab(context);
  defineAddingLights(context);
}
