#pragma once

#include <QByteArray>
#include <QDataStream>
#include <cstdint>
#include <optional>

#include "firmware_image.h"

// What can go wrong while a light takes new firmware, on demand.
struct FirmwareFaults {
  // Packets of the image, counted from when the light began to wait for firmware. 0: never.
  int losesPacket = 0;
  int losesLinkAfterPacket = 0;
  bool forgetsHalfAnObject = false;    // When the link ends.
  uint8_t refuses = 0;                 // Requests that begin so.
  uint8_t silentOn = 0;                // The same.
  bool restartsWithoutAnswer = false;  // To the request that completes the image.
  bool keepsOldVersion = false;
  int refusesVersion = 0;  // Once it has all of it. It goes on waiting for another.
};

// The part of a light that takes new firmware, object by object. Only what has been executed is
// sure to last: whoever creates an object anew drops what the last one held.
class BootLoader {
 public:
  FirmwareFaults faults;

  // Begins to count packets. What it holds of an image stays.
  void start() { packets_ = 0; }
  // Empty for a request that it leaves unanswered.
  QByteArray answer(const QByteArray& request);
  // False when the link breaks with this packet.
  bool take(const QByteArray& packet);
  void onLinkEnded();

  // With half an image in it the light cannot shine.
  bool holdsPart() const { return image_.offset() > 0; }
  // The whole image, once. Then the boot loader is empty.
  std::optional<FirmwareImage> takeImage();

  void write(QDataStream& memory) const;
  void read(QDataStream& memory);

 private:
  // Everything of one kind: what was executed, and the object that is coming in.
  struct Content {
    QByteArray executed;
    QByteArray object;
    uint32_t objectSize = 0;

    QByteArray all() const { return executed + object; }
    qsizetype offset() const { return executed.size() + object.size(); }
  };

  uint8_t obey(const QByteArray& request, QByteArray& payload);
  uint8_t create(uint8_t type, uint32_t size);
  uint8_t execute();
  uint8_t executeImage();
  Content& selected() { return selectsImage_ ? image_ : command_; }
  uint32_t wantedSize() const;

  Content command_;
  Content image_;
  bool selectsImage_ = false;
  int packets_ = 0;
  bool isComplete_ = false;
};
