/*
 * Gives fakes of COM and WinRT interfaces a working IUnknown, so that they need to write only the
 * methods of their own interfaces. It also counts the fakes alive in the whole program in
 * living_fakes, which a test can compare with 0 to find a reference that was never released.
 */
#pragma once

#include <atomic>

#include "com.h"

#include <inspectable.h>

namespace desktop_capture {

inline std::atomic<int> living_fakes = 0;

// An object of the system's with these interfaces.
template <typename First, typename... Others>
class FakeObject : public First, public Others... {
 public:
  FakeObject() { ++living_fakes; }
  HRESULT STDMETHODCALLTYPE QueryInterface(REFIID iid, void** out) override {
    *out = nullptr;
    // IUnknown gets the pointer of First each time, because COM tells objects apart by comparing
    // that pointer.
    if (iid == IidOf<First>() || iid == IID_IUnknown) *out = static_cast<First*>(this);
    ((iid == IidOf<Others>() ? void(*out = static_cast<Others*>(this)) : void()), ...);
    if (!*out) return E_NOINTERFACE;
    AddRef();
    return S_OK;
  }
  ULONG STDMETHODCALLTYPE AddRef() override { return ++references_; }
  ULONG STDMETHODCALLTYPE Release() override {
    // The count is kept in a local variable, as references_ is gone after the delete.
    const ULONG left = --references_;
    if (left == 0) delete this;
    return left;
  }
  // These three lack override because First may be a plain COM interface without them. Where a
  // base has them, they override it all the same.
  virtual HRESULT STDMETHODCALLTYPE GetIids(ULONG*, IID**) { return E_NOTIMPL; }
  virtual HRESULT STDMETHODCALLTYPE GetRuntimeClassName(HSTRING*) { return E_NOTIMPL; }
  virtual HRESULT STDMETHODCALLTYPE GetTrustLevel(TrustLevel*) { return E_NOTIMPL; }

 protected:
  // Protected, so that outside code can end a fake only through Release.
  virtual ~FakeObject() { --living_fakes; }

 private:
  // Starts at 1 for whoever called new; Owned and out parameters take over that reference.
  std::atomic<ULONG> references_ = 1;
};

}  // namespace desktop_capture
