#include "graphics_capture_api.h"

#include <roapi.h>
#include <winstring.h>

namespace desktop_capture {

HRESULT GraphicsCaptureApi::GetStatics(const std::wstring& name, REFIID iid, void** statics) const {
  HSTRING_HEADER header;
  HSTRING text;
  Check(WindowsCreateStringReference(name.c_str(), UINT32(name.size()), &header, &text));
  return RoGetActivationFactory(text, iid, statics);
}

// Found when it is needed: a system without it can still start the program.
HRESULT GraphicsCaptureApi::Wrap(IDXGIDevice* device, IInspectable** wrapped) const {
  using Function = HRESULT(WINAPI*)(IDXGIDevice*, IInspectable**);
  const FARPROC found =
      GetProcAddress(GetModuleHandleW(L"d3d11.dll"), "CreateDirect3D11DeviceFromDXGIDevice");
  if (!found) return E_NOTIMPL;
  return reinterpret_cast<Function>(reinterpret_cast<void*>(found))(device, wrapped);
}

}  // namespace desktop_capture
