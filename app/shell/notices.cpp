/*
 * Passes messages on as signals; a toast that nobody is connected to receive goes to the log
 * instead.
 */
#include "notices.h"

#include <QMetaMethod>

#include "log.h"

void Notices::toast(const QString& message) {
  if (!isSignalConnected(QMetaMethod::fromSignal(&Notices::toastRequested))) {
    appLog(QStringLiteral("[AppToast] No active messenger: ") + message);
    return;
  }
  emit toastRequested(message);
}

void Notices::notify(const QString& title, const QString& message, bool atBottom) {
  emit noticeRequested(title, message, atBottom);
}
