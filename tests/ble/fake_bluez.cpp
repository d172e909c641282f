/*
 * Plays the Bluetooth service of Linux on a private message bus, so that Qt's real Bluetooth code
 * can be run against a simulated light. Calls from Qt arrive in handleMessage, and answer looks up
 * or changes a table that leads from object path to interface to properties. Changes normally go
 * through change and add, which also send the signal that tells Qt, so that table and listener
 * agree. What the light does by itself, such as notifying or losing its link, becomes a change of
 * properties too. All of it runs on one thread, which the tests reach through blocking calls.
 */
#include "fake_bluez.h"

#include <QDBusArgument>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <stdexcept>

using namespace std::chrono_literals;

namespace {

// Qt's Bluetooth itself tells the bus about these two types. Done twice, it no longer hears of new
// devices.
using Interfaces = QMap<QString, QVariantMap>;
using ManagedObjects = QMap<QDBusObjectPath, Interfaces>;

constexpr char kObjectManager[] = "org.freedesktop.DBus.ObjectManager";
constexpr char kProperties[] = "org.freedesktop.DBus.Properties";
constexpr char kAdapter[] = "org.bluez.Adapter1";
constexpr char kDevice[] = "org.bluez.Device1";
constexpr char kService[] = "org.bluez.GattService1";
constexpr char kCharacteristic[] = "org.bluez.GattCharacteristic1";
constexpr char kDescriptor[] = "org.bluez.GattDescriptor1";

const QString kRadioPath = "/org/bluez/hci0";
// BlueZ names a device's object after its address, with underscores for colons. The paths below
// each extend that of their parent.
const QString kLightPath = kRadioPath + "/dev_C4_5D_83_10_1A_2B";
const QString kServicePath = kLightPath + "/service0010";
const QString kNotifyPath = kServicePath + "/char0011";
const QString kWritePath = kServicePath + "/char0014";

QVariant pathValue(const QString& path) { return QVariant::fromValue(QDBusObjectPath(path)); }

// What the service answers when it refuses.
struct Refusal {
  QString name;
  QString message;
};

}  // namespace

PrivateSystemBus::PrivateSystemBus() {
  // The session rules let an ordinary user own a name such as org.bluez. Without forking, the
  // daemon stays our child and can be ended by us.
  daemon_.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
  // The daemon prints its address once it listens, so this also waits until it can be used.
  daemon_.waitForReadyRead();
  address_ = QString::fromUtf8(daemon_.readLine()).trimmed();
  // The D-Bus library reads this when the system bus is first opened, so a connection made earlier
  // would go to the real one.
  qputenv("DBUS_SYSTEM_BUS_ADDRESS", address_.toUtf8());
  // Spares Qt the search for the service's program.
  qputenv("BLUETOOTH_FORCE_DBUS_LE_VERSION", "5.65");
}

PrivateSystemBus::~PrivateSystemBus() {
  daemon_.terminate();
  daemon_.waitForFinished();
}

BluezObjects::BluezObjects(const QString& busAddress)
    : light_(simulatedRoster()[0], LightKeys(), clock_),
      advertising_(clock_),
      busName_("bluez"),
      bus_(QDBusConnection::connectToBus(busAddress, busName_)) {
  // At first there is only the radio. The light gets its object with its first advertisement.
  objects_[kRadioPath][kAdapter] = {{"Address", "00:11:22:33:44:55"},
                                    {"Name", "radio"},
                                    {"Alias", "radio"},
                                    {"Powered", true},
                                    {"Discoverable", false},
                                    {"Pairable", true},
                                    {"Discovering", false}};
  connect(&light_, &SimulatedLight::linkLost, this, [this] { endLink(); });
  connect(&light_, &SimulatedLight::notified, this, [this](const QByteArray& value) {
    // As with the real service, values reach only those who asked for them with StartNotify.
    if (objects_[kNotifyPath][kCharacteristic]["Notifying"].toBool()) {
      change(kNotifyPath, kCharacteristic, {{"Value", value}});
    }
  });
  // One object answers for all paths below the root, so the path has to be taken from each call.
  // It is registered before the name, because clients may call as soon as the name appears.
  bus_.registerVirtualObject("/", this, QDBusConnection::SubPath);
  if (!bus_.registerService("org.bluez")) throw std::runtime_error("No bus for the test");
}

// Qt keeps a named connection until it is closed by that name. Otherwise the next instance would
// be handed the old one.
BluezObjects::~BluezObjects() { QDBusConnection::disconnectFromBus(busName_); }

void BluezObjects::setPowered(bool isOn) { change(kRadioPath, kAdapter, {{"Powered", isOn}}); }

