/*
 * Starts the whole program in a window, with a temporary folder, a server and simulated lights
 * behind it, and says how to bring up one look of it after another. The constructor fills the home
 * and stops at the first page. From there a test opens an entry of places, looks at it, and calls
 * goHome before the next. goHome brings back the page but not the data: what a place did to the
 * lights, the clock, the server or pickImages still holds for the next place in the same home.
 * Qt's warnings gather meanwhile until takeWarnings empties the list.
 */
#include "full_home.h"

#include <QImage>
#include <QQmlEngine>

#include "home_controller.h"
#include "policy_consent_controller.h"
#include "privacy_policy.h"
#include "program_editor_controller.h"
#include "program_offer.h"
#include "route_parts.h"
#include "scene_library_view.h"
#include "ui_prefs_in_qml.h"

using namespace std::chrono_literals;

namespace {

// newSheets writes this property on the sheets it has handed out. It sits on the object itself, so
// a sheet that is destroyed and made again counts as new.
constexpr char kKnown[] = "knownToTheTest";

// What is in an object: its items, and whatever else it owns, such as sheets.
QObjectList partsOf(const QObject& object) {
  QObjectList parts = object.children();
  if (const auto* const item = qobject_cast<const QQuickItem*>(&object)) {
    for (QQuickItem* const child : item->childItems()) {
      // An item is often owned by the same item that shows it. Listed twice, it would be walked
      // twice with all that is in it, and the number would double again at each such level.
      if (!parts.contains(child)) parts << child;
    }
  }
  return parts;
}

// An object that one parent owns and another shows is met more than once, so look has to bear the
// same object again. In newSheets, a sheet already made or marked is passed over.
void visit(QObject& object, const std::function<void(QObject&)>& look) {
  look(object);
  for (QObject* const part : partsOf(object)) visit(*part, look);
}

}  // namespace

FullHome::FullHome(const QString& language)
    : app(
          QDir(folder.path()), Settings{.server = server.url()},
          [this](Clock& clock, const Settings&) {
            // The plugin is kept here too, so that tests can reach the simulated lights. This runs
            // while app is being built, so radio has to be declared before app: as a later member
            // it would be set to null after this.
            return radio = std::make_shared<SimulatedBlePlugin>(clock);
          },
          QDateTime::currentDateTime(), language) {
  AppContext& context = app.context;
  QObject::connect(app.view.engine(), &QQmlEngine::warnings, [this](const QList<QQmlError>& news) {
    for (const QQmlError& error : news) warnings_ << error.toString();
  });
  context.navigator.setHasView(true);
  uiPrefsOf(*app.view.engine()).setReducedMotion(true);
  context.bluetoothGate.start();
  context.effectPresets.syncBuiltIns();
  context.effectPresets.reload();

  const auto add = [&](int place) {
    const SimulatedLight& lamp = radio->light(place);
    const auto light = BleDevice::create(lamp.model().icon, lamp.address(), lamp.model().name,
                                         context.lightServices);
    context.devices.addDevice(light);
    return light;
  };
  // Commas run from left to right, so the devices are added in the order of their places, 0 to 3.
  // One test takes row 3 of a list of lights for the switch on the wall.
  strip = add(0), bulb = add(1), lamp = add(2), wallSwitch = add(3);
  context.reconnects.onFirstFrameDisplayed();
  app.clock().advance(30s);
  strip->storeUpdateModel(FirmwareUpdateTarget{});
  context.areas.saveArea("room", "Den", "sofa", {strip->deviceId(), bulb->deviceId()});
  for (const char* name : {"Dusk", "Dawn"}) {
    scene =
        context.scenes
            .createCustomScene({.name = name, .colors = {{.cieX = 0.3, .cieY = 0.3}}, .speed = 6})
            .id;
  }
}

void FullHome::goHome() {
  app.context.navigator.popUntil([](const QString& name) { return name == "/"; });
  app.context.container.find<HomeController>()->setEditMode(false);
  app.context.notices.hide();
  app.click("main.tab.0");
}

