#include <QQmlEngine>

#include "contact_us_controller.h"
#include "route_parts.h"
#include "routes.h"
#include "web_content_controller.h"

void defineSettingsRoutes(AppContext& context, QQmlEngine& engine) {
  Navigator& navigator = context.navigator;
  navigator.define(plainRoute("/tab/settings", "setting"));
  navigator.define(plainRoute("/feedback", "feedback"));
  navigator.define(plainRoute("/widget-guide", "settings"));
  navigator.define(plainRoute("/ohos-widget-editor", "settings"));

  navigator.define({.name = QStringLiteral("/contact-us"),
                    .page = pageUrl("shell/ContactUsPage.qml"),
                    .binding =
                        [&context](Container& container, const RouteArguments&) {
                          container.lazy<ContactUsController>([&context] {
                            return makeController<ContactUsController>(
                                context.settings.supportAddress, context.notices);
                          });
                        },
                    .properties = controllerOf<ContactUsController>});

  navigator.define({.name = QStringLiteral("/web-view"),
                    .page = pageUrl("shell/WebContentPage.qml"),
                    .binding =
                        [&context, &engine](Container& container, const RouteArguments& arguments) {
                          const QVariantMap parameters = arguments.parameters;
                          container.lazy<WebContentController>([&context, &engine, parameters] {
                            return makeController<WebContentController>(
                                engine, QUrl(context.settings.webViewDownload),
                                parameters.value(QStringLiteral("title")).toString(),
                                parameters.value(QStringLiteral("htmlContent")).toString());
                          });
                        },
                    .properties = controllerOf<WebContentController>});
}
