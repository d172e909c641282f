/*
 * Installs the item as an event filter on the window whose scene it enters.
 */
#include "window_filter.h"

#include <QQuickWindow>

void WindowFilter::itemChange(ItemChange change, const ItemChangeData& news) {
  // The window is null when the item leaves its scene.
  if (change == ItemSceneChange && news.window) news.window->installEventFilter(this);
  QQuickItem::itemChange(change, news);
}

#include "moc_window_filter.cpp"
