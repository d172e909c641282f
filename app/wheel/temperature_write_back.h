#pragma once

#include <map>

#include "draft_write_back.h"

// Brings a picked white to one light or several. A light that has shown only colours since it came
// has not told which whites it knows. It is asked when a white is picked, which waits for the
// answer.
class TemperatureWriteBack : public DraftWriteBack {
 public:
  TemperatureWriteBack(std::shared_ptr<ColorWriteSession> session, LightRegistry& lights,
                       DeviceStatusService& status, LightServices& services)
      : DraftWriteBack(std::move(session), lights, status), services_(services) {}
  ~TemperatureWriteBack();

  // A white that the light can't show does not reach it.
  void writeTemperature(const std::shared_ptr<BleDevice>& light, int kelvin, bool isFinal);
  // The nearest white that all of them can show. Where there is none, nothing reaches them.
  void writeTemperatureGroup(const DeviceList& lights, int kelvin, bool isFinal);

 private:
  struct Waiting {
    explicit Waiting(Clock& clock) : limit(clock) {}
    std::shared_ptr<void> wish;  // The screens show it already.
    Timer limit;
    QObject listener;
  };

  void write(const DeviceList& lights, int kelvin, bool isFinal,
             const std::function<void(BleDevice&)>& afterwards);
  void askForWhites(const std::shared_ptr<BleDevice>& light);
  void writeOnceKnown(const std::shared_ptr<BleDevice>& light, int kelvin,
                      const std::function<void(BleDevice&)>& afterwards);

  LightServices& services_;
  DeviceList asked_;
  std::map<std::shared_ptr<BleDevice>, Waiting> waiting_;
};
