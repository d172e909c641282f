/*
 * Plays the part of the system's capture interfaces, so that a capture can run against a
 * FakeScreen. FakeApi hands out the wrapped device and the statics; the statics make the item, the
 * access request and the pool, and the pool makes the session. Item, pool and session write what
 * happens to them into the shared FakeScreen, which must therefore outlive them. Show stores a
 * frame there and calls the registered handler, which can then fetch the frame from the pool.
 */
#include "fake_graphics_capture.h"

#include <vector>

#include "event_handler.h"

namespace desktop_capture {
namespace {

// Does nothing until a handler is registered. The handler runs on the calling thread, and the cast
// relies on its being an EventHandler for IInspectable pointers; another class behind the pointer
// would be undefined behaviour.
void Notify(const ComPtr<IUnknown>& handler) {
  if (handler) static_cast<EventHandler<IInspectable*>*>(handler.Get())->Invoke(nullptr, nullptr);
}

// A new FakeObject starts with one reference, and this passes it to the caller as it is. An AddRef
// here would leak the object.
template <typename Object, typename Interface>
HRESULT Give(Object* object, Interface** out) {
  *out = object;
  return S_OK;
}

// Carries nothing, because the device that Show draws with is the one that FakeApi::Wrap puts into
// the screen.
class FakeDevice final : public FakeObject<IDirect3DDevice> {};

class FakeSurface final : public FakeObject<IClosable, IDirect3DDxgiInterfaceAccess> {
 public:
  explicit FakeSurface(ComPtr<ID3D11Texture2D> texture) : texture_(std::move(texture)) {}
  HRESULT STDMETHODCALLTYPE Close() override { return S_OK; }
  HRESULT STDMETHODCALLTYPE GetInterface(REFIID iid, void** out) override {
    // QueryInterface adds the reference that the caller has to release, so the texture can outlive
    // this surface.
    return texture_->QueryInterface(iid, out);
  }

 private:
  const ComPtr<ID3D11Texture2D> texture_;
};

class FakeFrame final : public FakeObject<IDirect3D11CaptureFrame> {
 public:
  FakeFrame(ComPtr<ID3D11Texture2D> texture, SizeInt32 content)
      : texture_(std::move(texture)), content_(content) {}
  HRESULT STDMETHODCALLTYPE get_Surface(IInspectable** surface) override {
    // Each call makes a new surface on the same texture. The pointer given is that of IClosable,
    // the surface's first interface, which QueryInterface also answers for IUnknown.
    return Give(static_cast<IClosable*>(new FakeSurface(texture_)), surface);
  }
  HRESULT STDMETHODCALLTYPE get_SystemRelativeTime(int64_t*) override { return E_NOTIMPL; }
  HRESULT STDMETHODCALLTYPE get_ContentSize(SizeInt32* size) override {
    *size = content_;
    return S_OK;
  }

 private:
  const ComPtr<ID3D11Texture2D> texture_;
  const SizeInt32 content_;
};

class FakeSession final
    : public FakeObject<IGraphicsCaptureSession, IGraphicsCaptureSession3, IClosable> {
 public:
  explicit FakeSession(FakeScreen& screen) : screen_(screen) {}
  HRESULT STDMETHODCALLTYPE StartCapture() override {
    screen_.has_started = true;
    return S_OK;
  }
  HRESULT STDMETHODCALLTYPE get_IsBorderRequired(boolean*) override { return E_NOTIMPL; }
  HRESULT STDMETHODCALLTYPE put_IsBorderRequired(boolean required) override {
    screen_.has_border = required;
    return S_OK;
  }
  HRESULT STDMETHODCALLTYPE Close() override {
    ++screen_.closed;
    return S_OK;
  }

 private:
  FakeScreen& screen_;
};

// The person allows everything at once.
class FakeAccess final : public FakeObject<IAccessOperation> {
 public:
  HRESULT STDMETHODCALLTYPE put_Completed(IUnknown* handler) override {
    // The handler is called before this returns, on the thread that registers it. Whatever the
    // handler uses must be ready by then.
    return static_cast<EventHandler<int32_t>*>(handler)->Invoke(this, kCompleted);
  }
  HRESULT STDMETHODCALLTYPE get_Completed(IUnknown**) override { return E_NOTIMPL; }
  HRESULT STDMETHODCALLTYPE GetResults(int32_t* access) override {
    *access = kAccessAllowed;
    return S_OK;
  }
};

}  // namespace

class FakeItem final : public FakeObject<IGraphicsCaptureItem> {
 public:
  explicit FakeItem(FakeScreen& screen) : screen_(screen) {}
  HRESULT STDMETHODCALLTYPE get_DisplayName(HSTRING*) override { return E_NOTIMPL; }
  HRESULT STDMETHODCALLTYPE get_Size(SizeInt32* size) override {
    *size = screen_.size;
    return S_OK;
  }
  HRESULT STDMETHODCALLTYPE add_Closed(IUnknown* handler, EventToken* token) override {
    screen_.item_closed_ = handler;
    // The count of handlers doubles as the token. It is never looked at again, since removal only
    // counts down.
    return *token = ++screen_.handlers, S_OK;
  }
  // Only the count goes down. The screen keeps the handler, so a later FakeScreen::Close still
  // calls it, like an event that was already on its way.
  HRESULT STDMETHODCALLTYPE remove_Closed(EventToken) override { return --screen_.handlers, S_OK; }

