#include "process_end.h"

#include <windows.h>

#include <cstdio>
#include <cstdlib>

#include "../program.h"

void StartExitWatchdog() {
  HANDLE timer = nullptr;
  CreateTimerQueueTimer(
      &timer, nullptr, [](void*, BOOLEAN) { EndProcess(1); }, nullptr, kExitLimitMilliseconds, 0,
      WT_EXECUTEONLYONCE);
}

void EndProcess(int code) {
  std::fflush(nullptr);
  TerminateProcess(GetCurrentProcess(), UINT(code));
  std::abort();  // Never reached.
}