void FullHome::scrollAndClick(const QString& name) {
  // Taking the focus as if by Tab is what makes the page scroll to the item, so it has to come
  // before the click.
  app.find(name)->forceActiveFocus(Qt::TabFocusReason);
  app.click(name);
}

QString FullHome::makePhoto() {
  QImage photo(80, 40, QImage::Format_RGB32);
  // One hue for each column: the last, x = 79, gets 79 * 4 = 316, which stays within the 359 that
  // a hue may reach.
  for (int x = 0; x < photo.width(); ++x) {
    for (int y = 0; y < photo.height(); ++y)
      photo.setPixelColor(x, y, QColor::fromHsv(x * 4, 200, 200));
  }
  const QString file = folder.filePath("photo.png");
  photo.save(file);
  return file;
}

QObjectList FullHome::newSheets() {
  QObjectList found, later;
  // Collected first and opened afterwards, because opening makes new objects and the tree must not
  // change while it is walked.
  visit(*app.view.contentItem(), [&](QObject& part) {
    if (part.property("made").isValid()) later << &part;
  });
  for (QObject* const sheet : later) {  // They are made with the first look.
    if (sheet->property("made").value<QObject*>()) continue;
    QMetaObject::invokeMethod(sheet, "open");
    QMetaObject::invokeMethod(sheet->property("made").value<QObject*>(), "close");
  }
  // A second walk, since the sheets made just now were not there during the first. One that stands
  // open is left unmarked, so a later call can still find it once it has closed.
  visit(*app.view.contentItem(), [&](QObject& part) {
    const bool isSheet = part.inherits("QQuickPopup") && !part.inherits("QQuickToolTip");
    if (!isSheet || part.property("opened").toBool() || part.property(kKnown).toBool()) return;
    part.setProperty(kKnown, true);
    found << &part;
  });
  return found;
}

namespace {

using Place = FullHome::Place;

// A page that needs no more than a light.
Place ofLight(const char* route, std::shared_ptr<BleDevice> FullHome::*light = &FullHome::strip) {
  // The light is given as a pointer to a member, since the list of places belongs to no home; the
  // home that is passed in supplies its own light.
  return {route, [=](FullHome& home) { home.pushFor(home.*light, route); }};
}

Place picker(const char* mode) {
  return {mode, [=](FullHome& home) {
            home.pushFor(home.strip, "/color-picker");
            home.app.click(mode);
          }};
}

Place sync(const char* mode) {
  return {mode, [=](FullHome& home) {
            home.app.click("main.tab.2");
            home.app.click(mode);
          }};
}

// What stands alone in the window, before the home page or in its place.
void showAlone(FullHome& home, const char* page, std::function<QVariantMap()> properties) {
  home.app.context.navigator.show(
      {.page = pageUrl(page),
       .properties = [=](Container&, const RouteArguments&) { return properties(); },
       .transition = Navigator::Transition::None});
}

Place plain(const char* route) {
  return {route, [=](FullHome& home) { home.push(route); }};
}

}  // namespace

