/*
 * Runs LoopbackInput on fake output devices and checks the samples it hands on, how it follows a
 * change of device and what it reports when it cannot start. A FakeOutput is device, audio client
 * and capture client in one object. Play queues packets and sets the event that the input has
 * registered; the input fetches them on its own thread, and Receiver wakes the test when they
 * arrive. Both threads touch the fake, so its packets are guarded by a mutex and its states are
 * atomic.
 */
#include "loopback_input.h"

#include <audioclient.h>
#include <gmock/gmock.h>
#include <ks.h>
#include <ksmedia.h>

#include <condition_variable>
#include <cstring>
#include <functional>
#include <mutex>

#include "fake_object.h"
#include "sound_samples.h"

namespace desktop_capture {
namespace {

// An output with 24 bits in 32 that plays what a test wants.
class FakeOutput final : public FakeObject<IMMDevice, IAudioClient, IAudioCaptureClient> {
 public:
  explicit FakeOutput(std::wstring id) : id_(std::move(id)) {}

  static constexpr UINT32 kFrames = 2;

  void Play(int32_t sample, DWORD flags = 0) {
    {
      const std::lock_guard lock(mutex_);
      // Two frames of left and right in turn, so the left channel hears the sample and the right
      // its negative.
      samples_ = {sample, -sample, sample, -sample};
      flags_ = flags;
      // Two packets share one event, so the input has to go on reading until the next packet size
      // is 0.
      packets_ = 2;
    }
    // The event comes from SetEventHandle, so Play makes sense only once the input has started.
    // The lock is released by now, and the woken thread need not wait for it.
    SetEvent(event_);
  }
  // Without a word, while it is quiet.
  void Unplug() {
    while (!is_quiet_) Sleep(1);
    // No event is set. The input finds out only when it asks for a packet size or activates the
    // device of its own accord.
    is_unplugged_ = true;
  }
  bool is_running() const { return is_running_; }

  HRESULT STDMETHODCALLTYPE Activate(REFIID iid, DWORD, PROPVARIANT*, void** client) override {
    // The client is this same object with one more reference, so it keeps the device alive as
    // well.
    return is_unplugged_ ? AUDCLNT_E_DEVICE_INVALIDATED : QueryInterface(iid, client);
  }
  HRESULT STDMETHODCALLTYPE GetId(wchar_t** id) override {
    // In bytes and with the closing zero. The caller frees the text with CoTaskMemFree, hence the
    // allocation by CoTaskMemAlloc.
    const size_t size = (id_.size() + 1) * sizeof(wchar_t);
    *id = static_cast<wchar_t*>(CoTaskMemAlloc(size));
    std::memcpy(*id, id_.c_str(), size);
    return S_OK;
  }
  HRESULT STDMETHODCALLTYPE GetState(DWORD*) override { return E_NOTIMPL; }
  HRESULT STDMETHODCALLTYPE OpenPropertyStore(DWORD, IPropertyStore**) override {
    return E_NOTIMPL;
  }

  HRESULT STDMETHODCALLTYPE Initialize(AUDCLNT_SHAREMODE mode, DWORD flags, REFERENCE_TIME duration,
                                       REFERENCE_TIME period, const WAVEFORMATEX*,
                                       LPCGUID) override {
    // Only this exact call is accepted, so a wrong mode, flag or duration makes Start fail instead
    // of going unnoticed.
    const bool as_documented = mode == AUDCLNT_SHAREMODE_SHARED && flags == 0xE0000;
    return as_documented && duration == 0 && period == 0 ? S_OK : E_INVALIDARG;
  }
  HRESULT STDMETHODCALLTYPE GetMixFormat(WAVEFORMATEX** format) override {
    // The caller frees this with CoTaskMemFree, and Format is its first member, so the pointer
    // given out is that of the whole block. A frame has 8 bytes, two channels of 32 bits, of which
    // 24 are valid; 22 is the size of what follows the WAVEFORMATEX.
    auto* const mix =
        static_cast<WAVEFORMATEXTENSIBLE*>(CoTaskMemAlloc(sizeof(WAVEFORMATEXTENSIBLE)));
    *mix = {{WAVE_FORMAT_EXTENSIBLE, 2, 44100, 44100 * 8, 8, 32, 22},
            {24},
            3,
            KSDATAFORMAT_SUBTYPE_PCM};
    *format = &mix->Format;
    return S_OK;
  }
  HRESULT STDMETHODCALLTYPE SetEventHandle(HANDLE event) override {
    event_ = event;
    return S_OK;
  }
  HRESULT STDMETHODCALLTYPE GetService(REFIID iid, void** service) override {
    return QueryInterface(iid, service);
  }
  HRESULT STDMETHODCALLTYPE Start() override {
    is_running_ = true;
    return S_OK;
  }
  HRESULT STDMETHODCALLTYPE Stop() override {
    is_running_ = false;
    return S_OK;
  }

