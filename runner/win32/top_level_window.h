#pragma once

#include <windows.h>

#include <string>

#include "../window_placement.h"

// A window of fixed size, smaller only where its monitor is: it can be minimised, but neither
// resized nor maximised. One child window, its content, fills it.
class TopLevelWindow {
 public:
  // The window class, by which a second start finds the running program.
  static constexpr wchar_t kClassName[] = L"DESKTOP_HOST_MAIN_WINDOW";

  TopLevelWindow();
  TopLevelWindow(const TopLevelWindow&) = delete;
  TopLevelWindow& operator=(const TopLevelWindow&) = delete;
  virtual ~TopLevelWindow();

  // Opens the window hidden. Position and size are those of the client area at 96 dots per inch.
  bool OpenWindow(const std::wstring& title, const PixelRect& wanted);
  // May be called at any time, and more than once.
  void CloseWindow();
  // Shows the window. Answers whether it was visible before.
  bool Reveal();

  void EmbedContent(HWND content);
  // Whether the end of the window ends the thread's message loop.
  void SetQuitOnDestroy(bool quit) { quit_on_destroy_ = quit; }

  HWND window() const { return window_; }
  PixelRect ClientArea() const;

 protected:
  virtual LRESULT HandleMessage(HWND window, UINT message, WPARAM wparam, LPARAM lparam);
  // The window exists. False gives it up.
  virtual bool OnWindowCreated() { return true; }
  // The window ends or has ended: called more than once.
  virtual void OnWindowDestroyed() {}

 private:
  static LRESULT CALLBACK WindowProcedure(HWND window, UINT message, WPARAM wparam, LPARAM lparam);

  void FillWithContent();
  void MoveTo(const PixelRect& place);
  void FollowDpi(const RECT& suggested);
  // The monitor has another size, or the taskbar another place.
  void FollowScreen();
  void PinSize(MINMAXINFO* limits) const;

  bool quit_on_destroy_ = false;
  HWND window_ = nullptr;
  HWND content_ = nullptr;
  PixelRect whole_;  // Its size where there is room for it.
  int width_ = 0;    // Its size now.
  int height_ = 0;
  bool has_missed_screen_ = false;  // While it was minimised.
};

// Shows the window if it is hidden or minimised, and gives it the keyboard.
void BringForward(HWND window);

// A dark title bar where the user's programs are dark.
void ApplyTitleBarTheme(HWND window);

// The program's icon, at one of the system's sizes.
HICON LoadProgramIcon(int width_metric, int height_metric);
