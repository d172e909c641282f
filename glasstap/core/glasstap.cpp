/*
 * Answers the application's method calls and sends it events about the one capture that may run. A
 * session signals from any thread through RequestEmit, which posts a message to the main thread;
 * there OnPosted either emits at once or sets a timer for the rest of the interval. EmitEvent then
 * fetches the state and sends it. Sound settings are kept here as well as passed to the running
 * session, so that the next one starts with them.
 */
#include "glasstap.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "capture_error.h"
#include "capture_event.h"
#include "source_maps.h"

namespace desktop_capture {
namespace {

using channel::BoolIn;
using channel::IntegerIn;
using channel::List;
using channel::ListIn;
using channel::MethodError;
using channel::MethodReply;
using channel::NotImplemented;
using channel::NumberIn;
using channel::Value;
using namespace std::chrono_literals;

constexpr std::chrono::nanoseconds kEventInterval = 33ms;

// Values that are no numbers are left out, which shortens the list and can turn a palette of pairs
// into an odd count.
std::vector<float> FloatsOf(const List& list) {
  std::vector<float> floats;
  for (const Value& value : list) {
    if (const auto number = value.AsNumber()) floats.push_back(float(*number));
  }
  return floats;
}

// Here each value keeps its place: 300 becomes 255, -5 becomes 0, and what cannot be read as an
// integer becomes 0.
std::vector<uint8_t> BytesOf(const List& list) {
  std::vector<uint8_t> bytes;
  for (const Value& value : list) {
    bytes.push_back(uint8_t(std::clamp<int64_t>(value.AsInteger().value_or(0), 0, 255)));
  }
  return bytes;
}

// The numbers are x and y in turn, so at least one whole pair is needed.
bool IsPalette(const std::vector<float>& xy) { return xy.size() >= 2 && xy.size() % 2 == 0; }

}  // namespace

Glasstap::Glasstap(Ports ports, const Clock& clock, Send send)
    : ports_(std::move(ports)), clock_(clock), send_(std::move(send)) {
  ports_.main_thread->SetListener(this);
}

Glasstap::~Glasstap() { EndSession(); }

MethodReply Glasstap::HandleMethodCall(const channel::MethodCall& call) {
  const auto answer = [](Value value) {
    return [value](Glasstap&, const Value&) -> MethodReply { return value; };
  };
  using Method = std::function<MethodReply(Glasstap&, const Value&)>;
  // Built once and shared by all instances, which is why each entry gets the instance as an
  // argument instead of capturing it.
  static const std::map<std::string_view, Method> kMethods = {
      // Asking for permission is for systems that have one.
      {"checkPermission", answer(0)},
      {"requestPermission", answer(true)},
      {"supportsSystemSharingPicker", answer(false)},
      {"openSystemPermissionSettings", answer({})},
      {"relaunchApp", answer({})},
      {"presentSystemPicker", answer({})},
      {"getAvailableSources",
       [](Glasstap& self, const Value&) { return Value(SourceMaps(*self.ports_.sources)); }},
      {"startCapture", &Glasstap::StartCapture},
      {"stopCapture", &Glasstap::StopCapture},
      {"setAudioSensitivity", &Glasstap::SetAudioSensitivity},
      {"setRhythmMasterBrightness", &Glasstap::SetMasterBrightness},
      {"setRhythmPalette", &Glasstap::SetPalette},
      {"configureGraphicsAudioBaseScale", &Glasstap::SetBaseScale},
      {"startRhythmTrace", answer(true)},
  };
  const auto method = kMethods.find(call.method);
  if (method == kMethods.end()) return NotImplemented{};
  return method->second(*this, call.arguments);
}

void Glasstap::Listen() {
  is_listened_to_ = true;
  last_frame_sent_ = 0;  // So that the first event has a picture.
}

MethodReply Glasstap::StartCapture(const Value& arguments) {
  if (!arguments.As<channel::Map>()) {
    return MethodError{"invalid_arguments", "startCapture requires an argument map"};
  }
  // A missing type becomes -1 and fails the same check as one out of range.
  const int64_t type = IntegerIn(arguments, "targetType", -1);
  if (type < 0 || type > 2) {
    return MethodError{"invalid_target", "targetType must be display, window, or audioOnly"};
  }
  // The arguments are checked before this, so a malformed call leaves the running capture alone. A
  // start that fails later has already ended it.
  EndSession();
  ports_.main_thread->FindHostWindow();
  // The session stays local until it has started. If Start throws, its destructor stops whatever
  // was already running, and `session_` remains empty.
  auto session = NewSession();
  try {
    session->Start({.target = {TargetType(type), IntegerIn(arguments, "targetId", 0)},
                    .enable_audio = BoolIn(arguments, "enableAudio", true)});
  } catch (const CaptureError& error) {
    return MethodError{"capture_start_failed", error.what()};
  }
  InstallSession(std::move(session));
  return Value(true);
}

MethodReply Glasstap::StopCapture(const Value&) {
  const int64_t frames = EndSession();
  // Sent directly, without waiting for the interval, and also when no capture was running; the
  // count is then 0.
  if (is_listened_to_) send_(StoppedEvent(frames));
  return Value();
}

MethodReply Glasstap::SetAudioSensitivity(const Value& arguments) {
  settings_.sensitivity = int(std::clamp<int64_t>(IntegerIn(arguments, "level", 1), 0, 3));
  if (session_) session_->sound_feed().SetSensitivity(settings_.sensitivity);
  return Value(true);
}

MethodReply Glasstap::SetMasterBrightness(const Value& arguments) {
  const double value = NumberIn(arguments, "value", 1);
  // Written so that NaN, for which the comparison is false, gives 1. Otherwise 1.5 becomes 1 and
  // -0.2 becomes 0.
  settings_.master_brightness = float(std::max(value < 1 ? value : 1.0, 0.0));
  if (session_) session_->sound_feed().SetMasterBrightness(settings_.master_brightness);
  return Value(true);
}

MethodReply Glasstap::SetPalette(const Value& arguments) {
  settings_.palette_xy = FloatsOf(ListIn(arguments, "xyPairs"));
  settings_.palette_rgb = BytesOf(ListIn(arguments, "rgbBytes"));
  const bool is_palette = IsPalette(settings_.palette_xy);
  // With an odd or empty list of pairs the running capture keeps the palette it has, and the
  // application gets false.
  if (session_ && is_palette) {
    session_->sound_feed().SetPalette(settings_.palette_xy, settings_.palette_rgb);
  }
  return Value(is_palette);
}

MethodReply Glasstap::SetBaseScale(const Value& arguments) {
  const double value = NumberIn(arguments, "baseScale", 1);
  // Clamping would let NaN through. The former scale stays in force.
  if (!std::isfinite(value)) return Value(false);
  settings_.base_scale = float(std::clamp(value, 0.0, 5.0));
  if (session_) session_->sound_feed().SetBaseScale(settings_.base_scale);
  return Value(true);
}

std::unique_ptr<CaptureSession> Glasstap::NewSession() {
  // The callback holds `this`, so a session must not outlive the plug-in. The settings below are
  // applied before Start, ahead of the first packet.
  auto session = std::make_unique<CaptureSession>(*ports_.frames, *ports_.sound, clock_,
                                                  [this] { RequestEmit(); });
  SoundFeed& feed = session->sound_feed();
  feed.SetSensitivity(settings_.sensitivity);
  feed.SetMasterBrightness(settings_.master_brightness);
  feed.SetBaseScale(settings_.base_scale);
  if (!settings_.palette_xy.empty()) feed.SetPalette(settings_.palette_xy, settings_.palette_rgb);
  return session;
}

void Glasstap::InstallSession(std::unique_ptr<CaptureSession> session) {
  session_ = std::move(session);
  ports_.main_thread->HoldPreciseTimers(true);
  // Without a last emission the first event need not wait, and the frame count starts anew with
  // each session.
  last_emission_.reset();
  last_frame_sent_ = 0;
  RequestEmit();
}

int64_t Glasstap::EndSession() {
  int64_t frames = 0;
  if (session_) {
    frames = session_->TakeState(0).processed_frames;
    // Destroying the session waits for its threads and sources, so it can request nothing
    // afterwards. Only then can the flag below be cleared for good.
    session_.reset();
    ports_.main_thread->HoldPreciseTimers(false);
  }
  // The timer that would have cleared the flag is stopped next. Left true, it would keep
  // RequestEmit from ever posting again.
  is_emit_pending_ = false;
  ports_.main_thread->StopTimer();
  return frames;
}

// The exchange is atomic: when two threads ask at the same time, just one finds false and posts.
void Glasstap::RequestEmit() {
  // One message stands for all that happens until it is served.
  if (!is_emit_pending_.exchange(true)) ports_.main_thread->Post();
}

// The flag stays set while the timer runs, so further changes post nothing. With an event at 100
// ms and now 110 ms, the timer gets 23 ms; a rest of 0.4 ms is cut to 0 and raised to 1.
void Glasstap::OnPosted() {
  if (last_emission_) {
    const auto wait = *last_emission_ + kEventInterval - clock_.Now();
    if (wait > 0ns) {
      const auto delay = std::chrono::duration_cast<std::chrono::milliseconds>(wait);
      return ports_.main_thread->StartTimer(std::max(delay, 1ms));
    }
  }
  EmitEvent();
}

void Glasstap::EmitEvent() {
  // Cleared before the state is copied, so a change that comes after the copy posts a new message.
  // Cleared afterwards, that change could go untold.
  is_emit_pending_ = false;
  if (!session_) return;
  if (is_listened_to_) {
    const CaptureFrameState state = session_->TakeState(last_frame_sent_);
    send_(EventOf(state));
    // Moves on only when a picture was sent, so that TakeState leaves out just those that the
    // listener has had.
    if (state.frame) last_frame_sent_ = state.processed_frames;
  }
  // Taken after sending, so the interval runs from the end of the listener's work. The session is
  // told the same moment, to time its next picture by it.
  last_emission_ = clock_.Now();
  // Who has just heard it may have ended the capture.
  if (session_) session_->HoldUntil(*last_emission_ + kEventInterval);
}

}  // namespace desktop_capture
