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

void Notices::notify(const QString& title, const QString& message, bool atBottom,
                     int milliseconds) {
  emit noticeRequested(title, message, atBottom, milliseconds);
}

void Notices::warn(const QString& title, const QString& message) {
  emit noticeRequested(title, message, false, 3000, true);
}

#include "moc_notices.cpp"
