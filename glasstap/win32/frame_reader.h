#pragma once

#include <optional>

#include "frame_grabber.h"
#include "gpu_scaler.h"

namespace desktop_capture {

// Fetches pictures from the graphics card, which makes them small first.
class FrameReader {
 public:
  explicit FrameReader(ComPtr<ID3D11Device> device);

  // Of the source's top left part, `width` x `height`. Nothing when the card refuses.
  std::optional<Frame> Read(ID3D11Texture2D* source, uint32_t width, uint32_t height);

  // The same with a card that can't scale: everything is fetched and made small here.
  std::optional<Frame> ReadWhole(ID3D11Texture2D* source, uint32_t width, uint32_t height);

 private:
  std::optional<Frame> Fetch(ID3D11Texture2D* source, uint32_t width, uint32_t height,
                             const FittedSize& size);
  bool PrepareStaging(ID3D11Texture2D* source, uint32_t width, uint32_t height);

  const ComPtr<ID3D11Device> device_;
  ComPtr<ID3D11DeviceContext> context_;
  std::optional<GpuScaler> scaler_;
  ComPtr<ID3D11Texture2D> staging_;
};

}  // namespace desktop_capture
