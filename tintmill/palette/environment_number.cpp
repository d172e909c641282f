/*
 * Parses an environment variable as one whole number with std::from_chars, which ignores the
 * locale.
 */
#include "palette/environment_number.h"

#include <charconv>
#include <cstdlib>
#include <string_view>

namespace hue_palette {
namespace {

// Not strtod, which expects a decimal comma once the program runs in a German locale.
template <typename Number>
std::optional<Number> Read(const char* variable) {
  const char* value = std::getenv(variable);
  // A missing variable becomes empty text, which from_chars rejects.
  std::string_view text = value == nullptr ? "" : value;
  while (!text.empty() && std::string_view(" \t\n\v\f\r").find(text.front()) != text.npos) {
    text.remove_prefix(1);
  }
  // from_chars takes no plus sign. "+5" is stripped to "5", but "+-5" keeps its plus and fails.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);

  Number number{};
  const char* end = text.data() + text.size();
  const auto [stopped, error] = std::from_chars(text.data(), end, number);
  // Trailing characters, even a space, and values out of range give none; so does "1.5" read as an
  // integer.
  if (error != std::errc() || stopped != end) return std::nullopt;
  return number;
}

}  // namespace

std::optional<double> ReadNumber(const char* variable) { return Read<double>(variable); }
std::optional<int32_t> ReadInteger(const char* variable) { return Read<int32_t>(variable); }

}  // namespace hue_palette
