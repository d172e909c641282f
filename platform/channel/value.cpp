#include "value.h"

namespace channel {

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

}  // namespace channel
