#pragma once

#include <QUrl>

#include <QtQml/qqml.h>

#include "container.h"
#include "observable.h"

class QQmlEngine;

// Shows a text with pictures and links in the system's web view. Where there is none, it says so
// and offers the bare text.
class WebContentController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  OBSERVABLE(WebContentController, bool, initialising, storeInitialising, true)
  OBSERVABLE(WebContentController, bool, runtimeMissing, storeRuntimeMissing, false)
  // The key of the text that tells why there is no web view; empty while there is one.
  OBSERVABLE(WebContentController, QString, errorKey, storeErrorKey)
  Q_PROPERTY(QString title READ title CONSTANT)
  Q_PROPERTY(QUrl url READ url CONSTANT)
  Q_PROPERTY(QString plainText READ plainText CONSTANT)

 public:
  WebContentController(QQmlEngine& engine, QUrl runtimeDownload, QString title,
                       QString htmlContent);

  const QString& title() const { return title_; }
  QUrl url() const;
  QString plainText() const;

  Q_INVOKABLE void retry();
  // There is a web view, but it does not work.
  Q_INVOKABLE void giveUp();
  Q_INVOKABLE void openRuntimeDownload();

 protected:
  void onReady() override { prepare(); }

 private:
  void prepare();
  bool loadWebView();

  QQmlEngine& engine_;
  const QUrl runtimeDownload_;
  const QString title_;
  const QString htmlContent_;
};
