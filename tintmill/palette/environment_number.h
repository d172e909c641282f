#pragma once

#include <cstdint>
#include <optional>

// Whoever tunes the palettes sets environment variables. Read them once for each call of the
// library: a picture has a million pixels.
namespace hue_palette {

// None when the variable is missing or holds anything else than one decimal number, with a point
// whatever the language of the system. "inf" and "nan" are numbers too.
std::optional<double> ReadNumber(const char* variable);
std::optional<int32_t> ReadInteger(const char* variable);

}  // namespace hue_palette
