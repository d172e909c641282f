#pragma once

#include <xcb/render.h>
#include <xcb/shm.h>

#include <memory>
#include <optional>

#include "value.h"
#include "x_connection.h"

namespace desktop_capture {

// How the pixels of a canvas come to us. The first is the quickest; a server on a graphics card can
// often do no more than the second, and one elsewhere no more than the last.
enum class PixelRoute { kDrawnIntoSharedMemory, kCopiedIntoSharedMemory, kSent };

PixelRoute BestRoute(const XConnection& x);

// A small picture that the X server draws and we read.
class XCanvas {
 public:
  // Without alpha: most sources have none, and then the server only has to copy.
  static constexpr uint8_t kDepth = 24;

  // `format` has `kDepth` and the order of a Frame.
  XCanvas(const XConnection& x, uint16_t width, uint16_t height, xcb_render_pictformat_t format,
          PixelRoute route);
  ~XCanvas();
  XCanvas(const XCanvas&) = delete;
  XCanvas& operator=(const XCanvas&) = delete;

  // Someone still has the last pixels: to draw would change them.
  bool IsHeld() const { return memory_.use_count() > 1; }

  // Draws the source, from its corner on, and hands out the pixels. Nothing when the server
  // refuses.
  std::optional<channel::SharedBytes> Draw(xcb_render_picture_t source) const;

 private:
  void ShareMemory();
  bool CreatePixmapInMemory();
  std::optional<channel::SharedBytes> Read() const;
  size_t byte_count() const { return size_t(width_) * height_ * 4; }

  const XConnection& x_;
  const uint16_t width_, height_;
  const xcb_pixmap_t pixmap_;
  const xcb_render_picture_t picture_;
  const xcb_shm_seg_t segment_;
  std::shared_ptr<const uint8_t> memory_;  // Of `segment_`; null when nothing is shared.
  bool is_drawn_into_memory_ = false;
};

}  // namespace desktop_capture
