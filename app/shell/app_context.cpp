#include "app_context.h"

#include <QQmlEngine>
#include <QVariant>

#include "translate.h"
#include "preset_scenes.h"

namespace {
constexpr char contextProperty[] = "vantrelContext";

// A folder that can't be made is told by the start; the preferences are then just not kept.
QString preferencesPath(const Storage& storage) {
  try {
    return storage.dataFolder().filePath(QStringLiteral("preferences.json"));
  } catch (const std::exception&) {
    return {};
  }
}
}  // namespace

AppContext::AppContext(Storage storage, const MakeBlePlugin& makeBlePlugin, Settings settings,
                       std::unique_ptr<Clock> clock)
    : clock(std::move(clock)),
      settings(settings),
      storage(std::move(storage)),
      log(*this->clock),
      launch(*this->clock),
      preferences(preferencesPath(this->storage)),
      consent(preferences),
      serverEnvironment(preferences, *this->clock, this->settings.server,
                        this->settings.testServer),
      database([this] { return this->storage.databasePath(); }),
      adapters(makeBlePlugin ? makeBlePlugin(*this->clock, this->settings) : nullptr, *this->clock),
      lightServices{.clock = *this->clock,
                    .settings = this->settings,
                    .adapters = makeBlePlugin ? &adapters : nullptr},
      deviceStatus(*this->clock),
      devices(database, lightServices, deviceStatus),
      firmware(
          {.clock = *this->clock,
           .devices = devices,
           .server = serverEnvironment,
           .dataFolder = [this] { return this->storage.dataFolder(); },
           .migrate = [this](const QString& name) { this->storage.migrateLegacyFiles({name}); }}),
      firmwareUpdates(devices, firmware, lightServices),
      reconnects(devices, deviceStatus, lightServices),
      bluetoothGate(lightServices),
      areas(database, *this->clock, devices),
      lights(devices, deviceStatus),
      writeQueues(std::make_unique<ReactiveBlePlatform>(), *this->clock),
      colorWriter(writeQueues),
      sceneThumbnails([this] { return this->storage.dataFolder(); }),
      scenes(database, sceneThumbnails, *this->clock),
      sceneRuntime({.devices = devices,
                    .status = deviceStatus,
                    .lights = lights,
                    .areas = areas,
                    .scenes = scenes,
                    .viewModels = sceneViewModels,
                    .lightServices = lightServices}),
      previews(devices, deviceStatus, lightServices),
      sceneLibraryServer(
          *this->clock,
          [this] { return serverEnvironment.url(QStringLiteral("/api/v1/scenes/groups")); },
          [this](XyPoint xy) { return colors.colorOfXy(xy); }),
      sceneLibrary({.clock = *this->clock,
                    .server = sceneLibraryServer,
                    .colorPointFromXy = [this](XyPoint xy) { return colors.colorOfXy(xy); },
                    .presetScenes =
                        [this] {
                          return presetLibraryScenes([this](const QColor& color) {
                            return colors.mapper.colorToColorPoint(color);
                          });
                        },
                    .cacheFile =
                        [this] {
                          const auto name =
                              serverEnvironment.isTest()
                                  ? QStringLiteral("scene_library_cache_v1_test.json")
                                  : QStringLiteral("scene_library_cache_v2_prod.json");
                          return this->storage.dataFolder().filePath(name);
                        }}),
      libraryCovers(*this->clock),
      effectPresets(database, lightServices),
      navigator(container),
      routeVisibility(navigator),
      appUpdates({.clock = *this->clock,
                  .preferences = preferences,
                  .server = serverEnvironment,
                  .navigator = navigator,
                  .notices = notices,
                  .plugins = plugins}),
      feedback(*this->clock, serverEnvironment, this->settings.objectStore) {
  QObject::connect(&lifecycle, &AppLifecycle::isVisibleChanged, &devices, [this] {
    devices.setVisible(lifecycle.isVisible());
    reconnects.setVisible(lifecycle.isVisible());
    if (lifecycle.isVisible()) firmware.onAppResumed();
  });
  lightServices.askForColors(colors);
  refusals_ = lightServices.refusedChanges.subscribe(
      [this](const QString&) { notices.toast(translate(QStringLiteral("lightRefusedChange"))); });
}

AppContext::~AppContext() {
  container.clear();  // First: controllers that close still turn to the services.
}

void AppContext::attachTo(QQmlEngine& engine) {
  engine.setProperty(contextProperty, QVariant::fromValue(static_cast<void*>(this)));
  colors.attachTo(engine);
}

AppContext& AppContext::of(QQmlEngine& engine) {
  return *static_cast<AppContext*>(engine.property(contextProperty).value<void*>());
}
