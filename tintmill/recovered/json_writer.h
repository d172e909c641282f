/*
 * Appends JSON to one string as the calls come in. Document opens the outer object and hands the
 * writer to its body, which adds fields, nested objects and arrays in the order wanted. Commas
 * follow from the last character written, so callers need not track which item is the first.
 */
#pragma once

#include <charconv>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace hue_recovered {

// Builds a JSON text without any blanks. Numbers have up to six digits, with a point whatever the
// language of the system.
class JsonWriter {
 public:
  using Value = std::variant<bool, int32_t, uint64_t, double, const char*>;
  struct Field {
    std::string_view name;
    Value value;
  };

  void Fields(std::initializer_list<Field> fields) {
    for (const Field& field : fields) {
      Name(field.name);
      Write(field.value);
    }
  }

  template <typename Body>
  void Object(std::string_view name, Body body) {
    Name(name);
    Braces(body);
  }

  // `element` writes the fields of an object for each item.
  template <typename Items, typename Element>
  void Array(std::string_view name, const Items& items, Element element) {
    Name(name);
    text_ += '[';
    for (const auto& item : items) {
      Comma();
      Braces([&] { element(item); });
    }
    text_ += ']';
  }

  template <typename Items>
  void Values(std::string_view name, const Items& items) {
    Name(name);
    text_ += '[';
    for (const auto& item : items) {
      Comma();
      Write(item);
    }
    text_ += ']';
  }

  template <typename Body>
  static std::string Document(Body body) {
    JsonWriter json;
    json.Braces([&] { body(json); });
    return std::move(json.text_);
  }

 private:
  void Comma() {
    // The text must not be empty here, which Document ensures by writing the outer brace first.
    if (text_.back() != '{' && text_.back() != '[') text_ += ',';
  }
  void Name(std::string_view name) {
    Comma();
    text_.append("\"").append(name).append("\":");
  }
  template <typename Body>
  void Braces(Body body) {
    text_ += '{';
    body();
    text_ += '}';
  }

  void Write(const Value& value) {
    std::visit([&](auto v) { Append(v); }, value);
  }
  void Append(bool value) { text_ += value ? "true" : "false"; }
  // Written unescaped, so a word must not hold quotes, backslashes or control characters.
  void Append(const char* word) { text_.append("\"").append(word).append("\""); }
  void Append(int32_t value) { text_ += std::to_string(value); }
  void Append(uint64_t value) { text_ += std::to_string(value); }
  void Append(double value) {
    char digits[32];
    // Six digits turn 0.1234567 into 0.123457, and 32 characters are ample for that. Infinity and
    // NaN have no JSON form, so values must be finite.
    const auto end =
        std::to_chars(digits, digits + sizeof digits, value, std::chars_format::general, 6).ptr;
    text_.append(digits, end);
  }

  std::string text_;
};

}  // namespace hue_recovered
