#pragma once

#include "device_manager.h"

// What a light showed before something was tried on it: a drag, a preview, an effect in the making.
struct LightStateSnapshot {
  QString deviceId;
  LightLook look;

  // None when the light is not ready, or has told nothing yet. What a sunrise or a sunset does to a
  // light can't be put back, but its last colours or white can, and the dark after it.
  static std::optional<LightStateSnapshot> take(BleDevice& light, DeviceStatusService& status);
};

// Tells a light to look so, also one that was removed. False when the guard has stopped it; throws
// when the light does not take it.
QCoro::Task<bool> showLook(std::shared_ptr<BleDevice> light, LightLook look, SendGuard guard = {});

// Puts it back. No person's change: a scene keeps its lights, and nobody who watches for a person's
// hand hears of it. Stops before the next step when `guard` answers false.
//
// True when the light shows it again, or there is nothing left to do: the guard says so, or the
// light follows music by now. Never throws.
QCoro::Task<bool> restoreLightSnapshot(LightStateSnapshot snapshot, DeviceManager& lights,
                                       DeviceStatusService& status, SendGuard guard = {});
