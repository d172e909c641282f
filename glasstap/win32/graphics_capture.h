#pragma once

#include <memory>

#include "frame_grabber.h"

namespace desktop_capture {

class GraphicsCaptureApi;

// Pictures from Windows.Graphics.Capture, also of a covered window.
class GraphicsCapture final : public FrameGrabber {
 public:
  explicit GraphicsCapture(std::unique_ptr<const GraphicsCaptureApi> api);
  ~GraphicsCapture() override;

  void Start(const CaptureTarget& target, Receiver& receiver) override;
  void Stop() override;

 private:
  class Running;
  const std::unique_ptr<const GraphicsCaptureApi> api_;
  std::unique_ptr<Running> running_;
};

}  // namespace desktop_capture
