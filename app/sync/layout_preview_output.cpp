#include "layout_preview_output.h"

#include <QPointer>
#include <algorithm>

#include "color_maths.h"
#include "log.h"

void LayoutPreviewOutput::show(const LayoutPreviewState& state) {
  if (!std::exchange(isOn_, true)) ++session_;
  for (const auto& light : devices_.connectedDevices()) {
    const QList<QColor> colors = state.colors.value(light->deviceId());
    if (colors.isEmpty() || !remember(*light)) continue;
    color(*light, colors);
    if (light->deviceId() == state.newlySelected) spawn(identify(light), "[LayoutPreviewOutput]");
  }
}

// False for a light that shows something that nobody could put back, such as a sunrise.
bool LayoutPreviewOutput::remember(BleDevice& light) {
  const std::shared_ptr<BleDevice> key = light.shared_from_this();
  if (before_.contains(key)) return true;
  const auto before = LightStateSnapshot::take(light, status_);
  if (before) before_.emplace(key, Remembered{*before});
  return before.has_value();
}

void LayoutPreviewOutput::color(BleDevice& light, const QList<QColor>& colors) {
  const int points = std::max(1, light.capabilities().colorPointCount());
  QList<PickedColor> picked;
  for (qsizetype i = 0; i < points; ++i) {
    const QColor color = colors[points <= colors.size() ? i : colors.size() * i / points];
    picked << PickedColor::create(rgbToXy(RgbColor::of(color)), {0, 0}, color);
  }
  // While one light is dragged, the others need not hear the same again and again.
  if (shown_.value(&light) == picked && light.pickedColors() == picked) return;
  shown_[&light] = picked;
  light.setColors(picked);
}

// Only the clock still knows of the light meanwhile, and must not keep it.
QCoro::Task<void> LayoutPreviewOutput::identify(std::weak_ptr<BleDevice> blinking) {
  const QPointer self(this);
  const int session = session_;
  double before = 1;
  {
    const std::shared_ptr<BleDevice> light = blinking.lock();
    if (!light || blinking_.contains(light.get())) co_return;  // It comes back by itself.
    if (light->brightness() > 0.05) before = light->brightness();
    blinking_.insert(light.get());
    light->setBrightness(0.15);
  }
  co_await clock_.wait(std::chrono::milliseconds(180));
  const std::shared_ptr<BleDevice> light = blinking.lock();
  if (!self || !light) co_return;
  blinking_.remove(light.get());
  if (session == session_ && status_.isDeviceReady(*light)) light->setBrightness(before);
}

void LayoutPreviewOutput::restore() {
  if (!std::exchange(isOn_, false)) return;
  ++session_;
  shown_.clear();
  const auto lights = before_;  // Some are done, and forgotten, at once.
  for (const auto& [light, before] : lights) spawn(putBack(light), "[LayoutPreviewOutput]");
}

QCoro::Task<void> LayoutPreviewOutput::putBack(std::shared_ptr<BleDevice> light) {
  const auto alive = shared_from_this();
  const auto underWay = devices_.beginRestoration();
  const LightStateSnapshot before = before_.at(light).state;
  const SendGuard isWanted = [this, session = session_] { return session_ == session; };
  if (status_.isDeviceReady(*light)) {
    // Sends first whatever colour still waits, or that would come last.
    const Failure failure = co_await failureOf(light->setPower(true, {.skipControlHook = true}));
    if (failure) {
      appLog(QStringLiteral("[LayoutPreviewOutput] failed device=%1 error=%2")
                 .arg(light->deviceId(), failure.text()));
    }
    if (!isWanted()) co_return;
  }
  const bool isBack = co_await restoreLightSnapshot(before, devices_, status_, isWanted);
  if (!isWanted()) co_return;
  const bool isRemoved = devices_.findById(light->deviceId()) != light;
  if (isBack || isRemoved) {
    before_.erase(light);
  } else {
    putBackOnReturn(light);
  }
}

void LayoutPreviewOutput::putBackOnReturn(const std::shared_ptr<BleDevice>& light) {
  std::shared_ptr<QObject>& watch = before_.at(light).returnWatch;
  watch = std::make_shared<QObject>();
  connect(&status_.watchPresence(*light), &DeviceStatus::linkStateChanged, watch.get(),
          [this, light = light.get()] {
            if (isOn_ || !status_.isDeviceReady(*light)) return;
            const auto returned = light->shared_from_this();
            before_.at(returned).returnWatch.reset();
            spawn(putBack(returned), "[LayoutPreviewOutput]");
          });
}

#include "moc_layout_preview_output.cpp"
