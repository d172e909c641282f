#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>

#include "capture_session.h"
#include "clock.h"
#include "frame_grabber.h"
#include "main_thread.h"
#include "sound_input.h"
#include "source_list.h"
#include "value.h"

struct PluginRegistrar;

namespace desktop_capture {

// What the system gives. To make them must cost nothing: a person may never capture anything.
struct Ports {
  std::unique_ptr<SourceList> sources;
  std::unique_ptr<FrameGrabber> frames;
  std::unique_ptr<SoundInput> sound;
  std::unique_ptr<MainThread> main_thread;
};

// Serves the application's calls until the engine releases the plug-in.
void RegisterGlasstap(PluginRegistrar* registrar, Ports ports);

// The plug-in. It runs one capture at a time and tells a listener about it, some thirty times a
// second at most. Everything here is called on the main thread.
class Glasstap final : MainThread::Listener {
 public:
  using Send = std::function<void(const channel::Value& event)>;

  Glasstap(Ports ports, const Clock& clock, Send send);
  ~Glasstap();

  channel::MethodReply HandleMethodCall(const channel::MethodCall& call);

  void Listen();
  void Cancel() { is_listened_to_ = false; }

 private:
  using Value = channel::Value;
  using MethodReply = channel::MethodReply;

  // What the application has set, for every capture that follows.
  struct SoundSettings {
    int sensitivity = 1;
    float master_brightness = 1;
    float base_scale = 1;
    std::vector<float> palette_xy;
    std::vector<uint8_t> palette_rgb;
  };

  MethodReply StartCapture(const Value& arguments);
  MethodReply StopCapture(const Value& arguments);
  MethodReply SetAudioSensitivity(const Value& arguments);
  MethodReply SetMasterBrightness(const Value& arguments);
  MethodReply SetPalette(const Value& arguments);
  MethodReply SetBaseScale(const Value& arguments);

  std::unique_ptr<CaptureSession> NewSession();
  void InstallSession(std::unique_ptr<CaptureSession> session);
  int64_t EndSession();  // Answers how many frames it had.

  void OnPosted() override;
  void OnTimer() override { EmitEvent(); }
  void RequestEmit();  // From any thread.
  void EmitEvent();

  const Ports ports_;
  const Clock& clock_;
  const Send send_;
  SoundSettings settings_;
  std::unique_ptr<CaptureSession> session_;
  bool is_listened_to_ = false;
  std::atomic<bool> is_emit_pending_ = false;
  std::optional<std::chrono::nanoseconds> last_emission_;
  int64_t last_frame_sent_ = 0;
};

}  // namespace desktop_capture
