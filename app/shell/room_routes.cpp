/*
 * Registers the pages for rooms and for the layout of lights, and makes the room cards. A route's
 * binding puts factories into its container, and the properties take the controller out. The
 * lights of an area live in the context's container instead, under the area's id, so that card and
 * page work on the same object. The layout page is reached by its defined route or through
 * openSpatialLayout, which builds a route for the call.
 */
#include "area_cards.h"
#include "area_controller.h"
#include "area_editor.h"
#include "layout_device_list_state.h"
#include "route_parts.h"
#include "routes.h"

namespace {

// Without further arguments the route stands for Tv and no list of lights; a missing list is not
// the same as an empty one, so the optional is passed on as it is.
Navigator::Route layoutRoute(AppContext& context, SpatialSyncMode mode = SpatialSyncMode::Tv,
                             const std::optional<QStringList>& deviceIds = {}) {
  // Mode and ids are captured by value, because the closure outlives this call and a reference to
  // the default argument would dangle.
  const auto bind = [&context, mode, deviceIds](Container& container, const RouteArguments&) {
    container.lazy<SpatialLayoutController>([&context, mode, deviceIds] {
      return makeController<SpatialLayoutController>(
          SpatialLayoutController::Services{
              .devices = context.devices,
              .output = std::make_shared<LayoutPreviewOutput>(*context.clock, context.devices,
                                                              context.deviceStatus, context.loans),
              .notices = context.notices,
              .repository = spatialLayouts(context)},
          mode, deviceIds);
    });
    // The list state is what the page gets as its controller; it reaches the layout through the
    // SpatialLayoutController registered above.
    container.lazy<LayoutDeviceListState>([&context, &container] {
      return makeController<LayoutDeviceListState>(container.find<SpatialLayoutController>(),
                                                   context.deviceStatus);
    });
  };
  return {.name = QStringLiteral("/entertainment-space"),
          .page = pageUrl("sync_ui/SpatialLayoutPage.qml"),
          .binding = bind,
          .properties = controllerOf<LayoutDeviceListState>};
}

// Its card and its page share it.
std::shared_ptr<AreaLights> areaLights(AppContext& context, const QString& areaId) {
  // Whoever asks first, card or page, makes the object; without this test a second call would
  // register another under the same id.
  if (!context.container.isRegistered<AreaLights>(areaId)) {
    const AreaLights::Services services{context.areas, context.devices, context.deviceStatus};
    context.container.putPermanent(makeController<AreaLights>(services, areaId), areaId);
  }
  return context.container.find<AreaLights>(areaId);
}

void defineAreaPage(AppContext& context) {
  const auto bind = [&context](Container& container, const RouteArguments& arguments) {
    const QString id = arguments.value.toString();
    // A route opened without an id falls back to the living room.
    const auto area = areaLights(context, id.isEmpty() ? QStringLiteral("area_living_room") : id);
    // The pointer to the lights is captured, so the controller gets the object looked up above,
    // whenever the factory runs.
    container.lazy<AreaController>([&context, area] {
      return makeController<AreaController>(
          AreaController::Services{.areas = context.areas,
                                   .devices = context.devices,
                                   .status = context.deviceStatus,
                                   .scenes = context.scenes,
                                   .runtime = context.sceneRuntime,
                                   .bluetooth = context.bluetoothGate,
                                   .firmware = context.firmwarePages,
                                   .navigator = context.navigator,
                                   .notices = context.notices},
          area);
    });
  };
  context.navigator.define({.name = QStringLiteral("/area-detail"),
                            .page = pageUrl("sync_ui/rooms/AreaPage.qml"),
                            .binding = bind,
                            .properties = controllerOf<AreaController>});
}

// Without an id it makes a new room.
void defineAreaEditor(AppContext& context) {
  const auto bind = [&context](Container& container, const RouteArguments& arguments) {
    // Only the id is copied out of the arguments, since their reference is good only during the
    // binding.
    container.lazy<AreaEditor>([&context, id = arguments.value.toString()] {
      return makeController<AreaEditor>(AreaEditor::Services{.areas = context.areas,
                                                             .devices = context.devices,
                                                             .navigator = context.navigator,
                                                             .notices = context.notices},
                                        id);
    });
  };
  context.navigator.define({.name = QStringLiteral("/area-editor"),
                            .page = pageUrl("sync_ui/rooms/AreaEditorSheet.qml"),
                            .binding = bind,
                            .properties = controllerOf<AreaEditor>,
                            .transition = Navigator::Transition::Sheet,
                            .kind = Navigator::Kind::Sheet});
}

}  // namespace

std::shared_ptr<AreaCards> makeAreaCards(AppContext& context) {
  // The cards get a function and not the lights themselves, so those of an area can be made when
  // its id is asked for.
  return makeController<AreaCards>(
      context.areas, [&context](const QString& areaId) { return areaLights(context, areaId); });
}

SpatialLayoutRepository spatialLayouts(AppContext& context) {
  return {context.database, *context.clock};
}

QFuture<QVariant> openSpatialLayout(AppContext& context, const QStringList& deviceIds,
                                    SyncMode mode) {
  // A mode other than Music and Game falls to Tv.
  const SpatialSyncMode space = mode == SyncMode::Music  ? SpatialSyncMode::Music
                                : mode == SyncMode::Game ? SpatialSyncMode::Game
                                                         : SpatialSyncMode::Tv;
  return context.navigator.show(layoutRoute(context, space, deviceIds));
}

void defineRoomRoutes(AppContext& context) {
  context.navigator.define(layoutRoute(context));
  defineAreaPage(context);
  defineAreaEditor(context);
}
