#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace hue_reverse {

// One line on standard error that tells what a stage did, as printf would write it.
#if defined(__MINGW32__)
__attribute__((format(gnu_printf, 1, 2)))
#elif defined(__GNUC__)
__attribute__((format(printf, 1, 2)))
#endif
void PrintExtractorTrace(const char* format, ...);

// "3->0->4"
std::string JoinPathIndices(const std::vector<int32_t>& path);

}  // namespace hue_reverse
