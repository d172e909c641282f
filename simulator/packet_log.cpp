/*
 * Appends each packet to a file as one line of JSON, in both directions and for all lights. The
 * log is a child of the plugin, which deletes it.
 */
#include "packet_log.h"

#include <QJsonDocument>
#include <QJsonObject>

#include "light_frame.h"
#include "log.h"
#include "simulated_ble_plugin.h"

PacketLog::PacketLog(const QString& path, const Clock& clock, SimulatedBlePlugin& lights)
    : QObject(&lights), clock_(clock), file_(path) {
  if (!file_.open(QIODevice::WriteOnly | QIODevice::Append)) {
    appLog(QStringLiteral("[PacketLog] %1: %2").arg(path, file_.errorString()));
    // Without a file nothing is connected, so write() isn't called.
    return;
  }
  for (const auto& light : lights.lights()) {
    connect(light.get(), &SimulatedLight::bytesTravelled, this,
            [this, id = light->address()](bool toTheLight, const QByteArray& bytes) {
              write(id, toTheLight, bytes);
            });
  }
}

void PacketLog::write(const QString& light, bool toTheLight, const QByteArray& bytes) {
  // AE 00 09 01 01 and a valid checksum give command 0009 and payload 01. Bytes that are no frame
  // are logged whole as payload.
  const auto frame = LightFrame::open(bytes);
  const auto hex = [](const QByteArray& value) { return QString::fromLatin1(value.toHex()); };
  const QJsonObject line{
      {QStringLiteral("time"), clock_.now().toString(Qt::ISODateWithMs)},
      {QStringLiteral("light"), light},
      {QStringLiteral("direction"),
       toTheLight ? QStringLiteral("toLight") : QStringLiteral("fromLight")},
      // Bytes without a frame have no command.
      {QStringLiteral("command"), frame ? hex(bytesOf(frame->command)) : QString()},
      {QStringLiteral("payload"), hex(frame ? frame->payload : bytes)}};
  file_.write(QJsonDocument(line).toJson(QJsonDocument::Compact) + '\n');
  // Each line leaves our buffer at once, so it can be read while the program runs.
  file_.flush();
}

#include "moc_packet_log.cpp"
