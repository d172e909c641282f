#include "app_engine.h"

#include <QGuiApplication>
#include <QQmlEngine>
#include <QScreen>
#include <QStyleHints>
#include <algorithm>

extern void qml_register_types_QtQuick();  // Of Qt Quick, as its own module calls it.

AppEngine::AppEngine(const QString& assets, QSize size, const Settings& settings,
                     const MakeBlePlugin& makeBlePlugin, QWindow* parent)
    : context_(Storage(), makeBlePlugin, settings),
      view_(std::make_unique<QQuickView>(parent)),
      startUp_(context_, *view_) {
  Q_UNUSED(assets)
  // Otherwise the first page brings the types. A screen reader that asks about the window before
  // that finds no name in it until the program is started again.
  qml_register_types_QtQuick();
  context_.log.installHook();
  context_.attachTo(*view_->engine());
  QGuiApplication::styleHints()->setMousePressAndHoldInterval(500);  // Then a tile can be carried.
  context_.lifecycle.follow(*view_);
  context_.plugins.setViewWindow(
      [view = view_.get()] { return reinterpret_cast<void*>(view->winId()); });
  view_->engine()->addImportPath(QStringLiteral("qrc:/qt/qml"));
  view_->setResizeMode(QQuickView::SizeRootObjectToView);
  view_->setTitle(QStringLiteral("vantrel"));
  view_->setColor(QColor(0x18, 0x1B, 0x1F));
  if (!parent) {
    // A small screen shows all of the window, too.
    size.setHeight(std::min(size.height(), view_->screen()->availableSize().height() - 48));
    view_->setMinimumSize(size);
    view_->setMaximumSize(size);
  }
  view_->resize(size);
  startUp_.begin();
}

AppEngine::~AppEngine() {
  view_.reset();  // Nobody has to watch the rest.
  context_.close();
}
