#include "temperature_picker_controller.h"

#include <algorithm>
#include <cmath>

#include "log.h"

namespace {

int minimumOf(const BleDevice& light) { return light.temperatureMinimum().value_or(1000); }
int maximumOf(const BleDevice& light) { return light.temperatureMaximum().value_or(6500); }

}  // namespace

double kelvinToPickerPosition(int kelvin, int minimum, int maximum) {
  if (minimum >= maximum) return 0.5;
  const double warmest = 1e6 / minimum;
  const double coldest = 1e6 / maximum;
  return (1e6 / std::clamp(kelvin, minimum, maximum) - warmest) / (coldest - warmest);
}

int kelvinFromPickerPosition(double position, int minimum, int maximum) {
  if (minimum >= maximum) return minimum;
  const double mired = std::lerp(1e6 / minimum, 1e6 / maximum, std::clamp(position, 0.0, 1.0));
  return std::clamp(int(std::lround(1e6 / mired)), minimum, maximum);
}

TemperaturePickerController::TemperaturePickerController(
    std::shared_ptr<ColorPickerCoordinator> picker, std::shared_ptr<ColorWriteSession> session,
    LightRegistry& lights, DeviceStatusService& status, LightServices& services)
    : picker_(std::move(picker)),
      status_(status),
      writeBack_(std::move(session), lights, status, services) {}

void TemperaturePickerController::onInit() {
  cancels_ = picker_->onCancel([this](const QString&) { cancelPickerInteraction(); });
  connect(picker_.get(), &ColorPickerCoordinator::activeDeviceChanged, this,
          &TemperaturePickerController::bindLight);
  bindLight();
}

void TemperaturePickerController::onClose() {
  cancels_.end();
  cancelPickerInteraction();
  disconnect(picker_.get(), nullptr, this, nullptr);
  if (light_) disconnect(light_.get(), nullptr, this, nullptr);
}

void TemperaturePickerController::bindLight() {
  dragging_ = false;
  writeBack_.reset();
  if (light_) disconnect(light_.get(), nullptr, this, nullptr);
  light_ = picker_->activeDevice();
  if (!light_) return;
  storePosition({0.5, 0.5});
  showTemperature();
  const auto refresh = [this] {
    if (!dragging_) showTemperature();
  };
  for (const auto changed :
       {&BleDevice::colorTemperatureChanged, &BleDevice::temperatureMinimumChanged,
        &BleDevice::temperatureMaximumChanged}) {
    connect(light_.get(), changed, this, refresh);
  }
}

void TemperaturePickerController::showTemperature() {
  const auto scene = light_->shownScene();
  std::optional<int> kelvin = light_->colorTemperature();
  if (!kelvin && scene) kelvin = scene->colorTemperature;
  if (kelvin) kelvinByDevice_[light_->deviceId()] = *kelvin;
  const auto known = kelvinByDevice_.constFind(light_->deviceId());
  storeHasValue(known != kelvinByDevice_.cend());
  storePosition({position().x(), hasValue() ? positionOfKelvin(*known) : 0.5});
}

double TemperaturePickerController::positionOfKelvin(int kelvin) const {
  return kelvinToPickerPosition(kelvin, minimumOf(*light_), maximumOf(*light_));
}

bool TemperaturePickerController::isInRange(int kelvin) const {
  return kelvin >= minimumOf(*light_) && kelvin <= maximumOf(*light_);
}

bool TemperaturePickerController::isActiveDeviceControllable() const {
  return light_ && status_.isWritable(*light_);
}

bool TemperaturePickerController::beginDrag() {
  if (!isActiveDeviceControllable()) return false;
  picker_->beginGesture(this);
  dragging_ = true;
  return true;
}

void TemperaturePickerController::drag(QPointF position) {
  if (!dragging_) return;
  storePosition({std::clamp(position.x(), 0.0, 1.0), std::clamp(position.y(), 0.0, 1.0)});
  commitTemperature(false);
}

void TemperaturePickerController::endDrag() {
  if (!std::exchange(dragging_, false)) return;
  picker_->releaseGesture(this);
  commitTemperature(true);
  showLastWord();
}

// The light has it: a white that it refused springs back.
void TemperaturePickerController::showLastWord() {
  writeBack_.whenIdle().then(this, [this] {
    if (!dragging_ && light_) showTemperature();
  });
}

void TemperaturePickerController::cancelPickerInteraction() {
  dragging_ = false;
  picker_->releaseGesture(this);
  writeBack_.reset();
  showLastWord();
  emit interactionCancelled();
}

void TemperaturePickerController::commitTemperature(bool isFinal) {
  if (!isActiveDeviceControllable()) return;
  const int kelvin =
      kelvinFromPickerPosition(position().y(), minimumOf(*light_), maximumOf(*light_));
  storeHasValue(true);
  DeviceList lights{light_};
  for (const auto& other : picker_->secondaryDevices()) {
    if (status_.isWritable(*other)) lights.append(other);
  }
  for (const auto& light : lights) {
    kelvinByDevice_[light->deviceId()] = std::clamp(kelvin, minimumOf(*light), maximumOf(*light));
  }
  appLog(QStringLiteral("[SMOKE_COLOR_PICKER_WRITEBACK] event=commit_temperature device_id=%1 "
                        "is_on=true kelvin=%2 group_size=%3")
             .arg(light_->deviceId())
             .arg(kelvin)
             .arg(picker_->secondaryDevices().size() + 1));
  if (lights.size() == 1) {
    writeBack_.writeTemperature(light_, kelvin, isFinal);
  } else {
    writeBack_.writeTemperatureGroup(lights, kelvin, isFinal);
  }
}

#include "moc_temperature_picker_controller.cpp"
