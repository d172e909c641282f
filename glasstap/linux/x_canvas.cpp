#include "x_canvas.h"

#include <sys/ipc.h>
#include <sys/shm.h>

namespace desktop_capture {

PixelRoute BestRoute(const XConnection& x) {
  if (!xcb_get_extension_data(x, &xcb_shm_id)->present) return PixelRoute::kSent;
  const auto answer = Owned(xcb_shm_query_version_reply(x, xcb_shm_query_version(x), nullptr));
  if (!answer) return PixelRoute::kSent;
  return answer->shared_pixmaps ? PixelRoute::kDrawnIntoSharedMemory
                                : PixelRoute::kCopiedIntoSharedMemory;
}

XCanvas::XCanvas(const XConnection& x, uint16_t width, uint16_t height,
                 xcb_render_pictformat_t format, PixelRoute route)
    : x_(x),
      width_(width),
      height_(height),
      pixmap_(xcb_generate_id(x)),
      picture_(xcb_generate_id(x)),
      segment_(xcb_generate_id(x)) {
  if (route != PixelRoute::kSent) ShareMemory();
  is_drawn_into_memory_ =
      route == PixelRoute::kDrawnIntoSharedMemory && memory_ && CreatePixmapInMemory();
  if (!is_drawn_into_memory_) xcb_create_pixmap(x, kDepth, pixmap_, x.root(), width, height);
  xcb_render_create_picture(x, picture_, pixmap_, format, 0, nullptr);
}

XCanvas::~XCanvas() {
  xcb_render_free_picture(x_, picture_);
  xcb_free_pixmap(x_, pixmap_);
  if (memory_) xcb_shm_detach(x_, segment_);
}

void XCanvas::ShareMemory() {
  const int id = shmget(IPC_PRIVATE, byte_count(), IPC_CREAT | 0600);
  if (id < 0) return;
  const auto attached = xcb_shm_attach_checked(x_, segment_, uint32_t(id), false);
  if (!Owned(xcb_request_check(x_, attached))) {
    const void* const memory = shmat(id, nullptr, SHM_RDONLY);
    if (memory != reinterpret_cast<void*>(-1)) {
      memory_ = {static_cast<const uint8_t*>(memory), [](const uint8_t* here) { shmdt(here); }};
    } else {
      xcb_shm_detach(x_, segment_);
    }
  }
  // Gone as soon as both have let go of it, however that happens.
  shmctl(id, IPC_RMID, nullptr);
}

bool XCanvas::CreatePixmapInMemory() {
  const auto created =
      xcb_shm_create_pixmap_checked(x_, pixmap_, x_.root(), width_, height_, kDepth, segment_, 0);
  return !Owned(xcb_request_check(x_, created));
}

std::optional<channel::SharedBytes> XCanvas::Draw(xcb_render_picture_t source) const {
  const auto drawn = xcb_render_composite_checked(x_, XCB_RENDER_PICT_OP_SRC, source, XCB_NONE,
                                                  picture_, 0, 0, 0, 0, 0, 0, width_, height_);
  auto pixels = Read();
  // Also waits until shared memory has all of them.
  if (Owned(xcb_request_check(x_, drawn))) return std::nullopt;
  return pixels;
}

std::optional<channel::SharedBytes> XCanvas::Read() const {
  constexpr uint32_t kAllPlanes = ~0u;
  if (!memory_) {
    const auto request =
        xcb_get_image(x_, XCB_IMAGE_FORMAT_Z_PIXMAP, pixmap_, 0, 0, width_, height_, kAllPlanes);
    const std::shared_ptr sent = Owned(xcb_get_image_reply(x_, request, nullptr));
    if (!sent || size_t(xcb_get_image_data_length(sent.get())) != byte_count()) return std::nullopt;
    return channel::SharedBytes(sent, {xcb_get_image_data(sent.get()), byte_count()});
  }
  if (!is_drawn_into_memory_) {
    const auto request = xcb_shm_get_image(x_, pixmap_, 0, 0, width_, height_, kAllPlanes,
                                           XCB_IMAGE_FORMAT_Z_PIXMAP, segment_, 0);
    if (!Owned(xcb_shm_get_image_reply(x_, request, nullptr))) return std::nullopt;
  }
  return channel::SharedBytes(memory_, {memory_.get(), byte_count()});
}

}  // namespace desktop_capture
