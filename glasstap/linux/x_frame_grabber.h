#pragma once

#include <memory>

#include "frame_grabber.h"

namespace desktop_capture {

// Pictures of an X monitor or window, also of a covered one. The X server scales them, so that only
// small pictures are fetched.
class XFrameGrabber final : public FrameGrabber {
 public:
  XFrameGrabber();
  ~XFrameGrabber() override;

  void Start(const CaptureTarget& target, Receiver& receiver) override;
  void Stop() override;

 private:
  class Grabbing;
  std::unique_ptr<Grabbing> grabbing_;
};

}  // namespace desktop_capture
