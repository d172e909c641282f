#pragma once

// Before every other header that needs windows.h.
#include <windows.h>

#include <wrl/client.h>

#include <string>

#include "capture_error.h"

namespace desktop_capture {

using Microsoft::WRL::ComPtr;

// A call of the system's has failed.
struct SystemError {
  HRESULT code;
};

inline void Check(HRESULT result) {
  if (FAILED(result)) throw SystemError{result};
}

// Takes over the reference that a new object has. ComPtr::Attach would do, but not every compiler's
// library leaves the count alone there.
template <typename Interface>
ComPtr<Interface> Owned(Interface* object) {
  ComPtr<Interface> owner;
  *owner.ReleaseAndGetAddressOf() = object;
  return owner;
}

// "… failed (HRESULT 0x80040154)"
CaptureError FailureOf(const std::string& what, HRESULT code);

// An interface of the system's headers, or one that we declare ourselves.
template <typename Interface>
const IID& IidOf() {
  if constexpr (requires { Interface::kIid; }) {
    return Interface::kIid;
  } else {
    return __uuidof(Interface);
  }
}

// Null when the object does not have this interface.
template <typename Interface>
ComPtr<Interface> TryQuery(IUnknown* object) {
  ComPtr<Interface> found;
  object->QueryInterface(IidOf<Interface>(),
                         reinterpret_cast<void**>(found.ReleaseAndGetAddressOf()));
  return found;
}

template <typename Interface>
ComPtr<Interface> Query(IUnknown* object) {
  ComPtr<Interface> found;
  Check(object->QueryInterface(IidOf<Interface>(),
                               reinterpret_cast<void**>(found.ReleaseAndGetAddressOf())));
  return found;
}

}  // namespace desktop_capture
