#pragma once

#include <QObject>
#include <QString>

#include "clock.h"

class SimulatedBlePlugin;

// Keeps what simulated lights know in a file, so that they are still the same when the program
// starts again: their colours, their timers, and what they have used.
class LightMemory : public QObject {
  Q_OBJECT

 public:
  // The lights remember at once. A file that cannot be read is as good as none.
  LightMemory(const QString& path, Clock& clock, SimulatedBlePlugin& lights);
  ~LightMemory() override;

 private:
  void load();
  void save();

  const QString path_;
  SimulatedBlePlugin& lights_;
  Timer saving_;
};
