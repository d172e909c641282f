#include "rhythm_group_status.h"

#include <QStringList>
#include <QVariant>
#include <algorithm>

namespace {

constexpr qsizetype kBasicSize = 28;
constexpr qsizetype kExtendedSize = 61;
constexpr int kProtocolVersion = 1;
constexpr int kRosterFlag = 0x80;
constexpr int kFirstConfirmedFlag = 0x10;

int byteAt(QByteArrayView bytes, qsizetype place) { return uint8_t(bytes.at(place)); }

std::array<uint8_t, 8> addressAt(QByteArrayView bytes, qsizetype place) {
  std::array<uint8_t, 8> address;
  const QByteArrayView part = bytes.sliced(place, 8);
  std::copy(part.begin(), part.end(), address.begin());
  return address;
}

QString hexOf(const std::array<uint8_t, 8>& address) {
  const QByteArray bytes(reinterpret_cast<const char*>(address.data()), address.size());
  return QString::fromLatin1(bytes.toHex().toUpper());
}

void check(bool valid, RhythmGroupParseErrorKind kind, const QString& message) {
  if (!valid) throw RhythmGroupParseException(kind, message);
}

void parseExtension(QByteArrayView bytes, RhythmGroupState& state) {
  state.musicRole = enumFromValue(byteAt(bytes, 28), RhythmGroupMusicRole::Unknown);
  state.peer = ZigbeeEui64{addressAt(bytes, 29)};
  const bool hasRoster = (state.flags & kRosterFlag) != 0 ||
                         state.networkRole == RhythmGroupNetworkRole::ExternalGateway;
  if (state.musicRole != RhythmGroupMusicRole::Leader || !hasRoster) return;
  state.followers.emplace();
  for (int slot = 0; slot < state.followerCount; ++slot) {
    state.followers->append({slot, ZigbeeEui64{addressAt(bytes, 37 + 8 * slot)},
                             (state.flags & (kFirstConfirmedFlag << slot)) != 0});
  }
}

}  // namespace

bool ZigbeeEui64::isValid() const {
  const auto all = [this](uint8_t value) {
    return std::all_of(bytes.begin(), bytes.end(), [value](uint8_t byte) { return byte == value; });
  };
  return !all(0x00) && !all(0xFF);
}

QString ZigbeeEui64::toHex() const { return hexOf(bytes); }

QString ZigbeeEui64::toString() const { return QStringLiteral("ZigbeeEui64(%1)").arg(toHex()); }

QString ZigbeeExtPanId::toHex() const { return hexOf(bytes); }

QString ZigbeeExtPanId::toString() const {
  return QStringLiteral("ZigbeeExtPanId(%1)").arg(toHex());
}

QString RhythmGroupMemberSlot::toString() const {
  return QStringLiteral("RhythmGroupMemberSlot(slot: %1, eui: %2, confirmed: %3)")
      .arg(QString::number(slot), eui.toHex(), QVariant(confirmed).toString());
}

QString RhythmGroupState::toString() const {
  const auto hex = [](int value, int digits) {
    return QStringLiteral("0x%1").arg(value, digits, 16, QChar(u'0'));
  };
  const QStringList fields{
      QStringLiteral("ext=") + QVariant(extended).toString(),
      QStringLiteral("ver=%1").arg(kProtocolVersion),
      QStringLiteral("op=") + enumText(operation),
      QStringLiteral("res=") + enumText(result),
      QStringLiteral("netRole=") + enumText(networkRole),
      QStringLiteral("musicRole=") + (musicRole ? enumText(*musicRole) : QStringLiteral("null")),
      QStringLiteral("count=%1").arg(followerCount),
      QStringLiteral("flags=") + hex(flags, 2),
      QStringLiteral("eui=") + eui.toHex(),
      QStringLiteral("extPan=") + extPan.toHex(),
      QStringLiteral("shortPan=") + hex(shortPan, 4),
      QStringLiteral("ch=%1").arg(channel),
      QStringLiteral("reserved=") + hex(reserved, 2)};
  return QStringLiteral("RhythmGroupState(%1)").arg(fields.join(QStringLiteral(", ")));
}

QByteArray RhythmGroupState::networkJoinDescriptor() const {
  QByteArray descriptor;
  for (const uint8_t byte : eui.bytes) descriptor.append(char(byte));
  for (const uint8_t byte : extPan.bytes) descriptor.append(char(byte));
  return descriptor.append(char(shortPan)).append(char(shortPan >> 8)).append(char(channel));
}

RhythmGroupParseException::RhythmGroupParseException(RhythmGroupParseErrorKind kind,
                                                     const QString& message)
    : std::runtime_error(QStringLiteral("RhythmGroupParseException(%1): %2")
                             .arg(enumText(kind), message)
                             .toStdString()),
      kind_(kind) {}

bool isRhythmGroupNotification(QByteArrayView bytes) {
  return bytes.size() >= 2 && bytes[0] == 0x7F && (bytes[1] == 0x30 || bytes[1] == 0x31);
}

QString describeRhythmGroupNotification(QByteArrayView bytes) {
  const QString length = QStringLiteral("len=%1").arg(bytes.size());
  if (!isRhythmGroupNotification(bytes)) return length;
  return QStringLiteral("rhythmGroupPrefix=7F%1 ").arg(byteAt(bytes, 1), 0, 16) + length;
}

RhythmGroupState parseRhythmGroupStatus(QByteArrayView bytes) {
  using Kind = RhythmGroupParseErrorKind;
  check(isRhythmGroupNotification(bytes), Kind::UnknownPrefix,
        QStringLiteral("Expected 7F 30 or 7F 31 prefix, got len=%1").arg(bytes.size()));
  const bool extended = bytes[1] == 0x31;
  const qsizetype size = extended ? kExtendedSize : kBasicSize;
  check(bytes.size() == size, Kind::InvalidLength,
        QStringLiteral("Expected 7F %1 length %2, got %3")
            .arg(extended ? 31 : 30)
            .arg(size)
            .arg(bytes.size()));
  check(bytes[2] == kProtocolVersion, Kind::UnsupportedProtocolVersion,
        QStringLiteral("Unsupported rhythm group protocol version: %1").arg(byteAt(bytes, 2)));
  check(byteAt(bytes, 6) <= 3, Kind::InvalidRegisteredCount,
        QStringLiteral("Registered follower count out of range (0..3): %1").arg(byteAt(bytes, 6)));

  RhythmGroupState state{
      .extended = extended,
      .operation = enumFromValue(byteAt(bytes, 3), RhythmGroupOperation::Unknown),
      .rawOperation = byteAt(bytes, 3),
      .result = enumFromValue(byteAt(bytes, 4), RhythmGroupLastResult::Unknown),
      .rawResult = byteAt(bytes, 4),
      .networkRole = enumFromValue(byteAt(bytes, 5), RhythmGroupNetworkRole::Unknown),
      .followerCount = byteAt(bytes, 6),
      .flags = byteAt(bytes, 7),
      .eui = {addressAt(bytes, 8)},
      .extPan = {addressAt(bytes, 16)},
      // The one number that lights send low byte first.
      .shortPan = byteAt(bytes, 24) | byteAt(bytes, 25) << 8,
      .channel = byteAt(bytes, 26),
      .reserved = byteAt(bytes, 27)};
  if (extended) parseExtension(bytes, state);
  return state;
}
