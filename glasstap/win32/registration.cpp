#include "../glasstap_c_api.h"
#include "desktop_sources.h"
#include "glasstap.h"
#include "graphics_capture.h"
#include "graphics_capture_api.h"
#include "loopback_input.h"
#include "window_messages.h"

void GlasstapCApiRegisterWithRegistrar(PluginRegistrar* registrar) {
  using namespace desktop_capture;
  RegisterGlasstap(
      registrar,
      {.sources = std::make_unique<DesktopSources>(),
       .frames = std::make_unique<GraphicsCapture>(std::make_unique<GraphicsCaptureApi>()),
       .sound = std::make_unique<LoopbackInput>(),
       .main_thread = std::make_unique<WindowMessages>(registrar)});
}
