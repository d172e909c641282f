#include "tray_icon.h"

#include <shellapi.h>
#include <windowsx.h>

#include "../program.h"
#include "../tray_menu.h"
#include "text.h"
#include "top_level_window.h"

const UINT TaskbarCreatedMessage = RegisterWindowMessageW(L"TaskbarCreated");

namespace {

NOTIFYICONDATAW IconOf(HWND window) {
  NOTIFYICONDATAW icon = {};
  icon.cbSize = sizeof(icon);
  icon.hWnd = window;
  icon.uID = 1;
  return icon;
}

bool SystemSpeaksChinese() { return PRIMARYLANGID(GetUserDefaultUILanguage()) == LANG_CHINESE; }

void ShowTrayMenu(HWND window, int x, int y) {
  const HMENU menu = CreatePopupMenu();
  if (!menu) return;
  for (const EngineMenuItem& item : TrayMenu(SystemSpeaksChinese())) {
    AppendMenuW(menu, MF_STRING, item.command, ToUtf16(item.text).c_str());
  }
  // Without these two calls the menu would stay open when the user clicks elsewhere.
  SetForegroundWindow(window);
  const int command =
      TrackPopupMenu(menu, TPM_RETURNCMD | TPM_RIGHTBUTTON, x, y, 0, window, nullptr);
  DestroyMenu(menu);
  PostMessageW(window, WM_NULL, 0, 0);

  if (command == kOpenWindow) BringForward(window);
  if (command == kExit) PostMessageW(window, WM_CLOSE, 0, 0);
}

}  // namespace

void AddTrayIcon(HWND window) {
  NOTIFYICONDATAW icon = IconOf(window);
  icon.uFlags = NIF_MESSAGE | NIF_ICON | NIF_TIP | NIF_SHOWTIP;
  icon.uCallbackMessage = kTrayMessage;
  icon.hIcon = LoadProgramIcon(SM_CXSMICON, SM_CYSMICON);
  ToUtf16(kTitle).copy(icon.szTip, ARRAYSIZE(icon.szTip) - 1);
  // While there is no taskbar this fails; the icon comes with it.
  if (!Shell_NotifyIconW(NIM_ADD, &icon)) return;
  icon.uVersion = NOTIFYICON_VERSION_4;
  Shell_NotifyIconW(NIM_SETVERSION, &icon);
}

void RemoveTrayIcon(HWND window) {
  NOTIFYICONDATAW icon = IconOf(window);
  Shell_NotifyIconW(NIM_DELETE, &icon);
}

void HandleTrayEvent(HWND window, WPARAM wparam, LPARAM lparam) {
  switch (LOWORD(lparam)) {
    case WM_CONTEXTMENU:
      return ShowTrayMenu(window, GET_X_LPARAM(wparam), GET_Y_LPARAM(wparam));
    case NIN_SELECT:
    case NIN_KEYSELECT:
      return BringForward(window);
  }
}
