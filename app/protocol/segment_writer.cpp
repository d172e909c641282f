#include "segment_writer.h"

#include <algorithm>

#include "command_requests.h"
#include "light_session.h"

using namespace std::chrono_literals;

namespace {

constexpr int kMostUnanswered = 2;
constexpr auto kPatience = 1s;

QCoro::Task<void> end(std::vector<QFuture<void>> writes) {
  for (const QFuture<void>& write : writes) co_await failureOf(write);
}

}  // namespace

struct SegmentWriter::Light {
  Light(const std::shared_ptr<BleDevice>& device, Clock& clock, Follows follows)
      : device(device), clock(clock), follows(std::move(follows)), patience(clock) {}

  bool isBusy() const { return isWriting || (doesAcknowledge && unanswered >= kMostUnanswered); }
  bool hasAcknowledged(const Segments& segments) const {
    return doesAcknowledge && unanswered == 0 && segments == sent;
  }

  // It is as quick as the quickest since the last one that went out, so that no beat is softened.
  void prepare(Segments frame) {
    for (qsizetype i = 0; i < std::min(frame.size(), next.size()); ++i) {
      frame[i].transition = std::min(frame[i].transition, next[i].transition);
    }
    next = std::move(frame);
  }

  const std::weak_ptr<BleDevice> device;
  Clock& clock;
  const Follows follows;
  bool isWriting = false;
  QFuture<void> lastSent;
  bool doesAcknowledge = false;
  int unanswered = 0;
  Segments next;
  bool isNextDue = false;
  Segments sent;
  std::optional<Clock::Milliseconds> lastWrite;
  Timer patience;
  QObject listener;
};

bool SegmentWriter::isBusy(const BleDevice& light) const {
  const auto state = lights_.value(light.deviceId());
  return state && state->isBusy();
}

std::optional<Clock::Milliseconds> SegmentWriter::lastWrite(const BleDevice& light) const {
  const auto state = lights_.value(light.deviceId());
  return state ? state->lastWrite : std::nullopt;
}

std::shared_ptr<SegmentWriter::Light> SegmentWriter::stateOf(
    const std::shared_ptr<BleDevice>& device) {
  std::shared_ptr<Light>& state = lights_[device->deviceId()];
  if (state && state->device.lock() == device) return state;
  state = std::make_shared<Light>(device, clock_, follows_);
  QObject::connect(&device->session(), &LightSession::packetReceived, &state->listener,
                   [weak = std::weak_ptr(state)](const BlePacket& packet) {
                     const auto light = weak.lock();
                     if (!light || packet.command() != CommandType::PhoneMicrophoneRhythm) return;
                     light->doesAcknowledge = true;
                     light->unanswered = std::max(light->unanswered - 1, 0);
                     sendWaiting(light);
                   });
  return state;
}

void SegmentWriter::writeNow(const std::shared_ptr<BleDevice>& light, const Segments& segments) {
  if (!isBusy(*light)) schedule(light, segments);
}

void SegmentWriter::repeat(const std::shared_ptr<BleDevice>& light, const Segments& segments) {
  if (!stateOf(light)->hasAcknowledged(segments)) writeNow(light, segments);
}

void SegmentWriter::schedule(const std::shared_ptr<BleDevice>& light, const Segments& segments) {
  const std::shared_ptr<Light> state = stateOf(light);
  state->prepare(segments);
  state->isNextDue = true;
  sendWaiting(state);
}

void SegmentWriter::leaveOut(const std::shared_ptr<BleDevice>& light, const Segments& segments) {
  stateOf(light)->prepare(segments);
}

QFuture<void> SegmentWriter::stop() {
  std::vector<QFuture<void>> underWay;
  for (const auto& light : std::as_const(lights_)) {
    if (light->isWriting) underWay.push_back(light->lastSent);
    light->next.clear();
    light->isNextDue = false;
    light->sent.clear();  // From now on it shows something else.
  }
  return toFuture(end(std::move(underWay)));
}

void SegmentWriter::sendWaiting(const std::shared_ptr<Light>& light) {
  if (light->isBusy() || !std::exchange(light->isNextDue, false)) return;
  const Segments segments = std::exchange(light->next, {});
  const std::shared_ptr<BleDevice> device = light->device.lock();
  if (device && light->follows(device)) light->lastSent = toFuture(send(light, device, segments));
}

QCoro::Task<void> SegmentWriter::send(std::shared_ptr<Light> light,
                                      std::shared_ptr<BleDevice> device, Segments segments) {
  light->isWriting = true;
  light->lastWrite = light->clock.elapsed();
  light->sent = segments;
  ++light->unanswered;
  // An acknowledgement can get lost.
  light->patience.start(kPatience, [weak = std::weak_ptr(light)] {
    const auto light = weak.lock();
    if (std::exchange(light->unanswered, 0) > 0) light->sent.clear();  // Perhaps it got lost.
    sendWaiting(light);
  });
  SendOptions options{.withoutResponse = true};
  // A frame wakes a light that is off.
  if (!device->power()) {
    options.shows = [](LightLook& look) { look.power = look.isCovered = true; };
  }
  // A frame that got lost is not worth a word: the next one is here already.
  co_await failureOf(device->session().send(phoneMicrophoneRhythmRequest(segments), options));
  light->isWriting = false;
  sendWaiting(light);
}
