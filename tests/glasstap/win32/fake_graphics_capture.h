#pragma once

#include <memory>

#include "fake_object.h"
#include "graphics_capture_api.h"

#include <d3d11.h>

namespace desktop_capture {

// Nobody asks for it by its identifier.
template <>
inline const IID& IidOf<IAccessOperation>() {
  return __uuidof(IInspectable);
}

// Stands for Windows.Graphics.Capture, which Wine does not have. Shows what a test wants.
class FakeScreen {
 public:
  bool is_supported = true;
  SizeInt32 size = {800, 300};  // When the capture starts.
  bool is_broken = false;       // Answers errors from now on.

  // What has become of the capture.
  SizeInt32 pool_size = {};
  bool has_border = true;
  bool has_started = false;
  int closed = 0;    // Of session and pool.
  int handlers = 0;  // That are registered.

  // Draws a picture of this size, all of one colour, 0xAARRGGBB.
  void Show(uint32_t color, SizeInt32 content);
  void Close();

  std::unique_ptr<GraphicsCaptureApi> Api();

 private:
  friend class FakeApi;
  friend class FakeItem;
  friend class FakePool;

  ComPtr<ID3D11Device> device_;
  ComPtr<IDirect3D11CaptureFrame> next_;
  ComPtr<IUnknown> frame_arrived_, item_closed_;
};

}  // namespace desktop_capture
