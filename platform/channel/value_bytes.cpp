#include "value_bytes.h"

#include <bit>
#include <cstring>

namespace channel {
namespace {

static_assert(std::endian::native == std::endian::little);

constexpr int kDeepest = 16;

// The first byte of a reply.
enum ReplyKind : uint8_t { kResult, kError, kNotImplemented };

class Writer {
 public:
  explicit Writer(Bytes memory = {}) : bytes_(std::move(memory)) { bytes_.clear(); }

  void Write(const Value& value) {
    bytes_.push_back(uint8_t(value.kind().index()));
    std::visit([this](const auto& content) { Add(content); }, value.kind());
  }
  void AddByte(uint8_t byte) { bytes_.push_back(byte); }
  Bytes Take() { return std::move(bytes_); }

 private:
  void Add(std::monostate) {}
  void Add(bool value) { AddByte(value); }
  template <typename Number>
  void Add(Number value) requires std::is_arithmetic_v<Number> {
    AddRaw(&value, sizeof value);
  }
  void Add(const std::string& text) { AddCounted(text.data(), text.size()); }
  void Add(const Bytes& bytes) { AddCounted(bytes.data(), bytes.size()); }
  void Add(const List& list) {
    Add(uint32_t(list.size()));
    for (const Value& value : list) Write(value);
  }
  void Add(const Map& map) {
    Add(uint32_t(map.size()));
    for (const auto& [key, value] : map) {
      Add(key);
      Write(value);
    }
  }

  void AddCounted(const void* data, size_t size) {
    Add(uint32_t(size));
    AddRaw(data, size);
  }
  void AddRaw(const void* data, size_t size) {
    const auto* const first = static_cast<const uint8_t*>(data);
    bytes_.insert(bytes_.end(), first, first + size);
  }

  Bytes bytes_;
};

// Reads on after a mistake, too, but then `Finish` says so.
class Reader {
 public:
  explicit Reader(std::span<const uint8_t> bytes) : rest_(bytes) {}

  Value ReadValue() { return ReadValue(0); }
  uint8_t ReadByte() { return ReadNumber<uint8_t>(); }
  bool Finish() const { return sound_ && rest_.empty(); }

 private:
  // Numbered like the kinds of a Value.
  Value ReadValue(int depth) {
    if (depth > kDeepest) return Fail();
    switch (ReadByte()) {
      case 0:
        return {};
      case 1:
        return ReadBool();
      case 2:
        return ReadNumber<int32_t>();
      case 3:
        return ReadNumber<int64_t>();
      case 4:
        return ReadNumber<double>();
      case 5:
        return ReadText();
      case 6: {
        const auto bytes = Take(ReadNumber<uint32_t>());
        return Bytes(bytes.begin(), bytes.end());
      }
      case 7:
        return ReadList(depth);
      case 8:
        return ReadMap(depth);
      default:
        return Fail();
    }
  }

  Value ReadBool() {
    const uint8_t byte = ReadByte();
    return byte > 1 ? Fail() : Value(byte == 1);
  }

  std::string ReadText() {
    const auto bytes = Take(ReadNumber<uint32_t>());
    return {bytes.begin(), bytes.end()};
  }

  Value ReadList(int depth) {
    List list;
    for (uint32_t left = ReadNumber<uint32_t>(); left > 0 && sound_; --left) {
      list.push_back(ReadValue(depth + 1));
    }
    return list;
  }

  Value ReadMap(int depth) {
    Map map;
    for (uint32_t left = ReadNumber<uint32_t>(); left > 0 && sound_; --left) {
      std::string key = ReadText();
      if (!map.try_emplace(std::move(key), ReadValue(depth + 1)).second) return Fail();
    }
    return map;
  }

  template <typename Number>
  Number ReadNumber() {
    const auto bytes = Take(sizeof(Number));
    Number number{};
    if (!bytes.empty()) std::memcpy(&number, bytes.data(), sizeof number);
    return number;
  }

  std::span<const uint8_t> Take(size_t size) {
    if (size > rest_.size()) {
      Fail();
      return {};
    }
    const auto taken = rest_.first(size);
    rest_ = rest_.subspan(size);
    return taken;
  }

  Value Fail() {
    sound_ = false;
    rest_ = {};
    return {};
  }

  std::span<const uint8_t> rest_;
  bool sound_ = true;
};

std::optional<std::string> TextOf(const Value& value) {
  const auto* const text = value.As<std::string>();
  return text ? std::optional(*text) : std::nullopt;
}

}  // namespace

Bytes ToBytes(const Value& value, Bytes memory) {
  Writer writer(std::move(memory));
  writer.Write(value);
  return writer.Take();
}

Bytes ToBytes(const MethodCall& call) {
  Writer writer;
  writer.Write(call.method);
  writer.Write(call.arguments);
  return writer.Take();
}

Bytes ToBytes(const MethodReply& reply) {
  Writer writer;
  writer.AddByte(uint8_t(reply.index()));
  if (const auto* const result = std::get_if<Value>(&reply)) writer.Write(*result);
  if (const auto* const error = std::get_if<MethodError>(&reply)) {
    writer.Write(error->code);
    writer.Write(error->message);
    writer.Write(error->details);
  }
  return writer.Take();
}

std::optional<Value> ValueFromBytes(std::span<const uint8_t> bytes) {
  Reader reader(bytes);
  Value value = reader.ReadValue();
  return reader.Finish() ? std::optional(std::move(value)) : std::nullopt;
}

std::optional<MethodCall> MethodCallFromBytes(std::span<const uint8_t> bytes) {
  Reader reader(bytes);
  const auto method = TextOf(reader.ReadValue());
  Value arguments = reader.ReadValue();
  if (!method || !reader.Finish()) return std::nullopt;
  return MethodCall{*method, std::move(arguments)};
}

std::optional<MethodReply> MethodReplyFromBytes(std::span<const uint8_t> bytes) {
  Reader reader(bytes);
  MethodReply reply = NotImplemented{};
  const uint8_t kind = reader.ReadByte();
  if (kind == kResult) reply = reader.ReadValue();
  if (kind == kError) {
    const auto code = TextOf(reader.ReadValue()), message = TextOf(reader.ReadValue());
    if (!code || !message) return std::nullopt;
    reply = MethodError{*code, *message, reader.ReadValue()};
  }
  if (kind > kNotImplemented || !reader.Finish()) return std::nullopt;
  return reply;
}

}  // namespace channel
