#pragma once

#include "sync_values.h"

// Whether this system lets anybody capture its screen: Windows does since its build 18362. Where
// the text names no build, nothing speaks against it.
CapturePermissionStatus capturePermissionOf(const QString& systemVersion);

// "Windows 10 Build 19045", or what the system is called elsewhere.
QString systemVersionText();
