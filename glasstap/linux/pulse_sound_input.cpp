#include "pulse_sound_input.h"

#include <pulse/pulseaudio.h>

#include <atomic>
#include <chrono>
#include <future>
#include <string>
#include <thread>
#include <utility>

#include "capture_error.h"

namespace desktop_capture {
namespace {

using namespace std::chrono_literals;

constexpr auto kLongestStart = 5s;
constexpr pa_sample_spec kSamples = {PA_SAMPLE_FLOAT32LE, 48000, 2};
constexpr SoundFormat kFormat = {.channels = 2,
                                 .sample_rate = 48000,
                                 .bytes_per_frame = 8,
                                 .bits_per_sample = 32,
                                 .valid_bits = 32,
                                 .is_float = true};
constexpr uint32_t kPacketBytes = 48000 / 50 * 8;  // 20 ms.

}  // namespace

// Everything of the sound server's happens on one thread. Only the way to stop is open to others.
class PulseSoundInput::Recording {
 public:
  explicit Recording(Receiver& receiver) : receiver_(receiver), loop_(pa_mainloop_new()) {
    std::future<void> started = started_.get_future();
    thread_ = std::thread([this] { Run(); });
    if (started.wait_for(kLongestStart) == std::future_status::timeout) {
      Stop();
      throw CaptureError("the sound server does not answer");
    }
    try {
      started.get();
    } catch (const CaptureError&) {
      Stop();
      throw;
    }
  }

  ~Recording() { Stop(); }

 private:
  void Stop() {
    if (!thread_.joinable()) return;
    is_stopping_ = true;
    pa_mainloop_wakeup(loop_);
    thread_.join();
    pa_mainloop_free(loop_);
  }

  void Run() {
    pa_context* const context = pa_context_new(pa_mainloop_get_api(loop_), "vantrel");
    pa_context_set_state_callback(
        context, [](pa_context*, void* self) { static_cast<Recording*>(self)->OnContext(); }, this);
    context_ = context;
    if (pa_context_connect(context, nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr) < 0) Fail();
    while (!is_stopping_ && !has_failed_) {
      if (pa_mainloop_iterate(loop_, true, nullptr) < 0) Fail();
    }
    has_failed_ = true;  // What ends from here on is no news.
    if (stream_) pa_stream_unref(stream_);
    pa_context_disconnect(context);
    pa_context_unref(context);
  }

  void OnContext() {
    const pa_context_state_t state = pa_context_get_state(context_);
    if (state == PA_CONTEXT_READY) Record();
    if (!PA_CONTEXT_IS_GOOD(state)) Fail();
  }

  void Record() {
    stream_ = pa_stream_new(context_, "music for the lights", &kSamples, nullptr);
    pa_stream_set_state_callback(
        stream_, [](pa_stream*, void* self) { static_cast<Recording*>(self)->OnStream(); }, this);
    pa_stream_set_read_callback(
        stream_, [](pa_stream*, size_t, void* self) { static_cast<Recording*>(self)->OnSound(); },
        this);
    pa_buffer_attr buffer = {uint32_t(-1), uint32_t(-1), uint32_t(-1), uint32_t(-1), kPacketBytes};
    if (pa_stream_connect_record(stream_, "@DEFAULT_MONITOR@", &buffer, PA_STREAM_ADJUST_LATENCY)) {
      Fail();
    }
  }

  void OnStream() {
    const pa_stream_state_t state = pa_stream_get_state(stream_);
    if (state == PA_STREAM_READY && !std::exchange(has_started_, true)) started_.set_value();
    if (!PA_STREAM_IS_GOOD(state)) Fail();
  }

  void OnSound() {
    const void* data = nullptr;
    for (size_t size = 0; pa_stream_peek(stream_, &data, &size) == 0 && size > 0;) {
      receiver_.OnPacket({kFormat, data, size / kFormat.bytes_per_frame});
      pa_stream_drop(stream_);
    }
  }

  void Fail() {
    if (std::exchange(has_failed_, true)) return;
    if (std::exchange(has_started_, true)) return receiver_.OnSoundLost();
    const std::string reason = pa_strerror(pa_context_errno(context_));
    started_.set_exception(std::make_exception_ptr(
        CaptureError("what this machine plays can't be recorded: " + reason)));
  }

  Receiver& receiver_;
  pa_mainloop* const loop_;
  std::atomic<bool> is_stopping_ = false;
  std::promise<void> started_;

  pa_context* context_ = nullptr;
  pa_stream* stream_ = nullptr;
  bool has_started_ = false;  // Or has said why not.
  bool has_failed_ = false;

  std::thread thread_;
};

PulseSoundInput::PulseSoundInput() = default;
PulseSoundInput::~PulseSoundInput() = default;

void PulseSoundInput::Start(Receiver& receiver) {
  recording_ = std::make_unique<Recording>(receiver);
}

void PulseSoundInput::Stop() { recording_.reset(); }

}  // namespace desktop_capture
