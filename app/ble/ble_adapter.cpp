#include "ble_adapter.h"

#include <QRegularExpression>
#include <cctype>

#include "enum_names.h"

namespace {

QString flag(bool value) { return value ? QStringLiteral("true") : QStringLiteral("false"); }

QString exceptionText(AdapterErrorType type, const QString& message, const QString& deviceId) {
  const QString device =
      deviceId.isEmpty() ? QString() : QStringLiteral(" (device: %1)").arg(deviceId);
  return QStringLiteral("AdapterException: %1%2 [type: %3]").arg(message, device, enumText(type));
}

// Six pairs of digits, which begin so far from each other. Asked several times for each packet, for
// which a regular expression is too slow.
bool isAddress(const QString& id, int distance) {
  if (id.size() != 5 * distance + 2) return false;
  for (int i = 0; i < id.size(); ++i) {
    const QChar c = id[i];
    const bool isSound =
        i % distance == 2 ? c == u':' || c == u'-' : std::isxdigit(uchar(c.toLatin1()));
    if (!isSound) return false;
  }
  return true;
}

}  // namespace

QString AdapterScanResult::toString() const {
  return QStringLiteral("AdapterScanResult(id: %1, name: %2, rssi: %3)")
      .arg(id, name, QString::number(rssi));
}

QString AdapterCharacteristic::toString() const {
  return QStringLiteral(
             "AdapterCharacteristic(uuid: %1, read: %2, write: %3, notify: %4, indicate: %5)")
      .arg(uuid, flag(read), flag(write), flag(notify), flag(indicate));
}

QString AdapterService::toString() const {
  QStringList texts;
  for (const auto& characteristic : characteristics) texts.append(characteristic.toString());
  return QStringLiteral("AdapterService(uuid: %1, characteristics: [%2])")
      .arg(uuid, texts.join(QStringLiteral(", ")));
}

AdapterException::AdapterException(AdapterErrorType type, const QString& message,
                                   const QString& deviceId, std::exception_ptr cause)
    : std::runtime_error(exceptionText(type, message, deviceId).toStdString()),
      type_(type),
      message_(message),
      deviceId_(deviceId),
      cause_(std::move(cause)) {}

AdapterConnectionStateUpdate::AdapterConnectionStateUpdate(QString deviceId,
                                                           AdapterConnectionState state,
                                                           QString errorText)
    : deviceId(std::move(deviceId)), state(state), errorText(std::move(errorText)) {
  const QString reason = this->errorText.trimmed();
  isFailure = !reason.isEmpty() &&
              reason != QStringLiteral("Device disconnected during connection") &&
              reason != QStringLiteral("Connection stream closed before settling");
}

QString AdapterConnectionStateUpdate::toString() const {
  return QStringLiteral("AdapterConnectionStateUpdate(id: %1, state: %2)")
      .arg(deviceId, enumText(state));
}

QString normalizeBleDeviceId(const QString& deviceId) {
  QString id = deviceId.trimmed();
  if (isAddress(id, 3)) return id.replace(u'-', u':');
  if (isAddress(id, 2)) {
    for (int place = 10; place > 0; place -= 2) id.insert(place, u':');
  }
  return id;
}

QString bleDeviceKey(const QString& deviceId) { return normalizeBleDeviceId(deviceId).toLower(); }

bool isTimeoutFailureText(const QString& text) {
  // Status 8 is how a Bluetooth stack says that the other side fell silent.
  static const QRegularExpression timeout(
      QStringLiteral("\\btimed?\\s*out\\b|gatt_conn_timeout|blegattcallbacktimeoutexception|"
                     "\\b(?:with\\s+status|connection\\s+status)\\s*[=:]?\\s*8\\b"),
      QRegularExpression::CaseInsensitiveOption);
  return timeout.match(text).hasMatch();
}

#include "moc_ble_adapter.cpp"
