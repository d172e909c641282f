#include "layout_preview_output.h"

#include <QPointer>
#include <algorithm>

#include "color_maths.h"

void LayoutPreviewOutput::show(const LayoutPreviewState& state) {
  if (!std::exchange(isOn_, true)) ++session_;
  for (const auto& light : devices_.connectedDevices()) {
    const QList<QColor> colors = state.colors.value(light->deviceId());
    // Somebody may sleep beside one that is off: it only lights up for whoever looks for it. One
    // that is about to wake them goes on.
    const bool isAsked = light->deviceId() == state.newlySelected || borrowed_.has(*light);
    if (colors.isEmpty() || !(light->power() || isAsked) || light->isFading()) continue;
    if (!borrowed_.borrow(*light)) continue;
    color(*light, colors);
    if (light->deviceId() == state.newlySelected) spawn(identify(light), "[LayoutPreviewOutput]");
  }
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
  borrowed_.mark(light, picked);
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
  borrowed_.giveBack();
}

#include "moc_layout_preview_output.cpp"
