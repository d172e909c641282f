#pragma once

#include "com.h"

#include <d3d11.h>

#include "frame_geometry.h"

namespace desktop_capture {

// Whether the texture is one of this size and format.
bool IsLike(ID3D11Texture2D* texture, const D3D11_TEXTURE2D_DESC& wanted);

// Scales pictures on the graphics card, by the rule of FittedSize.
class GpuScaler {
 public:
  explicit GpuScaler(ComPtr<ID3D11Device> device);

  // Of the source's top left part, `width` x `height`. Null when the card can't. The picture is
  // valid until the next call.
  ID3D11Texture2D* Scale(ID3D11Texture2D* source, uint32_t width, uint32_t height,
                         const FittedSize& size);

 private:
  bool Compile();
  bool PrepareTarget(const FittedSize& size, DXGI_FORMAT format);
  ComPtr<ID3D11ShaderResourceView> ViewOf(ID3D11Texture2D* source);

  const ComPtr<ID3D11Device> device_;
  ComPtr<ID3D11DeviceContext> context_;

  ComPtr<ID3D11VertexShader> vertex_shader_;
  ComPtr<ID3D11PixelShader> pixel_shader_;
  ComPtr<ID3D11Buffer> constants_;
  const bool is_compiled_;  // These three.

  ComPtr<ID3D11Texture2D> target_;
  ComPtr<ID3D11RenderTargetView> target_view_;
  // Of a source that shaders may not read.
  ComPtr<ID3D11Texture2D> copy_;
  ComPtr<ID3D11ShaderResourceView> copy_view_;
};

}  // namespace desktop_capture
