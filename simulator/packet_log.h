#pragma once

#include <QFile>
#include <QObject>

#include "clock.h"

class SimulatedBlePlugin;

// What travels between the application and simulated lights, one JSON object a line: time, light,
// direction, command and payload in hex. Whoever follows the file sees each line at once.
class PacketLog : public QObject {
  Q_OBJECT

 public:
  PacketLog(const QString& path, const Clock& clock, SimulatedBlePlugin& lights);

 private:
  void write(const QString& light, bool toTheLight, const QByteArray& bytes);

  const Clock& clock_;
  QFile file_;
};
