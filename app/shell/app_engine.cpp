#include "app_engine.h"

#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickItem>
#include <QScreen>
#include <QStyleHints>
#include <QThread>
#include <algorithm>

#include "log.h"
#include "route_parts.h"

extern void qml_register_types_QtQml_WorkerScript();  // Of Qt, as its own module calls it.

namespace {

// Named once, so that its library is here. Otherwise Qt Quick brings it as a plug-in, for which the
// thread of `rehearsal_` waits until this one is free.
[[maybe_unused]] void (*volatile workerScript)() = &qml_register_types_QtQml_WorkerScript;

// A start without its files would greet a known user as a new one, or fail.
Storage storageOnceFree() {
  const Storage storage;
  for (int tries = 20; tries > 0 && storage.isHeldByAnother(); --tries) {
    appLog(QStringLiteral("[Main] Another program holds our files"));
    QThread::msleep(200);
  }
  return storage;
}

std::unique_ptr<QQmlEngine> makeEngine(AppContext& context) {
  auto engine = std::make_unique<QQmlEngine>();
  engine->addImportPath(QStringLiteral("qrc:/qt/qml"));
  context.attachTo(*engine);
  return engine;
}

}  // namespace

AppEngine::AppEngine(QSize size, const Settings& settings, const MakeBlePlugin& makeBlePlugin,
                     QWindow* parent)
    : context_(storageOnceFree(), makeBlePlugin, settings),
      engine_(makeEngine(context_)),
      rehearsal_(engine_.get(), pageUrl("shell/Rehearsal.qml"), QQmlComponent::Asynchronous),
      view_(std::make_unique<QQuickView>(engine_.get(), parent)),
      startUp_(context_, *view_) {
  context_.log.installHook();
  QObject::connect(engine_.get(), &QQmlEngine::quit, [] { QCoreApplication::exit(); });
  QGuiApplication::styleHints()->setMousePressAndHoldInterval(500);  // Then a tile can be carried.
  context_.lifecycle.follow(*view_);
  context_.plugins.setViewWindow(
      [view = view_.get()] { return reinterpret_cast<void*>(view->winId()); });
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

bool AppEngine::mayClose() {
  bool answer = true;
  if (QQuickItem* const pages = view_->rootObject()) {
    QMetaObject::invokeMethod(pages, "mayClose", Q_RETURN_ARG(bool, answer));
  }
  return answer;
}

QString AppEngine::questionOnClosing() const {
  return view_->rootObject()->property("question").toString();
}
