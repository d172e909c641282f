#include "x_picture.h"

#include <algorithm>

namespace desktop_capture {
namespace {

auto FormatsOf(const XConnection& x) {
  const auto request = xcb_render_query_pict_formats(x);
  return Owned(xcb_render_query_pict_formats_reply(x, request, nullptr));
}

xcb_render_pictformat_t CanvasFormat(const XConnection& x) {
  const auto reply = FormatsOf(x);
  if (!reply) return XCB_NONE;
  for (auto i = xcb_render_query_pict_formats_formats_iterator(reply.get()); i.rem > 0;
       xcb_render_pictforminfo_next(&i)) {
    const xcb_render_directformat_t& bits = i.data->direct;
    const bool is_bgr = bits.alpha_mask == 0 && bits.red_shift == 16 && bits.green_shift == 8 &&
                        bits.blue_shift == 0;
    if (i.data->depth == XCanvas::kDepth && is_bgr) return i.data->id;
  }
  return XCB_NONE;
}

// How RENDER reads pixels of this visual.
xcb_render_pictformat_t FormatOf(const XConnection& x, xcb_visualid_t visual) {
  const auto reply = FormatsOf(x);
  if (!reply) return XCB_NONE;
  for (auto screen = xcb_render_query_pict_formats_screens_iterator(reply.get()); screen.rem > 0;
       xcb_render_pictscreen_next(&screen)) {
    for (auto depth = xcb_render_pictscreen_depths_iterator(screen.data); depth.rem > 0;
         xcb_render_pictdepth_next(&depth)) {
      for (auto i = xcb_render_pictdepth_visuals_iterator(depth.data); i.rem > 0;
           xcb_render_pictvisual_next(&i)) {
        if (i.data->visual == visual) return i.data->format;
      }
    }
  }
  return XCB_NONE;
}

xcb_render_fixed_t Fixed(double value) { return xcb_render_fixed_t(value * 65536); }

}  // namespace

XPicture::XPicture(const XConnection& x, xcb_drawable_t drawable, xcb_visualid_t visual,
                   const XArea& area, std::optional<PixelRoute> route)
    : x_(x),
      area_(area),
      size_(FitFrame(area.width, area.height)),
      source_(xcb_generate_id(x)),
      canvas_format_(CanvasFormat(x)),
      route_(route ? *route : BestRoute(x)) {
  // The windows on a monitor belong to its picture.
  const uint32_t with_children = XCB_SUBWINDOW_MODE_INCLUDE_INFERIORS;
  xcb_render_create_picture(x, source_, drawable, FormatOf(x, visual), XCB_RENDER_CP_SUBWINDOW_MODE,
                            &with_children);
  ScaleSource();
}

XPicture::~XPicture() { xcb_render_free_picture(x_, source_); }

void XPicture::ScaleSource() {
  const double step = double(size_.denominator) / size_.numerator;
  // RENDER looks where the middle of an output pixel falls, we just inside its corner.
  const double shift = 1.0 / 64 - step / 2;
  const xcb_render_transform_t transform = {Fixed(step), 0,           Fixed(area_.x + shift),
                                            0,           Fixed(step), Fixed(area_.y + shift),
                                            0,           0,           Fixed(1)};
  xcb_render_set_picture_transform(x_, source_, transform);
  constexpr char kFilter[] = "nearest";
  xcb_render_set_picture_filter(x_, source_, sizeof kFilter - 1, kFilter, 0, nullptr);
}

// One for each picture that somebody still looks at, and one to draw the next.
const XCanvas& XPicture::FreeCanvas() {
  const auto is_free = [](const auto& canvas) { return !canvas->IsHeld(); };
  const auto free = std::find_if(canvases_.begin(), canvases_.end(), is_free);
  if (free != canvases_.end()) return **free;
  return *canvases_.emplace_back(std::make_unique<XCanvas>(
      x_, uint16_t(size_.width), uint16_t(size_.height), canvas_format_, route_));
}

std::optional<Frame> XPicture::Fetch() {
  auto pixels = FreeCanvas().Draw(source_);
  if (!pixels) return std::nullopt;
  return Frame{int32_t(size_.width), int32_t(size_.height), *std::move(pixels)};
}

}  // namespace desktop_capture
