#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hue_reverse {

// One JSON document without white space. It sets the commas; whoever writes opens and closes.
class JsonLine {
 public:
  JsonLine& Open(char bracket);
  JsonLine& Close(char bracket);
  JsonLine& Key(std::string_view key);

  // Six digits after the point, in every locale. What is no finite number becomes null.
  JsonLine& Value(double number);
  JsonLine& Value(int64_t number);
  JsonLine& Value(int32_t number) { return Value(int64_t{number}); }
  JsonLine& Value(uint32_t number) { return Value(int64_t{number}); }
  JsonLine& Value(bool flag);
  JsonLine& Value(std::string_view text);

  template <typename T>
  JsonLine& Field(std::string_view key, const T& value) {
    return Key(key).Value(value);
  }

  const std::string& Text() const { return text_; }

 private:
  void Separate();

  std::string text_;
  bool needsComma_ = false;
};

}  // namespace hue_reverse
