/*
 * Carries out the BlePlugin calls with Qt's Bluetooth classes and passes on their news as signals.
 * connectDevice() creates a QtBleLink and keeps it in links_ under the device's address; calls
 * that need a connection go through onLink(), which finds that link and runs a task on it.
 * Scanning, pairing and the state of the radio need no link. From the first connectDevice() on,
 * followService() also watches the system's Bluetooth service, closes the links when it ends and
 * reports the availability after a delay.
 */
#include "qt_ble_plugin.h"

#include "bluez_device.h"
#include "qt_ble_link.h"
#include "tasks.h"

using namespace std::chrono_literals;

namespace {

QBluetoothAddress addressOf(const QString& deviceId) { return QBluetoothAddress(deviceId); }

BleAvailability availabilityOf(QBluetoothLocalDevice::HostMode mode) {
  // Just HostPoweredOff counts as off; whether the computer can be discovered or connected to
  // makes no difference.
  return mode == QBluetoothLocalDevice::HostPoweredOff ? BleAvailability::PoweredOff
                                                       : BleAvailability::PoweredOn;
}

// For a device without a name the system invents one from its address.
bool isInvented(const QString& name, const QBluetoothAddress& address) {
  const auto plain = [](QString text) {
    return text.remove(u':').remove(u'-').remove(u'_').toUpper();
  };
  // Without separators and in upper case, "aa-bb-cc-00-11-22" and "AA:BB:CC:00:11:22" both become
  // AABBCC001122. endsWith() also catches a prefix before the address, and an empty name does not
  // count as invented.
  return plain(name).endsWith(plain(address.toString()));
}

bool isPairedWith(const QBluetoothAddress& address) {
  return QBluetoothLocalDevice().pairingStatus(address) != QBluetoothLocalDevice::Unpaired;
}

QCoro::Task<void> setPairing(Clock& clock, QBluetoothAddress address,
                             QBluetoothLocalDevice::Pairing wanted, BlePlugin::Milliseconds limit) {
  // Lives in the coroutine's frame and is the context of both connections, so a signal after the
  // time limit finds no handler.
  QBluetoothLocalDevice radio;
  // Copies share one state: the handlers complete or fail their own copy, and the future below
  // sees it.
  Deferred<void> done;
  QObject::connect(&radio, &QBluetoothLocalDevice::pairingFinished, &radio,
                   [done]() mutable { done.complete(); });
  QObject::connect(&radio, &QBluetoothLocalDevice::errorOccurred, &radio, [done]() mutable {
    done.fail(std::make_exception_ptr(BlePluginError(
        QStringLiteral("pairingFailed"), QStringLiteral("The system could not pair the device"))));
  });
  // Asked for only after both handlers are connected, so that an early answer is not lost.
  radio.requestPairing(address, wanted);
  co_await withTimeout(clock, limit, done.future());
}

// Qt hides why a device refuses a write. Before pairing, that is nearly always the reason.
QCoro::Task<void> explainRefusal(QCoro::Task<void> write, QBluetoothAddress address) {
  const auto failure = co_await failureOf(std::move(write));
  if (!failure) co_return;
  try {
    std::rethrow_exception(failure.error);
  } catch (const BlePluginError& refused) {
    // Only a gattError from an unpaired device is retold as missing authentication. A lost
    // connection, whose code is "disconnected", is rethrown as it was, and so is a refusal by a
    // paired device.
    if (refused.code() != QStringLiteral("gattError") || isPairedWith(address)) throw;
    throw BlePluginError(ble_error::kInsufficientAuthentication, QString::fromUtf8(refused.what()));
  }
}

}  // namespace

QtBlePlugin::QtBlePlugin(Clock& clock) : clock_(clock), news_(clock) {}

QtBlePlugin::~QtBlePlugin() = default;

void QtBlePlugin::findRadio() {
  // Each new object needs its own connection. The former one lives on as long as a call still
  // holds it, as availability() does.
  radio_ = std::make_shared<QBluetoothLocalDevice>();
  connect(radio_.get(), &QBluetoothLocalDevice::hostModeStateChanged, this,
          [this](auto mode) { emit availabilityChanged(availabilityOf(mode)); });
}

