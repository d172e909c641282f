/*
 * Listens to Navigator::changed and calls what is registered for the two routes that a push or pop
 * concerns: onShow for the page now seen, then onHide for the other. A route without a
 * registration is passed over.
 */
#include "route_visibility_observer.h"

#include "log.h"

RouteVisibilityObserver::RouteVisibilityObserver(Navigator& navigator) {
  connect(&navigator, &Navigator::changed, this, &RouteVisibilityObserver::onChange);
  appLog(QStringLiteral("[RouteVisibilityObserver] init RouteVisibilityObserver"));
}

void RouteVisibilityObserver::registerRoute(const QString& route,
                                            PageVisibilityCallbacks callbacks) {
  callbacks_.insert(route, std::move(callbacks));
  appLog(QStringLiteral("[RouteVisibilityObserver] 注册路由: ") + route);
}

void RouteVisibilityObserver::unregisterRoute(const QString& route) {
  callbacks_.remove(route);
  appLog(QStringLiteral("[RouteVisibilityObserver] 注销路由: ") + route);
}

void RouteVisibilityObserver::onChange(const Navigator::Change& change) {
  // Anything but Pushed is treated as a pop. Pushing B over A shows B and hides A; popping B shows
  // A and hides B.
  const bool pushed = change.what == Navigator::Change::What::Pushed;
  // First the page that is seen now.
  notify(pushed ? change.route : change.below, true);
  notify(pushed ? change.below : change.route, false);
  appLog(QStringLiteral("[RouteVisibilityObserver] %1 %2")
             .arg(pushed ? QStringLiteral("didPush") : QStringLiteral("didPop"), change.route));
}

void RouteVisibilityObserver::notify(const QString& route, bool shown) const {
  const auto found = callbacks_.constFind(route);
  // An empty route is skipped, so a change that names no page below still reaches the other one.
  if (route.isEmpty() || found == callbacks_.constEnd()) return;
  const PageVisibilityCallbacks callbacks = *found;  // It may unregister itself.
  (shown ? callbacks.onShow : callbacks.onHide)();
  appLog(QStringLiteral("[RouteVisibilityObserver] %1页面: %2 PageVisibilityCallbacks")
             .arg(shown ? QStringLiteral("显示") : QStringLiteral("隐藏"), route));
}
