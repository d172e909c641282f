/*
 * Registers the colour picker and the effect editor as routes and builds what their pages work
 * with. For the picker, openPicker has to run before the properties are read: it fills the route's
 * container with the pins, the page's controller and the models for white, and the properties take
 * objects out by type. The effect editor builds on the ColorPickerController that it finds through
 * its own container. The closures hold the context and the containers by reference, so these have
 * to outlive them.
 */
#include "color_picker_controller.h"
#include "effect_editor_controller.h"
#include "picker_session.h"
#include "route_parts.h"
#include "routes.h"
#include "scene_device_scope.h"
#include "temperature_pin_model.h"

namespace {

// Both kinds share one type, so the tag tells their pins apart; the factory looks up the wheel's
// controller under the same tag.
void registerWheelPins(AppContext& context, Container& container, WheelKind kind) {
  const QString tag = PickerSession::tagOf(kind);
  container.lazy<ColorWheelPins>(
      [&context, &container, tag] {
        return makeController<ColorWheelPins>(container.find<ColorWheelController>(tag),
                                              container.find<ColorPickerCoordinator>(),
                                              context.devices, context.deviceStatus);
      },
      false, tag);
}

// Null when the arguments hold no editor or something that is no QObject; openPicker takes that as
// the sign that the picker is not in an editor.
QObject* editorIn(const RouteArguments& arguments) {
  return arguments.parameters[QStringLiteral("editor")].value<QObject*>();
}

void openPicker(AppContext& context, Container& container, const RouteArguments& arguments) {
  const auto light = arguments.value.value<std::shared_ptr<BleDevice>>();
  const PickerServices services{context.colors,     context.devices, context.deviceStatus,
                                context.lights,     context.loans,   context.lightServices,
                                context.preferences};
  // The session comes first, since both controllers below take their coordinator from it, and the
  // white one its writes too.
  const auto session = PickerSession::open(container, light, services, context.colorWriter);
  registerWheelPins(context, container, WheelKind::Standard);
  registerWheelPins(context, container, WheelKind::Special);

  const auto page = makeController<ColorPickerController>(
      session->coordinator(),
      ColorPickerController::Services{
          .picker = services,
          .presets = context.effectPresets,
          .scenes = context.scenes,
          .navigator = context.navigator,
          .notices = context.notices,
          .bluetooth = context.bluetoothGate,
          .wheelIf =
              [&container](WheelKind kind) {
                // Wheels and pins are looked up by kind when the page asks for them, so they
                // needn't exist when its controller is made.
                return container.findIf<ColorWheelController>(PickerSession::tagOf(kind));
              },
          .pins =
              [&container](WheelKind kind) {
                return container.find<ColorWheelPins>(PickerSession::tagOf(kind)).get();
              },
          .isShown =
              [&context](int sceneId) { return context.sceneRuntime.currentSceneId() == sceneId; },
          .showScene =
              [&context](int sceneId) {
                spawn(context.sceneRuntime.makeSceneCurrentOnAllLights(sceneId), "[ColorPicker]");
              },
          .isInEditor = editorIn(arguments) != nullptr});
  container.put(page);

  const auto white = makeController<TemperaturePickerController>(
      session->coordinator(), session->writes(), context.lights, context.deviceStatus,
      context.lightServices);
  container.put(white);
  // The closure holds its own copy of the pointer to the white controller, so it works after this
  // function has returned.
  container.lazy<TemperaturePinModel>([&context, white] {
    return makeController<TemperaturePinModel>(white, context.devices, context.deviceStatus,
                                               context.colors);
  });
  // Hands the page the mode it already has. This stands last, when the pins that the page's
  // closures look up are registered.
  page->setPageMode(page->pageMode(), ColorPickerController::PageModeSource::User, true);
}

void defineEffectEditor(AppContext& context) {
  context.navigator.define(
      {.name = QStringLiteral("/effect-editor"),
       .page = pageUrl("features/effects/EffectEditorPage.qml"),
       .binding =
           [&context](Container& container, const RouteArguments& arguments) {
             // The arguments are copied, as the reference is good only during the binding and the
             // factory may run later.
             container.lazy<EffectEditorController>([&context, &container, arguments] {
               // Arguments without a preset give a default-made EffectPresetModel, which is what
               // QVariant returns for a value it can't convert.
               return makeController<EffectEditorController>(
                   container.find<ColorPickerController>(),
                   arguments.value.value<EffectPresetModel>(),
                   EffectEditorController::Services{.presets = context.effectPresets,
                                                    .colors = context.colors,
                                                    .loans = context.loans,
                                                    .lights = context.lightServices,
                                                    .notices = context.notices});
             });
           },
       .properties = controllerOf<EffectEditorController>});
}

}  // namespace

void definePickerRoutes(AppContext& context) {
  defineEffectEditor(context);
  context.navigator.define(
      {.name = QStringLiteral("/color-picker"),
       .page = pageUrl("picker/ColorPickerPage.qml"),
       .binding =
           [&context](Container& container, const RouteArguments& arguments) {
             openPicker(context, container, arguments);
           },
       .properties =
           [](Container& container, const RouteArguments& arguments) {
             // These are bare pointers that own nothing, so the page must not outlive the objects
             // behind them.
             return QVariantMap{
                 {QStringLiteral("editor"), QVariant::fromValue(editorIn(arguments))},
                 {QStringLiteral("controller"),
                  QVariant::fromValue(container.find<ColorPickerController>().get())},
                 {QStringLiteral("whites"),
                  QVariant::fromValue(container.find<TemperaturePinModel>().get())},
                 {QStringLiteral("scope"),
                  QVariant::fromValue(container.find<SceneDeviceScope>().get())}};
           },
       .transition = Navigator::Transition::Fade});
}
