#pragma once

#include <span>

#include "plugin_registrar.h"
#include "value.h"

// Values as bytes. A kind is one byte, a count four, numbers are little-endian, texts UTF-8.
namespace channel {

Bytes ToBytes(const Value& value);
Bytes ToBytes(const MethodCall& call);
Bytes ToBytes(const MethodReply& reply);

// Nothing when these are not exactly the bytes of one such thing: cut short, too long, nested
// deeper than any message needs, or of an unknown kind.
std::optional<Value> ValueFromBytes(std::span<const uint8_t> bytes);
// The value shares its pictures with `bytes`.
std::optional<Value> ValueFromBytes(std::shared_ptr<const Bytes> bytes);
std::optional<MethodCall> MethodCallFromBytes(std::span<const uint8_t> bytes);
std::optional<MethodReply> MethodReplyFromBytes(std::span<const uint8_t> bytes);

// For plug-ins: to whoever listens to this channel.
void SendEvent(PluginRegistrar* registrar, const char* channel, const Value& event);

}  // namespace channel
