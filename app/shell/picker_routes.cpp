#include "color_wheel_pins.h"
#include "picker_session.h"
#include "route_parts.h"
#include "routes.h"
#include "temperature_pin_model.h"

namespace {

void openPicker(AppContext& context, Container& container,
                const std::shared_ptr<BleDevice>& light) {
  const PickerServices services{context.colors, context.devices,       context.deviceStatus,
                                context.lights, context.lightServices, context.preferences};
  const auto session = PickerSession::open(container, light, services, context.colorWriter);
  const auto white = makeController<TemperaturePickerController>(
      session->coordinator(), session->writes(), context.lights, context.deviceStatus,
      context.lightServices);
  container.put(white);
  container.lazy<TemperaturePinModel>([&context, white] {
    return makeController<TemperaturePinModel>(white, context.devices, context.deviceStatus,
                                               context.colors);
  });
  container.lazy<ColorWheelPins>([&context, &container] {
    return makeController<ColorWheelPins>(
        container.find<ColorWheelController>(PickerSession::tagOf(WheelKind::Standard)),
        container.find<ColorPickerCoordinator>(), context.devices, context.deviceStatus);
  });
}

}  // namespace

void definePickerRoutes(AppContext& context) {
  context.navigator.define(
      {.name = QStringLiteral("/color-picker"),
       .page = pageUrl("picker/ColorPickerPage.qml"),
       .binding =
           [&context](Container& container, const RouteArguments& arguments) {
             openPicker(context, container, arguments.value.value<std::shared_ptr<BleDevice>>());
           },
       .properties =
           [](Container& container, const RouteArguments&) {
             return QVariantMap{{QStringLiteral("wheel"),
                                 QVariant::fromValue(container.find<ColorWheelPins>().get())},
                                {QStringLiteral("whites"),
                                 QVariant::fromValue(container.find<TemperaturePinModel>().get())}};
           },
       .transition = Navigator::Transition::Fade});
}
