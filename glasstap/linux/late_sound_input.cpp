#include "late_sound_input.h"

#include <dlfcn.h>

#include <filesystem>
#include <string>

#include "capture_error.h"
#include "sound_library.h"

namespace desktop_capture {
namespace {

// Both libraries lie side by side.
std::filesystem::path LibraryPath() {
  Dl_info here = {};
  dladdr(reinterpret_cast<const void*>(&LibraryPath), &here);
  return std::filesystem::path(here.dli_fname).replace_filename("glasstap_sound.so");
}

std::unique_ptr<SoundInput> MakeInput() {
  void* const library = dlopen(LibraryPath().c_str(), RTLD_NOW | RTLD_LOCAL);
  void* const make = library ? dlsym(library, "GlasstapMakeSoundInput") : nullptr;
  if (make) {
    return std::unique_ptr<SoundInput>(reinterpret_cast<decltype(&GlasstapMakeSoundInput)>(make)());
  }
  throw CaptureError(std::string("what this machine plays can't be recorded: ") + dlerror());
}

}  // namespace

void LateSoundInput::Start(Receiver& receiver) {
  if (!input_) input_ = MakeInput();
  input_->Start(receiver);
}

void LateSoundInput::Stop() {
  if (input_) input_->Stop();
}

}  // namespace desktop_capture
