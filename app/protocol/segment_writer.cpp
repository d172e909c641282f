#include "segment_writer.h"

#include "command_requests.h"
#include "light_session.h"

bool SegmentWriter::isBusy(const BleDevice& light) const {
  const auto state = lights_.value(light.deviceId());
  return state && state->busy;
}

std::optional<Clock::Milliseconds> SegmentWriter::lastWrite(const BleDevice& light) const {
  const auto state = lights_.value(light.deviceId());
  return state ? state->lastWrite : std::nullopt;
}

std::shared_ptr<SegmentWriter::Light> SegmentWriter::stateOf(const BleDevice& light) {
  auto& state = lights_[light.deviceId()];
  if (!state) state = std::make_shared<Light>();
  return state;
}

void SegmentWriter::writeNow(const std::shared_ptr<BleDevice>& light, const Segments& segments) {
  if (!isBusy(*light)) schedule(light, segments);
}

void SegmentWriter::schedule(const std::shared_ptr<BleDevice>& light, const Segments& segments) {
  const std::shared_ptr<Light> state = stateOf(*light);
  if (state->busy) {
    state->waiting = segments;
  } else {
    spawn(drain(light, state, segments, clock_), "[SegmentWriter]");
  }
}

void SegmentWriter::stop() {
  for (const auto& light : std::as_const(lights_)) light->waiting.reset();
}

QCoro::Task<void> SegmentWriter::drain(std::shared_ptr<BleDevice> device,
                                       std::shared_ptr<Light> light, Segments segments,
                                       Clock& clock) {
  light->busy = true;
  light->waiting = segments;
  while (const auto next = std::exchange(light->waiting, std::nullopt)) {
    light->lastWrite = clock.elapsed();
    const SendOptions options{.withoutResponse = true};
    // A frame that got lost is not worth a word: the next one is here already.
    co_await failureOf(device->session().send(phoneMicrophoneRhythmRequest(*next), options));
  }
  light->busy = false;
}
