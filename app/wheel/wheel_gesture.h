#pragma once

#include "color_picker_coordinator.h"
#include "color_wheel_fsm.h"
#include "light_loans.h"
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
  };

  explicit WheelGesture(LightLoans& loans) : lights_(loans) {}

  ColorWheelFSM fsm;

  // Before the gesture changes anything, the selection included. The first one counts. The lights
  // are borrowed until the gesture is over.
  void remember(const WheelPalette& palette, const ColorPickerCoordinator& coordinator,
                const DeviceList& lights);
  void begin(const std::shared_ptr<BleDevice>& light) { light_ = light; }
  bool isOpen() const { return light_ != nullptr; }
  bool isOn(const std::shared_ptr<BleDevice>& light) const { return isOpen() && light_ == light; }

  void defer(Effect effect) { effects_.insert(int(effect)); }
  // Whether it was deferred. It is no longer.
  bool take(Effect effect) { return effects_.remove(int(effect)); }

  // Ends it. What it was before is handed over, to be put back or forgotten; so are the lights.
  std::optional<Snapshot> close();
  BorrowedLights& lights() { return lights_; }

 private:
  BorrowedLights lights_;
  std::shared_ptr<BleDevice> light_;
  std::optional<Snapshot> before_;
  QSet<int> effects_;
};