  HRESULT STDMETHODCALLTYPE GetNextPacketSize(UINT32* frames) override {
    const std::lock_guard lock(mutex_);
    *frames = packets_ > 0 ? kFrames : 0;
    // Becomes true only when the input itself has seen that nothing is left, which is what Unplug
    // waits for.
    is_quiet_ = packets_ == 0;
    return is_unplugged_ ? AUDCLNT_E_DEVICE_INVALIDATED : S_OK;
  }
  HRESULT STDMETHODCALLTYPE GetBuffer(BYTE** data, UINT32* frames, DWORD* flags, UINT64*,
                                      UINT64*) override {
    const std::lock_guard lock(mutex_);
    *data = reinterpret_cast<BYTE*>(samples_.data());
    *frames = kFrames;
    *flags = flags_;
    return S_OK;
  }
  HRESULT STDMETHODCALLTYPE ReleaseBuffer(UINT32 frames) override {
    const std::lock_guard lock(mutex_);
    // A packet leaves the queue here and not in GetBuffer, so an input that forgets to release it
    // would get it again and again.
    --packets_;
    return frames == kFrames ? S_OK : E_INVALIDARG;
  }

  HRESULT STDMETHODCALLTYPE GetBufferSize(UINT32*) override { return E_NOTIMPL; }
  HRESULT STDMETHODCALLTYPE GetStreamLatency(REFERENCE_TIME*) override { return E_NOTIMPL; }
  HRESULT STDMETHODCALLTYPE GetCurrentPadding(UINT32*) override { return E_NOTIMPL; }
  HRESULT STDMETHODCALLTYPE IsFormatSupported(AUDCLNT_SHAREMODE, const WAVEFORMATEX*,
                                              WAVEFORMATEX**) override {
    return E_NOTIMPL;
  }
  HRESULT STDMETHODCALLTYPE GetDevicePeriod(REFERENCE_TIME*, REFERENCE_TIME*) override {
    return E_NOTIMPL;
  }
  HRESULT STDMETHODCALLTYPE Reset() override { return E_NOTIMPL; }

 private:
  const std::wstring id_;
  std::mutex mutex_;
  std::vector<int32_t> samples_;
  DWORD flags_ = 0;
  int packets_ = 0;
  HANDLE event_ = nullptr;
  std::atomic<bool> is_running_ = false, is_quiet_ = false, is_unplugged_ = false;
};

class Receiver final : public SoundInput::Receiver {
 public:
  bool Hears(const std::vector<float>& left, const std::vector<float>& right) {
    // Each packet replaces the one before, and packets of an earlier sound may still come in. So
    // this waits until the samples match instead of judging the first that arrive.
    return Soon([&] { return samples_.left == left && samples_.right == right; });
  }
  bool HearsTheEnd() {
    return Soon([this] { return is_lost_; });
  }

