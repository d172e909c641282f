#pragma once

#include "sound_input.h"

// The one export of the library `glasstap_sound`. The caller owns what it gets.
extern "C" __attribute__((visibility("default"))) desktop_capture::SoundInput*
GlasstapMakeSoundInput();
