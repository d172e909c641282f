#include "x_frame_grabber.h"

#include <xcb/composite.h>
#include <xcb/randr.h>

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>

#include "capture_error.h"
#include "x_monitors.h"
#include "x_picture.h"

namespace desktop_capture {
namespace {

using namespace std::chrono_literals;

// What the pictures are taken of. It may change its size, and it may go.
class XSource {
 public:
  virtual ~XSource() = default;

  // Null when the source is gone.
  virtual std::unique_ptr<XPicture> Open() = 0;

  virtual bool IsChangedBy(const xcb_generic_event_t& event) = 0;
};

uint8_t KindOf(const xcb_generic_event_t& event) { return event.response_type & 0x7F; }

class XMonitor final : public XSource {
 public:
  XMonitor(const XConnection& x, int64_t id) : x_(x), id_(id) {
    first_event_ = xcb_get_extension_data(x, &xcb_randr_id)->first_event;
    xcb_randr_select_input(x, x.root(),
                           XCB_RANDR_NOTIFY_MASK_SCREEN_CHANGE | XCB_RANDR_NOTIFY_MASK_CRTC_CHANGE |
                               XCB_RANDR_NOTIFY_MASK_OUTPUT_CHANGE);
  }

  std::unique_ptr<XPicture> Open() override {
    for (const Display& display : MonitorsOf(x_)) {
      if (id_ != 0 ? display.id != id_ : !display.is_primary) continue;
      const Bounds& bounds = display.bounds;
      const XArea area{int16_t(bounds.left), int16_t(bounds.top), uint16_t(bounds.width),
                       uint16_t(bounds.height)};
      return std::make_unique<XPicture>(x_, x_.root(), x_.screen().root_visual, area);
    }
    return nullptr;
  }

  bool IsChangedBy(const xcb_generic_event_t& event) override {
    return KindOf(event) == first_event_ + XCB_RANDR_SCREEN_CHANGE_NOTIFY ||
           KindOf(event) == first_event_ + XCB_RANDR_NOTIFY;
  }

 private:
  const XConnection& x_;
  const int64_t id_;
  uint8_t first_event_;
};

// The server keeps a picture of the whole window, whatever covers it. The picture belongs to one
// size and place, and outlives the window.
class XWindow final : public XSource {
 public:
  XWindow(const XConnection& x, int64_t id) : x_(x), window_(xcb_window_t(id)) {
    xcb_composite_query_version(x, 0, 4);
    const uint32_t events = XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    xcb_change_window_attributes(x, window_, XCB_CW_EVENT_MASK, &events);
    xcb_composite_redirect_window(x, window_, XCB_COMPOSITE_REDIRECT_AUTOMATIC);
  }

  ~XWindow() override {
    if (pixmap_) xcb_free_pixmap(x_, pixmap_);
  }

  std::unique_ptr<XPicture> Open() override {
    if (pixmap_) xcb_free_pixmap(x_, std::exchange(pixmap_, XCB_NONE));
    if (is_closed_) return nullptr;
    const auto attributes =
        Owned(xcb_get_window_attributes_reply(x_, xcb_get_window_attributes(x_, window_), nullptr));
    if (!attributes) return nullptr;
    const xcb_pixmap_t pixmap = xcb_generate_id(x_);
    // Refused while the window is minimised: then nothing is fetched until it comes back.
    const auto named = xcb_composite_name_window_pixmap_checked(x_, window_, pixmap);
    if (!Owned(xcb_request_check(x_, named))) pixmap_ = pixmap;
    const auto size = Owned(xcb_get_geometry_reply(x_, xcb_get_geometry(x_, pixmap), nullptr));
    const XArea area{0, 0, size ? size->width : uint16_t(1), size ? size->height : uint16_t(1)};
    return std::make_unique<XPicture>(x_, pixmap, attributes->visual, area);
  }

  bool IsChangedBy(const xcb_generic_event_t& event) override {
    const uint8_t kind = KindOf(event);
    is_closed_ |= kind == XCB_DESTROY_NOTIFY;
    return kind == XCB_CONFIGURE_NOTIFY || kind == XCB_MAP_NOTIFY || is_closed_;
  }

 private:
  const XConnection& x_;
  const xcb_window_t window_;
  xcb_pixmap_t pixmap_ = XCB_NONE;
  bool is_closed_ = false;  // The next window may have its number already.
};

std::unique_ptr<XSource> SourceFor(const XConnection& x, const CaptureTarget& target) {
  if (target.type == TargetType::kWindow) return std::make_unique<XWindow>(x, target.id);
  return std::make_unique<XMonitor>(x, target.id);
}

}  // namespace

class XFrameGrabber::Grabbing {
 public:
  Grabbing(const CaptureTarget& target, Receiver& receiver)
      : receiver_(receiver), source_(SourceFor(x_, target)), picture_(source_->Open()) {
    if (!picture_) throw CaptureError("the selected capture source is no longer valid");
    thread_ = std::jthread([this](std::stop_token stop) { GrabUntil(std::move(stop)); });
  }

 private:
  void GrabUntil(std::stop_token stop) {
    std::mutex mutex;
    std::condition_variable_any stopped;
    std::unique_lock lock(mutex);
    // X tells nobody that there is a new picture. One that repeats the last is none: a light that
    // shows it already stays free for the next.
    channel::SharedBytes last;
    while (!stop.stop_requested()) {
      if (!FollowSource()) return receiver_.OnSourceLost();
      if (const auto early = receiver_.TimeToNextFrame(); early > 0ns) {
        stopped.wait_for(lock, stop, early, [] { return false; });
        continue;
      }
      auto frame = receiver_.WantsFrame() ? picture_->Fetch() : std::nullopt;
      if (!frame) continue;
      if (frame->pixels == last) {
        receiver_.OnSameFrame();
      } else {
        last = frame->pixels;
        receiver_.OnFrame(*std::move(frame));
      }
    }
  }

  // False when the source is gone.
  bool FollowSource() {
    bool has_changed = false;
    while (const auto event = Owned(xcb_poll_for_event(x_))) {
      has_changed = has_changed || source_->IsChangedBy(*event);
    }
    if (has_changed) picture_ = source_->Open();
    return picture_ && !xcb_connection_has_error(x_);
  }

  const XConnection x_;
  Receiver& receiver_;
  const std::unique_ptr<XSource> source_;
  std::unique_ptr<XPicture> picture_;
  std::jthread thread_;
};

XFrameGrabber::XFrameGrabber() = default;
XFrameGrabber::~XFrameGrabber() = default;

void XFrameGrabber::Start(const CaptureTarget& target, Receiver& receiver) {
  grabbing_ = std::make_unique<Grabbing>(target, receiver);
}

void XFrameGrabber::Stop() { grabbing_.reset(); }

}  // namespace desktop_capture
