/*
 * Builds the application's services, connects them and takes them down again. The constructor
 * hands earlier services to later ones, mostly by reference, and its body joins those that only
 * talk through signals or a timer. QML pages reach the context through a pointer that attachTo()
 * leaves on their engine and of() reads back. At the end close() shuts the pages and waits briefly
 * for the lights; the destructor shuts whatever is open then, ends the remaining waits and lets
 * the members go in reverse order.
 */
#include "app_context.h"

#include <QCoreApplication>
#include <QQmlEngine>
#include <QStandardPaths>
#include <QVariant>

#include "firmware_switch.h"
#include "preset_scenes.h"
#include "rhythm_group_cache.h"
#include "translate.h"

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

// download() starts two of these on one Deferred: its answer and the wish to stop. Whichever ends
// first wakes it, whether it went well or not.
template <typename T>
QCoro::Task<void> completeAfter(QFuture<T> work, Deferred<void> end) {
  co_await failureOf(work);
  end.complete();
}

QCoro::Task<void> download(Clock& clock, HttpRequest request, QFuture<void> stop) {
  const HttpHeaders headers{{"User-Agent", "Mozilla/5.0 vantrel App"},
                            {"Accept", "*/*"},
                            {"Connection", "keep-alive"},
                            {"Cache-Control", "max-age=0"}};
  HttpClient client(clock, HttpLimits(), headers);  // With it ends what is under way.
  const QFuture<HttpAnswer> answer = client.send(request);
  Deferred<void> end;
  completeAfter(answer, end);
  completeAfter(stop, end);
  co_await end.future();
  // The stop came first. Throwing leaves the function, and the client goes with it. If both have
  // ended by now, the answer counts.
  if (!answer.isFinished()) throw GivenUpError("Nobody waits for the download");
  answer.result();  // Throws what went wrong.
}

FirmwarePackages::Download downloadsWith(Clock& clock) {
  // Holds the clock by reference, so the clock must outlive the returned function and its
  // downloads.
  return [&clock](const QUrl& url, const QString& path, const FirmwarePackages::OnProgress& tell,
                  const QFuture<void>& stop) {
    HttpRequest request = HttpRequest::download(url, path);
    request.onProgress = [tell](qint64 done, qint64 total) {
      // 50 of 200 bytes are told as 0.25. Without a known total nothing is told, which also avoids
      // dividing by zero.
      if (total > 0) tell(double(done) / double(total));
    };
    return toFuture(download(clock, request, stop));
  };
}

// Called while the context is still being built, for `firmwarePages`. What is read here at once
// must therefore be declared above that member in the header. The lambda for the switch reads its
// services only when a light has switched.
std::shared_ptr<FirmwareUpdateServices> firmwareUpdateServices(AppContext& context) {
  const QDir cache(QStandardPaths::writableLocation(QStandardPaths::CacheLocation));
  return std::make_shared<FirmwareUpdateServices>(FirmwareUpdateServices{
      .clock = *context.clock,
      .permissions = context.blePermissions,
      .reconnects = context.reconnects,
      .packages = FirmwarePackages(cache.filePath(QStringLiteral("firmware")), *context.clock,
                                   downloadsWith(*context.clock)),
      .unfinished = context.unfinishedUpdates,
      .dfu = std::make_shared<WindowsDfuService>(context.adapters, *context.clock),
      .onSwitched = [&context](const std::shared_ptr<BleDevice>& light) {
        const FirmwareSwitchServices services{.devices = context.devices,
                                              .adapters = context.adapters,
                                              .container = context.container,
                                              .notices = context.notices};
        spawn(afterFirmwareSwitch(services, light), "[DeviceSettings]");
      }});
}

// Whoever waits for a page goes on, as long as all services are still there.
void closePages(AppContext& context) {
  while (context.navigator.canPop()) context.navigator.pop();
  // After the pages. Sending the posted events then lets coroutines that were waiting go on now,
  // and not when the services are gone. close() and the destructor both come here, so it has to
  // bear being run twice.
  context.container.clear();
  QCoreApplication::sendPostedEvents();
}

}  // namespace

