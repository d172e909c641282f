#include "reactive_ble_facade.h"

#include <QVariant>

#include "log.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kShortestGap = 25ms;

template <typename T>
QFuture<T> notImplemented(const char* operation) {
  Deferred<T> result;
  result.fail(std::make_exception_ptr(
      std::runtime_error(std::string(operation) + " has not been implemented.")));
  return result.future();
}

bool isSameUuid(const QString& a, const QString& b) {
  const auto whole = [](const QString& id) {
    return id.size() == 4 ? QStringLiteral("0000%1-0000-1000-8000-00805f9b34fb").arg(id) : id;
  };
  return whole(a).compare(whole(b), Qt::CaseInsensitive) == 0;
}

}  // namespace

QFuture<void> ReactiveBlePlatform::initialize() { return notImplemented<void>("initialize()"); }

QFuture<QList<BleService>> ReactiveBlePlatform::getDiscoverServices(const QString&) {
  return notImplemented<QList<BleService>>("getDiscoverServices");
}

QFuture<void> ReactiveBlePlatform::writeCharacteristic(const AdapterQualifiedCharacteristic&,
                                                       const QByteArray&, BleWriteMode) {
  return notImplemented<void>("writeCharacteristic");
}

ReactiveBleFacade::ReactiveBleFacade(std::unique_ptr<ReactiveBlePlatform> platform, Clock& clock)
    : platform_(std::move(platform)),
      clock_(clock),
      initialized_([this]() -> QCoro::Task<void> { co_await platform_->initialize(); }) {}

ReactiveBleFacade::~ReactiveBleFacade() = default;

BleWriteQueue& ReactiveBleFacade::writeQueueFor(const QString& deviceId) {
  auto& queue = queues_[deviceId];
  if (!queue) queue = std::make_unique<BleWriteQueue>(*this, deviceId, clock_);
  return *queue;
}

QFuture<QList<ReactiveBleFacade::CachedCharacteristic>> ReactiveBleFacade::serviceSnapshot(
    const QString& deviceId) {
  const auto start = clock_.elapsed();
  const bool startsObserver = !connectionUpdates_.isActive();
  if (startsObserver) {
    connectionUpdates_ =
        platform_->connectionUpdates().listen([this](const AdapterConnectionStateUpdate& update) {
          if (update.state == AdapterConnectionState::Disconnected) forget(update.deviceId);
        });
  }
  auto& connection = connections_[deviceId];
  if (!connection) {
    const auto valid = std::make_shared<bool>(true);
    connection.reset(
        new Connection{valid, Shared<QList<CachedCharacteristic>>(
                                  [this, deviceId, valid] { return discover(deviceId, valid); })});
  }
  const auto answer = connection->characteristics.get();
  if (!answer.isFinished()) {
    appLog(QStringLiteral("[FastReconnectMetrics] reactiveBle serviceSnapshot requested "
                          "deviceId=%1 observerStarted=%2 elapsedMs=%3")
               .arg(deviceId, QVariant(startsObserver).toString())
               .arg((clock_.elapsed() - start).count()));
  }
  return answer;
}

QCoro::Task<QList<ReactiveBleFacade::CachedCharacteristic>> ReactiveBleFacade::discover(
    QString deviceId, std::shared_ptr<bool> valid) {
  const auto start = clock_.elapsed();
  appLog(QStringLiteral("[FastReconnectMetrics] reactiveBle serviceSnapshot platformRequest "
                        "deviceId=") +
         deviceId);
  const QList<BleService> services = co_await platform_->getDiscoverServices(deviceId);
  appLog(QStringLiteral("[FastReconnectMetrics] reactiveBle serviceSnapshot platformResponse "
                        "deviceId=%1 elapsedMs=%2")
             .arg(deviceId)
             .arg((clock_.elapsed() - start).count()));
  QList<CachedCharacteristic> found;
  if (!*valid) co_return found;
  for (const BleService& service : services) {
    for (const BleCharacteristic& characteristic : service.characteristics) {
      found.append({service.uuid, characteristic.uuid, valid});
    }
  }
  co_return found;
}

void ReactiveBleFacade::forget(const QString& deviceId) {
  const auto connection = connections_.extract(deviceId);
  if (connection) *connection.mapped()->valid = false;
}

QCoro::Task<ReactiveBleFacade::CachedCharacteristic> ReactiveBleFacade::resolveSingleCharacteristic(
    AdapterQualifiedCharacteristic reference) {
  QList<CachedCharacteristic> matching = co_await serviceSnapshot(reference.deviceId);
  erase_if(matching, [&reference](const CachedCharacteristic& found) {
    return !isSameUuid(found.service, reference.service) ||
           !isSameUuid(found.id, reference.characteristic);
  });
  if (matching.size() == 1) co_return matching.first();
  const QString problem = matching.isEmpty()
                              ? QStringLiteral("Characteristic not found or discovered: ")
                              : QStringLiteral("Multiple matching characteristics found: ");
  throw std::runtime_error((problem + reference.toString()).toStdString());
}

QCoro::Task<void> ReactiveBleFacade::write(AdapterQualifiedCharacteristic target, QByteArray bytes,
                                           BleWriteMode mode) {
  co_await initialized_.get();
  const CachedCharacteristic characteristic = co_await resolveSingleCharacteristic(target);
  if (!characteristic.isValid()) {
    throw std::runtime_error("Characteristic no longer valid. The device has disconnected.");
  }
  co_await platform_->writeCharacteristic(target, bytes, mode);
}

BleWriteQueue::BleWriteQueue(ReactiveBleFacade& facade, const QString& deviceId, Clock& clock)
    : facade_(facade), target_{deviceId, light_gatt::kService, light_gatt::kWrite}, clock_(clock) {}

QFuture<void> BleWriteQueue::enqueue(const BlePacket& packet, BleWriteMode mode) {
  return toFuture(
      queue_.run<void>([this, frame = packet.frame(), mode] { return write(frame, mode); }));
}

QCoro::Task<void> BleWriteQueue::write(QByteArray frame, BleWriteMode mode) {
  const auto next = lastWrite_ ? *lastWrite_ + kShortestGap : clock_.elapsed();
  if (next > clock_.elapsed()) co_await clock_.wait(next - clock_.elapsed());
  co_await facade_.write(target_, frame, mode);
  lastWrite_ = clock_.elapsed();
}
