#include "routes.h"

#include <QQmlEngine>

#include "add_light_controller.h"
#include "app_context.h"
#include "contact_us_controller.h"
#include "home_controller.h"
#include "preset_scenes.h"
#include "scene_device_scope.h"
#include "scene_global_controller.h"
#include "translate.h"
#include "web_content_controller.h"

namespace {

QUrl page(const char* file) {
  return QUrl(QStringLiteral("qrc:/qt/qml/Vantrel/") + QString::fromLatin1(file));
}

// A page that has one controller.
template <typename Controller>
QVariantMap controllerOf(Container& container, const RouteArguments&) {
  return {{QStringLiteral("controller"), QVariant::fromValue(container.find<Controller>().get())}};
}

// Places that can be reached already, though nobody lives there yet.
void definePlainPages(Navigator& navigator) {
  using enum Navigator::Transition;
  const struct {
    const char* name;
    const char* title;
    Navigator::Transition transition = Slide;
  } pages[] = {
      {"/firmware-updates", "device_management_updates"},
      {"/device-management", "device_management_title"},
      {"/device-setting", "settings", Sheet},
      {"/device-pow-setting", "settings"},
      {"/device-time-adjust", "settings"},
      {"/color-picker", "color", Fade},
      {"/scene-pod", "sceneLibrary"},
      {"/finish-create-scene", "createScene"},
      {"/feedback", "feedback"},
      {"/program/function-picker", "program"},
      {"/program/device-picker", "program"},
      {"/program/editor", "program"},
      {"/widget-guide", "settings"},
      {"/ohos-widget-editor", "settings"},
      {"/music-sync", "rhythmPageTitle"},
      {"/area-detail", "rhythmPageTitle"},
      {"/desktop-sync-debug", "rhythmPageTitle"},
      {"/entertainment-space", "rhythmPageTitle"},
  };
  for (const auto& [name, title, transition] : pages) {
    navigator.define(
        {.name = QString::fromLatin1(name),
         .page = page("shell/PlainPage.qml"),
         .properties =
             [title](Container&, const RouteArguments&) {
               return QVariantMap{{QStringLiteral("title"), translate(QString::fromLatin1(title))}};
             },
         .transition = transition,
         .kind = transition == Sheet ? Navigator::Kind::Sheet : Navigator::Kind::Page});
  }
}

QList<LibraryScene> libraryScenes(AppContext& context) {
  return presetLibraryScenes(
      [&context](const QColor& color) { return context.colors.mapper.colorToColorPoint(color); });
}

// The four tabs, and what they share. It stays as long as the application.
void defineMainTab(AppContext& context) {
  Container& container = context.container;
  container.lazy<SceneDeviceScope>(
      [&context] {
        return makeController<SceneDeviceScope>(context.devices, context.deviceStatus);
      },
      true);
  container.lazy<SceneGlobalController>(
      [&context] {
        return makeController<SceneGlobalController>(context.devices, context.deviceStatus);
      },
      true);
  container.lazy<HomeController>(
      [&context] {
        context.launch.mark(QStringLiteral("home_page_init_state"));
        return makeController<HomeController>(HomeController::Services{
            .navigator = context.navigator,
            .visibility = context.routeVisibility,
            .notices = context.notices,
            .server = context.serverEnvironment,
            .permissions = context.blePermissions,
            .adapters = context.lightServices.adapters,
            .libraryScenes = [&context] { return libraryScenes(context); }});
      },
      true);
  const std::pair<const char*, const char*> pages[] = {{"/", "home/MainTabPage.qml"},
                                                       {"/home", "home/HomePage.qml"}};
  for (const auto& [name, file] : pages) {
    context.navigator.define(
        {.name = QString::fromLatin1(name),
         .page = page(file),
         .properties =
             [&context](Container& container, const RouteArguments&) {
               context.launch.mark(QStringLiteral("main_tab_init_state"));
               return QVariantMap{
                   {QStringLiteral("home"),
                    QVariant::fromValue(container.find<HomeController>().get())},
                   {QStringLiteral("allLights"),
                    QVariant::fromValue(container.find<SceneGlobalController>().get())},
                   {QStringLiteral("scope"),
                    QVariant::fromValue(container.find<SceneDeviceScope>().get())}};
             },
         .transition = Navigator::Transition::None});
  }
}

}  // namespace

void defineRoutes(AppContext& context, QQmlEngine& engine) {
  Navigator& navigator = context.navigator;
  definePlainPages(navigator);
  defineMainTab(context);

  navigator.define(
      {.name = QStringLiteral("/scan"),
       .page = page("features/AddLightPage.qml"),
       .binding =
           [&context](Container& container, const RouteArguments&) {
             container.lazy<ScanController>([&context] {
               const auto scan =
                   makeController<ScanController>(context.lightServices, context.devices,
                                                  context.reconnects, context.blePermissions);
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

  navigator.define({.name = QStringLiteral("/contact-us"),
                    .page = page("shell/ContactUsPage.qml"),
                    .binding =
                        [&context](Container& container, const RouteArguments&) {
                          container.lazy<ContactUsController>([&context] {
                            return makeController<ContactUsController>(
                                context.settings.supportAddress, context.notices);
                          });
                        },
                    .properties = controllerOf<ContactUsController>});

  navigator.define({.name = QStringLiteral("/web-view"),
                    .page = page("shell/WebContentPage.qml"),
                    .binding =
                        [&context, &engine](Container& container, const RouteArguments& arguments) {
                          const QVariantMap parameters = arguments.parameters;
                          container.lazy<WebContentController>([&context, &engine, parameters] {
                            return makeController<WebContentController>(
                                engine, QUrl(context.settings.webViewDownload),
                                parameters.value(QStringLiteral("title")).toString(),
                                parameters.value(QStringLiteral("htmlContent")).toString());
                          });
                        },
                    .properties = controllerOf<WebContentController>});

  navigator.defineFallback({.name = {}, .page = page("shell/PlainPage.qml")});
}
