#include <windows.h>

#include "../program.h"
#include "console.h"
#include "engine_host_window.h"
#include "missing_library.h"
#include "process_end.h"
#include "text.h"

namespace {

constexpr wchar_t kMutexName[] = L"Local\\Vantrel_SingleInstance_Mutex";

const EngineApi* LoadEngine(const std::filesystem::path& library) {
  // The libraries that it needs lie beside it or beside the program.
  const HMODULE loaded =
      LoadLibraryExW(library.c_str(), nullptr,
                     LOAD_LIBRARY_SEARCH_DLL_LOAD_DIR | LOAD_LIBRARY_SEARCH_DEFAULT_DIRS);
  const FARPROC entry = loaded ? GetProcAddress(loaded, "vantrel_engine_api") : nullptr;
  if (!entry) {
    const std::wstring problem =
        L"vantrel cannot start: Windows cannot load " + WhatCannotBeLoaded(library) + L".";
    MessageBoxW(nullptr, problem.c_str(), ToUtf16(kTitle).c_str(), MB_ICONERROR);
    return nullptr;
  }
  return reinterpret_cast<decltype(&vantrel_engine_api)>(reinterpret_cast<void*>(entry))();
}

class WindowsHost final : public Host {
 public:
  // Another process that shows no window is just starting or ending, and gets time to do so.
  bool ClaimInstance() override {
    const ULONGLONG end = GetTickCount64() + kExitLimitMilliseconds;
    while (!ClaimMutex()) {
      if (RunningWindow() || GetTickCount64() > end) return false;
      ReleaseInstance();
      Sleep(20);
    }
    return true;
  }

  void ShowRunningInstance() override {
    if (const HWND running = RunningWindow()) BringForward(running);
  }

  void SetUp() override {
    ShowOutputToDeveloper();
    CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED);
  }

  std::optional<std::filesystem::path> ProgramFile() override {
    std::wstring path(32768, L'\0');
    const DWORD length = GetModuleFileNameW(nullptr, path.data(), DWORD(path.size()));
    if (length == 0 || length == path.size()) return std::nullopt;
    path.resize(length);
    return path;
  }

  std::vector<std::string> Arguments() override { return CommandLineArguments(); }

  bool OpenWindow(const Project& project) override {
    const EngineApi* const api = LoadEngine(project.library);
    if (!api) return false;
    window_.emplace(*api, project);
    return window_->OpenWindow(ToUtf16(kTitle), {100, 100, kWindowWidth, kWindowHeight});
  }

  void RunUntilClosed() override { window_->RunUntilClosed(); }
  void TearDown() override { CoUninitialize(); }

  void ReleaseInstance() override {
    if (mutex_) CloseHandle(mutex_);
  }

 private:
  bool ClaimMutex() {
    mutex_ = CreateMutexW(nullptr, FALSE, kMutexName);
    return !mutex_ || GetLastError() != ERROR_ALREADY_EXISTS;
  }
  static HWND RunningWindow() {
    return FindWindowW(TopLevelWindow::kClassName, ToUtf16(kTitle).c_str());
  }

  HANDLE mutex_ = nullptr;
  std::optional<EngineHostWindow> window_;
};

}  // namespace

int WINAPI wWinMain(HINSTANCE, HINSTANCE, wchar_t*, int) {
  // Or Windows would also load what lies in the folder that the program was started in.
  SetDefaultDllDirectories(LOAD_LIBRARY_SEARCH_DEFAULT_DIRS);
  WindowsHost host;
  EndProcess(RunProgram(host));
}
