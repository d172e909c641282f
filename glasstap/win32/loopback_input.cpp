#include "loopback_input.h"

#include <audioclient.h>
#include <ks.h>
#include <ksmedia.h>

#include <chrono>
#include <future>
#include <string>
#include <thread>
#include <utility>

namespace desktop_capture {
namespace {

using namespace std::chrono_literals;

constexpr auto kLongestStart = 5s;
// A device that was unplugged says nothing, unless it is asked.
constexpr DWORD kLongestWait = 1000;  // In milliseconds.
constexpr auto kOutputInterval = 1s;  // To see whether it is still the default one.
// How long an output that was unplugged may leave a gap.
constexpr DWORD kPause = 100;  // In milliseconds.
constexpr int kMostAttempts = 20;

// A flag that other threads and the system can wait for.
class Event {
 public:
  explicit Event(bool stays_set) : handle_(CreateEventW(nullptr, stays_set, FALSE, nullptr)) {
    if (!handle_) throw SystemError{HRESULT_FROM_WIN32(GetLastError())};
  }
  ~Event() { CloseHandle(handle_); }
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  operator HANDLE() const { return handle_; }

 private:
  const HANDLE handle_;
};

struct FreeMemory {
  void operator()(void* memory) const { CoTaskMemFree(memory); }
};

std::wstring IdOf(IMMDevice& output) {
  wchar_t* id = nullptr;
  Check(output.GetId(&id));
  return std::unique_ptr<wchar_t, FreeMemory>(id).get();
}

SoundFormat FormatOf(const WAVEFORMATEX& wave) {
  SoundFormat format = {.channels = wave.nChannels,
                        .sample_rate = int(wave.nSamplesPerSec),
                        .bytes_per_frame = wave.nBlockAlign,
                        .bits_per_sample = wave.wBitsPerSample,
                        .valid_bits = wave.wBitsPerSample,
                        .is_float = wave.wFormatTag == WAVE_FORMAT_IEEE_FLOAT};
  if (wave.wFormatTag == WAVE_FORMAT_EXTENSIBLE && wave.cbSize >= 22) {
    const auto& extended = reinterpret_cast<const WAVEFORMATEXTENSIBLE&>(wave);
    format.valid_bits = extended.Samples.wValidBitsPerSample;
    format.is_float = extended.SubFormat == KSDATAFORMAT_SUBTYPE_IEEE_FLOAT;
  }
  return format;
}

// Recording from its construction on.
class Loopback {
 public:
  explicit Loopback(IMMDevice& output) {
    Check(output.Activate(__uuidof(IAudioClient), CLSCTX_ALL, nullptr,
                          reinterpret_cast<void**>(client_.ReleaseAndGetAddressOf())));
    WAVEFORMATEX* format = nullptr;
    Check(client_->GetMixFormat(&format));
    const std::unique_ptr<WAVEFORMATEX, FreeMemory> owned(format);
    format_ = FormatOf(*format);
    Check(client_->Initialize(AUDCLNT_SHAREMODE_SHARED,
                              AUDCLNT_STREAMFLAGS_LOOPBACK | AUDCLNT_STREAMFLAGS_EVENTCALLBACK |
                                  AUDCLNT_STREAMFLAGS_NOPERSIST,
                              0, 0, format, nullptr));
    Check(client_->SetEventHandle(has_packets_));
    Check(client_->GetService(__uuidof(IAudioCaptureClient),
                              reinterpret_cast<void**>(packets_.ReleaseAndGetAddressOf())));
    Check(client_->Start());
  }
  ~Loopback() { client_->Stop(); }

  HANDLE has_packets() const { return has_packets_; }

  void HandOver(SoundInput::Receiver& receiver) {
    while (HasPacket()) {
      BYTE* data = nullptr;
      UINT32 frames = 0;
      DWORD flags = 0;
      Check(packets_->GetBuffer(&data, &frames, &flags, nullptr, nullptr));
      const bool is_silent = flags & AUDCLNT_BUFFERFLAGS_SILENT;
      receiver.OnPacket({format_, is_silent ? nullptr : data, frames});
      packets_->ReleaseBuffer(frames);
    }
  }

