#pragma once

#include <string>

// The extractor has no configuration file: whoever tunes it sets environment variables.
namespace hue_reverse {

// Set, and exactly one of 1, true, TRUE, on, ON.
bool IsEnvFlagSet(const char* name);

// The text of a variable; empty when it is missing.
std::string ReadEnvText(const char* name);

// Stores the number and answers true when all of the text is one finite decimal number.
// Otherwise `number` keeps its value.
bool ReadEnvNumber(const char* name, double& number);

}  // namespace hue_reverse
