#include "text.h"

#include <windows.h>

#include <shellapi.h>

#include "utf8.h"

std::string ToUtf8(const wchar_t* text) {
  if (!text) return {};
  return Utf8Of({text, wcsnlen(text, 32767)}, WC_ERR_INVALID_CHARS);
}

std::wstring ToUtf16(const char* text) {
  const int size = MultiByteToWideChar(CP_UTF8, 0, text, -1, nullptr, 0);
  std::wstring converted(size, L'\0');
  MultiByteToWideChar(CP_UTF8, 0, text, -1, converted.data(), size);
  converted.resize(size > 0 ? size - 1 : 0);  // Without the closing zero.
  return converted;
}

std::vector<std::string> CommandLineArguments() {
  int count = 0;
  wchar_t** const parts = CommandLineToArgvW(GetCommandLineW(), &count);
  std::vector<std::string> arguments;
  for (int i = 1; parts && i < count; ++i) arguments.push_back(ToUtf8(parts[i]));
  LocalFree(parts);
  return arguments;
}
