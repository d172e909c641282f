#include "x_picture.h"

#include <sys/ipc.h>
#include <sys/shm.h>

namespace desktop_capture {
namespace {

// Without alpha: most sources have none, and then the server only has to copy.
constexpr uint8_t kDepth = 24;

// How RENDER reads pixels of this visual; with none given, those of `kDepth` in the order of a
// Frame.
xcb_render_pictformat_t FormatOf(const XConnection& x, std::optional<xcb_visualid_t> visual) {
  const auto request = xcb_render_query_pict_formats(x);
  const auto reply = Owned(xcb_render_query_pict_formats_reply(x, request, nullptr));
  if (!reply) return XCB_NONE;
  if (!visual) {
    for (auto i = xcb_render_query_pict_formats_formats_iterator(reply.get()); i.rem > 0;
         xcb_render_pictforminfo_next(&i)) {
      const xcb_render_directformat_t& bits = i.data->direct;
      const bool is_bgr = bits.alpha_mask == 0 && bits.red_shift == 16 && bits.green_shift == 8 &&
                          bits.blue_shift == 0;
      if (i.data->depth == kDepth && is_bgr) return i.data->id;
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
  ShareMemory();
  if (!shared_) {
    xcb_create_pixmap(x, kDepth, small_, x.root(), uint16_t(size_.width), uint16_t(size_.height));
  }
  xcb_render_create_picture(x, small_picture_, small_, FormatOf(x, std::nullopt), 0, nullptr);
}

XPicture::~XPicture() {
  if (shared_) shmdt(shared_);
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

// Makes `small_`, if the server can draw in memory that it shares.
void XPicture::ShareMemory() {
  if (!xcb_get_extension_data(x_, &xcb_shm_id)->present) return;
  const auto answer = Owned(xcb_shm_query_version_reply(x_, xcb_shm_query_version(x_), nullptr));
  if (!answer || !answer->shared_pixmaps) return;
  const int memory = shmget(IPC_PRIVATE, byte_count(), IPC_CREAT | 0600);
  if (memory < 0) return;
  const xcb_shm_seg_t segment = xcb_generate_id(x_);
  xcb_shm_attach(x_, segment, uint32_t(memory), false);
  const auto made = xcb_shm_create_pixmap_checked(x_, small_, x_.root(), uint16_t(size_.width),
                                                  uint16_t(size_.height), kDepth, segment, 0);
  if (!Owned(xcb_request_check(x_, made))) {
    shared_ = static_cast<const uint8_t*>(shmat(memory, nullptr, SHM_RDONLY));
    // The pixmap keeps the memory.
    xcb_shm_detach(x_, segment);
  }
  // Gone as soon as both have let go of it, however that happens.
  shmctl(memory, IPC_RMID, nullptr);
}

std::optional<Frame> XPicture::Fetch() {
  const auto width = uint16_t(size_.width), height = uint16_t(size_.height);
  const auto drawn = xcb_render_composite_checked(x_, XCB_RENDER_PICT_OP_SRC, source_, XCB_NONE,
                                                  small_picture_, 0, 0, 0, 0, 0, 0, width, height);
  Answer<xcb_get_image_reply_t> sent;
  if (!shared_) {
    const auto request =
        xcb_get_image(x_, XCB_IMAGE_FORMAT_Z_PIXMAP, small_, 0, 0, width, height, ~0u);
    sent = Owned(xcb_get_image_reply(x_, request, nullptr));
    if (!sent || size_t(xcb_get_image_data_length(sent.get())) != byte_count()) return std::nullopt;
  }
  if (Owned(xcb_request_check(x_, drawn))) return std::nullopt;
  const uint8_t* const pixels = shared_ ? shared_ : xcb_get_image_data(sent.get());
  return Frame{width, height, {pixels, pixels + byte_count()}};
}

}  // namespace desktop_capture
