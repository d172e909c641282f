#include "notices.h"

#include <QMetaMethod>

#include "log.h"

void Notices::toast(const QString& message, bool isPale) {
  if (!isSignalConnected(QMetaMethod::fromSignal(&Notices::toastRequested))) {
    appLog(QStringLiteral("[AppToast] No active messenger: ") + message);
    return;
  }
  emit toastRequested(message, isPale);
}

void Notices::notify(const QString& title, const QString& message, bool atBottom) {
  emit noticeRequested(title, message, atBottom);
}

#include "moc_notices.cpp"
