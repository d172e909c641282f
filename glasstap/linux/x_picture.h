#pragma once

#include <xcb/render.h>
#include <xcb/shm.h>

#include <optional>

#include "frame_geometry.h"
#include "frame_grabber.h"
#include "x_connection.h"

namespace desktop_capture {

struct XArea {
  int16_t x = 0;
  int16_t y = 0;
  uint16_t width = 0;
  uint16_t height = 0;
};

// A small copy of a part of something that the X server draws: in memory that both see, where the
// server can draw there.
class XPicture {
 public:
  // `drawable` has the pixels of this visual.
  XPicture(const XConnection& x, xcb_drawable_t drawable, xcb_visualid_t visual, const XArea& area);
  ~XPicture();
  XPicture(const XPicture&) = delete;
  XPicture& operator=(const XPicture&) = delete;

  // Nothing when the X server refuses, for instance because the window has just closed.
  std::optional<Frame> Fetch();

 private:
  void ScaleSource();
  void ShareMemory();
  size_t byte_count() const { return size_t(size_.width) * size_.height * 4; }

  const XConnection& x_;
  const XArea area_;
  const FittedSize size_;
  const xcb_render_picture_t source_;
  const xcb_pixmap_t small_;
  const xcb_render_picture_t small_picture_;
  const uint8_t* shared_ = nullptr;  // The pixels of `small_`; null: they have to be sent.
};

}  // namespace desktop_capture
