#pragma once

#include <vector>

#include "device_manager.h"
#include "light_entry.h"
#include "turns.h"

// Tells who writes colours whether a light is still the one that was meant, what it can do, and
// whether it can be reached. Follows the lights of the device manager.
class LightRegistry : public QObject {
  Q_OBJECT

 public:
  struct TrackedLight {
    std::shared_ptr<BleDevice> device;
    LightEntry entry;
  };

  LightRegistry(DeviceManager& devices, DeviceStatusService& status);
  ~LightRegistry() override;

  // The lights as they are now. Several changes within one event make one new revision, and changes
  // that nobody could see make none.
  const LightSnapshot& snapshot();

  // None when the light was removed or replaced, or is no light any more.
  std::optional<TrackedLight> lookup(const VersionedLightIdentity& identity);
  // The same for a writer: only a light that has let us in is controllable.
  std::optional<LightEntry> resolveLight(const VersionedLightIdentity& identity);
  // Whether the light has this colour to be changed, connected or not.
  bool isSlotWritable(const VersionedColorSlot& slot);

 signals:
  void changed(const LightSnapshot& now);

 private:
  class LightTracker;

  void sync();
  void rebuildSnapshot();

  DeviceManager& devices_;
  DeviceStatusService& status_;
  DeviceList followed_;
  std::vector<std::unique_ptr<LightTracker>> trackers_;
  LightSnapshot snapshot_;
  Coalesced rebuild_{[this] { rebuildSnapshot(); }};
};
