#include "notices.h"

#include <QMetaMethod>

#include "log.h"

namespace {

// The text of an error may come from a server, and be a whole page.
constexpr int kLongest = 500;

}  // namespace

void Notices::toast(const QString& message, bool isPale) {
  if (!isSignalConnected(QMetaMethod::fromSignal(&Notices::toastRequested))) {
    appLog(QStringLiteral("[AppToast] No active messenger: ") + message);
    return;
  }
  emit toastRequested(message.left(kLongest), isPale);
}

void Notices::notify(const QString& title, const QString& message, bool atBottom,
                     int milliseconds) {
  emit noticeRequested(title, message.left(kLongest), atBottom, milliseconds);
}

void Notices::warn(const QString& title, const QString& message) {
  emit noticeRequested(title, message, false, 3000, true);
}

#include "moc_notices.cpp"
