#include "engine_host_window.h"

#include <utility>

#include "process_end.h"
#include "tray_icon.h"

bool EngineHostWindow::OnWindowCreated() {
  const PixelRect area = ClientArea();
  EndEngine();
  engine_ = StartEngine(api_, project_, area.width, area.height, window());
  if (!engine_) return false;
  EmbedContent(static_cast<HWND>(api_.view_window(engine_)));
  api_.on_next_frame(
      engine_, [](void* self) { static_cast<EngineHostWindow*>(self)->Reveal(); }, this);
  api_.force_redraw(engine_);
  AddTrayIcon(window());
  return true;
}

void EngineHostWindow::RunUntilClosed() {
  SetQuitOnDestroy(true);
  api_.run(engine_);
  if (window()) DestroyWindow(window());
}

LRESULT EngineHostWindow::HandleMessage(HWND window, UINT message, WPARAM wparam, LPARAM lparam) {
  if (message == TaskbarCreatedMessage && message != 0) {
    AddTrayIcon(window);
    return 0;
  }
  if (message == kTrayMessage) {
    HandleTrayEvent(window, wparam, lparam);
    return 0;
  }
  if (message == WM_DESTROY) {
    RemoveTrayIcon(window);
    SetWindowTextW(window, L"");  // Who starts the program now must not find this window.
    StartExitWatchdog();
  }
  intptr_t result = 0;
  if (engine_ && api_.handle_message(engine_, window, message, wparam, lparam, &result)) {
    if (message == WM_CLOSE) BringForward(window);  // The application asks something first.
    return result;
  }
  if (message == WM_FONTCHANGE && engine_) api_.reload_fonts(engine_);
  return TopLevelWindow::HandleMessage(window, message, wparam, lparam);
}

void EngineHostWindow::OnWindowDestroyed() { EndEngine(); }

void EngineHostWindow::EndEngine() {
  // Forgotten first: while it ends, the engine still sends messages to this window.
  if (Engine* const engine = std::exchange(engine_, nullptr)) api_.destroy(engine);
}
