// An engine without an application. It notes what it is asked in the file FAKE_ENGINE_LOG, and
// FAKE_ENGINE may say "fails" (to start) or "hangs" (when it shall end).
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <thread>

#include "engine_api.h"
#include "plugin_registrar.h"

#ifdef _WIN32
#include <windows.h>

#include "tintmill.h"
#endif

struct Engine : PluginRegistrar {
  void* view = nullptr;
  void (*drawn)(void*) = nullptr;
  void* context = nullptr;
  ChannelStreamHandler plugin = {};
  WindowMessageHandler messages = {};
};

namespace {

bool Told(const char* behaviour) {
  const char* const told = std::getenv("FAKE_ENGINE");
  return told && std::string(told) == behaviour;
}

void Note(const std::string& line) {
  const char* const log = std::getenv("FAKE_ENGINE_LOG");
  FILE* const file = log ? std::fopen(log, "a") : nullptr;
  if (!file) return;
  std::fprintf(file, "%s\n", line.c_str());
  std::fclose(file);
}

std::string LastParts(const EnginePathChar* path) {
  const std::filesystem::path whole = path;
  return (whole.parent_path().filename() / whole.filename()).generic_string();
}

#ifdef _WIN32

// What Windows does when somebody drags the window to a monitor with twice as many dots. The view
// hears of it last, and doubles its size once more, as a view of Qt does.
void MoveToFinerMonitor(HWND view) {
  const HWND window = GetParent(view);
  RECT place = {}, area = {};
  GetWindowRect(window, &place);
  place.right += place.right - place.left;
  place.bottom += place.bottom - place.top;
  SendMessageW(window, WM_DPICHANGED, MAKEWPARAM(192, 192), reinterpret_cast<LPARAM>(&place));
  GetClientRect(view, &area);
  MoveWindow(view, 0, 0, area.right * 2, area.bottom * 2, TRUE);
}

// WM_APP makes the view draw its first frame.
LRESULT CALLBACK ViewProcedure(HWND window, UINT message, WPARAM wparam, LPARAM lparam) {
  auto* const engine = reinterpret_cast<Engine*>(GetWindowLongPtrW(window, GWLP_USERDATA));
  if (message == WM_APP && engine) engine->drawn(engine->context);
  if (message == WM_APP + 1) MoveToFinerMonitor(window);
  return DefWindowProcW(window, message, wparam, lparam);
}

void* MakeView(Engine* engine, void* parent) {
  WNDCLASSW description = {};
  description.lpfnWndProc = ViewProcedure;
  description.hbrBackground = HBRUSH(COLOR_HIGHLIGHT + 1);
  description.lpszClassName = L"FakeView";
  RegisterClassW(&description);
  const HWND view = CreateWindowExW(0, L"FakeView", L"", WS_CHILD | WS_VISIBLE, 0, 0, 1, 1,
                                    static_cast<HWND>(parent), nullptr, nullptr, nullptr);
  SetWindowLongPtrW(view, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(engine));
  return view;
}

// Fails where the libraries beside the program are not found: then this one isn't loaded at all.
void UseLibraryBesideProgram() {
  HueRgb color;
  hue_recovered_temperature_kelvin_to_rgb(2700, &color);
  if (LoadLibraryW(L"stray.dll")) Note("a stray library");
}

void ServeEvents() {
  for (MSG message; GetMessageW(&message, nullptr, 0, 0) > 0;) {
    TranslateMessage(&message);
    DispatchMessageW(&message);
  }
}

#else

void* MakeView(Engine*, void*) { return nullptr; }
void UseLibraryBesideProgram() {}
void ServeEvents() {}

#endif

Engine& Of(PluginRegistrar* registrar) { return *static_cast<Engine*>(registrar); }

// Plug-ins may register and be released, but nobody calls them.
void OfferRegistrar(Engine* engine) {
  engine->handle_calls = [](PluginRegistrar*, const char* channel, ChannelCallHandler) {
    Note("calls " + std::string(channel));
  };
  engine->handle_stream = [](PluginRegistrar* self, const char* channel,
                             ChannelStreamHandler handler) {
    Note("events " + std::string(channel));
    Of(self).plugin = handler;
  };
  engine->send_event = [](PluginRegistrar*, const char*, ChannelEvent) {};
  engine->call_later = [](PluginRegistrar*, int32_t, void (*)(void*), void*) {};
  engine->view_window = [](PluginRegistrar* self) { return Of(self).view; };
  engine->handle_messages = [](PluginRegistrar* self, WindowMessageHandler handler) {
    Of(self).messages = handler;
  };
}

Engine* Create(const EngineProject* project, int32_t width, int32_t height) {
  if (Told("fails")) return nullptr;
  Note("create " + std::to_string(width) + "x" + std::to_string(height));
  Note("assets " + LastParts(project->assets_path));
  for (int i = 0; i < project->argument_count; ++i) {
    Note("argument [" + std::string(project->arguments[i]) + "]");
  }
  UseLibraryBesideProgram();
  auto* const engine = new Engine;
  engine->view = MakeView(engine, project->parent_window);
  OfferRegistrar(engine);
  return engine;
}

void Run(Engine*) {
  Note("run");
  ServeEvents();
  Note("ended");
}

void Destroy(Engine* engine) {
  Note("destroy");
  if (engine->plugin.release) engine->plugin.release(engine->plugin.plugin);
  if (Told("hangs")) std::this_thread::sleep_for(std::chrono::minutes(1));
  delete engine;
}

void OnNextFrame(Engine* engine, void (*drawn)(void*), void* context) {
  engine->drawn = drawn;
  engine->context = context;
}

void* ViewWindow(Engine* engine) { return engine->view; }

void ForceRedraw(Engine*) { Note("redraw"); }

// Answers messages from 0x8100 on.
int32_t HandleMessage(Engine* engine, void* window, uint32_t message, uintptr_t wparam,
                      intptr_t lparam, intptr_t* result) {
  const WindowMessageHandler& plugin = engine->messages;
  if (plugin.handle && plugin.handle(plugin.plugin, window, message, wparam, lparam, result)) {
    return 1;
  }
  if (message >= 0x8000) Note("message " + std::to_string(message));
  *result = 42;
  return message >= 0x8100 && message < 0xC000;
}

PluginRegistrar* Registrar(Engine* engine) { return engine; }
void ReloadFonts(Engine*) { Note("fonts"); }
void BringForward(Engine*) { Note("forward"); }
void Close(Engine*) { Note("close"); }
void AddTrayIcon(Engine*, const char*, const EngineMenuItem*, int32_t, void (*)(void*, int32_t),
                 void*) {}

}  // namespace

const EngineApi* vantrel_engine_api() {
  static const EngineApi api = {Create,      Run,          Destroy,     OnNextFrame,
                                Registrar,   ViewWindow,   ForceRedraw, HandleMessage,
                                ReloadFonts, BringForward, Close,       AddTrayIcon};
  return &api;
}
