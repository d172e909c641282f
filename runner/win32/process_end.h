#pragma once

// An application that hangs while it ends must not stay behind as a process without a window.
void StartExitWatchdog();

// Ends this process without taking leave of its libraries. When those are unloaded, Windows has
// stopped all other threads, the watchdog's too, and a lock that one of them held is never free.
[[noreturn]] void EndProcess(int code);
