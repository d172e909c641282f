#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// What a plug-in and the application tell each other.
namespace channel {

class Value;
using Bytes = std::vector<uint8_t>;
using List = std::vector<Value>;
using Map = std::map<std::string, Value, std::less<>>;

// Bytes that nobody changes, kept for as long as there is a copy of this: pictures are too large to
// be copied at each step of their way.
class SharedBytes {
 public:
  SharedBytes() = default;
  SharedBytes(Bytes bytes);
  // Some of those that `owner` keeps.
  SharedBytes(std::shared_ptr<const void> owner, std::span<const uint8_t> bytes)
      : owner_(std::move(owner)), bytes_(bytes) {}

  const uint8_t* data() const { return bytes_.data(); }
  size_t size() const { return bytes_.size(); }
  const uint8_t* begin() const { return data(); }
  const uint8_t* end() const { return data() + size(); }

  bool operator==(const SharedBytes& other) const;

 private:
  std::shared_ptr<const void> owner_;
  std::span<const uint8_t> bytes_;
};

// One of the nine kinds. A 32-bit and a 64-bit integer differ, also when they are equal in number.
class Value {
 public:
  using Kinds = std::variant<std::monostate, bool, int32_t, int64_t, double, std::string,
                             SharedBytes, List, Map>;

  Value();
  Value(bool value) : kind_(value) {}
  Value(int32_t value) : kind_(value) {}
  Value(int64_t value) : kind_(value) {}
  Value(double value) : kind_(value) {}
  Value(const char* value) : kind_(std::string(value)) {}
  Value(std::string value) : kind_(std::move(value)) {}
  Value(Bytes value) : Value(SharedBytes(std::move(value))) {}
  Value(SharedBytes value) : kind_(std::move(value)) {}
  Value(List value);
  Value(Map value);
  Value(const Value&);
  Value(Value&&) noexcept;
  Value& operator=(const Value&);
  Value& operator=(Value&&) noexcept;
  ~Value();

  const Kinds& kind() const { return kind_; }

  template <typename Kind>
  const Kind* As() const {
    return std::get_if<Kind>(&kind_);
  }

  // Either integer kind.
  std::optional<int64_t> AsInteger() const;
  // A double or either integer kind.
  std::optional<double> AsNumber() const;

  // The value of this key; null when there is none or this is no map.
  const Value* Find(std::string_view key) const;

  bool operator==(const Value& other) const;

 private:
  Kinds kind_;
};

// What a map has under a key; what is absent or of another kind counts as the default.
int64_t IntegerIn(const Value& map, std::string_view key, int64_t otherwise = 0);
double NumberIn(const Value& map, std::string_view key, double otherwise = 0);
bool BoolIn(const Value& map, std::string_view key, bool otherwise = false);
std::string TextIn(const Value& map, std::string_view key, std::string_view otherwise = {});
const List& ListIn(const Value& map, std::string_view key);

// A call of the application to a plug-in.
struct MethodCall {
  std::string method;
  Value arguments;
};

struct MethodError {
  std::string code;
  std::string message;
  Value details;
  bool operator==(const MethodError&) const = default;
};

struct NotImplemented {
  bool operator==(const NotImplemented&) const = default;
};

// Its answer: a result, an error, or that there is no such method.
using MethodReply = std::variant<Value, MethodError, NotImplemented>;

}  // namespace channel
