#include "top_level_window.h"

#include <dwmapi.h>
#include <shellscalingapi.h>

#include "resources.h"

namespace {

constexpr DWORD kStyle = WS_CAPTION | WS_SYSMENU | WS_MINIMIZEBOX;
constexpr DWORD kExtendedStyle = WS_EX_APPWINDOW;
constexpr DWORD kUseImmersiveDarkMode = 20;    // Of DwmSetWindowAttribute; not in every SDK.
constexpr UINT kFillWithContent = WM_APP + 2;  // Tells the window to fit its content anew.

// The window class lives as long as any window object does. Main thread only.
int window_objects = 0;
bool class_registered = false;

HINSTANCE Program() { return GetModuleHandleW(nullptr); }

void RegisterWindowClass(WNDPROC procedure) {
  if (class_registered) return;
  WNDCLASSEXW description = {};
  description.cbSize = sizeof(description);
  description.style = CS_HREDRAW | CS_VREDRAW;
  description.lpfnWndProc = procedure;
  description.hInstance = Program();
  description.hIcon = LoadProgramIcon(SM_CXICON, SM_CYICON);
  description.hIconSm = LoadProgramIcon(SM_CXSMICON, SM_CYSMICON);
  description.hCursor = LoadCursorW(nullptr, IDC_ARROW);
  description.lpszClassName = TopLevelWindow::kClassName;
  RegisterClassExW(&description);
  class_registered = true;
}

PixelRect FromRect(const RECT& rect) {
  return {int(rect.left), int(rect.top), int(rect.right - rect.left), int(rect.bottom - rect.top)};
}

// Without what the taskbar covers.
PixelRect FitIntoMonitor(HMONITOR monitor, const PixelRect& window) {
  MONITORINFO info = {};
  info.cbSize = sizeof(info);
  if (!GetMonitorInfoW(monitor, &info)) return window;
  RECT free = {};  // Just after the monitor has shrunk, the taskbar has not told its new place.
  IntersectRect(&free, &info.rcWork, &info.rcMonitor);
  return FittedInto(FromRect(free), window);
}

// The whole window, frame included, for a client area given at 96 dots per inch.
PixelRect OuterRect(const PixelRect& wanted) {
  const HMONITOR monitor = MonitorFromPoint({wanted.x, wanted.y}, MONITOR_DEFAULTTONEAREST);
  UINT dpi = 96, same = 96;
  GetDpiForMonitor(monitor, MDT_EFFECTIVE_DPI, &dpi, &same);

  RECT outer = {0, 0, ScaledTo(dpi, wanted.width), ScaledTo(dpi, wanted.height)};
  AdjustWindowRectEx(&outer, kStyle, FALSE, kExtendedStyle);
  return {ScaledTo(dpi, wanted.x), ScaledTo(dpi, wanted.y), FromRect(outer).width,
          FromRect(outer).height};
}

// Windows before 10 (1607) scale the title bar only when asked, and the very first ones cannot.
void ScaleTitleBar(HWND window) {
  using EnableScaling = BOOL(WINAPI*)(HWND);
  const FARPROC found =
      GetProcAddress(GetModuleHandleW(L"user32.dll"), "EnableNonClientDpiScaling");
  if (found) reinterpret_cast<EnableScaling>(reinterpret_cast<void*>(found))(window);
}

}  // namespace

HICON LoadProgramIcon(int width_metric, int height_metric) {
  return static_cast<HICON>(LoadImageW(Program(), MAKEINTRESOURCEW(IDI_PROGRAM), IMAGE_ICON,
                                       GetSystemMetrics(width_metric),
                                       GetSystemMetrics(height_metric), LR_SHARED));
}

void BringForward(HWND window) {
  ShowWindow(window, IsIconic(window) ? SW_RESTORE : SW_SHOW);
  SetForegroundWindow(window);
}

void ApplyTitleBarTheme(HWND window) {
  DWORD light = 0, size = sizeof(light);
  const LSTATUS read = RegGetValueW(
      HKEY_CURRENT_USER, L"Software\\Microsoft\\Windows\\CurrentVersion\\Themes\\Personalize",
      L"AppsUseLightTheme", RRF_RT_REG_DWORD, nullptr, &light, &size);
  if (read != ERROR_SUCCESS) return;
  const BOOL dark = light == 0;
  DwmSetWindowAttribute(window, kUseImmersiveDarkMode, &dark, sizeof(dark));
}

TopLevelWindow::TopLevelWindow() { ++window_objects; }

TopLevelWindow::~TopLevelWindow() {
  --window_objects;
  CloseWindow();
}

bool TopLevelWindow::OpenWindow(const std::wstring& title, const PixelRect& wanted) {
  CloseWindow();
  RegisterWindowClass(WindowProcedure);
  const HMONITOR monitor = MonitorFromPoint({wanted.x, wanted.y}, MONITOR_DEFAULTTONEAREST);
  whole_ = OuterRect(wanted);
  const PixelRect place = FitIntoMonitor(monitor, whole_);
  width_ = place.width;
  height_ = place.height;
  if (!CreateWindowExW(kExtendedStyle, kClassName, title.c_str(), kStyle, place.x, place.y, width_,
                       height_, nullptr, nullptr, Program(), this)) {
    return false;
  }
  if (const HMENU menu = GetSystemMenu(window_, FALSE)) {
    RemoveMenu(menu, SC_MAXIMIZE, MF_BYCOMMAND);
    RemoveMenu(menu, SC_SIZE, MF_BYCOMMAND);
  }
  ApplyTitleBarTheme(window_);
  return OnWindowCreated();
}

