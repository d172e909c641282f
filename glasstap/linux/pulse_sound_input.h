#pragma once

#include <memory>

#include "sound_input.h"

namespace desktop_capture {

// What the default output plays, from PulseAudio or PipeWire.
class PulseSoundInput final : public SoundInput {
 public:
  PulseSoundInput();
  ~PulseSoundInput() override;

  void Start(Receiver& receiver) override;
  void Stop() override;

 private:
  class Recording;
  std::unique_ptr<Recording> recording_;
};

}  // namespace desktop_capture
