#include "com.h"

#include <sstream>

namespace desktop_capture {

CaptureError FailureOf(const std::string& what, HRESULT code) {
  std::ostringstream text;
  text << what << " failed (HRESULT 0x" << std::hex << uint32_t(code) << ")";
  return CaptureError(text.str());
}

}  // namespace desktop_capture
