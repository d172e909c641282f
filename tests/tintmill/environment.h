/*
 * Sets variables of the process in the constructor and removes the same names in the destructor,
 * so a value from before is not put back. If a name is listed twice, the later value holds.
 */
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
    for (const auto& [name, value] : variables_) Set(name, value);
  }
  ~Environment() {
    for (const auto& [name, value] : variables_) Remove(name);
  }
  // A copy would remove the variables at its own end, while the first object still needs them.
  Environment(const Environment&) = delete;
  Environment& operator=(const Environment&) = delete;

 private:
#ifdef _WIN32  // Where an empty variable is none.
  static void Set(const std::string& name, const std::string& value) {
    _putenv_s(name.c_str(), value.c_str());
  }
  static void Remove(const std::string& name) { Set(name, ""); }
#else
  static void Set(const std::string& name, const std::string& value) {
    // The 1 lets the new value replace one that is already set.
    setenv(name.c_str(), value.c_str(), 1);
  }
  static void Remove(const std::string& name) { unsetenv(name.c_str()); }
#endif

  Variables variables_;
};
