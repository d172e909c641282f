#include "web_content_controller.h"

#include <QDesktopServices>
#include <QDir>
#include <QGuiApplication>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickWindow>
#include <QSettings>

#if QT_CONFIG(opengl)
#include <private/qopenglcontext_p.h>
#endif
#ifdef Q_OS_UNIX
#include <unistd.h>
#endif

#include "html_text.h"
#include "log.h"

namespace {

// What shows pages is a plug-in of Qt, named after its browser. Without one the web view's module
// loads all the same, and shows an empty page.
QStringList browsers() {
  QStringList found;
  for (const QString& folder : QCoreApplication::libraryPaths()) {
    found << QDir(folder + QStringLiteral("/webview")).entryList(QDir::Files);
  }
  return found;
}

// Qt's own browser comes with Qt. Only Microsoft's has to be on the computer.
bool lacksRuntime(const QStringList& browsers) {
#ifdef Q_OS_WIN
  if (browsers.isEmpty() || !browsers.filter(QStringLiteral("webengine")).isEmpty()) return false;
  const QString key =
      QStringLiteral("\\Microsoft\\EdgeUpdate\\Clients\\{F3017226-FE2A-4295-8BDF-00C3A9A7E4C5}");
  for (const char* place :
       {"HKEY_LOCAL_MACHINE\\SOFTWARE\\WOW6432Node", "HKEY_CURRENT_USER\\Software"}) {
    const QSettings runtime(QLatin1String(place) + key, QSettings::NativeFormat);
    if (!runtime.value("pv").toString().trimmed().isEmpty()) return false;
  }
  return true;
#else
  Q_UNUSED(browsers)
  return false;
#endif
}

// The web view hands its pictures to the window through a context that both share. Qt can also make
// one before the program has a window, but then people wait for it at each start.
void shareGraphics() {
#if QT_CONFIG(opengl)
  if (QOpenGLContext::globalShareContext()) return;
  auto* const shared = new QOpenGLContext(qGuiApp);
  for (QWindow* const window : QGuiApplication::topLevelWindows()) {
    auto* const view = qobject_cast<QQuickWindow*>(window);
    if (!view) continue;
    void* const context =
        view->rendererInterface()->getResource(view, QSGRendererInterface::OpenGLContextResource);
    shared->setShareContext(static_cast<QOpenGLContext*>(context));
  }
  shared->create();
  qt_gl_set_global_share_context(shared);
  QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
#endif
}

}  // namespace

WebContentController::WebContentController(QQmlEngine& engine, QUrl runtimeDownload, QString title,
                                           QString htmlContent)
    : engine_(engine),
      runtimeDownload_(std::move(runtimeDownload)),
      title_(std::move(title)),
      htmlContent_(std::move(htmlContent)) {}

QUrl WebContentController::url() const {
  return QUrl::fromEncoded("data:text/html;charset=utf-8," +
                           wrapHtmlDocument(htmlContent_).toUtf8().toPercentEncoding());
}

QString WebContentController::plainText() const { return htmlToPlainText(htmlContent_); }

// The web view is large: it is loaded with the first page that needs it, never at the start.
void WebContentController::prepare() {
#ifdef Q_OS_UNIX
  // Its sandbox refuses to run as root, and only there may it be off.
  if (geteuid() == 0) qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
  // Or on Linux it tells screen readers nothing. Without one it still spares itself the work.
  qputenv("QTWEBENGINE_ENABLE_LINUX_ACCESSIBILITY", "1");
#endif
  const QStringList found = browsers();
  storeRuntimeMissing(lacksRuntime(found));
  if (runtimeMissing()) {
    storeErrorKey(QStringLiteral("desktop_webview_missing_runtime"));
  } else if (found.isEmpty() || !loadWebView()) {
    giveUp();
  } else {
    storeErrorKey({});
  }
  storeInitialising(false);
}

bool WebContentController::loadWebView() {
  shareGraphics();
  QQmlComponent module(&engine_);
  module.setData("import QtQuick\nimport QtWebView\nItem {}", QUrl());
  if (module.isError()) appLog(QStringLiteral("[WebContentPage] ") + module.errorString());
  return !module.isError();
}

void WebContentController::giveUp() {
  appLog(QStringLiteral("[WebContentPage] The web view cannot be shown"));
  storeErrorKey(QStringLiteral("desktop_webview_init_failed"));
}

void WebContentController::retry() {
  storeInitialising(true);
  engine_.clearComponentCache();
  prepare();
}

void WebContentController::openRuntimeDownload() { QDesktopServices::openUrl(runtimeDownload_); }

#include "moc_web_content_controller.cpp"
