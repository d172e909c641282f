/*
 * Checks that pictures scaled on the graphics card equal, byte for byte, those that FrameReader
 * makes by its other way, ReadWhole. The pictures are random noise, in which neighbouring pixels
 * differ, so a sample taken a little off its place changes the result. A second test makes sure
 * that a picture which already fits is passed on without scaling.
 */
#include "frame_reader.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>

namespace desktop_capture {
namespace {

ComPtr<ID3D11Device> NewDevice() {
  ComPtr<ID3D11Device> device;
  Check(D3D11CreateDevice(nullptr, D3D_DRIVER_TYPE_HARDWARE, nullptr,
                          D3D11_CREATE_DEVICE_BGRA_SUPPORT, nullptr, 0, D3D11_SDK_VERSION,
                          device.ReleaseAndGetAddressOf(), nullptr, nullptr));
  return device;
}

ComPtr<ID3D11Texture2D> Noise(ID3D11Device* device, uint32_t width, uint32_t height,
                              UINT bind_flags) {
  // The generator has its default seed, so the noise is the same each time and its first pixel is
  // the first number of a fresh generator. LeavesSmallPicturesAsTheyAre relies on that.
  std::mt19937 random;
  std::vector<uint32_t> pixels(size_t(width) * height);
  for (uint32_t& pixel : pixels) pixel = random();
  D3D11_TEXTURE2D_DESC description = {width, height, 1, 1, DXGI_FORMAT_B8G8R8A8_UNORM, {1, 0}};
  description.BindFlags = bind_flags;
  const D3D11_SUBRESOURCE_DATA data = {pixels.data(), width * 4, 0};
  ComPtr<ID3D11Texture2D> texture;
  Check(device->CreateTexture2D(&description, &data, texture.ReleaseAndGetAddressOf()));
  return texture;
}

TEST(FrameReader, ScalesOnTheCardAsTheProcessorWould) {
  const ComPtr<ID3D11Device> device = NewDevice();
  const struct {
    const char* what;
    uint32_t width, height;  // Of the picture in a texture of 1920 x 1200.
    // Direct3D makes no shader view of a texture that lacks D3D11_BIND_SHADER_RESOURCE, so the
    // render target case needs a detour before a shader can read it.
    UINT bind_flags;
  } cases[] = {
      {"a whole screen", 1920, 1200, D3D11_BIND_SHADER_RESOURCE},
      {"one that shaders may not read", 1920, 1200, D3D11_BIND_RENDER_TARGET},
      {"a window that got smaller", 1001, 777, D3D11_BIND_SHADER_RESOURCE},
      {"a high one", 333, 1200, D3D11_BIND_SHADER_RESOURCE},
  };
  FrameReader reader(device);
  GpuScaler scaler(device);
  for (const auto& c : cases) {
    const auto noise = Noise(device.Get(), 1920, 1200, c.bind_flags);
    // The scaler is asked directly as well, because equal pixels further down would not tell
    // whether the card did the work.
    EXPECT_TRUE(scaler.Scale(noise.Get(), c.width, c.height, FitFrame(c.width, c.height)))
        << c.what;
    const auto scaled = reader.Read(noise.Get(), c.width, c.height);
    const auto expected = reader.ReadWhole(noise.Get(), c.width, c.height);
    ASSERT_TRUE(scaled && expected) << c.what;
    EXPECT_EQ(scaled->width, expected->width) << c.what;
    EXPECT_EQ(scaled->height, expected->height) << c.what;
    EXPECT_TRUE(scaled->pixels == expected->pixels) << c.what;
  }
  const auto screen =
      reader.Read(Noise(device.Get(), 1920, 1200, D3D11_BIND_SHADER_RESOURCE).Get(), 1920, 1200);
  // The height decides: 360 / 1200 = 0.3, and 1920 * 0.3 = 576, which is within the width of 640.
  EXPECT_EQ(screen->width, 576);
  EXPECT_EQ(screen->height, 360);
}

TEST(FrameReader, LeavesSmallPicturesAsTheyAre) {
  const ComPtr<ID3D11Device> device = NewDevice();
  const auto noise = Noise(device.Get(), 640, 360, D3D11_BIND_SHADER_RESOURCE);
  const auto frame = FrameReader(device).Read(noise.Get(), 640, 360);
  ASSERT_TRUE(frame);
  uint32_t first = 0;
  std::memcpy(&first, frame->pixels.data(), sizeof(first));
  // The first four bytes are the first pixel. Any scaling or change in the order of colours would
  // alter it.
  EXPECT_EQ(first, std::mt19937()());
}

}  // namespace
}  // namespace desktop_capture
