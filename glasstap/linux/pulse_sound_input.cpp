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
// How long an output that was unplugged may leave a gap.
constexpr auto kPause = 100ms;
constexpr int kMostAttempts = 20;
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
    EndStream();
    has_failed_ = true;  // What ends from here on is no news.
    pa_context_disconnect(context);
    pa_context_unref(context);
  }

  void OnContext() {
    const pa_context_state_t state = pa_context_get_state(context_);
    if (state == PA_CONTEXT_READY) FollowOutput();
    if (!PA_CONTEXT_IS_GOOD(state)) Fail();
  }

  // Who plugs in headphones hears the music there, and a stream stays where it began.
  void FollowOutput() {
    pa_context_set_subscribe_callback(
        context_,
        [](pa_context*, pa_subscription_event_type_t, uint32_t, void* self) {
          static_cast<Recording*>(self)->AskForOutput();
        },
        this);
    Forget(pa_context_subscribe(context_, PA_SUBSCRIPTION_MASK_SERVER, nullptr, nullptr));
    AskForOutput();
  }

  void AskForOutput() {
    Forget(pa_context_get_server_info(
        context_,
        [](pa_context*, const pa_server_info* server, void* self) {
          const char* const output = server ? server->default_sink_name : nullptr;
          static_cast<Recording*>(self)->output_ = output ? output : "";
          static_cast<Recording*>(self)->RecordOutput();
        },
        this));
  }

  void RecordOutput() {
    const bool is_beginning = stream_ && !is_recording_;  // It can't be ended before.
    if (is_beginning || (is_recording_ && recorded_ == output_)) return;
    EndStream();
    recorded_ = output_;
    stream_ = pa_stream_new(context_, "music for the lights", &kSamples, nullptr);
    pa_stream_set_state_callback(
        stream_, [](pa_stream*, void* self) { static_cast<Recording*>(self)->OnStream(); }, this);
    pa_stream_set_read_callback(
        stream_, [](pa_stream*, size_t, void* self) { static_cast<Recording*>(self)->OnSound(); },
        this);
    pa_buffer_attr buffer = {uint32_t(-1), uint32_t(-1), uint32_t(-1), uint32_t(-1), kPacketBytes};
    const std::string source = output_.empty() ? "@DEFAULT_MONITOR@" : output_ + ".monitor";
    if (pa_stream_connect_record(stream_, source.c_str(), &buffer, PA_STREAM_ADJUST_LATENCY)) {
      Fail();
    }
  }

  void OnStream() {
    const pa_stream_state_t state = pa_stream_get_state(stream_);
    if (state == PA_STREAM_READY) {
      is_recording_ = true;
      attempts_ = 0;
      if (!std::exchange(has_started_, true)) started_.set_value();
      RecordOutput();  // It may have changed meanwhile.
    }
    if (!PA_STREAM_IS_GOOD(state)) OnUnplugged();
  }

  // Perhaps there is another output, but the server takes a moment to choose it.
  void OnUnplugged() {
    if (!has_started_ || ++attempts_ > kMostAttempts) return Fail();
    std::this_thread::sleep_for(kPause);
    EndStream();
    AskForOutput();
  }

  void EndStream() {
    is_recording_ = false;
    pa_stream* const stream = std::exchange(stream_, nullptr);
    if (!stream) return;
    pa_stream_set_state_callback(stream, nullptr, nullptr);
    pa_stream_set_read_callback(stream, nullptr, nullptr);
    pa_stream_disconnect(stream);
    pa_stream_unref(stream);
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

  // Nobody waits for the end of an operation.
  static void Forget(pa_operation* operation) {
    if (operation) pa_operation_unref(operation);
  }

  Receiver& receiver_;
  pa_mainloop* const loop_;
  std::atomic<bool> is_stopping_ = false;
  std::promise<void> started_;

  pa_context* context_ = nullptr;
  std::string output_;    // The default one.
  std::string recorded_;  // The one of the stream.
  pa_stream* stream_ = nullptr;
  bool is_recording_ = false;
  int attempts_ = 0;          // To find another, since it was unplugged.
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
