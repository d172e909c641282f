#pragma once

#include <QByteArray>
#include <QList>
#include <QString>
#include <array>
#include <optional>
#include <stdexcept>

#include "rhythm_group_enums.h"

// What a light reports about the group in which lights follow the same music by themselves. These
// notifications are no packets: they have a shape of their own. Nothing in them belongs in a log,
// so their texts are for tests and the debugger.

// The address of a light in its Zigbee network.
struct ZigbeeEui64 {
  std::array<uint8_t, 8> bytes{};

  // All zeros and all ones stand for no address.
  bool isValid() const;
  QString toHex() const;
  QString toString() const;
  bool operator==(const ZigbeeEui64&) const = default;
};

struct ZigbeeExtPanId {
  std::array<uint8_t, 8> bytes{};

  QString toHex() const;
  QString toString() const;
  bool operator==(const ZigbeeExtPanId&) const = default;
};

struct RhythmGroupMemberSlot {
  int slot = 0;  // 0..2
  ZigbeeEui64 eui;
  bool confirmed = false;

  QString toString() const;
  bool operator==(const RhythmGroupMemberSlot&) const = default;
};

struct RhythmGroupState {
  // Only the extended form tells the role in the music, the peer and others.
  bool extended = false;
  RhythmGroupOperation operation = RhythmGroupOperation::Unknown;
  int rawOperation = 0;
  RhythmGroupLastResult result = RhythmGroupLastResult::Unknown;
  int rawResult = 0;
  RhythmGroupNetworkRole networkRole = RhythmGroupNetworkRole::Unknown;
  int followerCount = 0;  // 0..3
  int flags = 0;
  ZigbeeEui64 eui;
  ZigbeeExtPanId extPan;
  int shortPan = 0;
  int channel = 0;
  int reserved = 0;
  std::optional<RhythmGroupMusicRole> musicRole = {};
  std::optional<ZigbeeEui64> peer = {};
  std::optional<QList<RhythmGroupMemberSlot>> followers = {};  // Only told by a leader.

  // The light has left its group and forgotten it.
  bool isCleared() const { return reserved != 0; }
  // What another light needs to join the network: 19 bytes.
  QByteArray networkJoinDescriptor() const;
  QString toString() const;
};

class RhythmGroupParseException : public std::runtime_error {
 public:
  RhythmGroupParseException(RhythmGroupParseErrorKind kind, const QString& message);
  RhythmGroupParseErrorKind kind() const { return kind_; }

 private:
  RhythmGroupParseErrorKind kind_;
};

bool isRhythmGroupNotification(QByteArrayView bytes);
// For logs: which form, and how long.
QString describeRhythmGroupNotification(QByteArrayView bytes);
// Throws RhythmGroupParseException.
RhythmGroupState parseRhythmGroupStatus(QByteArrayView bytes);
