#pragma once

#include "../program.h"
#include "top_level_window.h"

// The program's window: a frame of our own, and the application's view in it.
class EngineHostWindow final : public TopLevelWindow {
 public:
  EngineHostWindow(const EngineApi& api, Project project)
      : api_(api), project_(std::move(project)) {}
  ~EngineHostWindow() override { EndEngine(); }

  // Serves the window and the application until either ends, which ends the other.
  void RunUntilClosed();

 private:
  LRESULT HandleMessage(HWND window, UINT message, WPARAM wparam, LPARAM lparam) override;
  // Starts the application. The window shows with the first frame.
  bool OnWindowCreated() override;
  void OnWindowDestroyed() override;

  void EndEngine();

  const EngineApi& api_;
  Project project_;
  Engine* engine_ = nullptr;
};
