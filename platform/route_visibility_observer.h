#pragma once

#include <QHash>

#include "navigator.h"

struct PageVisibilityCallbacks {
  std::function<void()> onShow;
  std::function<void()> onHide;
};

// Tells a page's controller when another page covers it and when it is seen again.
class RouteVisibilityObserver : public QObject {
 public:
  explicit RouteVisibilityObserver(Navigator& navigator);

  // One registration a route: a later one takes its place.
  void registerRoute(const QString& route, PageVisibilityCallbacks callbacks);
  void unregisterRoute(const QString& route);

 private:
  void onChange(const Navigator::Change& change);
  void notify(const QString& route, bool shown) const;

  QHash<QString, PageVisibilityCallbacks> callbacks_;
};
