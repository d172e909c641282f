#include "dfu_transfer.h"

#include <zlib.h>

#include <QtEndian>
#include <algorithm>

#include "log.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kLimit = 8s;
constexpr qsizetype kShortestChunk = 20;
constexpr qsizetype kLongestChunk = 244;
constexpr uint8_t kAnswer = 0x60;
constexpr uint8_t kSuccess = 0x01;
constexpr uint8_t kNotPermitted = 0x08;
// After this many the light and the image do not fit together, or the radio is hopeless.
constexpr int kAttempts = 4;

// The light refuses, or holds something else than it was sent: what lies in it does not fit.
struct Misfit : DfuError {
  using DfuError::DfuError;
};

struct Rejection : Misfit {
  Rejection(int opcode, const QByteArray& answer)
      : Misfit(QStringLiteral("DFU opcode %1 was rejected: %2")
                   .arg(opcode)
                   .arg(QString::fromLatin1(answer.toHex(' ')))),
        code(uint8_t(answer[2])) {}
  uint8_t code;
};

struct Silence : DfuError {
  using DfuError::DfuError;
};

QByteArray numberBytes(qsizetype number) {
  QByteArray bytes(4, Qt::Uninitialized);
  qToLittleEndian(uint32_t(number), bytes.data());
  return bytes;
}

uint32_t numberAt(const QByteArray& bytes, qsizetype place) {
  return qFromLittleEndian<uint32_t>(bytes.constData() + place);
}

}  // namespace

uint32_t DfuTransfer::Content::crcUpTo(qsizetype size) {
  if (size < checked_) checked_ = crc_ = 0;
  const QByteArrayView more = QByteArrayView(bytes).sliced(checked_, size - checked_);
  crc_ = uint32_t(crc32(crc_, reinterpret_cast<const Bytef*>(more.data()), uInt(more.size())));
  checked_ = size;
  return crc_;
}

DfuTransfer::DfuTransfer(BlePlugin& plugin, Clock& clock, DfuPackage package, Options options)
    : plugin_(plugin),
      clock_(clock),
      initPacket_{std::move(package.initPacket)},
      image_{std::move(package.image)},
      options_(std::move(options)),
      chunkSize_(std::clamp(qsizetype(options_.mtu) - 3, kShortestChunk, kLongestChunk)) {
  const auto isOurs = [this](const QString& deviceId) {
    return deviceId.compare(options_.deviceId, Qt::CaseInsensitive) == 0;
  };
  QObject::connect(&plugin, &BlePlugin::valueReceived, &listener_,
                   [this, isOurs](const QString& deviceId, const QString& characteristic,
                                  const QByteArray& value) {
                     if (isOurs(deviceId) &&
                         characteristic.compare(dfu_gatt::kControl, Qt::CaseInsensitive) == 0) {
                       answer_.complete(value);
                     }
                   });
  QObject::connect(&plugin, &BlePlugin::connectionChanged, &listener_,
                   [this, isOurs](const QString& deviceId, bool connected) {
                     if (connected || !isOurs(deviceId)) return;
                     isLinkClosed_ = true;
                     answer_.fail(std::make_exception_ptr(
                         DfuError(QStringLiteral("DFU response stream closed"))));
                   });
}

QCoro::Task<bool> DfuTransfer::run() {
  co_await request(Opcode::SetReceipts, QByteArray(2, 0), 0);
  co_await sendInitPacket();
  const Failure failure = co_await failureOf(sendImage());
  if (!failure) co_return isConfirmed_;
  if (!resumes_ || !failure.as<Misfit>()) std::rethrow_exception(failure.error);
  // It holds part of another image. A new init packet drops all of it.
  appLog(QStringLiteral("[WindowsDfuService] Starting afresh: ") + failure.text());
  const Object initPacket{Type::InitPacket, 0, initPacket_.bytes.size()};
  co_await sendObject(initPacket);
  co_await sendImage();
  co_return isConfirmed_;
}

QCoro::Task<void> DfuTransfer::sendInitPacket() {
  const qsizetype size = initPacket_.bytes.size();
  const Selection selection = co_await select(Type::InitPacket);
  if (size > selection.capacity) {
    throw DfuError(QStringLiteral("DFU init packet exceeds the target capacity"));
  }
  const Object whole{Type::InitPacket, 0, size};
  const Held& held = selection.held;
  const bool isKnown =
      held.size > 0 && held.size <= size && held.crc == initPacket_.crcUpTo(held.size);
  const bool isDone = isKnown && co_await finishObject(whole, held.size, held.size == size);
  if (!isDone) co_await sendObject(whole);
}

QCoro::Task<void> DfuTransfer::sendImage() {
  const qsizetype size = image_.bytes.size();
  const Selection selection = co_await select(Type::Image);
  const qsizetype capacity = selection.capacity;
  const qsizetype held = selection.held.size;
  resumes_ = held > 0;
  if (held > size) throw Misfit(QStringLiteral("Device contains data for a different DFU image"));

  // The object that the light is in the middle of, or has not executed yet.
  qsizetype done = held == 0 ? 0 : (held - 1) / capacity * capacity;
  if (held > 0 && selection.held.crc == image_.crcUpTo(held)) {
    const Object object{Type::Image, done, std::min(done + capacity, size)};
    const bool mayBeExecuted = held % capacity == 0 && held < size;
    const bool isDone = co_await finishObject(object, held, mayBeExecuted);
    if (isDone) done = object.end;
    report(done);
  }
  while (done < size) {
    const Object object{Type::Image, done, std::min(done + capacity, size)};
    co_await sendObject(object);
    done = object.end;
    report(done);
  }
}

