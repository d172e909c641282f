/*
 * Converts UTF-16 to UTF-8 in two passes, the first to measure and the second to write.
 */
#include "utf8.h"

#include <windows.h>

std::string Utf8Of(std::wstring_view text, unsigned long flags) {
  const auto convert = [&](char* out, int size) {
    return WideCharToMultiByte(CP_UTF8, flags, text.data(), int(text.size()), out, size, nullptr,
                               nullptr);
  };
  // Size 0 asks for the length needed: 2 for "é". Empty text or a failed conversion gives 0, hence
  // an empty string.
  std::string converted(size_t(convert(nullptr, 0)), '\0');
  converted.resize(size_t(convert(converted.data(), int(converted.size()))));
  return converted;
}
