#pragma once

#include <xcb/xcb.h>

#include <cstdint>

// A window as of another program, of one colour: 0xRRGGBB.
class FilledWindow {
 public:
  FilledWindow(uint32_t color, int16_t x, int16_t y, uint16_t width, uint16_t height);
  ~FilledWindow();
  FilledWindow(const FilledWindow&) = delete;
  FilledWindow& operator=(const FilledWindow&) = delete;

  xcb_window_t id() const { return id_; }

  // All of these are done when they return.
  void Fill(uint32_t color);
  void Resize(uint32_t width, uint32_t height);
  void Close();
  // Closes it, and another one has its number at once.
  void GiveWay();

 private:
  void Open(uint32_t color, int16_t x, int16_t y, uint16_t width, uint16_t height);
  void Settle();

  xcb_connection_t* const x_ = xcb_connect(nullptr, nullptr);
  const xcb_window_t id_ = xcb_generate_id(x_);
};
