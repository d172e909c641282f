#pragma once

#include "source_list.h"
#include "value.h"

namespace desktop_capture {

// Displays, then windows, as the application shows them to choose from.
channel::List SourceMaps(SourceList& sources);

}  // namespace desktop_capture
