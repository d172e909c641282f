/*
 * Keeps screen and computer awake from constructor to destructor, by a state of the thread on
 * Windows and by a call on the session bus elsewhere.
 */
#include "wake_lock.h"

#ifdef Q_OS_WIN

#include <windows.h>

WakeLock::WakeLock(const QString&) {
  SetThreadExecutionState(ES_CONTINUOUS | ES_SYSTEM_REQUIRED | ES_DISPLAY_REQUIRED);
}

// The state belongs to the calling thread, so the lock must end on the thread that made it.
WakeLock::~WakeLock() { SetThreadExecutionState(ES_CONTINUOUS); }

#else

#include <QCoreApplication>
#include <QDBusConnection>
#include <QDBusMessage>

namespace {
const QString kConnection = QStringLiteral("wake-lock");
}

// The wish lasts as long as the connection over which it was told.
WakeLock::WakeLock(const QString& reason) {
  QDBusMessage wish = QDBusMessage::createMethodCall(
      QStringLiteral("org.freedesktop.ScreenSaver"), QStringLiteral("/org/freedesktop/ScreenSaver"),
      QStringLiteral("org.freedesktop.ScreenSaver"), QStringLiteral("Inhibit"));
  wish << QCoreApplication::applicationName() << reason;
  // A connection of its own can be closed to end the wish without cutting the session bus that
  // other code shares. No reply is awaited.
  QDBusConnection::connectToBus(QDBusConnection::SessionBus, kConnection).send(wish);
}

WakeLock::~WakeLock() { QDBusConnection::disconnectFromBus(kConnection); }

#endif
