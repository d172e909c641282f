#include "routes.h"

#include "route_parts.h"

QUrl pageUrl(const char* file) {
  return QUrl(QStringLiteral("qrc:/qt/qml/Vantrel/") + QString::fromLatin1(file));
}

Navigator::Route plainRoute(const char* name, const char* title, Navigator::Transition transition) {
  using enum Navigator::Transition;
  return {
      .name = QString::fromLatin1(name),
      .page = pageUrl("shell/PlainPage.qml"),
      .properties =
          [title](Container&, const RouteArguments&) {
            return QVariantMap{{QStringLiteral("title"), translate(QString::fromLatin1(title))}};
          },
      .transition = transition,
      .kind = transition == Sheet ? Navigator::Kind::Sheet : Navigator::Kind::Page};
}

void defineRoutes(AppContext& context, QQmlEngine& engine) {
  defineHomeRoutes(context);
  definePickerRoutes(context);
  defineSceneRoutes(context);
  defineSyncRoutes(context);
  defineRoomRoutes(context);
  defineFirmwareRoutes(context);
  defineProgramRoutes(context);
  defineSettingsRoutes(context, engine);
  context.navigator.defineFallback({.name = {}, .page = pageUrl("shell/PlainPage.qml")});
}
