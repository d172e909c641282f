#include "graphics_capture.h"

#include <algorithm>
#include <mutex>

#include "callback_gate.h"
#include "delayed_call.h"
#include "event_handler.h"
#include "frame_reader.h"
#include "graphics_capture_api.h"

namespace desktop_capture {
namespace {

using namespace std::chrono_literals;

constexpr int32_t kBgra = DXGI_FORMAT_B8G8R8A8_UNORM;
constexpr int32_t kBuffers = 2;
constexpr auto kAskAgain = 5ms;
constexpr int kMostRefusals = 8;  // Whoever wants no more pictures refuses for ever.

ComPtr<ID3D11Device> NewDevice() {
  ComPtr<ID3D11Device> device;
  Check(D3D11CreateDevice(nullptr, D3D_DRIVER_TYPE_HARDWARE, nullptr,
                          D3D11_CREATE_DEVICE_BGRA_SUPPORT, nullptr, 0, D3D11_SDK_VERSION,
                          device.ReleaseAndGetAddressOf(), nullptr, nullptr));
  return device;
}

ComPtr<IGraphicsCaptureItem> ItemOf(const CaptureTarget& target,
                                    IGraphicsCaptureItemInterop* items) {
  ComPtr<IGraphicsCaptureItem> item;
  void** const out = reinterpret_cast<void**>(item.ReleaseAndGetAddressOf());
  if (target.type == TargetType::kWindow) {
    const HWND window = reinterpret_cast<HWND>(target.id);
    if (!IsWindow(window)) throw CaptureError("the selected capture source is no longer valid");
    Check(items->CreateForWindow(window, IidOf<IGraphicsCaptureItem>(), out));
  } else {
    HMONITOR monitor = reinterpret_cast<HMONITOR>(target.id);
    if (!monitor) monitor = MonitorFromPoint({0, 0}, MONITOR_DEFAULTTOPRIMARY);
    Check(items->CreateForMonitor(monitor, IidOf<IGraphicsCaptureItem>(), out));
  }
  return item;
}

SizeInt32 SizeOf(IGraphicsCaptureItem* item) {
  SizeInt32 size = {};
  Check(item->get_Size(&size));
  if (size.width > 0 && size.height > 0) return size;
  throw CaptureError("the selected source has an empty capture size");
}

// Null when the frame is none of Direct3D 11.
ComPtr<ID3D11Texture2D> TextureOf(IDirect3D11CaptureFrame* frame) {
  ComPtr<IInspectable> surface;
  Check(frame->get_Surface(surface.ReleaseAndGetAddressOf()));
  const auto access = TryQuery<IDirect3DDxgiInterfaceAccess>(surface.Get());
  ComPtr<ID3D11Texture2D> texture;
  if (access) {
    access->GetInterface(__uuidof(ID3D11Texture2D),
                         reinterpret_cast<void**>(texture.ReleaseAndGetAddressOf()));
  }
  return texture;
}

void Close(IUnknown* object) {
  const auto closable = object ? TryQuery<IClosable>(object) : nullptr;
  if (closable) closable->Close();
}

}  // namespace

class GraphicsCapture::Running {
 public:
  Running(const GraphicsCaptureApi& api, Receiver& receiver) : api_(api), receiver_(receiver) {}
  ~Running();

  void Start(const CaptureTarget& target);

 private:
  ComPtr<IUnknown> HandlerOf(const IID& iid, void (Running::*function)());
  void AskForNoBorder();

  void OnFrameArrived();
  void OnItemClosed() { receiver_.OnSourceLost(); }
  void HandOverNewest();
  std::optional<Frame> Read(ComPtr<IDirect3D11CaptureFrame> captured);

  const GraphicsCaptureApi& api_;
  Receiver& receiver_;
  const std::shared_ptr<CallbackGate> gate_ = std::make_shared<CallbackGate>();

  std::mutex mutex_;  // One frame at a time.
  std::optional<FrameReader> reader_;
  ComPtr<IDirect3DDevice> device_;
  ComPtr<IGraphicsCaptureItem> item_;
  ComPtr<IDirect3D11CaptureFramePool> pool_;
  ComPtr<IGraphicsCaptureSession> session_;
  EventToken frame_arrived_ = 0, item_closed_ = 0;

