#pragma once

#include <vector>

#include "source_list.h"
#include "x_connection.h"

namespace desktop_capture {

// The monitors that show the X screen; one of them is the primary one. A monitor's id is the atom
// of its name, which stays when others are plugged in.
std::vector<Display> MonitorsOf(const XConnection& x);

}  // namespace desktop_capture