// Names have to differ, for a test that asks for one place takes the first of that name. The
// entries count on the first page being shown, as several click its tabs.
const QList<Place> FullHome::places = {
    {"/", [](FullHome&) {}},
    {"home, edited",
     [](FullHome& home) {
       home.app.click("home.header.edit");
       home.scrollAndClick("home.edit.all_lights");
     }},
    plain("/scan"),
    picker("color_picker.mode.temperature"),
    picker("color_picker.mode.standard"),
    picker("color_picker.mode.effect"),
    {"color_picker.mode.special",
     [](FullHome& home) {
       home.scrollAndClick("scene.item." + QString::number(home.scene));
       // Gives the lights time to take the scene before the picker opens on one of them.
       home.app.clock().advance(5s);
       home.pushFor(home.strip, "/color-picker");
       home.app.click("color_picker.mode.special");
     }},
    {"/effect-editor",
     [](FullHome& home) {
       home.pushFor(home.strip, "/color-picker");
       // The preset must be there, as it is used unchecked: the constructor has called
       // syncBuiltIns and reload before.
       home.push("/effect-editor",
                 QVariant::fromValue(
                     *home.app.context.effectPresets.builtInPreset(QString("candle-default"))));
     }},
    plain("/scene-pod"),
    {"preview of the library",
     [](FullHome& home) {
       home.push("/scene-pod");
       home.app.context.container.find<SceneLibraryView>()->preview(0);
     }},
    {"/finish-create-scene",
     [](FullHome& home) {
       home.push("/finish-create-scene", {}, {{"scene", home.scene}});
     }},
    {"colors of a photo",
     [](FullHome& home) {
       home.app.context.pickImages = [&home](int) {
         return finished(QStringList{home.makePhoto()});
       };
       home.app.context.container.find<HomeController>()->createSceneFromPhoto();
       home.app.find("photo_palette.done");
     }},
    sync("sync.mode.music"),
    sync("sync.mode.game"),
    {"sync-lights",
     [](FullHome& home) {
       home.app.click("main.tab.2");
       home.app.click("sync.lights");
     }},
    {"sync-palette",
     [](FullHome& home) {
       home.app.click("main.tab.2");
       home.app.click("sync.mode.music");
       home.scrollAndClick("sync.palette.add");
     }},
    plain("/desktop-sync-debug"),
    plain("/entertainment-space"),
    {"/area-detail", [](FullHome& home) { home.push("/area-detail", "room"); }},
    {"/area-editor", [](FullHome& home) { home.push("/area-editor", "room"); }},
    {"programs", [](FullHome& home) { home.app.click("main.tab.1"); }},
    plain("/program/function-picker"),
    {"/program/device-picker", [](FullHome& home) { home.push("/program/device-picker", 0); }},
    {"/program/editor",
     [](FullHome& home) {
       home.push("/program/editor",
                 QVariant::fromValue(ProgramEditorArguments{.device = home.strip}));
     }},
    plain("/firmware-updates"),
    plain("/device-management"),
    ofLight("/device-setting"),
    {"settings of a switch",
     [](FullHome& home) { home.pushFor(home.wallSwitch, "/device-setting"); }},
    ofLight("/device-time-adjust"),
    ofLight("/device-switch-type", &FullHome::wallSwitch),
    ofLight("/device-pow-setting"),
    ofLight("/device-protocol"),
    ofLight("/power-stats"),
    {"/firmware-update",
     [](FullHome& home) {
       // open returns nothing that could be waited for, so this task is left to run by itself.
       spawn(home.app.context.firmwarePages.openFirmwareUpdatePage(home.strip,
                                                                   FirmwareUpdateTarget{}),
             "[Test]");
     }},
    {"settings", [](FullHome& home) { home.app.click("main.tab.3"); }},
    plain("/feedback"),
    plain("/contact-us"),
    plain("/widget-guide"),
    plain("/ohos-widget-editor"),
    {"/web-view",
     [](FullHome& home) {
       openPrivacyPolicy(home.app.context.navigator, home.app.context.notices, "Privacy");
     }},
    {"a newer program",
     [](FullHome& home) {
       // The server needs the offer before the click that asks for it.
       offerProgram(home.server, {.version = "3.6.0", .versionCode = 39, .changelog = "Lights"});
       home.app.click("main.tab.3");
       home.app.click("settings.update");
       home.app.find("update.now");
     }},
    {"consent",
     [](FullHome& home) {
       AppContext& context = home.app.context;
       const auto asks =
           makeController<PolicyConsentController>(context.navigator, context.notices);
       // The page gets a bare pointer. The copy of asks in the function keeps the controller alive
       // after open has returned.
       showAlone(home, "shell/PolicyConsentDialog.qml", [asks] {
         return QVariantMap{{"controller", QVariant::fromValue(asks.get())}};
       });
     }},
    {"after a failed start",
     [](FullHome& home) {
       showAlone(home, "shell/StartFailurePage.qml", [] {
         return QVariantMap{{"error", "database disk image is malformed"}};
       });
     }},
};
