#pragma once

#include <stdexcept>

namespace desktop_capture {

// Why a capture cannot start. The application gets the text as it is.
class CaptureError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

}  // namespace desktop_capture
