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
  // Without memory it only counts.
  explicit Writer(uint8_t* memory = nullptr) : memory_(memory) {}

  size_t size() const { return size_; }

  void Write(const Value& value) {
    Add(uint8_t(value.kind().index()));
    std::visit([this](const auto& content) { Add(content); }, value.kind());
  }
  void Write(const MethodCall& call) {
    Write(Value(call.method));
    Write(call.arguments);
  }
  void Write(const MethodReply& reply) {
    Add(uint8_t(reply.index()));
    if (const auto* const result = std::get_if<Value>(&reply)) Write(*result);
    if (const auto* const error = std::get_if<MethodError>(&reply)) {
      Write(Value(error->code));
      Write(Value(error->message));
      Write(error->details);
    }
  }

 private:
  void Add(std::monostate) {}
  template <typename Number>
  void Add(Number value) requires std::is_arithmetic_v<Number> {
    AddRaw(&value, sizeof value);
  }
  void Add(const std::string& text) { AddCounted(text.data(), text.size()); }
  void Add(const SharedBytes& bytes) { AddCounted(bytes.data(), bytes.size()); }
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
    if (memory_ && size > 0) std::memcpy(memory_ + size_, data, size);
    size_ += size;
  }

  uint8_t* const memory_;
  size_t size_ = 0;
};

template <typename Message>
size_t SizeOf(const Message& message) {
  Writer counter;
  counter.Write(message);
  return counter.size();
}

template <typename Message>
Bytes Written(const Message& message) {
  Bytes bytes(SizeOf(message));
  Writer(bytes.data()).Write(message);
  return bytes;
}

// Reads on after a mistake, too, but then `Finish` says so.
class Reader {
 public:
  explicit Reader(std::shared_ptr<const Bytes> message)
      : message_(std::move(message)), rest_(*message_) {}
  explicit Reader(std::span<const uint8_t> bytes)
      : Reader(std::make_shared<const Bytes>(bytes.begin(), bytes.end())) {}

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
      case 6:
        return SharedBytes(message_, Take(ReadNumber<uint32_t>()));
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

  const std::shared_ptr<const Bytes> message_;
  std::span<const uint8_t> rest_;
  bool sound_ = true;
};

std::optional<std::string> TextOf(const Value& value) {
  const auto* const text = value.As<std::string>();
  return text ? std::optional(*text) : std::nullopt;
}

}  // namespace

Bytes ToBytes(const Value& value) { return Written(value); }
Bytes ToBytes(const MethodCall& call) { return Written(call); }
Bytes ToBytes(const MethodReply& reply) { return Written(reply); }

void SendEvent(PluginRegistrar* registrar, const char* channel, const Value& event) {
  const auto write = [](const void* event, uint8_t* memory) {
    Writer(memory).Write(*static_cast<const Value*>(event));
  };
  registrar->send_event(registrar, channel, {&event, SizeOf(event), write});
}

std::optional<Value> ValueFromBytes(std::shared_ptr<const Bytes> bytes) {
  Reader reader(std::move(bytes));
  Value value = reader.ReadValue();
  return reader.Finish() ? std::optional(std::move(value)) : std::nullopt;
}

std::optional<Value> ValueFromBytes(std::span<const uint8_t> bytes) {
  return ValueFromBytes(std::make_shared<const Bytes>(bytes.begin(), bytes.end()));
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
