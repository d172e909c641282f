#pragma once

#include "plugin_registrar.h"

#ifdef _WIN32
#ifdef GLASSTAP_BUILDING
#define GLASSTAP_EXPORT __declspec(dllexport)
#else
#define GLASSTAP_EXPORT __declspec(dllimport)
#endif
#else
#define GLASSTAP_EXPORT __attribute__((visibility("default")))
#endif

#ifdef __cplusplus
extern "C" {
#endif

// Serves the channels "com.vantrel.desktop_capture" and "com.vantrel.desktop_capture/stream" for as
// long as the registrar lives. Called once, on the main thread.
GLASSTAP_EXPORT void GlasstapCApiRegisterWithRegistrar(PluginRegistrar* registrar);

#ifdef __cplusplus
}
#endif
