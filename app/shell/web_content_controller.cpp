#include "web_content_controller.h"

#include <QDesktopServices>
#include <QQmlComponent>
#include <QQmlEngine>

#ifdef Q_OS_UNIX
#include <unistd.h>
#endif

#include "html_text.h"
#include "log.h"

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
  QQmlComponent module(&engine_);
  module.setData("import QtQuick\nimport QtWebView\nItem {}", QUrl());
  if (module.isError()) {
    appLog(QStringLiteral("[WebContentPage] No web view: ") + module.errorString());
    storeRuntimeMissing(true);
    storeErrorKey(QStringLiteral("desktop_webview_missing_runtime"));
  } else {
    storeRuntimeMissing(false);
    storeErrorKey({});
  }
  storeInitialising(false);
}

void WebContentController::retry() {
  storeInitialising(true);
  engine_.clearComponentCache();
  prepare();
}

void WebContentController::openRuntimeDownload() { QDesktopServices::openUrl(runtimeDownload_); }
