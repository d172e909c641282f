#include "route_parts.h"
#include "routes.h"
#include "sync_view.h"

namespace {

// Shows options in a sheet. None when the person closes it without an answer.
QCoro::Task<std::optional<QStringList>> choose(Navigator& navigator, QString title,
                                               QString emptyText, QList<SyncOption> options,
                                               int most) {
  QVariantList chosen;
  for (const SyncOption& option : options) {
    if (option.chosen) chosen << option.id;
  }
  const QFuture<QVariant> answer = navigator.show(
      {.name = QStringLiteral("sync-options"),
       .page = pageUrl("sync_ui/SyncOptionsSheet.qml"),
       .properties =
           [=](Container&, const RouteArguments&) {
             return QVariantMap{{QStringLiteral("title"), title},
                                {QStringLiteral("emptyText"), emptyText},
                                {QStringLiteral("options"), QVariant::fromValue(options)},
                                {QStringLiteral("chosen"), chosen},
                                {QStringLiteral("most"), most}};
           },
       .transition = Navigator::Transition::Sheet,
       .kind = Navigator::Kind::Sheet});
  const QVariant result = co_await answer;
  if (!result.isValid()) co_return std::nullopt;
  co_return result.toStringList();
}

SyncPages syncPages(AppContext& context) {
  const auto chooseLights =
      [&context](QStringList ids) -> QCoro::Task<std::optional<SyncLightChoice>> {
    const QList<SyncOption> lights = lightOptions(context.devices, context.deviceStatus, ids);
    const QString title = translate(QStringLiteral("home_Light"));
    const QString empty = translate(QStringLiteral("noLightFollowsMusic"));
    constexpr int most = 3;
    const auto chosen = co_await choose(context.navigator, title, empty, lights, most);
    if (!chosen) co_return std::nullopt;
    co_return SyncLightChoice{.deviceIds = *chosen};
  };
  const auto chooseSource =
      [&context](QList<CaptureSource> sources) -> QCoro::Task<std::optional<CaptureSource>> {
    QList<SyncOption> options;
    for (qsizetype i = 0; i < sources.size(); ++i) {
      options << SyncOption{QString::number(i), sources[i].title, sources[i].appName};
    }
    const QString title = translate(QStringLiteral("desktop_screen_select_target"));
    const QString empty = translate(QStringLiteral("desktop_screen_no_target"));
    const auto chosen = co_await choose(context.navigator, title, empty, options, 1);
    if (!chosen || chosen->isEmpty()) co_return std::nullopt;
    co_return sources.value(chosen->first().toInt());
  };
  return {.chooseLights = chooseLights,
          .chooseSource = chooseSource,
          .editLayout = [&context](QStringList deviceIds, SyncMode mode) -> QCoro::Task<void> {
            const QFuture<QVariant> closed = openSpatialLayout(context, deviceIds, mode);
            co_await closed;
          },
          .loadLayout = [&context]() -> QCoro::Task<SpatialLayoutRecord> {
            co_return spatialLayouts(context).loadDefaultDesktopRhythmLayout();
          }};
}

// All pages that show the sync share one session: two would send to the same lights.
void bindSync(AppContext& context, Container& container) {
  container.lazy<DesktopSyncSession>([&context] {
    return makeController<DesktopSyncSession>(
        DesktopSyncSession::Services{.clock = *context.clock,
                                     .devices = context.devices,
                                     .deviceStatus = context.deviceStatus,
                                     .bluetooth = context.bluetoothGate,
                                     .capture = context.capture,
                                     .renderer = context.colors.screen,
                                     .rhythmEngine = context.rhythmEngine,
                                     .preferences = context.preferences,
                                     .notices = context.notices,
                                     .pages = syncPages(context)});
  });
  container.lazy<SyncView>([&context, &container] {
    return makeController<SyncView>(container.find<DesktopSyncSession>(), context.devices,
                                    context.deviceStatus);
  });
}

}  // namespace

void defineSyncRoutes(AppContext& context) {
  Navigator& navigator = context.navigator;
  for (const char* name : {"/tab/sync", "/music-sync"}) {
    navigator.define(
        {.name = QString::fromLatin1(name),
         .page = pageUrl("sync_ui/SyncPage.qml"),
         .binding = [&context](Container& container,
                               const RouteArguments&) { bindSync(context, container); },
         .properties = controllerOf<SyncView>});
  }
  navigator.define(plainRoute("/desktop-sync-debug", "rhythmPageTitle"));
}
