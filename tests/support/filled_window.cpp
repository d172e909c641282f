/*
 * Puts a plain X11 window on the screen over a connection of its own, as a foreign program would.
 * Requests to the X server are merely queued, so each change ends in `Settle()`, which waits until
 * the server has dealt with them.
 */
#include "filled_window.h"

#include <cstdlib>

FilledWindow::FilledWindow(uint32_t color, int16_t x, int16_t y, uint16_t width, uint16_t height) {
  Open(color, x, y, width, height);
}

void FilledWindow::Open(uint32_t color, int16_t x, int16_t y, uint16_t width, uint16_t height) {
  const xcb_screen_t& screen = *xcb_setup_roots_iterator(xcb_get_setup(x_)).data;
  // In the order of the mask's bits, as X11 demands: background first, then override-redirect,
  // which keeps a window manager from moving or framing the window.
  const uint32_t values[] = {color, true};
  xcb_create_window(x_, XCB_COPY_FROM_PARENT, id_, screen.root, x, y, width, height, 0,
                    XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
                    XCB_CW_BACK_PIXEL | XCB_CW_OVERRIDE_REDIRECT, values);
  constexpr char kTitle[] = "Orchard";
  xcb_change_property(x_, XCB_PROP_MODE_REPLACE, id_, XCB_ATOM_WM_NAME, XCB_ATOM_STRING, 8,
                      sizeof kTitle - 1, kTitle);
  // This property is two strings, each with its closing zero, so the full `sizeof` is sent, unlike
  // for the title.
  constexpr char kProgram[] = "first window\0Orchard Viewer";
  xcb_change_property(x_, XCB_PROP_MODE_REPLACE, id_, XCB_ATOM_WM_CLASS, XCB_ATOM_STRING, 8,
                      sizeof kProgram, kProgram);
  xcb_map_window(x_, id_);
  Settle();
}

FilledWindow::~FilledWindow() { xcb_disconnect(x_); }

void FilledWindow::Fill(uint32_t color) {
  xcb_change_window_attributes(x_, id_, XCB_CW_BACK_PIXEL, &color);
  // A new background is not painted by itself. Zero width and height mean all of the window.
  xcb_clear_area(x_, false, id_, 0, 0, 0, 0);
  Settle();
}

void FilledWindow::Resize(uint32_t width, uint32_t height) {
  const uint32_t size[] = {width, height};
  xcb_configure_window(x_, id_, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, size);
  Settle();
}

void FilledWindow::Close() {
  xcb_destroy_window(x_, id_);
  Settle();
}

void FilledWindow::GiveWay() {
  xcb_destroy_window(x_, id_);
  Open(0, 0, 0, 100, 100);
}

void FilledWindow::Settle() {
  // The server answers in order, so this reply proves that everything sent before it has been
  // handled. The reply belongs to the caller, who must free it.
  std::free(xcb_get_input_focus_reply(x_, xcb_get_input_focus(x_), nullptr));
}
