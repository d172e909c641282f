#include "loopback_input.h"

#include <ks.h>
#include <ksmedia.h>
#include <mmdeviceapi.h>

#include <chrono>
#include <future>
#include <thread>

namespace desktop_capture {
namespace {

using namespace std::chrono_literals;

constexpr auto kLongestStart = 5s;
// A device that was unplugged says nothing, unless it is asked.
constexpr DWORD kLongestWait = 1000;  // In milliseconds.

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

struct FreeFormat {
  void operator()(WAVEFORMATEX* format) const { CoTaskMemFree(format); }
};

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
  explicit Loopback(ComPtr<IAudioClient> output) : client_(std::move(output)) {
    WAVEFORMATEX* format = nullptr;
    Check(client_->GetMixFormat(&format));
    const std::unique_ptr<WAVEFORMATEX, FreeFormat> owned(format);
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

  const ComPtr<IAudioClient> client_;
  const Event has_packets_{false};
  ComPtr<IAudioCaptureClient> packets_;
  SoundFormat format_;
};

}  // namespace

ComPtr<IAudioClient> DefaultOutput() {
  ComPtr<IMMDeviceEnumerator> devices;
  Check(CoCreateInstance(__uuidof(MMDeviceEnumerator), nullptr, CLSCTX_ALL,
                         __uuidof(IMMDeviceEnumerator),
                         reinterpret_cast<void**>(devices.ReleaseAndGetAddressOf())));
  ComPtr<IMMDevice> device;
  Check(devices->GetDefaultAudioEndpoint(eRender, eConsole, device.ReleaseAndGetAddressOf()));
  ComPtr<IAudioClient> client;
  Check(device->Activate(__uuidof(IAudioClient), CLSCTX_ALL, nullptr,
                         reinterpret_cast<void**>(client.ReleaseAndGetAddressOf())));
  return client;
}

class LoopbackInput::Recording {
 public:
  Recording(const std::function<ComPtr<IAudioClient>()>& open, Receiver& receiver)
      : open_(open), receiver_(receiver) {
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
    bool has_started = false;
    try {
      Loopback loopback(open_());
      has_started = true;
      started_.set_value(S_OK);
      const HANDLE events[] = {stop_, loopback.has_packets()};
      while (WaitForMultipleObjects(2, events, FALSE, kLongestWait) != WAIT_OBJECT_0) {
        loopback.HandOver(receiver_);
      }
    } catch (const SystemError& error) {
      if (has_started) {
        receiver_.OnSoundLost();
      } else {
        started_.set_value(error.code);
      }
    }
    if (has_com) CoUninitialize();
  }

  const std::function<ComPtr<IAudioClient>()>& open_;
  Receiver& receiver_;
  const Event stop_{true};
  std::promise<HRESULT> started_;
  std::thread thread_;
};

LoopbackInput::LoopbackInput(std::function<ComPtr<IAudioClient>()> open) : open_(std::move(open)) {}
LoopbackInput::~LoopbackInput() = default;

void LoopbackInput::Start(Receiver& receiver) try {
  recording_ = std::make_unique<Recording>(open_, receiver);
} catch (const SystemError&) {
  throw CaptureError("failed to create native capture events");
}

void LoopbackInput::Stop() { recording_.reset(); }

}  // namespace desktop_capture
