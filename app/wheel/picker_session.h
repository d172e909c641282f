#pragma once

#include "color_wheel_controller.h"
#include "lights_watch.h"

class DeviceColorWriter;

// One open colour picker: which lights it means, its two wheels, and the road on which their
// colours travel. What was picked last arrives also after the picker has closed.
class PickerSession : public PageController {
  Q_OBJECT

 public:
  PickerSession(const std::shared_ptr<BleDevice>& light, const PickerServices& services,
                DeviceColorWriter& writer);

  // Registers itself, its coordinator and its wheels for the page that is being opened. A wheel is
  // made when somebody first looks for it.
  static std::shared_ptr<PickerSession> open(Container& container,
                                             const std::shared_ptr<BleDevice>& light,
                                             const PickerServices& services,
                                             DeviceColorWriter& writer);
  // The tag under which a wheel is registered.
  static QString tagOf(WheelKind kind);

  const std::shared_ptr<ColorPickerCoordinator>& coordinator() const { return coordinator_; }
  const std::shared_ptr<ColorWriteSession>& writes() const { return writes_; }

 protected:
  void onInit() override;

 private:
  const PickerServices services_;
  const std::shared_ptr<ColorWriteSession> writes_;
  const std::shared_ptr<ColorPickerCoordinator> coordinator_;
  LightsWatch watch_{{.look = {&BleDevice::powerChanged}}, [this] { part_.request(); }};
  DeviceList recolored_;  // By a scene, another app, or at the light itself.
  Coalesced part_{[this] {
    coordinator_->partWhatIsDark();
    coordinator_->partWhatDiffers(std::exchange(recolored_, {}));
  }};
};
