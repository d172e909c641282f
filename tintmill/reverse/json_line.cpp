/*
 * Appends JSON pieces to one string and keeps a flag that tells whether the next piece needs a
 * comma before it. Values, keys and opening brackets ask Separate first; a key or an opening
 * bracket then clears the flag, while a value or a closing bracket leaves it set. Nesting is not
 * tracked, so the caller has to pair the brackets.
 */
#include "reverse/json_line.h"

#include <charconv>
#include <cmath>

namespace hue_reverse {
namespace {

// Tabs, line ends, quotes and backslashes become two characters.
std::string EscapeJsonString(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    switch (c) {
      case '\t':
        escaped += "\\t";
        break;
      case '\n':
        escaped += "\\n";
        break;
      case '\r':
        escaped += "\\r";
        break;
      case '"':
        escaped += "\\\"";
        break;
      case '\\':
        escaped += "\\\\";
        break;
      default:
        escaped += c;
    }
  }
  return escaped;
}

}  // namespace

void JsonLine::Separate() {
  if (needsComma_) text_ += ',';
  needsComma_ = true;
}

JsonLine& JsonLine::Open(char bracket) {
  Separate();
  text_ += bracket;
  needsComma_ = false;
  return *this;
}

// Without Separate, or a comma would stand before the bracket. The closed part counts as an item
// of the one around it.
JsonLine& JsonLine::Close(char bracket) {
  text_ += bracket;
  needsComma_ = true;
  return *this;
}

JsonLine& JsonLine::Key(std::string_view key) {
  Separate();
  // Keys are written unescaped, so they must hold no quotes, backslashes or control characters.
  text_.append("\"").append(key).append("\":");
  needsComma_ = false;
  return *this;
}

JsonLine& JsonLine::Value(double number) {
  Separate();
  char digits[400];  // Room for the largest double.
  if (!std::isfinite(number)) {
    text_ += "null";
  } else {
    // At most 317 characters: a sign, 309 digits, the point and six decimals.
    const auto written =
        std::to_chars(digits, digits + sizeof(digits), number, std::chars_format::fixed, 6);
    text_.append(digits, written.ptr);
  }
  return *this;
}

JsonLine& JsonLine::Value(int64_t number) {
  Separate();
  text_ += std::to_string(number);
  return *this;
}

JsonLine& JsonLine::Value(bool flag) {
  Separate();
  text_ += flag ? "true" : "false";
  return *this;
}

JsonLine& JsonLine::Value(std::string_view text) {
  Separate();
  text_.append("\"").append(EscapeJsonString(text)).append("\"");
  return *this;
}

}  // namespace hue_reverse
