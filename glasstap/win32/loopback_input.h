#pragma once

#include <functional>
#include <memory>

#include "com.h"
#include "sound_input.h"

#include <audioclient.h>

namespace desktop_capture {

ComPtr<IAudioClient> DefaultOutput();

// What an output plays, from WASAPI. It sends nothing while nothing plays.
class LoopbackInput final : public SoundInput {
 public:
  // The output is opened at each start, on the thread that records.
  explicit LoopbackInput(std::function<ComPtr<IAudioClient>()> open = DefaultOutput);
  ~LoopbackInput() override;

  void Start(Receiver& receiver) override;
  void Stop() override;

 private:
  class Recording;
  const std::function<ComPtr<IAudioClient>()> open_;
  std::unique_ptr<Recording> recording_;
};

}  // namespace desktop_capture
