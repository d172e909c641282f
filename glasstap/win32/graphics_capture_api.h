#pragma once

#include "com.h"

#include <dxgi.h>
#include <inspectable.h>

// What we use of Windows.Graphics.Capture. Not every compiler for Windows has its headers.
// Methods stand in the system's order; those behind the last that we call are left out.
namespace desktop_capture {

struct SizeInt32 {
  int32_t width, height;
};

using EventToken = int64_t;

struct IDirect3DDevice : IInspectable {
  static constexpr IID kIid = {
      0xa37624ab, 0x8d5f, 0x4650, {0x9d, 0x3e, 0x9e, 0xae, 0x3d, 0x9b, 0xc6, 0x70}};
};

// What a surface of the new kind is to Direct3D 11.
struct IDirect3DDxgiInterfaceAccess : IUnknown {
  static constexpr IID kIid = {
      0xa9b3d012, 0x3df2, 0x4ee3, {0xb8, 0xd1, 0x86, 0x95, 0xf4, 0x57, 0xd3, 0xc1}};
  virtual HRESULT STDMETHODCALLTYPE GetInterface(REFIID iid, void** out) = 0;
};

struct IClosable : IInspectable {
  static constexpr IID kIid = {
      0x30d5a829, 0x7fa4, 0x4026, {0x83, 0xbb, 0xd7, 0x5b, 0xae, 0x4e, 0xa9, 0x9e}};
  virtual HRESULT STDMETHODCALLTYPE Close() = 0;
};

struct IGraphicsCaptureItem : IInspectable {
  static constexpr IID kIid = {
      0x79c3f95b, 0x31f7, 0x4ec2, {0xa4, 0x64, 0x63, 0x2e, 0xf5, 0xd3, 0x07, 0x60}};
  virtual HRESULT STDMETHODCALLTYPE get_DisplayName(HSTRING* name) = 0;
  virtual HRESULT STDMETHODCALLTYPE get_Size(SizeInt32* size) = 0;
  virtual HRESULT STDMETHODCALLTYPE add_Closed(IUnknown* handler, EventToken* token) = 0;
  virtual HRESULT STDMETHODCALLTYPE remove_Closed(EventToken token) = 0;
};

struct IGraphicsCaptureItemInterop : IUnknown {
  static constexpr IID kIid = {
      0x3628e81b, 0x3cac, 0x4c60, {0xb7, 0xf4, 0x23, 0xce, 0x0e, 0x0c, 0x33, 0x56}};
  virtual HRESULT STDMETHODCALLTYPE CreateForWindow(HWND window, REFIID iid, void** out) = 0;
  virtual HRESULT STDMETHODCALLTYPE CreateForMonitor(HMONITOR monitor, REFIID iid, void** out) = 0;
};

struct IDirect3D11CaptureFrame : IInspectable {
  static constexpr IID kIid = {
      0xfa50c623, 0x38da, 0x4b32, {0xac, 0xf3, 0xfa, 0x97, 0x34, 0xad, 0x80, 0x0e}};
  virtual HRESULT STDMETHODCALLTYPE get_Surface(IInspectable** surface) = 0;
  virtual HRESULT STDMETHODCALLTYPE get_SystemRelativeTime(int64_t* time) = 0;
  virtual HRESULT STDMETHODCALLTYPE get_ContentSize(SizeInt32* size) = 0;
};

struct IGraphicsCaptureSession : IInspectable {
  static constexpr IID kIid = {
      0x814e42a9, 0xf70f, 0x4ad7, {0x93, 0x9b, 0xfd, 0xdc, 0xc6, 0xeb, 0x88, 0x0d}};
  virtual HRESULT STDMETHODCALLTYPE StartCapture() = 0;
};

// Only newer systems have it.
struct IGraphicsCaptureSession3 : IInspectable {
  static constexpr IID kIid = {
      0xf2cdd966, 0x22ae, 0x5ea1, {0x95, 0x96, 0x3a, 0x28, 0x93, 0x44, 0xc3, 0xbe}};
  virtual HRESULT STDMETHODCALLTYPE get_IsBorderRequired(boolean* required) = 0;
  virtual HRESULT STDMETHODCALLTYPE put_IsBorderRequired(boolean required) = 0;
};

struct IGraphicsCaptureSessionStatics : IInspectable {
  static constexpr IID kIid = {
      0x2224a540, 0x5974, 0x49aa, {0xb2, 0x32, 0x08, 0x82, 0x53, 0x6f, 0x4c, 0xb5}};
  virtual HRESULT STDMETHODCALLTYPE IsSupported(boolean* supported) = 0;
};

struct IDirect3D11CaptureFramePool : IInspectable {
  static constexpr IID kIid = {
      0x24eb6d22, 0x1975, 0x422e, {0x82, 0xe7, 0x78, 0x0d, 0xbd, 0x8d, 0xdf, 0x24}};
  virtual HRESULT STDMETHODCALLTYPE Recreate(IDirect3DDevice* device, int32_t format, int32_t count,
                                             SizeInt32 size) = 0;
  virtual HRESULT STDMETHODCALLTYPE TryGetNextFrame(IDirect3D11CaptureFrame** frame) = 0;
  virtual HRESULT STDMETHODCALLTYPE add_FrameArrived(IUnknown* handler, EventToken* token) = 0;
  virtual HRESULT STDMETHODCALLTYPE remove_FrameArrived(EventToken token) = 0;
  virtual HRESULT STDMETHODCALLTYPE CreateCaptureSession(IGraphicsCaptureItem* item,
                                                         IGraphicsCaptureSession** session) = 0;
};

struct IDirect3D11CaptureFramePoolStatics2 : IInspectable {
  static constexpr IID kIid = {
      0x589b103f, 0x6bbc, 0x5df5, {0xa9, 0x91, 0x02, 0xe2, 0x8b, 0x3b, 0x66, 0xd5}};
  virtual HRESULT STDMETHODCALLTYPE CreateFreeThreaded(IDirect3DDevice* device, int32_t format,
                                                       int32_t count, SizeInt32 size,
                                                       IDirect3D11CaptureFramePool** pool) = 0;
};

// The person's answer to a question of ours, some time later.
struct IAccessOperation : IInspectable {
  virtual HRESULT STDMETHODCALLTYPE put_Completed(IUnknown* handler) = 0;
  virtual HRESULT STDMETHODCALLTYPE get_Completed(IUnknown** handler) = 0;
  virtual HRESULT STDMETHODCALLTYPE GetResults(int32_t* access) = 0;
};
inline constexpr int32_t kCompleted = 1;
inline constexpr int32_t kAccessAllowed = 4;

struct IGraphicsCaptureAccessStatics : IInspectable {
  static constexpr IID kIid = {
      0x743ed370, 0x06ec, 0x5040, {0xa5, 0x8a, 0x90, 0x1f, 0x0f, 0x75, 0x70, 0x95}};
  virtual HRESULT STDMETHODCALLTYPE RequestAccessAsync(int32_t kind,
                                                       IAccessOperation** operation) = 0;
};
inline constexpr int32_t kBorderless = 0;

// Interfaces of event handlers.
inline constexpr IID kFrameArrived = {
    0x51a947f7, 0x79cf, 0x5a3e, {0xa3, 0xa5, 0x12, 0x89, 0xcf, 0xa6, 0xdf, 0xe8}};
inline constexpr IID kItemClosed = {
    0xe9c610c0, 0xa68c, 0x5bd9, {0x80, 0x21, 0x85, 0x89, 0x34, 0x6e, 0xee, 0xe2}};
inline constexpr IID kAccessCompleted = {
    0x6ea0f2e9, 0xbc97, 0x58e8, {0xa3, 0xa6, 0xc8, 0x29, 0xb9, 0xe5, 0xf2, 0xaa}};

// The way into the system. Tests have one of their own.
class GraphicsCaptureApi {
 public:
  virtual ~GraphicsCaptureApi() = default;

  // The static methods of the class Windows.Graphics.Capture.`name`.
  template <typename Statics>
  ComPtr<Statics> StaticsOf(const std::wstring& name) const {
    ComPtr<Statics> statics;
    Check(GetStatics(L"Windows.Graphics.Capture." + name, IidOf<Statics>(),
                     reinterpret_cast<void**>(statics.ReleaseAndGetAddressOf())));
    return statics;
  }

  // The same device for methods that want one of the new kind.
  virtual HRESULT Wrap(IDXGIDevice* device, IInspectable** wrapped) const;

 protected:
  virtual HRESULT GetStatics(const std::wstring& name, REFIID iid, void** statics) const;
};

}  // namespace desktop_capture
