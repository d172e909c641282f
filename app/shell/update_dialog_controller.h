#pragma once

#include <QtQml/qqml.h>

#include "app_update_check.h"
#include "container.h"
#include "notices.h"
#include "observable.h"

// What is new in a newer program, and the way to it.
class UpdateDialogController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QString version READ version CONSTANT)
  Q_PROPERTY(QString notes READ notes CONSTANT)
  OBSERVABLE(UpdateDialogController, bool, busy, storeBusy, false)

 public:
  UpdateDialogController(AppUpdatePackage package, Notices& notices)
      : package_(std::move(package)), notices_(notices) {}

  QString version() const { return QStringLiteral("v") + package_.version; }
  QString notes() const;

  // Opens the download in the browser. The dialog is done once that has worked.
  Q_INVOKABLE void startDownload();

 signals:
  void done();

 private:
  const AppUpdatePackage package_;
  Notices& notices_;
};
