#pragma once

#include "draft_write_back.h"

// Brings a picked white to one light or several. Some lights never tell which whites they know, and
// one that has shown only colours since it came has not told yet: those get any of the usual ones.
class TemperatureWriteBack : public DraftWriteBack {
 public:
  TemperatureWriteBack(std::shared_ptr<ColorWriteSession> session, LightRegistry& lights,
                       DeviceStatusService& status, LightServices& services)
      : DraftWriteBack(std::move(session), lights, status, services) {}

  // A white that the light can't show does not reach it.
  void writeTemperature(const std::shared_ptr<BleDevice>& light, int kelvin, bool isFinal);
  // The nearest white that all of them can show. Where there is none, nothing reaches them.
  void writeTemperatureGroup(const DeviceList& lights, int kelvin, bool isFinal);

 private:
  void write(const DeviceList& lights, int kelvin, bool isFinal, const DeviceList& leaving);

  DeviceList asked_;
};
