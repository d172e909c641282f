#pragma once

#include <cstdlib>
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

// Sets environment variables for as long as it lives:
//   const Environment set{{"HUE_NATIVE_WRAPPER_MODE", "full_local"}};
class Environment {
 public:
  using Variables = std::vector<std::pair<std::string, std::string>>;

  Environment(std::initializer_list<Variables::value_type> variables)
      : Environment(Variables(variables)) {}
  explicit Environment(const Variables& variables) : variables_(variables) {
    for (const auto& [name, value] : variables_) setenv(name.c_str(), value.c_str(), 1);
  }
  ~Environment() {
    for (const auto& [name, value] : variables_) unsetenv(name.c_str());
  }
  Environment(const Environment&) = delete;
  Environment& operator=(const Environment&) = delete;

 private:
  Variables variables_;
};
