#include "console.h"

#include <windows.h>

#include <io.h>

#include <cstdio>
#include <iostream>

namespace {

bool OutputGoesSomewhere() {
  const HANDLE output = GetStdHandle(STD_OUTPUT_HANDLE);
  return output && output != INVALID_HANDLE_VALUE && GetFileType(output) != FILE_TYPE_UNKNOWN;
}

void Reopen(FILE* stream, int descriptor) {
  if (!std::freopen("CONOUT$", "w", stream)) _dup2(_fileno(stdout), descriptor);
}

void AttachDebugConsole() {
  if (!AttachConsole(ATTACH_PARENT_PROCESS) && !AllocConsole()) return;
  Reopen(stdout, 1);
  Reopen(stderr, 2);
  SetConsoleOutputCP(CP_UTF8);
  SetConsoleCP(CP_UTF8);
  const HANDLE output = GetStdHandle(STD_OUTPUT_HANDLE);
  DWORD mode = 0;
  if (output != INVALID_HANDLE_VALUE && GetConsoleMode(output, &mode)) {
    SetConsoleMode(output, mode | ENABLE_VIRTUAL_TERMINAL_PROCESSING);
  }
  // The engine is loaded later and finds the new streams by itself.
  std::ios::sync_with_stdio();
}

}  // namespace

void ShowOutputToDeveloper() {
  if (!AttachConsole(ATTACH_PARENT_PROCESS) && !OutputGoesSomewhere() && IsDebuggerPresent()) {
    AttachDebugConsole();
  }
}