void TopLevelWindow::CloseWindow() {
  OnWindowDestroyed();
  // Handling WM_DESTROY leads back here, and must find nothing left to do.
  if (window_) DestroyWindow(window_);
  window_ = nullptr;
  if (window_objects == 0 && class_registered) {
    UnregisterClassW(kClassName, Program());
    class_registered = false;
  }
}

bool TopLevelWindow::Reveal() { return ShowWindow(window_, SW_SHOWNORMAL); }

void TopLevelWindow::EmbedContent(HWND content) {
  content_ = content;
  SetParent(content, window_);
  FillWithContent();
  SetFocus(content);
}

PixelRect TopLevelWindow::ClientArea() const {
  RECT area = {};
  GetClientRect(window_, &area);
  return FromRect(area);
}

void TopLevelWindow::FillWithContent() {
  const PixelRect area = ClientArea();
  if (content_) MoveWindow(content_, area.x, area.y, area.width, area.height, TRUE);
}

void TopLevelWindow::MoveTo(const PixelRect& place) {
  width_ = place.width;
  height_ = place.height;
  SetWindowPos(window_, nullptr, place.x, place.y, width_, height_, SWP_NOZORDER | SWP_NOACTIVATE);
}

void TopLevelWindow::FollowDpi(const RECT& suggested) {
  PixelRect place = FromRect(suggested);
  whole_.width = MulDiv(whole_.width, place.width, width_);
  whole_.height = MulDiv(whole_.height, place.height, height_);
  const HMONITOR monitor = MonitorFromRect(&suggested, MONITOR_DEFAULTTONEAREST);
  const PixelRect fitted = FitIntoMonitor(monitor, {place.x, place.y, whole_.width, whole_.height});
  GUITHREADINFO state = {};
  state.cbSize = sizeof(state);
  GetGUIThreadInfo(GetCurrentThreadId(), &state);
  if (state.flags & GUI_INMOVESIZE) {  // Whoever drags it says where it is.
    place.width = fitted.width;
    place.height = fitted.height;
    MoveTo(place);
  } else {
    MoveTo(fitted);
  }
  // The content hears of the new scale after this window, and then scales itself once more.
  PostMessageW(window_, kFillWithContent, 0, 0);
}

void TopLevelWindow::FollowScreen() {
  has_missed_screen_ = IsIconic(window_);
  if (has_missed_screen_) return;
  RECT now = {};
  GetWindowRect(window_, &now);
  const HMONITOR monitor = MonitorFromRect(&now, MONITOR_DEFAULTTONEAREST);
  MoveTo(FitIntoMonitor(monitor, {int(now.left), int(now.top), whole_.width, whole_.height}));
}

void TopLevelWindow::PinSize(MINMAXINFO* limits) const {
  if (width_ <= 0 || height_ <= 0) return;
  limits->ptMaxSize = limits->ptMinTrackSize = limits->ptMaxTrackSize = {width_, height_};
}

LRESULT CALLBACK TopLevelWindow::WindowProcedure(HWND window, UINT message, WPARAM wparam,
                                                 LPARAM lparam) {
  if (message == WM_NCCREATE) {
    const auto* const creation = reinterpret_cast<const CREATESTRUCTW*>(lparam);
    auto* const self = static_cast<TopLevelWindow*>(creation->lpCreateParams);
    SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(self));
    ScaleTitleBar(window);
    self->window_ = window;
  } else if (auto* const self =
                 reinterpret_cast<TopLevelWindow*>(GetWindowLongPtrW(window, GWLP_USERDATA))) {
    return self->HandleMessage(window, message, wparam, lparam);
  }
  return DefWindowProcW(window, message, wparam, lparam);
}

LRESULT TopLevelWindow::HandleMessage(HWND window, UINT message, WPARAM wparam, LPARAM lparam) {
  switch (message) {
    case WM_DESTROY:
      window_ = nullptr;
      CloseWindow();
      if (quit_on_destroy_) PostQuitMessage(0);
      return 0;
    case WM_ENDSESSION:
      // The process may be gone as soon as this is answered, so all of it ends now.
      if (wparam) DestroyWindow(window);
      return 0;
    case WM_DISPLAYCHANGE:
      FollowScreen();
      break;
    case WM_SETTINGCHANGE:
      if (wparam == SPI_SETWORKAREA) FollowScreen();
      break;
    case WM_SIZE:
      if (has_missed_screen_ && wparam == SIZE_RESTORED) FollowScreen();
      [[fallthrough]];
    case kFillWithContent:
      FillWithContent();
      return 0;
    case WM_ACTIVATE:
      if (content_) SetFocus(content_);
      return 0;
    case WM_GETMINMAXINFO:
      PinSize(reinterpret_cast<MINMAXINFO*>(lparam));
      return 0;
    case WM_NCLBUTTONDBLCLK:
      if (wparam == HTCAPTION) return 0;  // Would maximise.
      break;
    case WM_SYSCOMMAND:
      if ((wparam & 0xFFF0) == SC_MAXIMIZE) return 0;
      break;
    case WM_DPICHANGED:
      FollowDpi(*reinterpret_cast<const RECT*>(lparam));
      return 0;
    case WM_DWMCOLORIZATIONCOLORCHANGED:
      ApplyTitleBarTheme(window);
      return 0;
  }
  return DefWindowProcW(window, message, wparam, lparam);
}
