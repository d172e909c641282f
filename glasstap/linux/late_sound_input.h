#pragma once

#include <memory>

#include "sound_input.h"

namespace desktop_capture {

// What the machine plays, through `PulseSoundInput`, which lies in a library of its own. The sound
// server's library brings twenty more, one for each kind of music file: they are loaded when
// somebody listens first, not with the program.
class LateSoundInput final : public SoundInput {
 public:
  void Start(Receiver& receiver) override;
  void Stop() override;

 private:
  std::unique_ptr<SoundInput> input_;
};

}  // namespace desktop_capture
