#pragma once

#include <atomic>
#include <memory>
#include <vector>

#include "graphics_capture_api.h"

#include <d3d11.h>

namespace desktop_capture {

// Nobody asks for it by its identifier.
template <>
inline const IID& IidOf<IAccessOperation>() {
  return __uuidof(IInspectable);
}

// An object of the system's with these interfaces.
template <typename First, typename... Others>
class FakeObject : public First, public Others... {
 public:
  HRESULT STDMETHODCALLTYPE QueryInterface(REFIID iid, void** out) override {
    *out = nullptr;
    if (iid == IidOf<First>() || iid == IID_IUnknown) *out = static_cast<First*>(this);
    ((iid == IidOf<Others>() ? void(*out = static_cast<Others*>(this)) : void()), ...);
    if (!*out) return E_NOINTERFACE;
    AddRef();
    return S_OK;
  }
  ULONG STDMETHODCALLTYPE AddRef() override { return ++references_; }
  ULONG STDMETHODCALLTYPE Release() override {
    const ULONG left = --references_;
    if (left == 0) delete this;
    return left;
  }
  virtual HRESULT STDMETHODCALLTYPE GetIids(ULONG*, IID**) { return E_NOTIMPL; }
  virtual HRESULT STDMETHODCALLTYPE GetRuntimeClassName(HSTRING*) { return E_NOTIMPL; }
  virtual HRESULT STDMETHODCALLTYPE GetTrustLevel(TrustLevel*) { return E_NOTIMPL; }

 protected:
  virtual ~FakeObject() = default;

 private:
  std::atomic<ULONG> references_ = 1;
};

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