  // Windows sends a picture only when something has changed. One that comes too early may be the
  // last for long, so it waits here.
  ComPtr<IDirect3D11CaptureFrame> newest_;
  int refusals_ = 0;
  DelayedCall ask_again_{[this] { gate_->Pass([this] { HandOverNewest(); }); }};
};

void GraphicsCapture::Running::Start(const CaptureTarget& target) {
  boolean is_supported = false;
  Check(api_.StaticsOf<IGraphicsCaptureSessionStatics>(L"GraphicsCaptureSession")
            ->IsSupported(&is_supported));
  if (!is_supported) throw CaptureError("Windows Graphics Capture is unavailable");

  const ComPtr<ID3D11Device> device = NewDevice();
  reader_.emplace(device);
  ComPtr<IInspectable> wrapped;
  Check(api_.Wrap(Query<IDXGIDevice>(device.Get()).Get(), wrapped.ReleaseAndGetAddressOf()));
  device_ = Query<IDirect3DDevice>(wrapped.Get());

  item_ = ItemOf(target, api_.StaticsOf<IGraphicsCaptureItemInterop>(L"GraphicsCaptureItem").Get());
  const SizeInt32 size = SizeOf(item_.Get());
  Check(api_.StaticsOf<IDirect3D11CaptureFramePoolStatics2>(L"Direct3D11CaptureFramePool")
            ->CreateFreeThreaded(device_.Get(), kBgra, kBuffers, size,
                                 pool_.ReleaseAndGetAddressOf()));
  Check(pool_->CreateCaptureSession(item_.Get(), session_.ReleaseAndGetAddressOf()));

  Check(pool_->add_FrameArrived(HandlerOf(kFrameArrived, &Running::OnFrameArrived).Get(),
                                &frame_arrived_));
  Check(item_->add_Closed(HandlerOf(kItemClosed, &Running::OnItemClosed).Get(), &item_closed_));
  Check(session_->StartCapture());
  AskForNoBorder();
}

GraphicsCapture::Running::~Running() {
  gate_->Close();
  if (frame_arrived_) pool_->remove_FrameArrived(frame_arrived_);
  if (item_closed_) item_->remove_Closed(item_closed_);
  Close(session_.Get());
  Close(pool_.Get());
}

// The system may keep a handler for longer than we live, and call it.
ComPtr<IUnknown> GraphicsCapture::Running::HandlerOf(const IID& iid, void (Running::*function)()) {
  return EventHandler<IInspectable*>::Make(
      iid, [this, gate = gate_, function](auto...) { gate->Pass([&] { (this->*function)(); }); });
}

// Newer systems draw a yellow border around what is captured, unless they are asked not to.
void GraphicsCapture::Running::AskForNoBorder() try {
  const auto borders = TryQuery<IGraphicsCaptureSession3>(session_.Get());
  if (!borders) return;
  const auto answered = [borders](IInspectable* operation, int32_t status) {
    int32_t answer = 0;
    if (status != kCompleted) return;
    Check(static_cast<IAccessOperation*>(operation)->GetResults(&answer));
    if (answer == kAccessAllowed) borders->put_IsBorderRequired(false);
  };
  ComPtr<IAccessOperation> operation;
  Check(api_.StaticsOf<IGraphicsCaptureAccessStatics>(L"GraphicsCaptureAccess")
            ->RequestAccessAsync(kBorderless, operation.ReleaseAndGetAddressOf()));
  Check(operation->put_Completed(EventHandler<int32_t>::Make(kAccessCompleted, answered).Get()));
} catch (const SystemError&) {
  // Then there is a border.
}

void GraphicsCapture::Running::OnFrameArrived() {
  {
    const std::lock_guard lock(mutex_);
    ComPtr<IDirect3D11CaptureFrame> captured;
    if (FAILED(pool_->TryGetNextFrame(captured.ReleaseAndGetAddressOf()))) {
      return receiver_.OnSourceLost();
    }
    if (captured) newest_ = captured;
    refusals_ = 0;
  }
  HandOverNewest();
}

void GraphicsCapture::Running::HandOverNewest() {
  const std::lock_guard lock(mutex_);
  if (!newest_) return;
  if (!receiver_.WantsFrame()) {
    if (++refusals_ < kMostRefusals) ask_again_.Start(kAskAgain);
    return;
  }
  try {
    if (auto frame = Read(std::move(newest_))) receiver_.OnFrame(*std::move(frame));
  } catch (const SystemError&) {
    receiver_.OnSourceLost();
  }
}

std::optional<Frame> GraphicsCapture::Running::Read(ComPtr<IDirect3D11CaptureFrame> captured) {
  SizeInt32 content = {};
  Check(captured->get_ContentSize(&content));
  auto texture = TextureOf(captured.Get());
  if (content.width <= 0 || content.height <= 0 || !texture) return std::nullopt;

  // After a change of size the picture may be smaller than its frame, or cut off.
  D3D11_TEXTURE2D_DESC buffer;
  texture->GetDesc(&buffer);
  const uint32_t width = uint32_t(content.width), height = uint32_t(content.height);
  auto frame =
      reader_->Read(texture.Get(), std::min(buffer.Width, width), std::min(buffer.Height, height));
  texture.Reset();
  captured.Reset();
  if (buffer.Width != width || buffer.Height != height) {
    Check(pool_->Recreate(device_.Get(), kBgra, kBuffers, content));
  }
  return frame;
}

GraphicsCapture::GraphicsCapture(std::unique_ptr<const GraphicsCaptureApi> api)
    : api_(std::move(api)) {}
GraphicsCapture::~GraphicsCapture() = default;

void GraphicsCapture::Start(const CaptureTarget& target, Receiver& receiver) {
  auto running = std::make_unique<Running>(*api_, receiver);
  try {
    running->Start(target);
  } catch (const SystemError& error) {
    throw FailureOf("Windows Graphics Capture", error.code);
  }
  running_ = std::move(running);
}

void GraphicsCapture::Stop() { running_.reset(); }

}  // namespace desktop_capture
