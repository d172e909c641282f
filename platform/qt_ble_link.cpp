/*
 * Turns the signals of one QLowEnergyController and its services into tasks that can be awaited.
 * What waits for the device goes through request(), which puts a fresh Deferred into answer_,
 * starts the Qt call and waits until a signal handler settles it or the time is up. Requests run
 * one after another, so a signal is taken as the answer to the one now waiting. discoverServices()
 * must come before subscribe() and write(), because these look up their target in services_.
 */
#include "qt_ble_link.h"

namespace {

// Qt for Windows looks the characteristic up before each write, and tells nobody when it has
// written: without a pause one write may overtake the other.
#ifdef Q_OS_WIN
constexpr std::chrono::milliseconds kPauseAfterWrite(10);
#else
constexpr std::chrono::milliseconds kPauseAfterWrite(0);
#endif

// Nothing is thrown here: Deferred::fail takes an exception_ptr, and request() rethrows it to
// whoever waits.
std::exception_ptr refusal(const QString& code, const QString& message) {
  return std::make_exception_ptr(BlePluginError(code, message));
}

// The flags are tested one by one, since a characteristic may carry several: Read with Notify
// gives two true fields and three false ones.
BleCharacteristic describe(const QLowEnergyCharacteristic& found) {
  const auto can = [&found](QLowEnergyCharacteristic::PropertyType property) {
    return found.properties().testFlag(property);
  };
  return {.uuid = uuidText(found.uuid()),
          .read = can(QLowEnergyCharacteristic::Read),
          .write = can(QLowEnergyCharacteristic::Write),
          .writeWithoutResponse = can(QLowEnergyCharacteristic::WriteNoResponse),
          .notify = can(QLowEnergyCharacteristic::Notify),
          .indicate = can(QLowEnergyCharacteristic::Indicate)};
}

}  // namespace

// The spelling in which UUIDs leave the link, for example 0000180F-0000-1000-8000-00805F9B34FB.
// Whoever compares with it must use the same form or ignore case.
QString uuidText(const QBluetoothUuid& uuid) {
  return uuid.toString(QUuid::WithoutBraces).toUpper();
}

QtBleLink::QtBleLink(const QBluetoothDeviceInfo& device, Clock& clock)
    : clock_(clock), controller_(QLowEnergyController::createCentral(device)) {
  const auto* controller = controller_.get();
  connect(controller, &QLowEnergyController::connected, this, [this] {
    // exchange returns the former value, so a repeated signal neither emits `opened` again nor
    // completes the answer of a later request.
    if (std::exchange(isOpen_, true)) return;
    emit opened();
    answer_.complete();
  });
  connect(controller, &QLowEnergyController::discoveryFinished, this,
          [this] { answer_.complete(); });
  connect(controller, &QLowEnergyController::disconnected, this, &QtBleLink::onClosed);
  // One loss may arrive as an error and as a disconnection; onClosed() bears being called twice.
  connect(controller, &QLowEnergyController::errorOccurred, this, &QtBleLink::onClosed);
}

QtBleLink::~QtBleLink() = default;

QCoro::Task<void> QtBleLink::open(Milliseconds limit) {
  // Keeps the link alive while the task is suspended, as its owner may drop it meanwhile. This
  // needs a link that is held by a shared_ptr; otherwise shared_from_this() throws.
  const auto self = shared_from_this();
  co_await request([this] { controller_->connectToDevice(); }, limit);
}

void QtBleLink::close() {
  controller_->disconnectFromDevice();
  // Called directly, so that a waiting request fails without depending on a signal from Qt. If the
  // signal comes as well, isOpen_ is already false and `closed` is not emitted twice.
  onClosed();
}

void QtBleLink::onClosed() {
  const QString error = controller_->error() == QLowEnergyController::NoError
                            ? QString()
                            : controller_->errorString();
  answer_.fail(refusal(QStringLiteral("disconnected"),
                       error.isEmpty() ? QStringLiteral("The device disconnected") : error));
  // An attempt that never opened only fails its request. The text is empty when the controller
  // reports no error, while the request above gets a message in either case.
  if (std::exchange(isOpen_, false)) emit closed(error);
}

QCoro::Task<void> QtBleLink::request(std::function<void()> start, Milliseconds limit) {
  const auto self = shared_from_this();
  // Fixed before queueing, so the wait for earlier requests counts too: of 5000 ms, 2000 spent in
  // the queue leave 3000 for the answer.
  const Milliseconds end = clock_.elapsed() + limit;
  // Named, because GCC 12 destroys twice what a temporary in a waiting expression has captured.
  const std::function<QCoro::Task<void>()> work = [this, start, end]() -> QCoro::Task<void> {
    // Must be in place before start(), because a signal may arrive inside that call and would
    // otherwise settle the previous answer.
    answer_ = Deferred<void>();
    start();
    // The failure comes back as a value, which leaves room to close the link before it is
    // rethrown. max() keeps the rest of the time from going below zero.
    const auto failure = co_await failureOf(
        withTimeout(clock_, std::max(end - clock_.elapsed(), Milliseconds(0)), answer_.future()));
    if (!failure) co_return;
    // An answer that is still to come would be taken for that to the next request.
    if (!answer_.isDone()) close();
    std::rethrow_exception(failure.error);
  };
  co_await requests_.run(work);
}

