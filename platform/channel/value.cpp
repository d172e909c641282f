#include "value.h"

#include <algorithm>
#include <utility>

namespace channel {

SharedBytes::SharedBytes(Bytes bytes) {
  const auto owner = std::make_shared<const Bytes>(std::move(bytes));
  bytes_ = *owner;
  owner_ = owner;
}

bool SharedBytes::operator==(const SharedBytes& other) const {
  return std::ranges::equal(bytes_, other.bytes_);
}

// Not in the header: GCC would warn, wherever a value moves, of every kind that it isn't.
Value::Value() = default;
Value::Value(const Value&) = default;
Value::Value(Value&&) noexcept = default;
Value& Value::operator=(const Value&) = default;
Value& Value::operator=(Value&&) noexcept = default;
Value::~Value() = default;
Value::Value(List value) : kind_(std::move(value)) {}
Value::Value(Map value) : kind_(std::move(value)) {}

std::optional<int64_t> Value::AsInteger() const {
  if (const auto* const narrow = As<int32_t>()) return *narrow;
  if (const auto* const wide = As<int64_t>()) return *wide;
  return std::nullopt;
}

std::optional<double> Value::AsNumber() const {
  if (const auto* const number = As<double>()) return *number;
  if (const auto integer = AsInteger()) return double(*integer);
  return std::nullopt;
}

const Value* Value::Find(std::string_view key) const {
  const auto* const map = As<Map>();
  if (!map) return nullptr;
  const auto found = map->find(key);
  return found == map->end() ? nullptr : &found->second;
}

bool Value::operator==(const Value& other) const { return kind_ == other.kind_; }

namespace {

template <typename Kind>
const Kind* In(const Value& map, std::string_view key) {
  const Value* const value = map.Find(key);
  return value ? value->As<Kind>() : nullptr;
}

}  // namespace

int64_t IntegerIn(const Value& map, std::string_view key, int64_t otherwise) {
  const Value* const value = map.Find(key);
  return value ? value->AsInteger().value_or(otherwise) : otherwise;
}

double NumberIn(const Value& map, std::string_view key, double otherwise) {
  const Value* const value = map.Find(key);
  return value ? value->AsNumber().value_or(otherwise) : otherwise;
}

bool BoolIn(const Value& map, std::string_view key, bool otherwise) {
  const bool* const flag = In<bool>(map, key);
  return flag ? *flag : otherwise;
}

std::string TextIn(const Value& map, std::string_view key, std::string_view otherwise) {
  const std::string* const text = In<std::string>(map, key);
  return text ? *text : std::string(otherwise);
}

const List& ListIn(const Value& map, std::string_view key) {
  static const List kNone;
  const List* const list = In<List>(map, key);
  return list ? *list : kNone;
}

}  // namespace channel
