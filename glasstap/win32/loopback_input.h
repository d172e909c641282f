#pragma once

#include <memory>

#include "sound_input.h"

namespace desktop_capture {

// What the default output plays, from WASAPI. It sends nothing while nothing plays.
class LoopbackInput final : public SoundInput {
 public:
  LoopbackInput();
  ~LoopbackInput() override;

  void Start(Receiver& receiver) override;
  void Stop() override;

 private:
  class Recording;
  std::unique_ptr<Recording> recording_;
};

}  // namespace desktop_capture
