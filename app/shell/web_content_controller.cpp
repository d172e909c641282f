#include "web_content_controller.h"

#include <QDesktopServices>
#include <QDir>
#include <QGuiApplication>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickWindow>
#include <algorithm>

#if QT_CONFIG(opengl)
#include <private/qopenglcontext_p.h>
#endif
#ifdef Q_OS_UNIX
#include <unistd.h>
#endif

#include "html_text.h"
#include "log.h"

namespace {

// Without one the module loads all the same, and shows an empty page.
bool hasBrowser() {
  const QStringList folders = QCoreApplication::libraryPaths();
  return std::any_of(folders.begin(), folders.end(), [](const QString& folder) {
    return !QDir(folder + QStringLiteral("/webview")).isEmpty();
  });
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
#endif
  shareGraphics();
  QQmlComponent module(&engine_);
  module.setData("import QtQuick\nimport QtWebView\nItem {}", QUrl());
  if (module.isError()) appLog(QStringLiteral("[WebContentPage] ") + module.errorString());
  storeRuntimeMissing(module.isError() || !hasBrowser());
  storeErrorKey(runtimeMissing() ? QStringLiteral("desktop_webview_missing_runtime") : QString());
  storeInitialising(false);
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