 private:
  bool HasPacket() {
    UINT32 frames = 0;
    Check(packets_->GetNextPacketSize(&frames));
    return frames > 0;
  }

  ComPtr<IAudioClient> client_;
  const Event has_packets_{false};
  ComPtr<IAudioCaptureClient> packets_;
  SoundFormat format_;
};

}  // namespace

ComPtr<IMMDevice> DefaultOutput() {
  ComPtr<IMMDeviceEnumerator> devices;
  Check(CoCreateInstance(__uuidof(MMDeviceEnumerator), nullptr, CLSCTX_ALL,
                         __uuidof(IMMDeviceEnumerator),
                         reinterpret_cast<void**>(devices.ReleaseAndGetAddressOf())));
  ComPtr<IMMDevice> output;
  Check(devices->GetDefaultAudioEndpoint(eRender, eConsole, output.ReleaseAndGetAddressOf()));
  return output;
}

class LoopbackInput::Recording {
 public:
  Recording(const std::function<ComPtr<IMMDevice>()>& output, Receiver& receiver)
      : output_(output), receiver_(receiver) {
    std::future<HRESULT> started = started_.get_future();
    thread_ = std::thread([this] { Run(); });
    if (started.wait_for(kLongestStart) == std::future_status::timeout) {
      Stop();
      throw CaptureError("WASAPI loopback initialization timed out");
    }
    const HRESULT result = started.get();
    if (SUCCEEDED(result)) return;
    Stop();
    throw FailureOf("WASAPI loopback initialization", result);
  }
  ~Recording() { Stop(); }

 private:
  void Stop() {
    SetEvent(stop_);
    if (thread_.joinable()) thread_.join();
  }

  void Run() {
    const bool has_com = SUCCEEDED(CoInitializeEx(nullptr, COINIT_MULTITHREADED));
    const HRESULT result = RecordOutput();
    if (!has_started_) {
      started_.set_value(result);
    } else {
      // Another output may take a moment to become the default one.
      while (!IsStopped(0) && attempts_ < kMostAttempts) {
        if (FAILED(RecordOutput()) && !IsStopped(kPause)) ++attempts_;
      }
      if (!IsStopped(0)) receiver_.OnSoundLost();
    }
    if (has_com) CoUninitialize();
  }

  // Until it is stopped, or another output is the default one.
  HRESULT RecordOutput() try {
    const ComPtr<IMMDevice> output = output_();
    const std::wstring id = IdOf(*output.Get());
    Loopback loopback(*output.Get());
    if (!std::exchange(has_started_, true)) started_.set_value(S_OK);
    const HANDLE events[] = {stop_, loopback.has_packets()};
    auto asked = std::chrono::steady_clock::now();
    while (WaitForMultipleObjects(2, events, FALSE, kLongestWait) != WAIT_OBJECT_0) {
      loopback.HandOver(receiver_);
      attempts_ = 0;
      const auto now = std::chrono::steady_clock::now();
      if (now - asked < kOutputInterval) continue;
      asked = now;
      if (IdOf(*output_().Get()) != id) break;
    }
    return S_OK;
  } catch (const SystemError& error) {
    return error.code;
  }

  bool IsStopped(DWORD wait) { return WaitForSingleObject(stop_, wait) == WAIT_OBJECT_0; }

  const std::function<ComPtr<IMMDevice>()>& output_;
  Receiver& receiver_;
  const Event stop_{true};
  std::promise<HRESULT> started_;
  bool has_started_ = false;
  int attempts_ = 0;  // To find another output, since one was unplugged.
  std::thread thread_;
};

LoopbackInput::LoopbackInput(std::function<ComPtr<IMMDevice>()> output)
    : output_(std::move(output)) {}
LoopbackInput::~LoopbackInput() = default;

void LoopbackInput::Start(Receiver& receiver) try {
  recording_ = std::make_unique<Recording>(output_, receiver);
} catch (const SystemError&) {
  throw CaptureError("failed to create native capture events");
}

void LoopbackInput::Stop() { recording_.reset(); }

}  // namespace desktop_capture