// False when the light does not accept it so: then it has to be sent anew.
QCoro::Task<bool> DfuTransfer::finishObject(Object object, qsizetype from, bool mayBeExecuted) {
  const bool isWhole = from == object.end || co_await sendBytes(object, from);
  if (!isWhole) co_return false;
  const Failure failure = co_await failureOf(execute(object, mayBeExecuted));
  if (failure && !failure.as<Misfit>()) std::rethrow_exception(failure.error);
  co_return !failure;
}

// A packet may get lost on its way, unnoticed until the checksum. To create the object anew drops
// what the light has of it.
QCoro::Task<void> DfuTransfer::sendObject(Object object) {
  for (int attempt = 1; attempt <= kAttempts; ++attempt) {
    const QByteArray arguments =
        QByteArray(1, char(object.type)) + numberBytes(object.end - object.start);
    co_await request(Opcode::Create, arguments, 0);
    const bool isWhole = co_await sendBytes(object, object.start);
    if (!isWhole) continue;
    co_await execute(object, false);
    co_return;
  }
  throw Misfit(QStringLiteral("DFU offset or CRC mismatch at byte %1").arg(object.end));
}

// Answers whether all of it has arrived.
QCoro::Task<bool> DfuTransfer::sendBytes(Object object, qsizetype from) {
  const AdapterQualifiedCharacteristic packets{options_.deviceId, dfu_gatt::kService,
                                               dfu_gatt::kPacket};
  Content& content = contentOf(object.type);
  for (qsizetype at = from; at < object.end; at += chunkSize_) {
    requireWanted();
    const QByteArray chunk = content.bytes.mid(at, std::min(chunkSize_, object.end - at));
    co_await plugin_.write(packets, chunk, BleWriteMode::WithoutResponse, kLimit);
  }
  const QByteArray answer = co_await request(Opcode::Checksum, {}, 8);
  const Held expected{uint32_t(object.end), content.crcUpTo(object.end)};
  co_return Held{numberAt(answer, 0), numberAt(answer, 4)} == expected;
}

QCoro::Task<void> DfuTransfer::execute(Object object, bool mayBeExecuted) {
  const bool hadLink = !isLinkClosed_;
  const Failure failure = co_await failureOf(request(Opcode::Execute, {}, 0));
  if (!failure) co_return;
  // With the last object the light restarts, and may do so before it answers.
  const bool hasClosed = hadLink && isLinkClosed_;
  const bool isSilent = !options_.isProtocolSwitch && failure.as<Silence>();
  if (isLast(object) && (hasClosed || isSilent)) {
    isConfirmed_ = false;
    co_return;
  }
  const auto rejection = failure.as<Rejection>();
  if (mayBeExecuted && rejection && rejection->code == kNotPermitted) co_return;
  std::rethrow_exception(failure.error);
}

QCoro::Task<DfuTransfer::Selection> DfuTransfer::select(Type type) {
  const QByteArray answer = co_await request(Opcode::Select, QByteArray(1, char(type)), 12);
  const Selection selection{numberAt(answer, 0), {numberAt(answer, 4), numberAt(answer, 8)}};
  if (selection.capacity == 0) throw DfuError(QStringLiteral("Invalid DFU object capacity"));
  co_return selection;
}

QCoro::Task<QByteArray> DfuTransfer::request(Opcode opcode, QByteArray arguments,
                                             qsizetype payloadSize) {
  requireWanted();
  const auto failText = [opcode](const char* text, const QByteArray& answer) {
    return DfuError(QStringLiteral("%1 for opcode %2: %3")
                        .arg(QLatin1String(text))
                        .arg(int(opcode))
                        .arg(QString::fromLatin1(answer.toHex(' '))));
  };
  answer_ = Deferred<QByteArray>();  // Before the write: the light may be quick.
  const QFuture<QByteArray> coming = answer_.future();
  const AdapterQualifiedCharacteristic control{options_.deviceId, dfu_gatt::kService,
                                               dfu_gatt::kControl};
  co_await plugin_.write(control, QByteArray(1, char(opcode)) + arguments,
                         BleWriteMode::WithResponse, kLimit);
  const Failure failure = co_await failureOf(withTimeout(clock_, kLimit, coming));
  if (failure.as<TimeoutError>()) {
    throw Silence(
        QStringLiteral("Timed out waiting for DFU opcode %1 notification").arg(int(opcode)));
  }
  const QByteArray answer = coming.result();  // Throws what went wrong.

  if (answer.size() < 3 || uint8_t(answer[0]) != kAnswer || answer[1] != char(opcode)) {
    throw failText("Invalid DFU response", answer);
  }
  if (uint8_t(answer[2]) != kSuccess) throw Rejection(int(opcode), answer);
  if (answer.size() != 3 + payloadSize) throw failText("Invalid DFU response length", answer);
  co_return answer.mid(3);
}

bool DfuTransfer::isLast(const Object& object) const {
  return object.type == Type::Image && object.end == image_.bytes.size();
}

void DfuTransfer::requireWanted() const {
  if (options_.isCancelled()) throw DfuCancelled();
}

void DfuTransfer::report(qsizetype done) const {
  options_.onProgress(int(done * 100 / image_.bytes.size()));
}
