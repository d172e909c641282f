#pragma once

#include <string>
#include <string_view>

// Flags are those of WideCharToMultiByte. Without any, what is no valid text is replaced.
std::string Utf8Of(std::wstring_view text, unsigned long flags = 0);
