#include "device_management_controller.h"
#include "device_pow_setting_controller.h"
#include "power_stats_controller.h"
#include "protocol_select_controller.h"
#include "route_parts.h"
#include "routes.h"
#include "scene_device_scope.h"

namespace {

// A page with a controller and the list of all lights.
template <typename Controller>
QVariantMap controllerAndLights(Container& container, const RouteArguments& arguments) {
  QVariantMap properties = controllerOf<Controller>(container, arguments);
  properties[QStringLiteral("scope")] =
      QVariant::fromValue(container.find<SceneDeviceScope>().get());
  return properties;
}

void defineFirmwareCenter(AppContext& context) {
  context.navigator.define({.name = QStringLiteral("/firmware-updates"),
                            .page = pageUrl("firmware/FirmwareCenterPage.qml"),
                            .binding =
                                [&context](Container& container, const RouteArguments&) {
                                  container.lazy<FirmwareCenterController>([&context] {
                                    return makeController<FirmwareCenterController>(
                                        context.firmwareUpdates, context.firmwarePages);
                                  });
                                },
                            .properties = controllerAndLights<FirmwareCenterController>});
}

void defineDeviceManagement(AppContext& context) {
  context.navigator.define({.name = QStringLiteral("/device-management"),
                            .page = pageUrl("firmware/DeviceManagementPage.qml"),
                            .binding =
                                [&context](Container& container, const RouteArguments&) {
                                  container.lazy<DeviceManagementController>([&context] {
                                    return makeController<DeviceManagementController>(
                                        context.firmwareUpdates, context.firmwarePages,
                                        context.devices, context.navigator);
                                  });
                                },
                            .properties = controllerAndLights<DeviceManagementController>});
}

// The settings of one light and the pages above them share a controller, which belongs to the first
// of them.
void bindDeviceSettings(AppContext& context, Container& container,
                        const RouteArguments& arguments) {
  container.lazy<DeviceSettingsController>([&context, arguments] {
    return makeController<DeviceSettingsController>(
        DeviceSettingsController::Services{.devices = context.devices,
                                           .status = context.deviceStatus,
                                           .firmwares = context.firmware,
                                           .updates = context.firmwarePages,
                                           .navigator = context.navigator,
                                           .notices = context.notices},
        arguments.value.value<std::shared_ptr<BleDevice>>(),
        arguments.parameters.value(QStringLiteral("returnTo")).toString());
  });
}

void defineDeviceSettings(AppContext& context) {
  const auto bind = [&context](Container& container, const RouteArguments& arguments) {
    bindDeviceSettings(context, container, arguments);
  };
  const struct {
    const char* name;
    const char* file;
    Navigator::Kind kind = Navigator::Kind::Page;
  } pages[] = {
      {"/device-setting", "firmware/DeviceSettingsPage.qml", Navigator::Kind::Sheet},
      {"/device-time-adjust", "firmware/FadeTimePage.qml"},
      {"/device-switch-type", "firmware/SwitchTypePage.qml"},
  };
  for (const auto& [name, file, kind] : pages) {
    context.navigator.define({.name = QString::fromLatin1(name),
                              .page = pageUrl(file),
                              .binding = bind,
                              .properties = controllerOf<DeviceSettingsController>,
                              .transition = kind == Navigator::Kind::Sheet
                                                ? Navigator::Transition::Sheet
                                                : Navigator::Transition::Slide,
                              .kind = kind});
  }
  context.navigator.define({.name = QStringLiteral("/device-pow-setting"),
                            .page = pageUrl("firmware/PowerOnPage.qml"),
                            .binding =
                                [bind](Container& container, const RouteArguments& arguments) {
                                  bind(container, arguments);
                                  container.lazy<DevicePowSettingController>([&container] {
                                    return makeController<DevicePowSettingController>(
                                        container.find<DeviceSettingsController>());
                                  });
                                },
                            .properties = controllerOf<DevicePowSettingController>});
  context.navigator.define(
      {.name = QStringLiteral("/device-protocol"),
       .page = pageUrl("firmware/ProtocolSelectPage.qml"),
       .binding =
           [bind, &context](Container& container, const RouteArguments& arguments) {
             bind(container, arguments);
             container.lazy<ProtocolSelectController>([&container, &context] {
               return makeController<ProtocolSelectController>(
                   container.find<DeviceSettingsController>(), context.firmware, context.notices);
             });
           },
       .properties = controllerOf<ProtocolSelectController>});
}

void definePowerStats(AppContext& context) {
  context.navigator.define({.name = QStringLiteral("/power-stats"),
                            .page = pageUrl("features/energy/PowerStatsPage.qml"),
                            .binding =
                                [&context](Container& container, const RouteArguments& arguments) {
                                  container.lazy<PowerStatsController>([&context, arguments] {
                                    return makeController<PowerStatsController>(
                                        arguments.value.value<std::shared_ptr<BleDevice>>(),
                                        context.lightServices);
                                  });
                                },
                            .properties = controllerOf<PowerStatsController>});
}

}  // namespace

void defineFirmwareRoutes(AppContext& context) {
  defineFirmwareCenter(context);
  defineDeviceManagement(context);
  defineDeviceSettings(context);
  definePowerStats(context);
}