 private:
  bool Soon(const std::function<bool()>& holds) {
    std::unique_lock lock(mutex_);
    // The condition is checked under the lock. The answer is false if it does not hold within 60
    // seconds.
    return changed_.wait_for(lock, std::chrono::seconds(60), holds);
  }
  void OnPacket(const SoundPacket& packet) override {
    const std::lock_guard lock(mutex_);
    samples_ = SamplesOf(packet);
    changed_.notify_all();
  }
  void OnSoundLost() override {
    const std::lock_guard lock(mutex_);
    is_lost_ = true;
    changed_.notify_all();
  }

  std::mutex mutex_;
  std::condition_variable changed_;
  StereoSamples samples_;
  bool is_lost_ = false;
};

TEST(LoopbackInput, HearsWhatTheMachinePlaysUntilItsDeviceIsUnplugged) {
  {
    // The inner block ends the input and the last references to the output before living_fakes is
    // checked.
    const auto output = Owned(new FakeOutput(L"speakers"));
    LoopbackInput input([&] { return ComPtr<IMMDevice>(output); });
    Receiver receiver;
    input.Start(receiver);
    EXPECT_TRUE(output->is_running());
    output->Play(0x40000000);
    // 0x40000000 / 2^31 is 0.5.
    EXPECT_TRUE(receiver.Hears({0.5f, 0.5f}, {-0.5f, -0.5f}));
    // The buffer holds the same loud samples, but the flag says to take them as silence.
    output->Play(0x40000000, AUDCLNT_BUFFERFLAGS_SILENT);
    EXPECT_TRUE(receiver.Hears({0, 0}, {0, 0}));

    // The function above still returns the same output, but activating it now fails. With nothing
    // else to turn to, the input must report the end.
    output->Unplug();
    EXPECT_TRUE(receiver.HearsTheEnd());
    input.Stop();
    EXPECT_FALSE(output->is_running());
  }
  EXPECT_EQ(living_fakes, 0);
}

TEST(LoopbackInput, HearsTheOutputThatAPersonChangesTo) {
  {
    const auto speakers = Owned(new FakeOutput(L"speakers"));
    const auto headphones = Owned(new FakeOutput(L"headphones"));
    // Atomic, because the input may ask for the device on its own thread while the test changes
    // it.
    std::atomic<FakeOutput*> chosen = speakers.Get();
    LoopbackInput input([&] { return ComPtr<IMMDevice>(chosen.load()); });
    Receiver receiver;
    input.Start(receiver);
    // In the first case the old output still works, so the input must notice that another one is
    // chosen. In the second the output fails before the choice changes.
    const struct {
      const char* what;
      std::function<void()> happens;
      FakeOutput& output;
      int32_t sample;
      float heard;
    } cases[] = {
        {"headphones are plugged in", [&] { chosen = headphones.Get(); }, *headphones.Get(),
         0x40000000, 0.5f},
        {"and pulled out, which is noticed a moment before there is another",
         [&] {
           headphones->Unplug();
           // For this time the chosen device is one that cannot be activated, and the input must
           // not give up.
           Sleep(200);
           chosen = speakers.Get();
         },
         *speakers.Get(), 0x20000000, 0.25f},
    };
    for (const auto& c : cases) {
      // The wait for is_running that follows makes sure that the input has registered its event
      // with this output before Play sets it.
      c.happens();
      while (!c.output.is_running()) Sleep(1);
      c.output.Play(c.sample);
      EXPECT_TRUE(receiver.Hears({c.heard, c.heard}, {-c.heard, -c.heard})) << c.what;
    }
    input.Stop();
  }
  EXPECT_EQ(living_fakes, 0);
}

TEST(LoopbackInput, SaysWhyItCannotStart) {
  // The error arises while Start looks for the device. It must come out as a CaptureError that
  // names the code, 0x80070005 for E_ACCESSDENIED.
  LoopbackInput input([]() -> ComPtr<IMMDevice> { throw SystemError{E_ACCESSDENIED}; });
  Receiver receiver;
  EXPECT_THAT([&] { input.Start(receiver); },
              testing::ThrowsMessage<CaptureError>(
                  "WASAPI loopback initialization failed (HRESULT 0x80070005)"));
}

}  // namespace
}  // namespace desktop_capture
