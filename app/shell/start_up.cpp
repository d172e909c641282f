/*
 * Shows the window first and does the slow work after a frame, in the coroutine run(). That
 * prepares the log and the translations, loads lights, areas and scenes, defines the routes, waits
 * for consent and opens the page at "/". The window gets its QML in showPages(), which the consent
 * dialog, the application and the failure page share: the first to come loads it, the later ones
 * only change what the navigator shows. What must follow a drawn page goes through
 * afterPageFrame() and waits in waitForPage_ while the window has no source.
 */
#include "start_up.h"

#include <QCoreApplication>
#include <QPointer>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickView>

#include "app_context.h"
#include "log.h"
#include "policy_consent_controller.h"
#include "program_cache_repository.h"
#include "route_parts.h"
#include "routes.h"
#include "system_wishes.h"
#include "tasks.h"
#include "translation_store.h"
#include "turns.h"
#include "ui_prefs_in_qml.h"

void StartUp::begin() {
  context_.launch.start();
  context_.launch.mark(QStringLiteral("qt_ready"));
  // A screen reader that asks about the window before the engine knows Qt Quick finds no name in it
  // until the program is started again. Now it does: it has read a first file.
  const QQmlComponent firstFile(view_.engine(), pageUrl("shell/Rehearsal.qml"));
  // Still without a source, so what appears is an empty window.
  view_.show();
  loadPagesAhead();
  // run() blocks this thread while it loads. Started any earlier, it would hold back the first
  // frame of the window.
  afterFrame(&view_, &view_, [this] { spawn(run(), "[Main]"); });
}

QCoro::Task<void> StartUp::run() {
  try {
    followSystemWishes(uiPrefsOf(*view_.engine()));
    prepareFoundation();
    loadManagers();
    rehearse();
    // Has to come before showApplication(), which resets the navigator to "/" by name.
    defineRoutes(context_, *view_.engine());
    const bool isAgreed = co_await ensureConsent();
    // After a refusal the program is already quitting, so no further page may open.
    if (!isAgreed) co_return;
    appLog(QStringLiteral("[Main] Running MyApp..."));
    context_.launch.mark(QStringLiteral("before_run_app"));
    showApplication();
    appLog(QStringLiteral("[Main] MyApp is running."));
  } catch (...) {
    showFailure(std::current_exception());
  }
}

// In a thread of the engine, while this one shows the window and reads the database.
void StartUp::loadPagesAhead() {
  // Nothing is created from these components. They make the engine load and compile the files
  // early, so that showPages() finds that work done or under way. The view is their parent and
  // deletes them.
  for (const QUrl& file : {pageUrl("shell/AppWindow.qml"), pageUrl("home/MainTabPage.qml")}) {
    new QQmlComponent(view_.engine(), file, QQmlComponent::Asynchronous, &view_);
  }
}

void StartUp::rehearse() {
  QQmlComponent scene(view_.engine(), pageUrl("shell/Rehearsal.qml"));
  const QVariantMap place{{QStringLiteral("parent"), QVariant::fromValue(view_.contentItem())}};
  // Has to live until the event below has been handled, or the frame would have nothing of the
  // rehearsal in it. It goes at the end of the function.
  const std::unique_ptr<QObject> cast(scene.createWithInitialProperties(place));
  QEvent now(QEvent::UpdateRequest);  // By itself the window would take some milliseconds.
  QCoreApplication::sendEvent(&view_, &now);
}

void StartUp::prepareFoundation() {
  AppLaunch& launch = context_.launch;
  appLog(QStringLiteral("[Main] Initializing LogUtils..."));
  context_.log.openFile(context_.storage);
  launch.mark(QStringLiteral("log_utils_initialized"));
  soon(&view_, [] {
    appLog(
        QStringLiteral("[CrashReporterWrapper] Initialization skipped (crash reporting is not "
                       "enabled on this platform)"));
    appLog(QStringLiteral("[Main] Crash reporter scheduled in the background."));
  });

  appLog(QStringLiteral("[Main] Initializing core flags, translations, and database..."));
  // ensureConsent() asks for this later, and the translations have to be there before its dialog
  // shows any text.
  context_.consent.load();
  launch.mark(QStringLiteral("flags_utils_ready"));
  initTranslations();
  launch.mark(QStringLiteral("translations_ready"));
  launch.mark(QStringLiteral("database_bootstrap_ready"));  // Its first statement opens it.
  launch.mark(QStringLiteral("core_foundation_initialized"));
  appLog(QStringLiteral("[Main] Core foundation initialized."));
}

// The steps run one after the other in this thread. If one throws, the rest are skipped and run()
// shows the failure page.
void StartUp::loadManagers() {
  AppLaunch& launch = context_.launch;
  appLog(QStringLiteral("[Main] Initializing repositories and managers in parallel..."));
  context_.devices.loadDevices();
  launch.mark(QStringLiteral("device_manager_ready"));
  context_.areas.loadAreasFromDb();
  launch.mark(QStringLiteral("area_manager_ready"));
  context_.scenes.initialize();
  launch.mark(QStringLiteral("scene_manager_ready"));
  launch.mark(QStringLiteral("device_and_scene_initialized"));
  appLog(QStringLiteral("[Main] Repositories and managers initialized."));
}

