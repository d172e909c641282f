#pragma once

#include "color_picker_coordinator.h"
#include "color_wheel_fsm.h"
#include "light_state_snapshot.h"
#include "wheel_palette.h"

// What a person does on the wheel from taking hold of a pin to letting go: what all looked like
// before, and what has to wait until the end.
class WheelGesture {
 public:
  enum class Effect { WritebackDevice, ExitSceneToColor, ReloadFromDevice };

  struct Snapshot {
    std::shared_ptr<BleDevice> light;
    WheelPalette::State palette;
    ColorPickerCoordinator::Selection selection;
    QList<LightStateSnapshot> lights;
  };

  WheelGesture(DeviceManager& devices, DeviceStatusService& status)
      : devices_(devices), status_(status) {}

  ColorWheelFSM fsm;

  // Before the gesture changes anything, the selection included. The first one counts.
  void remember(const WheelPalette& palette, const ColorPickerCoordinator& coordinator,
                const DeviceList& lights);
  void begin(const std::shared_ptr<BleDevice>& light) { light_ = light; }
  bool isOpen() const { return light_ != nullptr; }
  bool isOn(const std::shared_ptr<BleDevice>& light) const { return isOpen() && light_ == light; }

  void defer(Effect effect) { effects_.insert(int(effect)); }
  // Whether it was deferred. It is no longer.
  bool take(Effect effect) { return effects_.remove(int(effect)); }

  // Ends it. What it was before is handed over, to be put back or forgotten.
  std::optional<Snapshot> close();

  // Shows again what the lights showed, once the colours that are on their way have arrived. A new
  // gesture on a light is worth more.
  void putBack(const QList<LightStateSnapshot>& lights, const QFuture<void>& writesDone);

 private:
  // What is still being put back, also after the page has gone.
  using Restoring = QHash<QString, LightStateSnapshot>;
  static QCoro::Task<void> restore(std::shared_ptr<Restoring> restoring, LightStateSnapshot shown,
                                   QFuture<void> writesDone, DeviceManager& devices,
                                   DeviceStatusService& status);

  DeviceManager& devices_;
  DeviceStatusService& status_;
  std::shared_ptr<BleDevice> light_;
  std::optional<Snapshot> before_;
  QSet<int> effects_;
  std::shared_ptr<Restoring> restoring_ = std::make_shared<Restoring>();
};