// A service that is only restarted is back within a second, and then there is nothing to tell.
void QtBlePlugin::followService() {
  // Each connectDevice() comes through here, but one watcher is enough.
  if (service_) return;
  service_ = std::make_unique<BluetoothService>();
  connect(service_.get(), &BluetoothService::ended, this, [this] {
    // links_ is emptied before the first close(), because close() emits signals whose handlers may
    // connect or disconnect devices and so change the map during the loop.
    for (const auto& [address, link] : std::exchange(links_, {})) link->close();
    // Cleared before the signal, so that a handler which starts a new scan at once does not lose
    // it.
    if (std::exchange(scan_, nullptr)) emit scanFailed(QStringLiteral("Bluetooth has ended"));
    news_.start(3s, [this] { emit availabilityChanged(BleAvailability::PoweredOff); });
  });
  connect(service_.get(), &BluetoothService::returned, this, [this] {
    // The same timer as for the end, so a quick return takes the place of the PoweredOff still
    // waiting: back after 800 ms, listeners hear the state found at about 1800 ms.
    news_.start(1s, [this] {
      findRadio();  // The service has forgotten who listened.
      // result() does not block here, as availability() returns a future that is already finished.
      emit availabilityChanged(availability().result());
    });
  });
}

// Looked for only when somebody asks: the system's answer takes longer than the first picture may.
QFuture<BleAvailability> QtBlePlugin::availability() {
  if (!radio_ || !radio_->isValid()) findRadio();  // It may have been plugged in since.
  const auto radio = radio_;
  return finished(radio->isValid() ? availabilityOf(radio->hostMode())
                                   : BleAvailability::Unsupported);
}

// A new agent for each scan, so that devices heard before are reported again.
QFuture<void> QtBlePlugin::startScan() {
  using Agent = QBluetoothDeviceDiscoveryAgent;
  // The local copy keeps the agent alive if another call replaces scan_ during start().
  const auto scan = scan_ = std::make_shared<Agent>();
  // Set before start(), so that a stopScan() arriving inside it can clear the flag and the check
  // below notices.
  isScanWanted_ = true;
  connect(scan.get(), &Agent::deviceDiscovered, this, &QtBlePlugin::onDeviceHeard);
  connect(scan.get(), &Agent::deviceUpdated, this, &QtBlePlugin::onDeviceHeard);
  scan->setLowEnergyDiscoveryTimeout(0);  // Without end.
  scan->start(Agent::LowEnergyMethod);
  // Meanwhile it may have been stopped, which an agent that is still starting overlooks, or another
  // has taken its place.
  if (scan != scan_ || !isScanWanted_) scan->stop();
  Deferred<void> started;
  // A failure inside start() is reported by the future alone. The handler is connected afterwards,
  // so later failures go out as scanFailed and the first is not told twice. It captures a plain
  // pointer, because a shared one, stored in the agent's own connection, would keep the agent
  // alive for good.
  if (scan->error() == Agent::NoError) {
    connect(scan.get(), &Agent::errorOccurred, this,
            [this, agent = scan.get()] { emit scanFailed(agent->errorString()); });
    started.complete();
  } else {
    started.fail(
        std::make_exception_ptr(BlePluginError(QStringLiteral("scanFailed"), scan->errorString())));
  }
  return started.future();
}

QFuture<void> QtBlePlugin::stopScan() {
  isScanWanted_ = false;
  if (const auto scan = scan_) scan->stop();
  return finished();
}

void QtBlePlugin::onDeviceHeard(const QBluetoothDeviceInfo& device) {
  if (device.rssi() == 0) return;  // The system knows it from before, but does not hear it now.
  BleAdvertisement advertisement;
  advertisement.deviceId = device.address().toString();
  if (!isInvented(device.name(), device.address())) advertisement.name = device.name();
  advertisement.rssi = device.rssi();
  for (const QBluetoothUuid& uuid : device.serviceIds()) {
    // A service announced without data still gets an entry with an empty value, so the keys also
    // tell which services were announced.
    advertisement.serviceData[uuidText(uuid)] = device.serviceData(uuid);
  }
  emit advertisementReceived(advertisement);
}

QFuture<void> QtBlePlugin::connectDevice(const QString& deviceId, Milliseconds limit) {
  followService();
  const QBluetoothAddress address = addressOf(deviceId);
  // Only the address is known here, so the name is empty and the device class 0.
  const auto link = std::make_shared<QtBleLink>(QBluetoothDeviceInfo(address, {}, 0), clock_);
  // The handlers keep the caller's own deviceId, so the signals carry the spelling that was passed
  // in.
  connect(link.get(), &QtBleLink::opened, this,
          [this, deviceId] { emit connectionChanged(deviceId, true, {}); });
  connect(link.get(), &QtBleLink::closed, this, [this, deviceId](const QString& error) {
    emit connectionChanged(deviceId, false, error);
  });
  connect(link.get(), &QtBleLink::valueReceived, this,
          [this, deviceId](const QString& characteristic, const QByteArray& value) {
            emit valueReceived(deviceId, characteristic, value);
          });
  // The new link is stored before the old one closes, so a handler of that closing already finds
  // the new one. For a first connection the entry is null and nothing is closed.
  if (const auto before = std::exchange(links_[address], link)) before->close();
  return toFuture(link->open(limit));
}

