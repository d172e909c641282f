#pragma once

#include <memory>

#include "frame_grabber.h"
#include "main_thread.h"
#include "sound_input.h"
#include "source_list.h"

struct PluginRegistrar;

namespace desktop_capture {

// What the system gives. To make them must cost nothing: a person may never capture anything.
struct Ports {
  std::unique_ptr<SourceList> sources;
  std::unique_ptr<FrameGrabber> frames;
  std::unique_ptr<SoundInput> sound;
  std::unique_ptr<MainThread> main_thread;
};

// Serves the application's calls until the engine releases the plug-in.
void RegisterGlasstap(PluginRegistrar* registrar, Ports ports);

}  // namespace desktop_capture
