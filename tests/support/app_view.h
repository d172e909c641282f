/*
 * Brings up the application's window for tests and benchmarks alike, loading the QML last so that
 * it finds the context, the routes and the first page in place.
 */
#pragma once

#include <QQmlEngine>
#include <QQuickView>

#include "app_context.h"
#include "routes.h"
#include "turns.h"

// Shows the home page in the application's window.
inline void showApp(AppContext& context, QQuickView& view) {
  context.attachTo(*view.engine());
  // The context may outlive the view; an action that comes after the view has gone is dropped.
  context.container.setAfterFrame([view = QPointer(&view)](std::function<void()> action) {
    if (view) afterFrame(view, view, std::move(action));
  });
  view.engine()->addImportPath(QStringLiteral("qrc:/qt/qml"));
  defineRoutes(context, *view.engine());
  context.navigator.reset(QStringLiteral("/"));
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.resize(420, 780);
  view.setSource(QUrl(QStringLiteral("qrc:/qt/qml/Vantrel/shell/AppWindow.qml")));
  view.show();
}
