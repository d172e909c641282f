#include "wheel_gesture.h"

void WheelGesture::remember(const WheelPalette& palette, const ColorPickerCoordinator& coordinator,
                            const DeviceList& lights) {
  if (before_) return;
  before_ = Snapshot{.light = coordinator.activeDevice(),
                     .palette = palette.state(),
                     .selection = coordinator.selection()};
  for (const auto& light : lights) lights_.borrow(*light);
}

std::optional<WheelGesture::Snapshot> WheelGesture::close() {
  light_.reset();
  effects_.clear();
  return std::exchange(before_, std::nullopt);
}
