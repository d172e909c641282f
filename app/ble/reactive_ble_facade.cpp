/*
 * Sends packets to lights through a platform interface, with a queue for each device. The queue
 * keeps the order and the distance between writes and passes each frame to the facade. The facade
 * waits until the platform is initialized, finds the target among the characteristics cached for
 * the connection and hands the bytes over. Queues stay as long as the facade, while a cached
 * connection is dropped, and what was found on it invalidated, when the device disconnects.
 */
#include "reactive_ble_facade.h"

#include <QVariant>

#include "log.h"

using namespace std::chrono_literals;

namespace {

// At most 40 writes a second, counted from the end of the last successful one.
constexpr auto kShortestGap = 25ms;

std::exception_ptr notImplemented(const char* operation) {
  const std::string text = std::string(operation) + " has not been implemented.";
  return std::make_exception_ptr(std::runtime_error(text));
}

// The error arrives through the future, so callers meet it where they await, not where they call.
template <typename T>
QFuture<T> failed(std::exception_ptr error) {
  Deferred<T> result;
  result.fail(std::move(error));
  return result.future();
}

// Four characters are taken as a short id and put into the Bluetooth base UUID, so fff0 equals
// 0000FFF0-0000-1000-8000-00805F9B34FB. Case does not matter.
bool isSameUuid(const QString& a, const QString& b) {
  const auto whole = [](const QString& id) {
    return id.size() == 4 ? QStringLiteral("0000%1-0000-1000-8000-00805f9b34fb").arg(id) : id;
  };
  return whole(a).compare(whole(b), Qt::CaseInsensitive) == 0;
}

}  // namespace

QFuture<Failure> ReactiveBlePlatform::initialize() {
  return finished(Failure{notImplemented("initialize()")});
}

QFuture<QList<BleService>> ReactiveBlePlatform::getDiscoverServices(const QString&) {
  return failed<QList<BleService>>(notImplemented("getDiscoverServices"));
}

QFuture<void> ReactiveBlePlatform::writeCharacteristic(const AdapterQualifiedCharacteristic&,
                                                       const QByteArray&, BleWriteMode) {
  return failed<void>(notImplemented("writeCharacteristic"));
}

ReactiveBleFacade::ReactiveBleFacade(std::unique_ptr<ReactiveBlePlatform> platform, Clock& clock)
    : platform_(std::move(platform)), clock_(clock), initialized_([this]() -> QCoro::Task<Failure> {
        co_return co_await platform_->initialize();
      }) {}

ReactiveBleFacade::~ReactiveBleFacade() = default;

// The map holds pointers and no queue is removed from it, so the reference stays good as long as
// the facade.
BleWriteQueue& ReactiveBleFacade::writeQueueFor(const QString& deviceId) {
  auto& queue = queues_[deviceId];
  if (!queue) queue = std::make_unique<BleWriteQueue>(*this, deviceId, clock_);
  return *queue;
}

QFuture<QList<ReactiveBleFacade::CachedCharacteristic>> ReactiveBleFacade::serviceSnapshot(
    const QString& deviceId) {
  const auto start = clock_.elapsed();
  const bool startsObserver = !connectionUpdates_.isActive();
  // The observer has to be there before the question, or a disconnection during discovery would
  // leave a stale answer in the cache.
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
  // Callers on the same connection share this answer; only a call that has to wait is logged.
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
  // The flag fell while the platform was answering, so these services belong to a connection that
  // is over. The empty list makes resolveSingleCharacteristic report the characteristic as not
  // found.
  if (!*valid) co_return found;
  for (const BleService& service : services) {
    for (const BleCharacteristic& characteristic : service.characteristics) {
      found.append({service.uuid, characteristic.uuid, valid});
    }
  }
  co_return found;
}

// Clearing the shared flag invalidates the copies already handed out, and the missing entry makes
// the next snapshot ask the platform again.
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

QCoro::Task<Failure> ReactiveBleFacade::write(AdapterQualifiedCharacteristic target,
                                              QByteArray bytes, BleWriteMode mode) {
  try {
    // Comes first, and as a value: a platform that cannot initialize ends the write here, before
    // any discovery.
    const Failure missing = co_await initialized_.get();
    if (missing) co_return missing;
    const CachedCharacteristic characteristic = co_await resolveSingleCharacteristic(target);
    if (!characteristic.isValid()) {
      throw std::runtime_error("Characteristic no longer valid. The device has disconnected.");
    }
    co_await platform_->writeCharacteristic(target, bytes, mode);
  } catch (...) {
    co_return Failure{std::current_exception()};
  }
  co_return Failure{};
}

BleWriteQueue::BleWriteQueue(ReactiveBleFacade& facade, const QString& deviceId, Clock& clock)
    : facade_(facade), target_{deviceId, light_gatt::kService, light_gatt::kWrite}, clock_(clock) {}

// The frame is taken now, so the queued write does not depend on the caller's packet.
QFuture<Failure> BleWriteQueue::enqueue(const BlePacket& packet, BleWriteMode mode) {
  return toFuture(
      queue_.run<Failure>([this, frame = packet.frame(), mode] { return write(frame, mode); }));
}

QCoro::Task<Failure> BleWriteQueue::write(QByteArray frame, BleWriteMode mode) {
  // With a last write at 100 ms the next may go at 125: at 110 it waits 15 ms, at 130 it goes at
  // once. A failed write leaves the time as it was and so adds no delay of its own.
  const auto next = lastWrite_ ? *lastWrite_ + kShortestGap : clock_.elapsed();
  if (next > clock_.elapsed()) co_await clock_.wait(next - clock_.elapsed());
  const Failure failure = co_await facade_.write(target_, frame, mode);
  if (!failure) lastWrite_ = clock_.elapsed();
  co_return failure;
}
