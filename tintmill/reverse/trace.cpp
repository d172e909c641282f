#include "reverse/trace.h"

#include <cstdarg>
#include <cstdio>

namespace hue_reverse {

void PrintExtractorTrace(const char* format, ...) {
  char text[1024];
  std::va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(text, sizeof(text), format, arguments);
  va_end(arguments);
  // One call, so that lines of several threads never mix.
  std::fprintf(stderr, "[HueExtractor] %s\n", text);
}

std::string JoinPathIndices(const std::vector<int32_t>& path) {
  std::string joined;
  for (const int32_t index : path) {
    if (!joined.empty()) joined += "->";
    joined += std::to_string(index);
  }
  return joined;
}

}  // namespace hue_reverse
