#pragma once

#include "device_manager.h"

// Lights wake people by clocks of their own, which they get from the computer as they connect.
// Those that are connected when the computer's clock is put right get it again.
class LightClocks {
 public:
  LightClocks(DeviceManager& devices, Clock& clock);

 private:
  void check();
  Clock::Milliseconds dateAhead() const;  // Of the time that has passed.

  DeviceManager& devices_;
  Clock& clock_;
  Clock::Milliseconds told_;  // As far was it ahead when the lights got it.
  Timer checking_;
};