 private:
  FakeScreen& screen_;
};

class FakePool final : public FakeObject<IDirect3D11CaptureFramePool, IClosable> {
 public:
  explicit FakePool(FakeScreen& screen) : screen_(screen) {}
  HRESULT STDMETHODCALLTYPE Recreate(IDirect3DDevice*, int32_t, int32_t, SizeInt32 size) override {
    // Takes effect with the next Show, which draws a texture of this size. A frame that is waiting
    // stays as it is.
    screen_.pool_size = size;
    return S_OK;
  }
  HRESULT STDMETHODCALLTYPE TryGetNextFrame(IDirect3D11CaptureFrame** frame) override {
    // Leaves the waiting frame and the caller's pointer untouched.
    if (screen_.is_broken) return E_FAIL;
    *frame = screen_.next_.Detach();
    return S_OK;
  }
  HRESULT STDMETHODCALLTYPE add_FrameArrived(IUnknown* handler, EventToken* token) override {
    screen_.frame_arrived_ = handler;
    return *token = ++screen_.handlers, S_OK;
  }
  HRESULT STDMETHODCALLTYPE remove_FrameArrived(EventToken) override {
    return --screen_.handlers, S_OK;
  }
  HRESULT STDMETHODCALLTYPE CreateCaptureSession(IGraphicsCaptureItem*,
                                                 IGraphicsCaptureSession** session) override {
    return Give(new FakeSession(screen_), session);
  }
  HRESULT STDMETHODCALLTYPE Close() override { return ++screen_.closed, S_OK; }

 private:
  FakeScreen& screen_;
};

class FakeStatics final
    : public FakeObject<IGraphicsCaptureSessionStatics, IDirect3D11CaptureFramePoolStatics2,
                        IGraphicsCaptureAccessStatics, IGraphicsCaptureItemInterop> {
 public:
  explicit FakeStatics(FakeScreen& screen) : screen_(screen) {}
  HRESULT STDMETHODCALLTYPE IsSupported(boolean* supported) override {
    return *supported = screen_.is_supported, S_OK;
  }
  HRESULT STDMETHODCALLTYPE CreateFreeThreaded(IDirect3DDevice*, int32_t, int32_t, SizeInt32 size,
                                               IDirect3D11CaptureFramePool** pool) override {
    screen_.pool_size = size;
    return Give(new FakePool(screen_), pool);
  }
  HRESULT STDMETHODCALLTYPE RequestAccessAsync(int32_t, IAccessOperation** operation) override {
    return Give(new FakeAccess, operation);
  }
  HRESULT STDMETHODCALLTYPE CreateForWindow(HWND, REFIID, void** item) override {
    // A void pointer keeps no type, so the cast must pick the very interface that the caller reads
    // back. The identifier asked for is ignored.
    return *item = static_cast<IGraphicsCaptureItem*>(new FakeItem(screen_)), S_OK;
  }
  HRESULT STDMETHODCALLTYPE CreateForMonitor(HMONITOR, REFIID iid, void** item) override {
    // The item depends on the screen alone, so no window is needed.
    return CreateForWindow(nullptr, iid, item);
  }

 private:
  FakeScreen& screen_;
};

class FakeApi final : public GraphicsCaptureApi {
 public:
  explicit FakeApi(FakeScreen& screen) : screen_(screen) {}
  HRESULT Wrap(IDXGIDevice* device, IInspectable** wrapped) const override {
    // Show creates its textures on this device, so Wrap must have run before the first Show. It
    // also puts the pictures on the same device that the capture works with.
    screen_.device_ = Query<ID3D11Device>(device);
    return Give(new FakeDevice, wrapped);
  }

 private:
  HRESULT GetStatics(const std::wstring&, REFIID iid, void** statics) const override {
    // One class answers for whatever statics are asked for by name, and the identifier picks the
    // interface. Owned drops the first reference at the end of the statement, so only the one
    // added by QueryInterface is left, or none if the interface is unknown.
    return Owned<IGraphicsCaptureSessionStatics>(new FakeStatics(screen_))
        ->QueryInterface(iid, statics);
  }

  FakeScreen& screen_;
};

std::unique_ptr<GraphicsCaptureApi> FakeScreen::Api() { return std::make_unique<FakeApi>(*this); }

void FakeScreen::Show(uint32_t color, SizeInt32 content) {
  // The texture is as large as the pool, not as the content. After a window has changed its size,
  // the two differ until the capture calls Recreate. Widening to size_t first keeps the product
  // from overflowing an int.
  const std::vector<uint32_t> pixels(size_t(pool_size.width) * pool_size.height, color);
  D3D11_TEXTURE2D_DESC description = {};
  description.Width = UINT(pool_size.width);
  description.Height = UINT(pool_size.height);
  description.MipLevels = 1;
  description.ArraySize = 1;
  // In memory 0xAARRGGBB lies as blue, green, red, alpha, which is the order of this format.
  description.Format = DXGI_FORMAT_B8G8R8A8_UNORM;
  description.SampleDesc.Count = 1;
  description.BindFlags = D3D11_BIND_SHADER_RESOURCE | D3D11_BIND_RENDER_TARGET;
  const D3D11_SUBRESOURCE_DATA data = {pixels.data(), UINT(pool_size.width) * 4, 0};
  ComPtr<ID3D11Texture2D> texture;
  Check(device_->CreateTexture2D(&description, &data, texture.ReleaseAndGetAddressOf()));
  // The frame must be in place before Notify, since the handler fetches it during the call. A
  // frame that nobody took is replaced.
  next_ = Owned<IDirect3D11CaptureFrame>(new FakeFrame(texture, content));
  Notify(frame_arrived_);
}

void FakeScreen::Close() { Notify(item_closed_); }

}  // namespace desktop_capture
