#include "frame_reader.h"

#include <cstring>

namespace desktop_capture {
namespace {

Frame FrameOf(const D3D11_MAPPED_SUBRESOURCE& mapped, const FittedSize& size) {
  const size_t row = size_t(size.width) * 4;
  channel::Bytes pixels(row * size.height);
  const auto* const source = static_cast<const uint8_t*>(mapped.pData);
  if (size.IsScaled()) {
    ScaleFrame(source, mapped.RowPitch, size, pixels.data());
  } else {
    for (size_t y = 0; y < size.height; ++y) {
      std::memcpy(&pixels[y * row], source + y * mapped.RowPitch, row);
    }
  }
  return {int32_t(size.width), int32_t(size.height), std::move(pixels)};
}

}  // namespace

FrameReader::FrameReader(ComPtr<ID3D11Device> device) : device_(std::move(device)) {
  device_->GetImmediateContext(context_.ReleaseAndGetAddressOf());
}

std::optional<Frame> FrameReader::Read(ID3D11Texture2D* source, uint32_t width, uint32_t height) {
  const FittedSize size = FitFrame(width, height);
  if (size.IsScaled()) {
    if (!scaler_) scaler_.emplace(device_);
    ID3D11Texture2D* const scaled = scaler_->Scale(source, width, height, size);
    if (!scaled) return ReadWhole(source, width, height);
    return Fetch(scaled, size.width, size.height, {size.width, size.height});
  }
  return Fetch(source, width, height, size);
}

std::optional<Frame> FrameReader::ReadWhole(ID3D11Texture2D* source, uint32_t width,
                                            uint32_t height) {
  return Fetch(source, width, height, FitFrame(width, height));
}

// Takes `width` x `height` pixels from the card.
std::optional<Frame> FrameReader::Fetch(ID3D11Texture2D* source, uint32_t width, uint32_t height,
                                        const FittedSize& size) {
  if (!PrepareStaging(source, width, height)) return std::nullopt;
  const D3D11_BOX part = {0, 0, 0, width, height, 1};
  context_->CopySubresourceRegion(staging_.Get(), 0, 0, 0, 0, source, 0, &part);
  D3D11_MAPPED_SUBRESOURCE mapped;
  if (FAILED(context_->Map(staging_.Get(), 0, D3D11_MAP_READ, 0, &mapped))) return std::nullopt;
  Frame frame = FrameOf(mapped, size);
  context_->Unmap(staging_.Get(), 0);
  return frame;
}

bool FrameReader::PrepareStaging(ID3D11Texture2D* source, uint32_t width, uint32_t height) {
  D3D11_TEXTURE2D_DESC wanted;
  source->GetDesc(&wanted);
  wanted.Width = width;
  wanted.Height = height;
  wanted.MipLevels = 1;
  wanted.ArraySize = 1;
  wanted.SampleDesc = {1, 0};
  wanted.Usage = D3D11_USAGE_STAGING;
  wanted.BindFlags = 0;
  wanted.CPUAccessFlags = D3D11_CPU_ACCESS_READ;
  wanted.MiscFlags = 0;
  if (staging_ && IsLike(staging_.Get(), wanted)) return true;
  return SUCCEEDED(device_->CreateTexture2D(&wanted, nullptr, staging_.ReleaseAndGetAddressOf()));
}

}  // namespace desktop_capture
