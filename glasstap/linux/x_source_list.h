#pragma once

#include "source_list.h"

namespace desktop_capture {

// The monitors and windows of an X desktop; none where there is no such desktop.
class XSourceList final : public SourceList {
 public:
  std::vector<Display> Displays() override;
  std::vector<Window> Windows() override;
};

}  // namespace desktop_capture