// The parameters `clock` and `storage` are moved from at once and hide the members of the same
// name, hence `this->` wherever those are meant. Members are made in the order of the header,
// whatever the order here: a new one must be declared below all that its constructor uses.
// Folders, paths and addresses are mostly passed as lambdas, so they are looked up when needed and
// not during the start.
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
      lightServices(*this->clock, makeBlePlugin ? &adapters : nullptr, this->settings),
      deviceStatus(*this->clock),
      devices(database, lightServices, deviceStatus),
      lightClocks(devices, *this->clock),
      unfinishedUpdates(preferences, lightServices, devices),
      firmware(
          {.clock = *this->clock,
           .devices = devices,
           .server = serverEnvironment,
           .dataFolder = [this] { return this->storage.dataFolder(); },
           .migrate = [this](const QString& name) { this->storage.migrateLegacyFiles({name}); }}),
      firmwareUpdates(devices, firmware, unfinishedUpdates, lightServices),
      reconnects(devices, deviceStatus, lightServices),
      bluetoothGate(lightServices),
      areas(database, *this->clock, devices),
      lights(devices, deviceStatus),
      loans(devices, deviceStatus, lightServices),
      writeQueues(std::make_unique<ReactiveBlePlatform>(), *this->clock),
      colorWriter(writeQueues),
      sceneThumbnails([this] { return this->storage.dataFolder(); }),
      scenes(database, sceneThumbnails, *this->clock),
      sceneMemory(
          {.preferences = preferences,
           .devices = devices,
           .scenes = scenes,
           .viewModels = sceneViewModels,
           .colorToColorPoint =
               [this](const QColor& color) { return colors.mapper.colorToColorPoint(color); }}),
      coveredLights({.preferences = preferences,
                     .devices = devices,
                     .loans = loans,
                     .scenes = sceneMemory,
                     .lights = lightServices}),
      sceneRuntime({.devices = devices,
                    .status = deviceStatus,
                    .lights = lights,
                    .areas = areas,
                    .scenes = scenes,
                    .viewModels = sceneViewModels,
                    .lightServices = lightServices,
                    .loans = loans}),
      previews(*this->clock, devices, loans, sceneViewModels),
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
                          // Chosen anew at each call, so the scenes of the test server and those
                          // of the real one stay in separate files even if the environment
                          // changes.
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
      firmwarePages(navigator, firmwareUpdateServices(*this)),
      appUpdates({.clock = *this->clock,
                  .preferences = preferences,
                  .server = serverEnvironment,
                  .navigator = navigator,
                  .notices = notices,
                  .plugins = plugins}),
      feedback(*this->clock, serverEnvironment, this->settings.objectStore) {
  // The lights and the reconnects hear of both directions, the firmware only of the return.
  // `devices` is the context object, so the connection ends with it.
  QObject::connect(&lifecycle, &AppLifecycle::isVisibleChanged, &devices, [this] {
    devices.setVisible(lifecycle.isVisible());
    reconnects.setVisible(lifecycle.isVisible());
    if (lifecycle.isVisible()) firmware.onAppResumed();
  });
  // Goes on ticking while the window is hidden, but asks nothing then. The timer is declared below
  // `devices` and so is gone before it.
  whoShines.startRepeating(std::chrono::seconds(15), [this] {
    if (lifecycle.isVisible()) devices.askWhoShines();
  });
  lightServices.askForColors(colors);
  // `lightServices` outlives `notices`. Having `notices` as context object cuts the connection in
  // time, so a late refusal doesn't reach a destroyed receiver.
  QObject::connect(&lightServices, &LightServices::changeRefused, &notices,
                   [this] { notices.toast(translate(QStringLiteral("lightRefusedChange"))); });
  // Needs no context object: `preferences` is declared above the sender and is still there when
  // the sender goes.
  QObject::connect(
      &lightServices, &LightServices::rhythmGroupForgotten,
      [this](const QString& deviceId) { forgetRhythmGroupCache(preferences, deviceId); });
}

// Works without close() before it, too. The empty lambda in the last line has a purpose: its copy
// of the shared pointer keeps the clock alive until the application object is destroyed, beyond
// the life of this context.
AppContext::~AppContext() {
  closePages(*this);  // First: controllers that close still turn to the services.
  // So does whoever gives up waiting. Some then begin to wait for something else.
  constexpr int kMostSteps = 100;
  // Each round ends the present waits and delivers what follows from that. It stops once giveUp()
  // returns false; the limit keeps somebody who waits again each time from holding up the exit for
  // ever.
  for (int i = 0; i < kMostSteps && clock->giveUp(); ++i) QCoreApplication::sendPostedEvents();
  // The radio may still answer somebody, who then looks at the time.
  QObject::connect(QCoreApplication::instance(), &QObject::destroyed, [clock = clock] {});
}

// `lastAnswers` is the first member, so this runs after all others are destroyed. Results of
// futures that are still queued would otherwise wake code whose services are gone.
LastAnswers::~LastAnswers() {
  QCoreApplication::removePostedEvents(nullptr, QEvent::FutureCallOut);
}

// The pages close before the restorations are looked at, so that those set off by closing are
// waited for as well.
void AppContext::close() {
  closePages(*this);
  if (lightServices.restorations.isDone()) return;
  bool isOver = false;
  Timer patience(*clock);
  // Bounds the wait at about three seconds if a light never answers; its end also wakes the event
  // loop, which sleeps while nothing happens. `isOver` is declared before the timer that writes to
  // it and so outlives it.
  patience.start(std::chrono::seconds(3), [&] { isOver = true; });
  while (!isOver && !lightServices.restorations.isDone()) {
    QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  }
}

// Must come before the engine loads a page that calls of(). The engine gets a bare pointer and
// owns nothing, so the context has to outlive it; AppEngine declares its context first for that.
void AppContext::attachTo(QQmlEngine& engine) {
  engine.setProperty(contextProperty, QVariant::fromValue(static_cast<void*>(this)));
  colors.attachTo(engine);
}

// Only for an engine that went through attachTo(): for others the property is empty and the
// pointer null. The type in the cast must stay the one that was stored.
AppContext& AppContext::of(QQmlEngine& engine) {
  return *static_cast<AppContext*>(engine.property(contextProperty).value<void*>());
}
