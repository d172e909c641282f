/*
 * Merges pictures, sound packets and a regular look at the music into one state, though they come
 * from different threads. Each change is made under the mutex, and `changed_` then tells the owner
 * to fetch a copy with TakeState. Pictures are rationed before they are taken: WantsFrame grants a
 * turn and TimeToNextFrame says when to ask again. When either source is lost, the whole capture
 * counts as over.
 */
#include "capture_session.h"

#include <algorithm>
#include <utility>

#include "capture_error.h"

namespace desktop_capture {
namespace {

using std::chrono::nanoseconds;
using namespace std::chrono_literals;

constexpr nanoseconds kFrameInterval = 33ms;
constexpr nanoseconds kTickInterval = 20ms;
constexpr nanoseconds kFirstFps = 250ms;

}  // namespace

CaptureSession::CaptureSession(FrameGrabber& frames, SoundInput& sound, const Clock& clock,
                               std::function<void()> changed)
    : frames_(frames), sound_(sound), clock_(clock), changed_(std::move(changed)) {}

CaptureSession::~CaptureSession() {
  // Assigning an empty thread asks the old one to stop and joins it, so no tick runs while the
  // sources stop and the members go.
  ticks_ = {};
  frames_.Stop();
  sound_.Stop();
}

void CaptureSession::Start(const CaptureRequest& request) {
  const bool has_frames = request.target.type != TargetType::kAudioOnly;
  if (!has_frames && !request.enable_audio) {
    throw CaptureError("audio-only capture requires enableAudio=true");
  }
  // Both are set before any source starts, because its first call may come at once from another
  // thread and `started_` has no lock.
  started_ = clock_.Now();
  state_.is_capturing = true;
  if (request.enable_audio) sound_.Start(*this);
  if (has_frames) frames_.Start(request.target, *this);
  if (request.enable_audio) {
    ticks_ = std::jthread([this](std::stop_token stop) { TickUntilStopped(std::move(stop)); });
  }
  changed_();
}

CaptureFrameState CaptureSession::TakeState(int64_t last_frame_sent) {
  const std::lock_guard lock(mutex_);
  is_rhythm_taken_ = true;
  CaptureFrameState copy = state_;
  if (copy.processed_frames == last_frame_sent) copy.frame.reset();
  return copy;
}

bool CaptureSession::WantsFrame() {
  const std::lock_guard lock(mutex_);
  const nanoseconds now = clock_.Now();
  if (!state_.is_capturing || (last_frame_ && now - *last_frame_ < kFrameInterval)) return false;
  // The turn is used up here, even if no picture follows. After one at 100 ms, 120 ms is refused
  // and 133 ms granted.
  last_frame_ = now;
  return true;
}

nanoseconds CaptureSession::TimeToNextFrame() {
  const std::lock_guard lock(mutex_);
  if (!state_.is_capturing) return kFrameInterval;
  const nanoseconds wanted = last_frame_ ? *last_frame_ + kFrameInterval : 0ns;
  // The later limit wins: with a frame at 100 ms, a hold until 140 ms and now 110 ms, the answer
  // is 30 ms. It is zero or negative when a look is already due.
  return std::max(wanted, held_until_) - clock_.Now();
}

void CaptureSession::HoldUntil(nanoseconds moment) {
  const std::lock_guard lock(mutex_);
  held_until_ = moment;
}

void CaptureSession::OnFrame(Frame frame) {
  const ColorField colors = ColorFieldOf(frame.pixels, frame.width, frame.height);
  const nanoseconds running = clock_.Now() - started_;
  Update([&](CaptureFrameState& state) {
    state.frame = frame;
    state.frame_captured_at = clock_.SinceEpoch();
    state.colors = colors;
    ++state.processed_frames;
    // The rate is the mean since the start. Until 250 ms have passed it stays 0, since one frame
    // after 10 ms would read as 100 a second.
    if (running > kFirstFps) {
      state.fps = double(state.processed_frames) / std::chrono::duration<double>(running).count();
    }
  });
}

void CaptureSession::OnSourceLost() {
  Update([](CaptureFrameState& state) { state.is_capturing = false; });
}

void CaptureSession::OnSoundLost() { OnSourceLost(); }

void CaptureSession::OnPacket(const SoundPacket& packet) {
  const auto levels = feed_.Process(packet, clock_.Now());
  if (levels) UpdateSound([&](CaptureFrameState& state) { state.levels = *levels; });
}

void CaptureSession::TickUntilStopped(std::stop_token stop) {
  std::mutex mutex;
  std::condition_variable_any stopped;
  nanoseconds previous = clock_.Now();
  for (;;) {
    std::unique_lock lock(mutex);
    // The predicate is never true, so this sleeps the full interval unless a stop cuts it short.
    // The local mutex guards nothing.
    stopped.wait_for(lock, stop, kTickInterval, [] { return false; });
    if (stop.stop_requested() || !IsCapturing()) return;
    const nanoseconds now = clock_.Now();
    Tick(now, now - previous);
    previous = now;
  }
}

void CaptureSession::Tick(nanoseconds now, nanoseconds elapsed) {
  const auto silence = feed_.FillSilence(now);
  const auto rhythm = feed_.Tick(elapsed);
  if (!silence && !rhythm) return;
  UpdateSound([&](CaptureFrameState& state) {
    if (silence) state.levels = *silence;
    if (!rhythm) return;
    const Rhythm before = std::exchange(state.rhythm, *rhythm);
    // If nobody took the previous rhythm, the new one makes up for it, so that a beat between two
    // events is not lost.
    if (!std::exchange(is_rhythm_taken_, false)) state.rhythm.MakeUpFor(before);
    state.has_rhythm = true;
    ++state.rhythm_count;
  });
}

bool CaptureSession::IsCapturing() const {
  const std::lock_guard lock(mutex_);
  return state_.is_capturing;
}

void CaptureSession::Update(const std::function<void(CaptureFrameState&)>& change) {
  {
    const std::lock_guard lock(mutex_);
    change(state_);
  }
  // Called after the lock is released, because a listener that calls TakeState at once would lock
  // the same mutex again.
  changed_();
}

// While pictures flow, sound travels with them: an event of its own would let the next one wait.
void CaptureSession::UpdateSound(const std::function<void(CaptureFrameState&)>& change) {
  {
    const std::lock_guard lock(mutex_);
    change(state_);
    // Within 66 ms of the last granted frame the change is only stored, and goes out with the next
    // signal. Without pictures `last_frame_` is empty and each change signals.
    if (last_frame_ && clock_.Now() - *last_frame_ < 2 * kFrameInterval) return;
  }
  changed_();
}

}  // namespace desktop_capture
