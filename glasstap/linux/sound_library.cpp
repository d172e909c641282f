#include "sound_library.h"

#include "pulse_sound_input.h"

desktop_capture::SoundInput* GlasstapMakeSoundInput() {
  return new desktop_capture::PulseSoundInput;
}
