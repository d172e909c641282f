#include "wheel_gesture.h"

void WheelGesture::remember(const WheelPalette& palette, const ColorPickerCoordinator& coordinator,
                            const DeviceList& lights) {
  if (before_) return;
  before_ = Snapshot{.light = coordinator.activeDevice(),
                     .palette = palette.state(),
                     .selection = coordinator.selection(),
                     .lights = {}};
  for (const auto& light : lights) {
    // One that is still on its way back has not arrived at what it showed.
    const auto earlier = restoring_->constFind(light->deviceId());
    const auto shown = earlier != restoring_->cend() ? std::optional(*earlier)
                                                     : LightStateSnapshot::take(*light, status_);
    restoring_->remove(light->deviceId());
    if (shown) before_->lights.append(*shown);
  }
}

std::optional<WheelGesture::Snapshot> WheelGesture::close() {
  light_.reset();
  effects_.clear();
  return std::exchange(before_, std::nullopt);
}

void WheelGesture::putBack(const QList<LightStateSnapshot>& lights,
                           const QFuture<void>& writesDone) {
  for (const LightStateSnapshot& shown : lights) {
    restoring_->insert(shown.deviceId, shown);
    spawn(restore(restoring_, shown, writesDone, devices_, status_), "[ColorWheel]");
  }
}

QCoro::Task<void> WheelGesture::restore(std::shared_ptr<Restoring> restoring,
                                        LightStateSnapshot shown, QFuture<void> writesDone,
                                        DeviceManager& devices, DeviceStatusService& status) {
  const QString id = shown.deviceId;
  const SendGuard isWanted = [restoring, id] { return restoring->contains(id); };
  co_await writesDone;
  co_await restoreLightSnapshot(shown, devices, status, isWanted);
  restoring->remove(id);
}
