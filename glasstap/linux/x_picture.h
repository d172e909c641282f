#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "frame_geometry.h"
#include "frame_grabber.h"
#include "x_canvas.h"

namespace desktop_capture {

struct XArea {
  int16_t x = 0;
  int16_t y = 0;
  uint16_t width = 0;
  uint16_t height = 0;
};

// Small copies of a part of something that the X server draws.
class XPicture {
 public:
  // `drawable` has the pixels of this visual. They come by the best route unless told otherwise.
  XPicture(const XConnection& x, xcb_drawable_t drawable, xcb_visualid_t visual, const XArea& area,
           std::optional<PixelRoute> route = std::nullopt);
  ~XPicture();
  XPicture(const XPicture&) = delete;
  XPicture& operator=(const XPicture&) = delete;

  // Nothing when the X server refuses, for instance because the window has just closed.
  std::optional<Frame> Fetch();

 private:
  void ScaleSource();
  const XCanvas& FreeCanvas();

  const XConnection& x_;
  const XArea area_;
  const FittedSize size_;
  const xcb_render_picture_t source_;
  const xcb_render_pictformat_t canvas_format_;
  const PixelRoute route_;
  std::vector<std::unique_ptr<XCanvas>> canvases_;
};

}  // namespace desktop_capture
