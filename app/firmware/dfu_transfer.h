#pragma once

#include <QObject>
#include <functional>
#include <optional>

#include "ble_plugin.h"
#include "dfu_package.h"
#include "tasks.h"

// Somebody no longer wanted the transfer.
struct DfuCancelled : std::runtime_error {
  DfuCancelled() : std::runtime_error("DFU cancelled") {}
};

struct DfuError : std::runtime_error {
  explicit DfuError(const QString& text) : std::runtime_error(text.toStdString()) {}
};

namespace dfu_gatt {
inline const QString kService = QStringLiteral("0000FE59-0000-1000-8000-00805F9B34FB");
inline const QString kControl = QStringLiteral("8EC90001-F315-4F60-9FB8-838830DAEA50");
inline const QString kPacket = QStringLiteral("8EC90002-F315-4F60-9FB8-838830DAEA50");
}  // namespace dfu_gatt

// Hands one package to a light that waits for it, by the Secure DFU protocol: in objects, of which
// the light checks and keeps each. What an earlier transfer has left there is not sent again.
class DfuTransfer {
 public:
  struct Options {
    QString deviceId;
    int mtu = 23;
    // A light that changes its kind has to confirm the end, since nobody can ask it afterwards.
    bool isProtocolSwitch = false;
    std::function<void(int percent)> onProgress = [](int) {};
    std::function<bool()> isCancelled = [] { return false; };
  };

  // The control point must be subscribed already.
  DfuTransfer(BlePlugin& plugin, Clock& clock, DfuPackage package, Options options);

  // Done when the light has all and restarts; false when it restarts without a word, which looks
  // like a link that was lost. Throws DfuCancelled, DfuError, or what the radio threw.
  QCoro::Task<bool> run();

 private:
  enum class Opcode : uint8_t {
    Create = 1,
    SetReceipts = 2,
    Checksum = 3,
    Execute = 4,
    Select = 6
  };
  enum class Type : uint8_t { InitPacket = 1, Image = 2 };
  // What the light holds of one kind.
  struct Held {
    uint32_t size = 0;
    uint32_t crc = 0;

    bool operator==(const Held&) const = default;
  };
  struct Selection {
    qsizetype capacity = 0;  // Of one object.
    Held held;
  };
  struct Object {
    Type type;
    qsizetype start;
    qsizetype end;
  };
  // Bytes to send, and the checksum of a growing part of them.
  struct Content {
    explicit Content(QByteArray bytes) : bytes(std::move(bytes)) {}

    const QByteArray bytes;
    uint32_t crcUpTo(qsizetype size);

   private:
    qsizetype checked_ = 0;
    uint32_t crc_ = 0;
  };

  QCoro::Task<void> sendInitPacket();
  QCoro::Task<void> sendImage();
  QCoro::Task<bool> finishObject(Object object, qsizetype from, bool mayBeExecuted);
  QCoro::Task<void> sendObject(Object object);

  QCoro::Task<Selection> select(Type type);
  QCoro::Task<bool> sendBytes(Object object, qsizetype from);
  QCoro::Task<void> execute(Object object, bool mayBeExecuted);
  QCoro::Task<QByteArray> request(Opcode opcode, QByteArray arguments, qsizetype payloadSize);

  Content& contentOf(Type type) { return type == Type::Image ? image_ : initPacket_; }
  bool isLast(const Object& object) const;
  void requireWanted() const;
  void report(qsizetype done) const;

  BlePlugin& plugin_;
  Clock& clock_;
  Content initPacket_;
  Content image_;
  const Options options_;
  const qsizetype chunkSize_;
  bool resumes_ = false;
  bool isLinkClosed_ = false;
  bool isConfirmed_ = true;
  Deferred<QByteArray> answer_;
  QObject listener_;
};
