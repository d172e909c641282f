#pragma once

#include <optional>

#include "light_services.h"
#include "light_values.h"
#include "tasks.h"

// A light with a microphone can follow music by itself. What it does so is asked and changed in
// turn, one task after the other, and an answer only counts for the question that still matters.
class DeviceMicrophone {
 public:
  DeviceMicrophone(BleDevice& device, LightServices& services)
      : device_(device), services_(services) {}

  // Never throws: a light that is silent, gone or overtaken answers with the mode Unknown.
  QCoro::Task<DeviceMicSettings> read();
  // Throws when the light did not take it. The light's own word on it follows a moment later.
  QCoro::Task<void> stop();

  // The light has told its settings.
  void hear(const DeviceMicSettings& settings);
  // Whoever waits for the light's settings gets Unknown.
  void invalidateReads();

 private:
  QCoro::Task<DeviceMicSettings> readNow(int session, int epoch);
  QCoro::Task<DeviceMicSettings> ask();
  QCoro::Task<void> stopNow();

  BleDevice& device_;
  LightServices& services_;
  SerialQueue queue_;
  int readEpoch_ = 0;  // Grows with each invalidation.
  std::optional<Deferred<DeviceMicSettings>> pendingRead_;
};
