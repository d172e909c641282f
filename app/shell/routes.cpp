/*
 * Registers the named pages subject by subject, then the plain page as the fallback route.
 */
#include "routes.h"

#include "route_parts.h"

QUrl pageUrl(const char* file) {
  // Read as Latin-1, so the file names given here have to keep to it.
  return QUrl(QStringLiteral("qrc:/qt/qml/Vantrel/") + QString::fromLatin1(file));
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
