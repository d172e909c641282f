#pragma once

#include <atomic>
#include <functional>

#include "com.h"

#include <inspectable.h>

namespace desktop_capture {

// A function as the system wants its event handlers. Any thread may call it.
template <typename Argument>
class EventHandler final : public IUnknown {
 public:
  using Function = std::function<void(IInspectable* sender, Argument argument)>;

  static ComPtr<IUnknown> Make(const IID& iid, Function function) {
    return Owned<IUnknown>(new EventHandler(iid, std::move(function)));
  }

  HRESULT STDMETHODCALLTYPE QueryInterface(REFIID iid, void** out) override {
    const bool known = iid == iid_ || iid == IID_IUnknown || iid == __uuidof(IAgileObject);
    *out = known ? this : nullptr;
    if (!known) return E_NOINTERFACE;
    AddRef();
    return S_OK;
  }
  ULONG STDMETHODCALLTYPE AddRef() override { return ++references_; }
  ULONG STDMETHODCALLTYPE Release() override {
    const ULONG left = --references_;
    if (left == 0) delete this;
    return left;
  }
  virtual HRESULT STDMETHODCALLTYPE Invoke(IInspectable* sender, Argument argument) {
    try {
      function_(sender, argument);
      return S_OK;
    } catch (...) {  // The system knows nothing of exceptions.
      return E_FAIL;
    }
  }

 private:
  EventHandler(const IID& iid, Function function) : iid_(iid), function_(std::move(function)) {}
  ~EventHandler() = default;

  const IID iid_;
  const Function function_;
  std::atomic<ULONG> references_ = 1;
};

}  // namespace desktop_capture
