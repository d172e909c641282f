/*
 * Registers the pages for programs as routes. The list and the two pickers work with a
 * ProgramsController, whose factory goes into the context's container; the editor has a
 * ProgramEditorController, whose factory goes into the container of its route. The functions for
 * properties add to the controller what a single page needs besides, such as the scope of the
 * lights or a type.
 */
#include "program_editor_controller.h"
#include "programs_controller.h"
#include "route_parts.h"
#include "routes.h"
#include "scene_device_scope.h"

namespace {

QVariantMap programsAndLights(Container& container, const RouteArguments& arguments) {
  QVariantMap properties = controllerOf<ProgramsController>(container, arguments);
  properties[QStringLiteral("scope")] =
      QVariant::fromValue(container.find<SceneDeviceScope>().get());
  return properties;
}

QVariantMap programsAndType(Container& container, const RouteArguments& arguments) {
  QVariantMap properties = controllerOf<ProgramsController>(container, arguments);
  // toInt() gives 0 when the route was opened without a number.
  properties[QStringLiteral("type")] = arguments.value.toInt();
  return properties;
}

}  // namespace

void defineProgramRoutes(AppContext& context) {
  // Registered here and not in a binding, because three of the routes below ask for it and none of
  // them brings one along.
  context.container.lazy<ProgramsController>(
      [&context] {
        // The scope has to be in the context's container by the time this factory runs, as its
        // lights go into the services.
        return makeController<ProgramsController>(ProgramsController::Services{
            .devices = context.devices,
            .status = context.deviceStatus,
            .database = context.database,
            .navigator = context.navigator,
            .container = context.container,
            .clock = *context.clock,
            .lightCards = context.container.find<SceneDeviceScope>()->lights()});
      },
      true);
  Navigator& navigator = context.navigator;
  navigator.define({.name = QStringLiteral("/tab/programs"),
                    .page = pageUrl("features/programs/ProgramsPage.qml"),
                    .properties = programsAndLights});
  navigator.define({.name = QStringLiteral("/program/function-picker"),
                    .page = pageUrl("features/programs/ProgramFunctionPickerPage.qml"),
                    .properties = controllerOf<ProgramsController>});
  navigator.define({.name = QStringLiteral("/program/device-picker"),
                    .page = pageUrl("features/programs/ProgramDevicePickerPage.qml"),
                    .properties = programsAndType});
  navigator.define({.name = QStringLiteral("/program/editor"),
                    .page = pageUrl("features/programs/ProgramEditorPage.qml"),
                    .binding =
                        [&context](Container& container, const RouteArguments& arguments) {
                          // A copy of the arguments goes along, since the reference is good only
                          // during the binding.
                          container.lazy<ProgramEditorController>([&context, arguments] {
                            return makeController<ProgramEditorController>(
                                arguments.value.value<ProgramEditorArguments>(), *context.clock,
                                context.navigator, context.notices);
                          });
                        },
                    .properties = controllerOf<ProgramEditorController>});
}
