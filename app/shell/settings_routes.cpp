/*
 * Defines the pages around the settings: the tab itself, feedback, the widget guide, the card
 * editor, contact and web content. They share one pattern: the binding registers a lazy factory in
 * the page's container, and controllerOf gives the page the controller from it. Feedback differs,
 * since its factory may return the controller of an earlier visit. The factories refer to the
 * context, and the one for web content to the engine as well, so both have to outlive the routes.
 */
#include <QQmlEngine>

#include "contact_us_controller.h"
#include "feedback_controller.h"
#include "home_card_editor_controller.h"
#include "route_parts.h"
#include "routes.h"
#include "settings_controller.h"
#include "web_content_controller.h"
#include "widget_guide_controller.h"

namespace {

// Who comes back while a message is still under way finds the page as it was.
void defineFeedback(AppContext& context) {
  // Made once, when the route is defined, and kept alive by the lambdas that hold it. Each new
  // controller gets this same request, so what is in it outlasts a single visit to the page.
  const auto unsent = std::make_shared<FeedbackRequest>();
  // A weak pointer, so that remembering the last controller doesn't keep it alive. It sits in a
  // shared one because the lambdas are copied: all copies have to see the controller that the
  // latest visit has stored.
  const auto last = std::make_shared<std::weak_ptr<FeedbackController>>();
  context.navigator.define(
      {.name = QStringLiteral("/feedback"),
       .page = pageUrl("shell/FeedbackPage.qml"),
       .binding =
           [&context, unsent, last](Container& container, const RouteArguments&) {
             container.lazy<FeedbackController>([&context, unsent, last] {
               // lock() also holds the controller while it is being asked. If it has gone, or has
               // nothing under way, a fresh one takes its place. Whatever sends the message must
               // keep the controller alive meanwhile, as nothing here does.
               const auto busy = last->lock();
               if (busy && busy->submitting()) return busy;
               const auto fresh = makeController<FeedbackController>(
                   FeedbackController::Services{.feedback = context.feedback,
                                                .notices = context.notices,
                                                .log = context.log,
                                                .storage = context.storage,
                                                .pickImages = context.pickImages,
                                                .unsent = unsent});
               *last = fresh;
               // Both returns have to be of the same type, a shared pointer to the controller, or
               // the lambda's return type can't be deduced.
               return fresh;
             });
           },
       .properties = controllerOf<FeedbackController>});
}

}  // namespace

// The engine is wanted by the web page alone; the other controllers make do with the context's
// services.
void defineSettingsRoutes(AppContext& context, QQmlEngine& engine) {
  defineFeedback(context);
  Navigator& navigator = context.navigator;
  navigator.define({.name = QStringLiteral("/tab/settings"),
                    .page = pageUrl("shell/SettingsPage.qml"),
                    .binding =
                        [&context](Container& container, const RouteArguments&) {
                          container.lazy<SettingsController>([&context] {
                            return makeController<SettingsController>(
                                context.devices, context.navigator, context.notices);
                          });
                        },
                    .properties = controllerOf<SettingsController>});
  navigator.define({.name = QStringLiteral("/widget-guide"),
                    .page = pageUrl("shell/WidgetGuidePage.qml"),
                    .binding =
                        [&context](Container& container, const RouteArguments&) {
                          container.lazy<WidgetGuideController>([&context] {
                            return makeController<WidgetGuideController>(*context.clock,
                                                                         context.notices);
                          });
                        },
                    .properties = controllerOf<WidgetGuideController>});
  navigator.define({.name = QStringLiteral("/ohos-widget-editor"),
                    .page = pageUrl("shell/HomeCardEditorPage.qml"),
                    .binding =
                        [&context](Container& container, const RouteArguments&) {
                          container.lazy<HomeCardEditorController>([&context] {
                            return makeController<HomeCardEditorController>(
                                context.homeCards, context.devices, context.scenes,
                                context.notices);
                          });
                        },
                    .properties = controllerOf<HomeCardEditorController>});

  navigator.define({.name = QStringLiteral("/contact-us"),
                    .page = pageUrl("shell/ContactUsPage.qml"),
                    .binding =
                        [&context](Container& container, const RouteArguments&) {
                          container.lazy<ContactUsController>([&context] {
                            // The address is read when the factory runs, not when the route is
                            // defined, so settings filled in between still count.
                            return makeController<ContactUsController>(
                                context.settings.supportAddress, context.notices);
                          });
                        },
                    .properties = controllerOf<ContactUsController>});

  navigator.define({.name = QStringLiteral("/web-view"),
                    .page = pageUrl("shell/WebContentPage.qml"),
                    .binding =
                        [&context, &engine](Container& container, const RouteArguments& arguments) {
                          // A copy, because the factory may run after the binding has returned,
                          // when the arguments it was given by reference may be gone.
                          const QVariantMap parameters = arguments.parameters;
                          container.lazy<WebContentController>([&context, &engine, parameters] {
                            // Title and content are optional here: a key that is missing becomes
                            // an empty string.
                            return makeController<WebContentController>(
                                engine, QUrl(context.settings.webViewDownload),
                                parameters.value(QStringLiteral("title")).toString(),
                                parameters.value(QStringLiteral("htmlContent")).toString());
                          });
                        },
                    .properties = controllerOf<WebContentController>});
}
