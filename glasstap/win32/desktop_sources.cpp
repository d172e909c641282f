#include "desktop_sources.h"

#include <windows.h>

#include <dwmapi.h>

#include <optional>

#include "utf8.h"

namespace desktop_capture {
namespace {

Bounds BoundsOf(const RECT& area) {
  return {double(area.left), double(area.top), double(area.right - area.left),
          double(area.bottom - area.top)};
}

// With the frame that one sees, but without its shadow.
std::optional<Bounds> BoundsOf(HWND window) {
  RECT area;
  if (FAILED(DwmGetWindowAttribute(window, DWMWA_EXTENDED_FRAME_BOUNDS, &area, sizeof(area))) &&
      !GetWindowRect(window, &area)) {
    return std::nullopt;
  }
  return BoundsOf(area);
}

// Windows of another virtual desktop, and of apps that only pretend to run.
bool IsCloaked(HWND window) {
  DWORD cloaked = 0;
  return SUCCEEDED(DwmGetWindowAttribute(window, DWMWA_CLOAKED, &cloaked, sizeof(cloaked))) &&
         cloaked != 0;
}

DWORD ProcessOf(HWND window) {
  DWORD process = 0;
  GetWindowThreadProcessId(window, &process);
  return process;
}

bool IsOpen(HWND window) {
  return IsWindowVisible(window) && !IsIconic(window) && window != GetShellWindow() &&
         ProcessOf(window) != GetCurrentProcessId() && !IsCloaked(window);
}

std::string TitleOf(HWND window) {
  std::wstring title(size_t(GetWindowTextLengthW(window)) + 1, L'\0');
  title.resize(size_t(GetWindowTextW(window, title.data(), int(title.size()))));
  return Utf8Of(title);
}

std::string ProgramOf(DWORD process) {
  const HANDLE opened = OpenProcess(PROCESS_QUERY_LIMITED_INFORMATION, FALSE, process);
  if (!opened) return {};
  std::wstring path(32768, L'\0');
  DWORD length = DWORD(path.size());
  path.resize(QueryFullProcessImageNameW(opened, 0, path.data(), &length) ? length : 0);
  CloseHandle(opened);
  return Utf8Of(path);
}

BOOL CALLBACK AddDisplay(HMONITOR monitor, HDC, RECT*, LPARAM displays) {
  MONITORINFOEXW info = {};
  info.cbSize = sizeof(info);
  if (GetMonitorInfoW(monitor, &info)) {
    reinterpret_cast<std::vector<Display>*>(displays)->push_back(
        {.id = reinterpret_cast<int64_t>(monitor),
         .device_name = Utf8Of(info.szDevice),
         .is_primary = (info.dwFlags & MONITORINFOF_PRIMARY) != 0,
         .bounds = BoundsOf(info.rcMonitor)});
  }
  return TRUE;
}

BOOL CALLBACK AddWindow(HWND window, LPARAM windows) {
  const auto bounds = IsOpen(window) ? BoundsOf(window) : std::nullopt;
  if (bounds) {
    reinterpret_cast<std::vector<Window>*>(windows)->push_back(
        {.id = reinterpret_cast<int64_t>(window),
         .title = TitleOf(window),
         .program_file = ProgramOf(ProcessOf(window)),
         .bounds = *bounds});
  }
  return TRUE;
}

}  // namespace

std::vector<Display> DesktopSources::Displays() {
  std::vector<Display> displays;
  EnumDisplayMonitors(nullptr, nullptr, AddDisplay, reinterpret_cast<LPARAM>(&displays));
  return displays;
}

std::vector<Window> DesktopSources::Windows() {
  std::vector<Window> windows;
  EnumWindows(AddWindow, reinterpret_cast<LPARAM>(&windows));
  return windows;
}

}  // namespace desktop_capture
