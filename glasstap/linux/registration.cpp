#include "../glasstap_c_api.h"
#include "glasstap.h"
#include "late_sound_input.h"
#include "posted_calls.h"
#include "x_frame_grabber.h"
#include "x_source_list.h"

void GlasstapCApiRegisterWithRegistrar(PluginRegistrar* registrar) {
  using namespace desktop_capture;
  RegisterGlasstap(registrar, {.sources = std::make_unique<XSourceList>(),
                               .frames = std::make_unique<XFrameGrabber>(),
                               .sound = std::make_unique<LateSoundInput>(),
                               .main_thread = std::make_unique<PostedCalls>(registrar)});
}
