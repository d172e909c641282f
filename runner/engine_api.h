#pragma once

// What the program `vantrel` asks of the engine that runs the application. The program loads the
// engine at run time from `data/app.so`; the two may come from different compilers, so nothing but
// plain C passes between them.
//
// Every call comes from the main thread, unless it says otherwise.

#include <stdint.h>

#ifdef _WIN32
#define ENGINE_EXPORT __declspec(dllexport)
typedef wchar_t EnginePathChar;
#else
#define ENGINE_EXPORT __attribute__((visibility("default")))
typedef char EnginePathChar;
#endif

#ifdef __cplusplus
extern "C" {
#endif

// What the engine is started with. Paths are absolute and in the system's own encoding, all other
// texts are UTF-8. Everything is valid during `create` only.
typedef struct EngineProject {
  const EnginePathChar* assets_path;
  const EnginePathChar* icu_data_path;  // For an engine without ICU data of its own.
  const EnginePathChar* library_path;   // The file that this engine was loaded from.
  const char* entry_point;              // Empty: the application's default.
  const char* const* arguments;         // Without the program's own name.
  int32_t argument_count;
  void* parent_window;  // The view becomes its child. Null: the view is a window by itself.
} EngineProject;

typedef struct EngineMenuItem {
  int32_t command;  // Never 0.
  const char* text;
} EngineMenuItem;

typedef struct Engine Engine;
typedef struct PluginRegistrar PluginRegistrar;  // platform/channel/plugin_registrar.h

typedef struct EngineApi {
  // Starts the application with a view of this size. Null when that fails.
  Engine* (*create)(const EngineProject* project, int32_t width, int32_t height);

  // Serves all events of the main thread, the program's own included, until the application ends:
  // its window was closed, the application wished it, or the system's quit message came.
  void (*run)(Engine* engine);

  // Ends the application and gives up its view. May come from within `run`, which then returns.
  void (*destroy)(Engine* engine);

  // Calls back once, after the next frame has been drawn. In a parent that is still hidden nothing
  // can be drawn: then as soon as the view is ready to.
  void (*on_next_frame)(Engine* engine, void (*drawn)(void* context), void* context);

  // For the program's plug-ins, which register themselves as soon as the engine is there. Valid
  // until the engine has released them, when it ends.
  PluginRegistrar* (*plugin_registrar)(Engine* engine);

  // ---- Where the program owns the top-level window, and the view is a child of it: Windows.

  // The view's native window, hidden or not.
  void* (*view_window)(Engine* engine);

  // Draws a frame soon, even while the top-level window is hidden.
  void (*force_redraw)(Engine* engine);

  // Offers a message of the top-level window to the engine's plug-ins. Answers 1 and sets `result`
  // when one of them has dealt with it.
  int32_t (*handle_message)(Engine* engine, void* window, uint32_t message, uintptr_t wparam,
                            intptr_t lparam, intptr_t* result);

  // The system's fonts have changed.
  void (*reload_fonts)(Engine* engine);

  // ---- Where the view is the top-level window: everywhere else.

  // Shows the window in front of all others, restored if it was minimised. From any thread.
  void (*bring_forward)(Engine* engine);

  // Ends the application as the window's close box does.
  void (*close)(Engine* engine);

  // Shows the application's icon where the desktop has a place for it, else does nothing. `chosen`
  // gets the command of a menu item, or 0 when the icon itself was clicked.
  void (*add_tray_icon)(Engine* engine, const char* tip, const EngineMenuItem* items, int32_t count,
                        void (*chosen)(void* context, int32_t command), void* context);
} EngineApi;

// The engine's one export.
ENGINE_EXPORT const EngineApi* vantrel_engine_api(void);

#ifdef __cplusplus
}
#endif
