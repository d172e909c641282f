#pragma once

#include <windows.h>

// The icon beside the clock. A click brings the window forward; its menu can end the program.

// Comes to every window when the taskbar was made anew and has lost its icons. 0: never comes.
extern const UINT TaskbarCreatedMessage;
// What the icon tells its window.
inline constexpr UINT kTrayMessage = WM_APP + 1;

void AddTrayIcon(HWND window);
void RemoveTrayIcon(HWND window);
void HandleTrayEvent(HWND window, WPARAM wparam, LPARAM lparam);
