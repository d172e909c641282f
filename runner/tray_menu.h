#pragma once

#include <array>

#include "engine_api.h"

enum TrayCommand : int32_t { kOpenWindow = 1, kExit = 2 };

// The menu of the program's icon beside the clock. It speaks the system's language, Chinese or
// English, whatever the application itself speaks.
std::array<EngineMenuItem, 2> TrayMenu(bool chinese);
