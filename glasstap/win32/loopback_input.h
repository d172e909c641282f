#pragma once

#include <functional>
#include <memory>

#include "com.h"
#include "sound_input.h"

#include <mmdeviceapi.h>

namespace desktop_capture {

ComPtr<IMMDevice> DefaultOutput();

// What the machine plays, from WASAPI. It sends nothing while nothing plays.
class LoopbackInput final : public SoundInput {
 public:
  // Who plugs in headphones hears the music there, so the thread that records asks for the output
  // again and again.
  explicit LoopbackInput(std::function<ComPtr<IMMDevice>()> output = DefaultOutput);
  ~LoopbackInput() override;

  void Start(Receiver& receiver) override;
  void Stop() override;

 private:
  class Recording;
  const std::function<ComPtr<IMMDevice>()> output_;
  std::unique_ptr<Recording> recording_;
};

}  // namespace desktop_capture
