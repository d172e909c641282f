#pragma once

#include <span>

#include "value.h"

// Values as bytes. A kind is one byte, a count four, numbers are little-endian, texts UTF-8.
namespace channel {

// `memory` is written anew: who sends pictures again and again would wait for new memory each time.
Bytes ToBytes(const Value& value, Bytes memory = {});
Bytes ToBytes(const MethodCall& call);
Bytes ToBytes(const MethodReply& reply);

// Nothing when these are not exactly the bytes of one such thing: cut short, too long, nested
// deeper than any message needs, or of an unknown kind.
std::optional<Value> ValueFromBytes(std::span<const uint8_t> bytes);
std::optional<MethodCall> MethodCallFromBytes(std::span<const uint8_t> bytes);
std::optional<MethodReply> MethodReplyFromBytes(std::span<const uint8_t> bytes);

}  // namespace channel
