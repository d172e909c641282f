/*
 * Registers the sync pages and the capture diagnostics page, and gives the sync session the sheets
 * it asks its questions with. A route's binding puts factories into the page's container; SyncView
 * then takes its DesktopSyncSession from there, and the session receives the functions of
 * syncPages. Each sheet is a coroutine that shows a page through the navigator, waits for its
 * answer and turns an invalid QVariant into an empty optional. The functions and factories hold
 * the context by reference, so it has to outlive them.
 */
#include "capture_diagnostics.h"
#include "music_sync_device_picker.h"
#include "rhythm_palette_editor.h"
#include "route_parts.h"
#include "routes.h"
#include "sync_view.h"

namespace {

// The lists are taken by value, as a coroutine keeps its own copy of such parameters while it
// waits. The context is only a reference and must still exist when the sheet closes.
QCoro::Task<std::optional<MusicSyncPickerResult>> chooseLights(AppContext& context,
                                                               QStringList chosen) {
  // Shared with the picker, which shows previews on lights through it while the sheet is open.
  const auto previews = std::make_shared<MusicSyncPreviewSession>(
      context.devices, context.deviceStatus, context.loans);
  const auto picker = makeController<MusicSyncDevicePicker>(
      chosen, context.devices.devices(), context.deviceStatus, context.notices, previews);
  const QFuture<QVariant> answer = context.navigator.show(
      {.name = QStringLiteral("sync-lights"),
       .page = pageUrl("sync_ui/MusicSyncPickerSheet.qml"),
       .binding = [=](Container& container, const RouteArguments&) { container.put(picker); },
       .properties = controllerOf<MusicSyncDevicePicker>,
       .transition = Navigator::Transition::Sheet,
       .kind = Navigator::Kind::Sheet});
  const QVariant result = co_await answer;
  // Comes before the look at the result, so that a sheet closed without an answer ends its
  // previews too. The local pointer keeps the picker alive until here, whatever became of the
  // sheet's container.
  picker->endPreviews();
  if (!result.isValid()) co_return std::nullopt;
  co_return result.value<MusicSyncPickerResult>();
}

// None when the person closes the sheet without an answer.
QCoro::Task<std::optional<CaptureSource>> chooseSource(Navigator& navigator,
                                                       QList<CaptureSource> sources) {
  // Keeps the order of the sources, because the sheet answers with an index into this list and not
  // with a source.
  QList<SyncSource> shown;
  for (const CaptureSource& source : sources) {
    // Each target type other than Display is shown as not being a screen.
    const bool isScreen = source.targetType == CaptureTargetType::Display;
    shown << SyncSource{source.title, source.appName, isScreen};
  }
  const QFuture<QVariant> answer = navigator.show(
      {.name = QStringLiteral("sync-source"),
       .page = pageUrl("sync_ui/SyncSourceSheet.qml"),
       .properties =
           [=](Container&, const RouteArguments&) {
             return QVariantMap{{QStringLiteral("sources"), QVariant::fromValue(shown)}};
           },
       .transition = Navigator::Transition::Sheet,
       .kind = Navigator::Kind::Sheet});
  const QVariant index = co_await answer;
  // The first entry answers with 0, which is a valid QVariant; only a sheet without an answer
  // gives an invalid one.
  if (!index.isValid()) co_return std::nullopt;
  // With three sources, an answer of 1 gives the second. QList::value returns a default
  // CaptureSource for an index outside the list, where operator[] would be undefined.
  co_return sources.value(index.toInt());
}

QCoro::Task<std::optional<PaletteEdit>> editPalette(AppContext& context,
                                                    std::optional<SyncPalette> palette) {
  // The context holds its clock by pointer, which must be set before this sheet is opened.
  const auto editor =
      makeController<RhythmPaletteEditor>(palette, context.colors.mapper, *context.clock);
  const QFuture<QVariant> answer = context.navigator.show(
      {.name = QStringLiteral("sync-palette"),
       .page = pageUrl("sync_ui/RhythmPaletteSheet.qml"),
       .binding = [=](Container& container, const RouteArguments&) { container.put(editor); },
       .properties = controllerOf<RhythmPaletteEditor>,
       .transition = Navigator::Transition::Sheet,
       .kind = Navigator::Kind::Sheet});
  // The edit comes back as the sheet's answer, so the editor is not asked again after the wait.
  const QVariant result = co_await answer;
  if (!result.isValid()) co_return std::nullopt;
  co_return result.value<PaletteEdit>();
}

SyncPages syncPages(AppContext& context) {
  return {
      .chooseLights = [&context](QStringList ids) { return chooseLights(context, ids); },
      .lightsRestored = [&context](QStringList ids) { return context.loans.restored(ids); },
      .chooseSource =
          [&context](QList<CaptureSource> sources) {
            return chooseSource(context.navigator, sources);
          },
      .editPalette =
          [&context](std::optional<SyncPalette> palette) { return editPalette(context, palette); },
      .editLayout = [&context](QStringList deviceIds, SyncMode mode) -> QCoro::Task<void> {
        // The captured reference belongs to the function object and not to the coroutine's frame.
        // It is used before the first wait; using it afterwards would need that object to be still
        // there.
        const QFuture<QVariant> closed = openSpatialLayout(context, deviceIds, mode);
        // Waits only for the closing; the value that comes with it is not used.
        co_await closed;
      },
      .loadLayout = [&context]() -> QCoro::Task<SpatialLayoutRecord> {
        co_return spatialLayouts(context).loadDefaultDesktopRhythmLayout();
      }};
}

// All pages that show the sync share one session: two would send to the same lights.
void bindSync(AppContext& context, Container& container) {
  container.lazy<DesktopSyncSession>([&context] {
    const auto session = makeController<DesktopSyncSession>(
        DesktopSyncSession::Services{.clock = *context.clock,
                                     .devices = context.devices,
                                     .deviceStatus = context.deviceStatus,
                                     .loans = context.loans,
                                     .bluetooth = context.bluetoothGate,
                                     .capture = context.capture,
                                     .renderer = context.colors.screen,
                                     .rhythmEngine = context.rhythmEngine,
                                     .preferences = context.preferences,
                                     .notices = context.notices,
                                     .pages = syncPages(context)});
    // With reconnects as the receiver, the connection ends when either side is destroyed. The
    // lambda takes the bare pointer: a shared one, stored in the session's own connection, would
    // keep the session alive for good.
    QObject::connect(session.get(), &DesktopSyncSession::isRunningChanged, &context.reconnects,
                     [&context, session = session.get()] {
                       // Follows changes only. The state that the session has when it is made is
                       // not passed on.
                       context.reconnects.setNeeded(session->isRunning());
                     });
    return session;
  });
  container.lazy<SyncView>([&context, &container] {
    // The session must be known to the container by the time a view is made, which is why both are
    // registered together.
    return makeController<SyncView>(container.find<DesktopSyncSession>(), context.devices,
                                    context.deviceStatus, context.notices);
  });
}

}  // namespace

void defineSyncRoutes(AppContext& context) {
  Navigator& navigator = context.navigator;
  // Both names lead to the same page with the same binding.
  for (const char* name : {"/tab/sync", "/music-sync"}) {
    navigator.define(
        {.name = QString::fromLatin1(name),
         .page = pageUrl("sync_ui/SyncPage.qml"),
         .binding = [&context](Container& container,
                               const RouteArguments&) { bindSync(context, container); },
         .properties = controllerOf<SyncView>});
  }
  navigator.define({.name = QStringLiteral("/desktop-sync-debug"),
                    .page = pageUrl("sync_ui/CaptureDiagnosticsPage.qml"),
                    .binding =
                        [&context](Container& container, const RouteArguments&) {
                          // Needs nothing but the capture client: no session, loans or devices
                          // take part in this page. The factory keeps the context and not the
                          // container.
                          container.lazy<CaptureDiagnostics>([&context] {
                            return makeController<CaptureDiagnostics>(context.capture);
                          });
                        },
                    .properties = controllerOf<CaptureDiagnostics>});
}
