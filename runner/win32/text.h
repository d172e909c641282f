#pragma once

#include <string>
#include <vector>

// At most 32767 units are taken. What is no valid text becomes an empty one, as does a null
// pointer.
std::string ToUtf8(const wchar_t* text);
std::wstring ToUtf16(const char* text);

// The arguments of this process, without the program's own name.
std::vector<std::string> CommandLineArguments();
