#include "value_bytes.h"

#include <gtest/gtest.h>

#include <limits>

#include "../../tintmill/fuzz.h"

namespace channel {
namespace {

constexpr int64_t kLarge = std::numeric_limits<int64_t>::min();

// A list in a list in a list.
Bytes Nested(int depth) {
  Bytes bytes;
  for (; depth > 0; --depth) bytes.insert(bytes.end(), {7, 1, 0, 0, 0});
  bytes.push_back(0);
  return bytes;
}

Value EveryKind() {
  return Map{{"null", {}},
             {"bool", true},
             {"narrow", -5},
             {"wide", kLarge},
             {"number", 0.1},
             {"text", "Küche"},
             {"bytes", Bytes{0, 255}},
             {"list", List{1, int64_t(1), 1.0, false, Map{}}}};
}

}  // namespace

TEST(ValueBytes, CarryEveryKind) {
  const Value value = EveryKind();
  EXPECT_EQ(ValueFromBytes(ToBytes(value)), value);
  // Equal numbers of different kinds remain different.
  EXPECT_NE(ValueFromBytes(ToBytes(Value(1))), Value(int64_t(1)));
  EXPECT_TRUE(ValueFromBytes(Nested(10)));
}

TEST(ValueBytes, CarryCallsAndTheirReplies) {
  const auto call = MethodCallFromBytes(ToBytes(MethodCall{"startCapture", EveryKind()}));
  ASSERT_TRUE(call);
  EXPECT_EQ(call->method, "startCapture");
  EXPECT_EQ(call->arguments, EveryKind());
  const MethodReply replies[] = {Value(true), MethodError{"code", "message", 7}, NotImplemented{}};
  for (const MethodReply& reply : replies) EXPECT_EQ(MethodReplyFromBytes(ToBytes(reply)), reply);
}

TEST(ValueBytes, RefuseWhatNobodyWrites) {
  const Bytes whole = ToBytes(EveryKind());
  for (size_t size = 0; size < whole.size(); ++size) {
    EXPECT_FALSE(ValueFromBytes({whole.data(), size})) << "cut after " << size;
  }
  Bytes longer = whole;
  longer.push_back(0);
  const struct {
    const char* what;
    Bytes bytes;
  } cases[] = {
      {"a byte too many", longer},
      {"an unknown kind", {9}},
      {"neither true nor false", {1, 2}},
      {"a list longer than memory", {7, 255, 255, 255, 255}},
      {"one key twice", {8, 2, 0, 0, 0, 1, 0, 0, 0, 'a', 0, 1, 0, 0, 0, 'a', 0}},
      {"deep enough to exhaust the stack", Nested(1'000'000)},
  };
  for (const auto& c : cases) EXPECT_FALSE(ValueFromBytes(c.bytes)) << c.what;
}

TEST(ValueBytesFuzz, AnyBytesAreReadOrRefused) {
  Fuzz(20'000, [](std::mt19937& random) {
    Bytes bytes = ToBytes(EveryKind());
    for (int changes = 1 + int(random() % 4); changes > 0; --changes) {
      bytes[random() % bytes.size()] = uint8_t(random());
    }
    if (const auto value = ValueFromBytes(bytes)) {
      EXPECT_EQ(ToBytes(*value).size(), bytes.size());
    }
    MethodCallFromBytes(bytes);
    MethodReplyFromBytes(bytes);
  });
}

}  // namespace channel
