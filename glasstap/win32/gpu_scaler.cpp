#include "gpu_scaler.h"

#include <d3dcompiler.h>

#include <cstring>

namespace desktop_capture {
namespace {

// One triangle that covers the picture. Not every compiler of shaders understands `?:`.
constexpr char kShader[] = R"(
Texture2D source : register(t0);
cbuffer Scale : register(b0) {
  uint numerator;
  uint denominator;
  uint2 lastSourcePixel;
};

float4 vertexMain(uint id : SV_VertexID) : SV_Position {
  return float4((id & 1) * 4.0 - 1.0, 1.0 - (id >> 1) * 4.0, 0, 1);
}

float4 pixelMain(float4 position : SV_Position) : SV_Target {
  uint2 pixel = uint2(position.xy) * denominator / numerator;
  return source.Load(int3(min(pixel, lastSourcePixel), 0));
}
)";

struct Constants {
  uint32_t numerator, denominator, last_x, last_y;
};

ComPtr<ID3DBlob> CompileShader(const char* entry, const char* target) {
  ComPtr<ID3DBlob> code;
  D3DCompile(kShader, std::strlen(kShader), nullptr, nullptr, nullptr, entry, target, 0, 0,
             code.ReleaseAndGetAddressOf(), nullptr);
  return code;
}

D3D11_TEXTURE2D_DESC DescriptionOf(ID3D11Texture2D* texture) {
  D3D11_TEXTURE2D_DESC description = {};
  if (texture) texture->GetDesc(&description);
  return description;
}

}  // namespace

bool IsLike(ID3D11Texture2D* texture, const D3D11_TEXTURE2D_DESC& wanted) {
  const D3D11_TEXTURE2D_DESC has = DescriptionOf(texture);
  return has.Width == wanted.Width && has.Height == wanted.Height && has.Format == wanted.Format;
}

GpuScaler::GpuScaler(ComPtr<ID3D11Device> device)
    : device_(std::move(device)), is_compiled_(Compile()) {
  device_->GetImmediateContext(context_.ReleaseAndGetAddressOf());
}

bool GpuScaler::Compile() {
  const auto vertex = CompileShader("vertexMain", "vs_4_0");
  const auto pixel = CompileShader("pixelMain", "ps_4_0");
  D3D11_BUFFER_DESC constants = {};
  constants.ByteWidth = sizeof(Constants);
  constants.BindFlags = D3D11_BIND_CONSTANT_BUFFER;
  return vertex && pixel &&
         SUCCEEDED(device_->CreateVertexShader(vertex->GetBufferPointer(), vertex->GetBufferSize(),
                                               nullptr, vertex_shader_.ReleaseAndGetAddressOf())) &&
         SUCCEEDED(device_->CreatePixelShader(pixel->GetBufferPointer(), pixel->GetBufferSize(),
                                              nullptr, pixel_shader_.ReleaseAndGetAddressOf())) &&
         SUCCEEDED(device_->CreateBuffer(&constants, nullptr, constants_.ReleaseAndGetAddressOf()));
}

ID3D11Texture2D* GpuScaler::Scale(ID3D11Texture2D* source, uint32_t width, uint32_t height,
                                  const FittedSize& size) {
  if (!is_compiled_ || !PrepareTarget(size, DescriptionOf(source).Format)) return nullptr;
  const ComPtr<ID3D11ShaderResourceView> view = ViewOf(source);
  if (!view) return nullptr;

  const Constants constants = {size.numerator, size.denominator, width - 1, height - 1};
  context_->UpdateSubresource(constants_.Get(), 0, nullptr, &constants, 0, 0);
  const D3D11_VIEWPORT viewport = {0, 0, float(size.width), float(size.height), 0, 1};
  context_->RSSetViewports(1, &viewport);
  context_->IASetPrimitiveTopology(D3D11_PRIMITIVE_TOPOLOGY_TRIANGLELIST);
  context_->VSSetShader(vertex_shader_.Get(), nullptr, 0);
  context_->PSSetShader(pixel_shader_.Get(), nullptr, 0);
  context_->PSSetConstantBuffers(0, 1, constants_.GetAddressOf());
  context_->PSSetShaderResources(0, 1, view.GetAddressOf());
  context_->OMSetRenderTargets(1, target_view_.GetAddressOf(), nullptr);
  context_->Draw(3, 0);

  ID3D11ShaderResourceView* const no_source = nullptr;
  ID3D11RenderTargetView* const no_target = nullptr;
  context_->PSSetShaderResources(0, 1, &no_source);
  context_->OMSetRenderTargets(1, &no_target, nullptr);
  return target_.Get();
}

bool GpuScaler::PrepareTarget(const FittedSize& size, DXGI_FORMAT format) {
  D3D11_TEXTURE2D_DESC wanted = {};
  wanted.Width = size.width;
  wanted.Height = size.height;
  wanted.MipLevels = 1;
  wanted.ArraySize = 1;
  wanted.Format = format;
  wanted.SampleDesc.Count = 1;
  wanted.BindFlags = D3D11_BIND_RENDER_TARGET;
  if (target_view_ && IsLike(target_.Get(), wanted)) return true;
  target_view_.Reset();
  return SUCCEEDED(device_->CreateTexture2D(&wanted, nullptr, target_.ReleaseAndGetAddressOf())) &&
         SUCCEEDED(device_->CreateRenderTargetView(target_.Get(), nullptr,
                                                   target_view_.ReleaseAndGetAddressOf()));
}

ComPtr<ID3D11ShaderResourceView> GpuScaler::ViewOf(ID3D11Texture2D* source) {
  ComPtr<ID3D11ShaderResourceView> view;
  if (SUCCEEDED(
          device_->CreateShaderResourceView(source, nullptr, view.ReleaseAndGetAddressOf()))) {
    return view;
  }
  D3D11_TEXTURE2D_DESC readable = DescriptionOf(source);
  readable.Usage = D3D11_USAGE_DEFAULT;
  readable.BindFlags = D3D11_BIND_SHADER_RESOURCE;
  readable.CPUAccessFlags = 0;
  readable.MiscFlags = 0;
  if (!copy_view_ || !IsLike(copy_.Get(), readable)) {
    copy_view_.Reset();
    if (FAILED(device_->CreateTexture2D(&readable, nullptr, copy_.ReleaseAndGetAddressOf())) ||
        FAILED(device_->CreateShaderResourceView(copy_.Get(), nullptr,
                                                 copy_view_.ReleaseAndGetAddressOf()))) {
      return nullptr;
    }
  }
  context_->CopyResource(copy_.Get(), source);
  return copy_view_;
}

}  // namespace desktop_capture