QFuture<void> QtBlePlugin::disconnectDevice(const QString& deviceId, Milliseconds) {
  // Taken out of the map before close(), whose signals may lead back here. A device without a link
  // counts as disconnected, and the call succeeds.
  if (const auto link = links_.extract(addressOf(deviceId))) link.mapped()->close();
  return finished();
}

// Asks the device's link, or says that there is none.
template <typename Ask>
auto QtBlePlugin::onLink(const QString& deviceId, Ask ask) {
  const auto link = links_.find(addressOf(deviceId));
  // Captures nothing on purpose: parameters are copied into the coroutine's frame and outlive
  // onLink(), whereas captures would be gone with this local lambda. That also keeps `ask` and its
  // own captures alive while its task waits.
  const auto run = [](std::shared_ptr<QtBleLink> link,
                      Ask ask) -> std::invoke_result_t<Ask, QtBleLink&> {
    // Thrown inside the coroutine, so the caller gets a failed future and not an exception from
    // the call itself.
    if (!link) {
      throw BlePluginError(QStringLiteral("deviceDisconnected"),
                           QStringLiteral("The device is not connected"));
    }
    co_return co_await ask(*link);
  };
  return toFuture(run(link == links_.end() ? nullptr : link->second, std::move(ask)));
}

QFuture<QList<BleService>> QtBlePlugin::discoverServices(const QString& deviceId,
                                                         Milliseconds limit) {
  return onLink(deviceId, [=](QtBleLink& link) -> QCoro::Task<QList<BleService>> {
    QList<BleService> found = co_await link.discoverServices(limit);
    // Linux keeps keyboards for itself.
    const BluezDevice device = co_await askBluezAbout(addressOf(deviceId), int(limit.count()));
    // Case is ignored because this list does not come through uuidText(). The entry added has no
    // characteristics; it only shows that the service exists.
    if (device.services.contains(kInputService, Qt::CaseInsensitive)) {
      found.append({kInputService, {}});
    }
    co_return found;
  });
}

QFuture<void> QtBlePlugin::subscribe(const AdapterQualifiedCharacteristic& target,
                                     BleSubscription kind, Milliseconds limit) {
  return onLink(target.deviceId,
                [=](QtBleLink& link) { return link.subscribe(target, kind, limit); });
}

QFuture<void> QtBlePlugin::write(const AdapterQualifiedCharacteristic& target,
                                 const QByteArray& bytes, BleWriteMode mode, Milliseconds limit) {
  return onLink(target.deviceId, [=](QtBleLink& link) {
    auto write = link.write(target, bytes, mode, limit);
    // Without a response no refusal by the device is reported, so there is nothing to explain.
    return mode == BleWriteMode::WithResponse
               ? explainRefusal(std::move(write), addressOf(target.deviceId))
               : std::move(write);
  });
}

QFuture<int> QtBlePlugin::requestMtu(const QString& deviceId, int) {
  return onLink(deviceId, [deviceId](QtBleLink& link) -> QCoro::Task<int> {
    int mtu = link.mtu();  // Systems agree on the largest by themselves.
    // Zero or less means unknown: if the link gives -1 and BlueZ 247, the result is 247; if
    // neither knows, the call fails. The size the caller wants is not used.
    if (mtu <= 0) {
      const BluezDevice device = co_await askBluezAbout(addressOf(deviceId), int(kLimit.count()));
      mtu = device.mtu;
    }
    if (mtu <= 0) {
      throw BlePluginError(QStringLiteral("notSupported"),
                           QStringLiteral("The system does not tell the size of a packet"));
    }
    co_return mtu;
  });
}

QFuture<void> QtBlePlugin::pair(const QString& deviceId, Milliseconds limit) {
  return toFuture(setPairing(clock_, addressOf(deviceId), QBluetoothLocalDevice::Paired, limit));
}

QFuture<void> QtBlePlugin::unpair(const QString& deviceId, Milliseconds limit) {
  return toFuture(setPairing(clock_, addressOf(deviceId), QBluetoothLocalDevice::Unpaired, limit));
}

QFuture<bool> QtBlePlugin::isPaired(const QString& deviceId, Milliseconds) {
  // Answered at once from what the system has stored, without a connection to the device.
  return finished(isPairedWith(addressOf(deviceId)));
}

#include "moc_qt_ble_plugin.cpp"