QCoro::Task<QList<BleService>> QtBleLink::discoverServices(Milliseconds limit) {
  const auto self = shared_from_this();
  // Once the services are discovered the controller is in another state, so a second call skips
  // this step and uses the list it has.
  if (controller_->state() == QLowEnergyController::ConnectedState) {
    co_await request([this] { controller_->discoverServices(); }, limit);
  }
  QList<BleService> found;
  for (const QBluetoothUuid& uuid : controller_->services()) {
    // References into a std::map survive later insertions, so the lambda below may use this one
    // after a wait.
    auto& service = services_[uuid];
    if (!service) {
      service.reset(controller_->createServiceObject(uuid));
      // Connected before the details are asked for, since their arrival is reported through
      // stateChanged. Each request gets the whole limit: four new services may take up to five
      // times as long.
      follow(service.get());
      co_await request(
          [&service] { service->discoverDetails(QLowEnergyService::SkipValueDiscovery); }, limit);
    }
    found.append({uuidText(uuid), {}});
    for (const auto& characteristic : service->characteristics()) {
      found.last().characteristics.append(describe(characteristic));
    }
  }
  co_return found;
}

void QtBleLink::follow(QLowEnergyService* service) {
  connect(service, &QLowEnergyService::stateChanged, this,
          [this](QLowEnergyService::ServiceState state) {
            // Earlier steps, such as the start of the discovery, also change the state and must
            // not pass for the answer.
            if (state == QLowEnergyService::RemoteServiceDiscovered) answer_.complete();
          });
  connect(service, &QLowEnergyService::characteristicWritten, this, [this] { answer_.complete(); });
  connect(service, &QLowEnergyService::descriptorWritten, this, [this] { answer_.complete(); });
  connect(service, &QLowEnergyService::errorOccurred, this, [this](auto error) {
    // The plugin's explainRefusal() tests for this very code, so the two must change together.
    answer_.fail(refusal(QStringLiteral("gattError"),
                         QStringLiteral("The device refused (%1)").arg(int(error))));
  });
  // Values arrive at any time and answer no request, so answer_ stays untouched.
  connect(service, &QLowEnergyService::characteristicChanged, this,
          [this](const QLowEnergyCharacteristic& characteristic, const QByteArray& value) {
            emit valueReceived(uuidText(characteristic.uuid()), value);
          });
}

QCoro::Task<void> QtBleLink::subscribe(AdapterQualifiedCharacteristic target, BleSubscription kind,
                                       Milliseconds limit) {
  const auto self = shared_from_this();
  const QLowEnergyDescriptor switcher = find(target).clientCharacteristicConfiguration();
  // Without this descriptor there is nothing to write that would switch the messages on.
  if (!switcher.isValid()) {
    throw BlePluginError(QStringLiteral("notSupported"),
                         QStringLiteral("The characteristic tells nothing by itself"));
  }
  const QByteArray on = kind == BleSubscription::Notifications
                            ? QLowEnergyCharacteristic::CCCDEnableNotification
                            : QLowEnergyCharacteristic::CCCDEnableIndication;
  // Capturing by reference works because the locals live in this coroutine's frame until the wait
  // ends. The service is looked up again here, since the link may have closed while the request
  // was queued.
  co_await request([&] { serviceOf(target)->writeDescriptor(switcher, on); }, limit);
}

QCoro::Task<void> QtBleLink::write(AdapterQualifiedCharacteristic target, QByteArray bytes,
                                   BleWriteMode mode, Milliseconds limit) {
  const auto self = shared_from_this();
  const QLowEnergyCharacteristic characteristic = find(target);
  const bool response = mode == BleWriteMode::WithResponse;
  // The mode asked for must itself be on offer: a characteristic with only WriteNoResponse is
  // turned down for WithResponse before anything is sent.
  if (!characteristic.properties().testFlag(response ? QLowEnergyCharacteristic::Write
                                                     : QLowEnergyCharacteristic::WriteNoResponse)) {
    throw BlePluginError(response ? ble_error::kNoWrite : ble_error::kNoWriteWithoutResponse, {});
  }
  co_await request(
      [&] {
        serviceOf(target)->writeCharacteristic(characteristic, bytes,
                                               response ? QLowEnergyService::WriteWithResponse
                                                        : QLowEnergyService::WriteWithoutResponse);
        // With a response, characteristicWritten settles the request. Without one the timer does,
        // on a copy of this request's answer, because answer_ may belong to the next request by
        // then.
        if (response) return;
        // Nobody tells what becomes of it.
        clock_.schedule(kPauseAfterWrite, [answer = answer_]() mutable { answer.complete(); });
      },
      limit);
}

QLowEnergyService* QtBleLink::serviceOf(const AdapterQualifiedCharacteristic& target) const {
  const auto service = services_.find(QBluetoothUuid(target.service));
  // services_ keeps its objects after the link has closed, hence the look at isOpen_. An entry can
  // also be null, as discoverServices() creates it before filling it.
  if (!isOpen_ || service == services_.end() || !service->second) {
    throw BlePluginError(QStringLiteral("serviceNotFound"),
                         QStringLiteral("No such service: ") + target.service);
  }
  return service->second.get();
}

QLowEnergyCharacteristic QtBleLink::find(const AdapterQualifiedCharacteristic& target) const {
  const auto found = serviceOf(target)->characteristic(QBluetoothUuid(target.characteristic));
  if (!found.isValid()) {
    throw BlePluginError(QStringLiteral("characteristicNotFound"),
                         QStringLiteral("No such characteristic: ") + target.characteristic);
  }
  return found;
}

#include "moc_qt_ble_link.cpp"
