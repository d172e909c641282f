#include "boot_loader.h"

#include <zlib.h>

#include <QtEndian>

#include "light_frame.h"

namespace {

enum Request : uint8_t {
  Create = 1,
  SetReceipts = 2,
  Checksum = 3,
  Execute = 4,
  Select = 6,
  Answer = 0x60
};

enum Result : uint8_t {
  Success = 1,
  NotSupported = 2,
  InvalidParameter = 3,
  TooLarge = 4,
  NotPermitted = 8,
  Failed = 10
};

constexpr uint8_t kCommandType = 1;
constexpr uint8_t kImageType = 2;
constexpr uint32_t kLargestCommand = 512;
constexpr uint32_t kLargestObject = 4096;

// Unlike everything else that travels to a light, these numbers go low byte first.
QByteArray numberBytes(uint32_t number) {
  QByteArray bytes(4, Qt::Uninitialized);
  qToLittleEndian(number, bytes.data());
  return bytes;
}

QByteArray state(const QByteArray& content) {
  const auto* bytes = reinterpret_cast<const Bytef*>(content.constData());
  return numberBytes(uint32_t(content.size())) +
         numberBytes(uint32_t(crc32(0, bytes, uInt(content.size()))));
}

}  // namespace

QByteArray BootLoader::answer(const QByteArray& request) {
  if (request.isEmpty()) return {};
  const uint8_t opcode = uint8_t(request[0]);
  if (opcode == faults.silentOn) return {};
  QByteArray payload;
  const uint8_t result = opcode == faults.refuses ? uint8_t(Failed) : obey(request, payload);
  if (isComplete_ && faults.restartsWithoutAnswer) return {};
  return QByteArray().append(char(Answer)).append(request[0]).append(char(result)) + payload;
}

uint8_t BootLoader::obey(const QByteArray& request, QByteArray& payload) {
  const uint8_t type = request.size() > 1 ? uint8_t(request[1]) : 0;
  switch (request[0]) {
    case SetReceipts:
      return request.size() == 3 ? Success : InvalidParameter;
    case Select:
      if (request.size() != 2 || type < kCommandType || type > kImageType) return InvalidParameter;
      selectsImage_ = type == kImageType;
      payload =
          numberBytes(selectsImage_ ? kLargestObject : kLargestCommand) + state(selected().all());
      return Success;
    case Create:
      if (request.size() != 6) return InvalidParameter;
      return create(type, qFromLittleEndian<uint32_t>(request.constData() + 2));
    case Checksum:
      payload = state(selected().all());
      return Success;
    case Execute:
      return execute();
    default:
      return NotSupported;
  }
}

uint8_t BootLoader::create(uint8_t type, uint32_t size) {
  selectsImage_ = type == kImageType;
  if (selectsImage_) {
    if (command_.executed.isEmpty()) return NotPermitted;
    if (size == 0 || size > wantedSize() - image_.executed.size()) return InvalidParameter;
    if (size > kLargestObject) return TooLarge;
  } else {
    if (size > kLargestCommand) return TooLarge;
    command_ = {};
    image_ = {};  // Another command is another image.
  }
  selected().object.clear();
  selected().objectSize = size;
  return Success;
}

uint8_t BootLoader::execute() {
  Content& content = selected();
  if (!selectsImage_ && content.object.isEmpty() && !content.executed.isEmpty()) return Success;
  if (content.object.isEmpty() || content.object.size() != content.objectSize) return NotPermitted;
  content.executed += std::exchange(content.object, {});
  content.objectSize = 0;
  return selectsImage_ ? executeImage() : uint8_t(Success);
}

uint8_t BootLoader::executeImage() {
  if (uint32_t(image_.executed.size()) < wantedSize()) return Success;
  const auto image = FirmwareImage::read(image_.executed);
  if (image && faults.refusesVersion && image->version == faults.refusesVersion) return Failed;
  isComplete_ = initPacketOf(image_.executed) == command_.executed;
  if (isComplete_) return Success;
  command_ = {};
  image_ = {};
  return Failed;
}

uint32_t BootLoader::wantedSize() const {
  return command_.executed.size() < 4 ? 0 : longAt(command_.executed, 0);
}

bool BootLoader::take(const QByteArray& packet) {
  Content& content = selected();
  const int count = selectsImage_ ? ++packets_ : -1;
  if (count != faults.losesPacket && content.object.size() + packet.size() <= content.objectSize) {
    content.object += packet;
  }
  return count != faults.losesLinkAfterPacket;
}

void BootLoader::onLinkEnded() {
  if (!faults.forgetsHalfAnObject) return;
  command_.object.clear();
  image_.object.clear();
}

std::optional<FirmwareImage> BootLoader::takeImage() {
  if (!std::exchange(isComplete_, false)) return {};
  command_ = {};
  return FirmwareImage::read(std::exchange(image_, {}).executed);
}

void BootLoader::write(QDataStream& memory) const {
  for (const Content* content : {&command_, &image_}) {
    memory << content->executed << content->object << content->objectSize;
  }
}

void BootLoader::read(QDataStream& memory) {
  for (Content* content : {&command_, &image_}) {
    memory >> content->executed >> content->object >> content->objectSize;
  }
}
