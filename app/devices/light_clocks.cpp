/*
 * Polls once a minute for a jump of the date against elapsed time.
 */
#include "light_clocks.h"

using namespace std::chrono_literals;

LightClocks::LightClocks(DeviceManager& devices, Clock& clock)
    : devices_(devices), clock_(clock), told_(dateAhead()), checking_(clock) {
  checking_.startRepeating(1min, [this] { check(); });
}

Clock::Milliseconds LightClocks::dateAhead() const {
  return Clock::Milliseconds(clock_.now().toMSecsSinceEpoch()) - clock_.elapsed();
}

void LightClocks::check() {
  const Clock::Milliseconds ahead = dateAhead();
  if (std::chrono::abs(ahead - told_) < 1s) return;
  // Taken over before the sending, so smaller shifts add up against the last telling until they
  // reach a second.
  told_ = ahead;
  for (const auto& light : devices_.connectedDevices()) spawn(light->tellTime(), "[LightClocks]");
}
