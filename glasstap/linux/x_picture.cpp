#include "x_picture.h"

#include <sys/ipc.h>
#include <sys/shm.h>

namespace desktop_capture {
namespace {

constexpr uint8_t kDepth = 32;

// How RENDER reads pixels of this visual; with none given, pixels with alpha of `kDepth` bits.
xcb_render_pictformat_t FormatOf(const XConnection& x, std::optional<xcb_visualid_t> visual) {
  const auto request = xcb_render_query_pict_formats(x);
  const auto reply = Owned(xcb_render_query_pict_formats_reply(x, request, nullptr));
  if (!reply) return XCB_NONE;
  if (!visual) {
    for (auto i = xcb_render_query_pict_formats_formats_iterator(reply.get()); i.rem > 0;
         xcb_render_pictforminfo_next(&i)) {
      const xcb_render_directformat_t& bits = i.data->direct;
      const bool is_bgra = bits.alpha_mask == 0xFF && bits.alpha_shift == 24 &&
                           bits.red_shift == 16 && bits.green_shift == 8 && bits.blue_shift == 0;
      if (i.data->depth == kDepth && is_bgra) return i.data->id;
    }
    return XCB_NONE;
  }
  for (auto screen = xcb_render_query_pict_formats_screens_iterator(reply.get()); screen.rem > 0;
       xcb_render_pictscreen_next(&screen)) {
    for (auto depth = xcb_render_pictscreen_depths_iterator(screen.data); depth.rem > 0;
         xcb_render_pictdepth_next(&depth)) {
      for (auto i = xcb_render_pictdepth_visuals_iterator(depth.data); i.rem > 0;
           xcb_render_pictvisual_next(&i)) {
        if (i.data->visual == *visual) return i.data->format;
      }
    }
  }
  return XCB_NONE;
}

xcb_render_fixed_t Fixed(double value) { return xcb_render_fixed_t(value * 65536); }

}  // namespace

XPicture::XPicture(const XConnection& x, xcb_drawable_t drawable, xcb_visualid_t visual,
                   const XArea& area)
    : x_(x),
      area_(area),
      size_(FitFrame(area.width, area.height)),
      source_(xcb_generate_id(x)),
      small_(xcb_generate_id(x)),
      small_picture_(xcb_generate_id(x)) {
  // The windows on a monitor belong to its picture.
  const uint32_t with_children = XCB_SUBWINDOW_MODE_INCLUDE_INFERIORS;
  xcb_render_create_picture(x, source_, drawable, FormatOf(x, visual), XCB_RENDER_CP_SUBWINDOW_MODE,
                            &with_children);
  ScaleSource();
  xcb_create_pixmap(x, kDepth, small_, x.root(), uint16_t(size_.width), uint16_t(size_.height));
  xcb_render_create_picture(x, small_picture_, small_, FormatOf(x, std::nullopt), 0, nullptr);
  ShareMemory();
}

XPicture::~XPicture() {
  if (segment_) {
    shmdt(shared_);
    xcb_shm_detach(x_, segment_);
  }
  xcb_render_free_picture(x_, small_picture_);
  xcb_free_pixmap(x_, small_);
  xcb_render_free_picture(x_, source_);
}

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

void XPicture::ShareMemory() {
  const int memory = shmget(IPC_PRIVATE, byte_count(), IPC_CREAT | 0600);
  if (memory < 0) return;
  const xcb_shm_seg_t segment = xcb_generate_id(x_);
  const auto attached = xcb_shm_attach_checked(x_, segment, uint32_t(memory), false);
  if (!Owned(xcb_request_check(x_, attached))) {
    segment_ = segment;
    shared_ = static_cast<const uint8_t*>(shmat(memory, nullptr, SHM_RDONLY));
  }
  // Gone as soon as both have let go of it, however that happens.
  shmctl(memory, IPC_RMID, nullptr);
}

std::optional<Frame> XPicture::Fetch() {
  const auto width = uint16_t(size_.width), height = uint16_t(size_.height);
  xcb_render_composite(x_, XCB_RENDER_PICT_OP_SRC, source_, XCB_NONE, small_picture_, 0, 0, 0, 0, 0,
                       0, width, height);
  Frame frame{width, height, {}};
  if (segment_) {
    const auto request = xcb_shm_get_image(x_, small_, 0, 0, width, height, ~0u,
                                           XCB_IMAGE_FORMAT_Z_PIXMAP, segment_, 0);
    if (!Owned(xcb_shm_get_image_reply(x_, request, nullptr))) return std::nullopt;
    frame.pixels.assign(shared_, shared_ + byte_count());
    return frame;
  }
  const auto request =
      xcb_get_image(x_, XCB_IMAGE_FORMAT_Z_PIXMAP, small_, 0, 0, width, height, ~0u);
  const auto reply = Owned(xcb_get_image_reply(x_, request, nullptr));
  if (!reply || size_t(xcb_get_image_data_length(reply.get())) != byte_count()) return std::nullopt;
  const uint8_t* const pixels = xcb_get_image_data(reply.get());
  frame.pixels.assign(pixels, pixels + byte_count());
  return frame;
}

}  // namespace desktop_capture