void BluezObjects::setKeys(bool hasKeys) {
  QStringList services{"0000f000-0000-1000-8000-00905f9b34fb"};
  // The keyboard shows only in the device's list of ids. No service object is added for it, just
  // as programs would not see one.
  if (hasKeys) services << "00001812-0000-1000-8000-00805f9b34fb";
  change(kLightPath, kDevice, {{"UUIDs", services}});
}

void BluezObjects::restart() {
  bus_.unregisterService("org.bluez");
  light_.disconnectLink();
  const QVariantMap unlinked{{"Connected", false}, {"ServicesResolved", false}};
  // Written straight into the table instead of through change, because a service that is gone
  // sends no signals. Clients have to conclude the loss from the vanished name.
  objects_[kLightPath][kDevice].insert(unlinked);  // Nobody is told.
  objects_[kNotifyPath][kCharacteristic]["Notifying"] = false;
  bus_.registerService("org.bluez");
}

// A refusal thrown anywhere below becomes the error reply, so a call gets either that or its
// answer. Returning true tells Qt that the message has been dealt with.
bool BluezObjects::handleMessage(const QDBusMessage& message, const QDBusConnection& connection) {
  try {
    connection.send(message.createReply(answer(message)));
  } catch (const Refusal& refusal) {
    connection.send(message.createErrorReply(refusal.name, refusal.message));
  }
  return true;
}

QVariantList BluezObjects::answer(const QDBusMessage& call) {
  // Keeps the last part of the interface: org.bluez.Device1 and Connect become "Device1.Connect".
  const QString action = call.interface().section('.', -1) + '.' + call.member();
  const QVariantList& arguments = call.arguments();
  if (action == "ObjectManager.GetManagedObjects") {
    // Copied into a map with real object paths as keys, since the type on the bus differs from
    // that of plain strings.
    ManagedObjects all;
    for (auto it = objects_.begin(); it != objects_.end(); ++it) {
      all[QDBusObjectPath(it.key())] = it.value();
    }
    return {QVariant::fromValue(all)};
  }
  if (action == "Properties.Get") {
    const QVariantMap values = objects_[call.path()][arguments[0].toString()];
    const QVariant value = values[arguments[1].toString()];
    if (!value.isValid()) throw Refusal{"org.freedesktop.DBus.Error.InvalidArgs", "No such value"};
    return {QVariant::fromValue(QDBusVariant(value))};
  }
  if (action == "Properties.GetAll") return {objects_[call.path()][arguments[0].toString()]};
  if (action == "Adapter1.StartDiscovery") {
    change(kRadioPath, kAdapter, {{"Discovering", true}});
    advertising_.startRepeating(50ms, [this] { advertise(); });
  }
  if (action == "Adapter1.StopDiscovery") {
    advertising_.stop();
    change(kRadioPath, kAdapter, {{"Discovering", false}});
  }
  if (action == "Device1.Connect") connectLight();
  if (action == "Device1.Disconnect") {
    light_.disconnectLink();
    endLink();
  }
  if (action == "Device1.Pair") {
    light_.setPaired(true);
    change(kLightPath, kDevice, {{"Paired", true}});
  }
  if (action == "GattCharacteristic1.WriteValue") write(arguments[0].toByteArray());
  if (action == "GattCharacteristic1.StartNotify") {
    change(call.path(), kCharacteristic, {{"Notifying", true}});
  }
  if (action == "GattDescriptor1.ReadValue") return {QByteArray(2, 0)};
  // Actions without a result end here with an empty reply, and so does a call that is not known
  // above, which therefore looks like a success.
  return {};
}

// Merges the values into those already there and announces only these. The empty list at the end
// names properties that were invalidated without a new value, of which there are none.
void BluezObjects::change(const QString& path, const char* interface, const QVariantMap& values) {
  objects_[path][interface].insert(values);
  QDBusMessage news = QDBusMessage::createSignal(path, kProperties, "PropertiesChanged");
  news << QString(interface) << values << QStringList();
  bus_.send(news);
}

// Replaces all properties of the interface, so a new link starts with Notifying off. The signal
// comes from the root, where the object manager lives.
void BluezObjects::add(const QString& path, const char* interface, const QVariantMap& values) {
  objects_[path][interface] = values;
  QDBusMessage news = QDBusMessage::createSignal("/", kObjectManager, "InterfacesAdded");
  news << QDBusObjectPath(path) << QVariant::fromValue(objects_[path]);
  bus_.send(news);
}

