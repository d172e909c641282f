#include <cassert>

#include "glasstap.h"
#include "plugin_registrar.h"
#include "value_bytes.h"

namespace desktop_capture {
namespace {

constexpr char kCalls[] = "com.vantrel.desktop_capture";
constexpr char kEvents[] = "com.vantrel.desktop_capture/stream";

void Call(void* plugin, const uint8_t* bytes, size_t size, ChannelReply reply) {
  const auto call = channel::MethodCallFromBytes({bytes, size});
  const auto answer = channel::ToBytes(
      call ? static_cast<Glasstap*>(plugin)->HandleMethodCall(*call) : channel::NotImplemented{});
  reply.send(reply.context, answer.data(), answer.size());
}

}  // namespace

void RegisterGlasstap(PluginRegistrar* registrar, Ports ports) {
  static const SystemClock clock;
  const auto send = [registrar](const channel::Value& event) {
    channel::SendEvent(registrar, kEvents, event);
  };
  auto* const plugin = new Glasstap(std::move(ports), clock, send);
  registrar->handle_calls(registrar, kCalls, {plugin, Call});
  registrar->handle_stream(registrar, kEvents,
                           {.plugin = plugin,
                            .listen = [](void* self) { static_cast<Glasstap*>(self)->Listen(); },
                            .cancel = [](void* self) { static_cast<Glasstap*>(self)->Cancel(); },
                            .release = [](void* self) { delete static_cast<Glasstap*>(self); }});
}

}  // namespace desktop_capture