QCoro::Task<bool> StartUp::ensureConsent() {
  if (context_.consent.isAgreed()) co_return true;
#ifdef SILENT_STARTUP
  context_.consent.saveAgreed();
  co_return true;
#endif
  appLog(
      QStringLiteral("[StartupPolicy] Domestic policy agreement not accepted, showing dialog..."));
  const auto controller =
      makeController<PolicyConsentController>(context_.navigator, context_.notices);
  context_.navigator.show(
      {.name = QStringLiteral("consent"),
       .page = pageUrl("shell/PolicyConsentDialog.qml"),
       // The page needs it until it has gone, also when the program ends here.
       .binding = [&controller](Container& container,
                                const RouteArguments&) { container.put(controller); },
       .properties =
           [&controller](Container&, const RouteArguments&) {
             return QVariantMap{
                 {QStringLiteral("controller"), QVariant::fromValue(controller.get())}};
           },
       .transition = Navigator::Transition::None});
  // The dialog is already with the navigator when the window loads its QML, so it is the first
  // page seen. When showApplication() calls this again, the source is set and nothing is loaded
  // twice.
  showPages();

  // The coroutine rests here while the event loop goes on serving the dialog.
  const bool agreed = co_await controller->answer();
  appLog(QStringLiteral("[StartupPolicy] Domestic policy dialog result: ") +
         QVariant(agreed).toString());
  if (agreed) {
    context_.consent.saveAgreed();
  } else {
    appLog(QStringLiteral("[StartupPolicy] Domestic policy agreement rejected, exiting app."));
    // quit() only asks the event loop to end; the code below still runs, and the false result is
    // what stops run().
    QCoreApplication::quit();
  }
  co_return agreed;
}

void StartUp::showApplication() {
  context_.launch.mark(QStringLiteral("run_app_called"));
  context_.launch.mark(QStringLiteral("my_app_build"));
  // The container may be asked for this after the view has gone. The action is then dropped.
  context_.container.setAfterFrame([this, view = QPointer(&view_)](std::function<void()> action) {
    if (view) afterPageFrame(std::move(action));
  });
  // Before all that the pages have waited to do.
  afterPageFrame([this] { context_.launch.reportFirstFrame(); });
  // Before showPages(), so that a window loaded there starts with the main page. If the consent
  // dialog has loaded it already, this alone changes the page.
  context_.navigator.reset(QStringLiteral("/"));
  showPages();
  // Queued last, behind the report of the first frame and what the pages have asked for while they
  // opened.
  afterPageFrame([this] { afterFirstFrame(); });
}

void StartUp::afterFirstFrame() {
  context_.bluetoothGate.start();  // The radio may take its time to answer.
  context_.launch.mark(QStringLiteral("ble_reconnect_triggered"),
                       QStringLiteral("%1 paired devices").arg(context_.devices.devices().size()));
  context_.reconnects.onFirstFrameDisplayed();
  appLog(QStringLiteral("[Main] Initializing post-first-frame services..."));
  context_.launch.mark(QStringLiteral("post_first_frame_services_start"));
  // A failure in here costs only the steps after it and is logged, while the application stays
  // usable. If firmware.start() throws, for instance, neither the presets nor the programs of the
  // lights are loaded.
  try {
    context_.serverEnvironment.load();
    context_.firmware.start();
    context_.appUpdates.checkAfterStart();
    context_.effectPresets.syncBuiltIns();
    context_.effectPresets.reload();
    // Who deletes a light reads what becomes of its programs, also before it has told them.
    const ProgramCacheRepository programs(context_.database, *context_.clock);
    for (const auto& light : context_.devices.devices()) programs.hydrateDevice(*light);
    context_.launch.mark(QStringLiteral("post_first_frame_services_finished"));
    appLog(QStringLiteral("[Main] Post-first-frame services initialized."));
  } catch (...) {
    appLog(QStringLiteral("[Main] Error initializing post-first-frame services: ") +
           describe(std::current_exception()));
  }
}

void StartUp::showFailure(const std::exception_ptr& error) {
  const QString text = describe(error);
  appLog(QStringLiteral("[Main] CRITICAL CRASH IN MAIN: ") + text);
  // Defined only now, since the failure may have come before defineRoutes(). The text is captured
  // by value because the page may read it after this function has returned.
  context_.navigator.define({.name = QStringLiteral("start-failure"),
                             .page = pageUrl("shell/StartFailurePage.qml"),
                             .properties =
                                 [text](Container&, const RouteArguments&) {
                                   return QVariantMap{{QStringLiteral("error"), text}};
                                 },
                             .transition = Navigator::Transition::None});
  context_.navigator.reset(QStringLiteral("start-failure"));
  showPages();
}

void StartUp::showPages() {
  if (!view_.source().isEmpty()) return;
  context_.navigator.setHasView(true);
  view_.setSource(pageUrl("shell/AppWindow.qml"));
  // The source is set by now, so each action goes on to afterFrame() and not back into the queue.
  // The exchange empties the member first, so the loop walks a list that nothing else can change.
  for (auto& action : std::exchange(waitForPage_, {})) afterPageFrame(std::move(action));
}

void StartUp::afterPageFrame(std::function<void()> action) {
  // A frame of the empty window doesn't count. An action given before showPages() waits for the
  // source, one given later for a frame only.
  if (view_.source().isEmpty()) {
    waitForPage_.push_back(std::move(action));
  } else {
    afterFrame(&view_, &view_, std::move(action));
  }
}
