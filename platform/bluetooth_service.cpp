#include "bluetooth_service.h"

#ifdef Q_OS_LINUX
#include <QDBusConnection>
#include <QDBusServiceWatcher>

BluetoothService::BluetoothService(QObject* parent) : QObject(parent) {
  auto* watcher = new QDBusServiceWatcher(QStringLiteral("org.bluez"), QDBusConnection::systemBus(),
                                          QDBusServiceWatcher::WatchForOwnerChange, this);
  connect(watcher, &QDBusServiceWatcher::serviceUnregistered, this, &BluetoothService::ended);
  connect(watcher, &QDBusServiceWatcher::serviceRegistered, this, &BluetoothService::returned);
}
#else
BluetoothService::BluetoothService(QObject* parent) : QObject(parent) {}
#endif

#include "moc_bluetooth_service.cpp"
