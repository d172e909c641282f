/*
 * Reads settings from environment variables without ever reporting an error: what is missing or
 * malformed becomes empty text, false, or the value the caller already had.
 */
#include "reverse/environment_texts.h"

#include <cmath>
#include <cstdlib>
#include <optional>

#include "palette/environment_number.h"

namespace hue_reverse {

std::string ReadEnvText(const char* name) {
  // A std::string must not be built from the null that getenv returns for a missing variable.
  const char* text = std::getenv(name);
  return text == nullptr ? std::string() : std::string(text);
}

bool IsEnvFlagSet(const char* name) {
  const std::string text = ReadEnvText(name);
  return text == "1" || text == "true" || text == "TRUE" || text == "on" || text == "ON";
}

bool ReadEnvNumber(const char* name, double& number) {
  const std::optional<double> read = hue_palette::ReadNumber(name);
  if (!read || !std::isfinite(*read)) return false;
  number = *read;
  return true;
}

}  // namespace hue_reverse