void BluezObjects::advertise() {
  if (!light_.isAdvertising()) return;
  const QString name = light_.nextAdvertisedName();
  const int rssi = light_.model().rssi;
  if (objects_.contains(kLightPath)) {
    // A value that did not change is no news.
    const int before = objects_[kLightPath][kDevice]["RSSI"].toInt();
    // With a signal of -50 the values go -50, -51, -50 and so on, so each advertisement is a
    // change that Qt hears of. BlueZ sends this property as a signed 16 bit number, hence the
    // type.
    const auto now = qint16(before == rssi ? rssi - 1 : rssi);
    return change(kLightPath, kDevice, {{"RSSI", QVariant::fromValue(now)}, {"Name", name}});
  }
  add(kLightPath, kDevice,
      {{"Address", light_.address()},
       {"AddressType", "public"},
       {"Name", name},
       {"Alias", name},
       {"Paired", false},
       {"Connected", false},
       {"ServicesResolved", false},
       {"RSSI", QVariant::fromValue(qint16(rssi))},
       {"Adapter", pathValue(kRadioPath)},
       {"ServiceData", QVariantMap{{"0000ddcc-0000-1000-8000-00805f9b34fb",
                                    QByteArray(1, char(light_.model().icon))}}}});
}

void BluezObjects::connectLight() {
  // Refused before anything is changed, so a failed attempt leaves the table as it was.
  if (!light_.connectLink())
    throw Refusal{"org.bluez.Error.Failed", "le-connection-abort-by-local"};
  change(kLightPath, kDevice, {{"Connected", true}});
  // These ids end in 00905f9b34fb, unlike the 00805f9b34fb of the standard ones such as the
  // descriptor's. The service id has to match the one in setKeys.
  const auto uuid = [](const char* start) {
    return QString(start) + "-0000-1000-8000-00905f9b34fb";
  };
  add(kServicePath, kService,
      {{"UUID", uuid("0000f000")}, {"Device", pathValue(kLightPath)}, {"Primary", true}});
  add(kNotifyPath, kCharacteristic,
      {{"UUID", uuid("0000f001")},
       {"Service", pathValue(kServicePath)},
       {"Notifying", false},
       {"MTU", QVariant::fromValue(quint16(247))},
       {"Flags", QStringList{"notify"}}});
  add(kNotifyPath + "/desc0013", kDescriptor,
      {{"UUID", "00002902-0000-1000-8000-00805f9b34fb"},
       {"Characteristic", pathValue(kNotifyPath)}});
  add(kWritePath, kCharacteristic,
      {{"UUID", uuid("0000f002")},
       {"Service", pathValue(kServicePath)},
       {"Flags", QStringList{"write", "write-without-response"}}});
  // Comes last, because Qt takes it as the sign that all services and characteristics can be read.
  change(kLightPath, kDevice, {{"ServicesResolved", true}});
}

// The objects of the service stay in the table; the next link writes them anew.
void BluezObjects::endLink() {
  change(kLightPath, kDevice, {{"Connected", false}, {"ServicesResolved", false}});
}

// Any answer other than Taken becomes an error, which is how a light that wants to be paired first
// makes itself known.
void BluezObjects::write(const QByteArray& bytes) {
  if (light_.write(bytes) != SimulatedLight::WriteAnswer::Taken) {
    throw Refusal{"org.bluez.Error.NotPermitted", "Write not permitted"};
  }
}

FakeBluez::FakeBluez(const QString& busAddress) {
  thread_.start();
  QObject context;
  // The service's objects, with their timer and bus connection, must be made on the thread that
  // runs them. This empty object only serves to get a call over there. The call blocks, so
  // objects_ is set before the constructor returns.
  context.moveToThread(&thread_);
  QMetaObject::invokeMethod(
      &context, [&] { objects_ = new BluezObjects(busAddress); }, Qt::BlockingQueuedConnection);
}

FakeBluez::~FakeBluez() {
  // Deleted on its own thread while the event loop still runs. After quit nobody would take the
  // call, and it would block forever.
  QMetaObject::invokeMethod(
      objects_, [this] { delete objects_; }, Qt::BlockingQueuedConnection);
  thread_.quit();
  thread_.wait();
}

// Since the caller waits, the action may use the caller's local variables. Called from the
// service's own thread it would wait for itself.
void FakeBluez::letLight(const std::function<void(SimulatedLight&)>& action) {
  QMetaObject::invokeMethod(
      objects_, [&] { action(objects_->light()); }, Qt::BlockingQueuedConnection);
}

void FakeBluez::setKeys(bool hasKeys) {
  QMetaObject::invokeMethod(
      objects_, [=, this] { objects_->setKeys(hasKeys); }, Qt::BlockingQueuedConnection);
}

void FakeBluez::setPowered(bool isOn) {
  QMetaObject::invokeMethod(
      objects_, [this, isOn] { objects_->setPowered(isOn); }, Qt::BlockingQueuedConnection);
}

void FakeBluez::restart() {
  QMetaObject::invokeMethod(
      objects_, [this] { objects_->restart(); }, Qt::BlockingQueuedConnection);
}
