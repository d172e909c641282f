#pragma once

#include "source_list.h"

namespace desktop_capture {

// The monitors and windows of a Windows desktop.
class DesktopSources final : public SourceList {
 public:
  std::vector<Display> Displays() override;
  std::vector<Window> Windows() override;
};

}  // namespace desktop_capture
