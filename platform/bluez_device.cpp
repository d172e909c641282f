#include "bluez_device.h"

#ifdef Q_OS_LINUX
#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusPendingCallWatcher>

#include "tasks.h"

namespace {

// Read by hand: Qt's Bluetooth has told the bus about the types of this answer, and after a second
// time it no longer hears of new devices.
BluezDevice deviceIn(const QDBusArgument& objects, const QString& name) {
  BluezDevice device;
  objects.beginMap();
  while (!objects.atEnd()) {
    QDBusObjectPath path;
    objects.beginMapEntry();
    objects >> path;
    objects.beginMap();
    while (!objects.atEnd()) {
      QString interface;
      QVariantMap values;
      objects.beginMapEntry();
      objects >> interface >> values;
      objects.endMapEntry();
      if (!path.path().contains(name)) continue;
      device.mtu = std::max(device.mtu, values[QStringLiteral("MTU")].toInt());
      device.services << values[QStringLiteral("UUIDs")].toStringList();
    }
    objects.endMap();
    objects.endMapEntry();
  }
  objects.endMap();
  return device;
}

}  // namespace

QCoro::Task<BluezDevice> askBluezAbout(QBluetoothAddress device, int limitMs) {
  const QDBusMessage question = QDBusMessage::createMethodCall(
      QStringLiteral("org.bluez"), QStringLiteral("/"),
      QStringLiteral("org.freedesktop.DBus.ObjectManager"), QStringLiteral("GetManagedObjects"));
  QDBusPendingCallWatcher answer(QDBusConnection::systemBus().asyncCall(question, limitMs));
  Deferred<void> arrived;
  QObject::connect(&answer, &QDBusPendingCallWatcher::finished, &answer,
                   [arrived]() mutable { arrived.complete(); });
  if (!answer.isFinished()) co_await arrived.future();
  if (answer.isError()) co_return BluezDevice();
  const QString name = QStringLiteral("/dev_") + device.toString().replace(u':', u'_');
  co_return deviceIn(answer.reply().arguments().value(0).value<QDBusArgument>(), name);
}
#else
QCoro::Task<BluezDevice> askBluezAbout(QBluetoothAddress, int) { co_return BluezDevice(); }
#endif
