/*
 * Joins the application and its plug-ins through a table of functions that the plug-ins call. A
 * call is turned into bytes, handled and answered before call() returns; events come the other
 * way, as bytes that are decoded for the channel's one listener. A stream starts as soon as both
 * its handler and its listener are known, whichever comes first.
 */
#include "plugin_channels.h"

#include <QTimer>
#include <algorithm>

#include "value_bytes.h"

PluginChannels::PluginChannels() {
  // The functions below capture nothing of this object; they find it through the registrar they
  // are handed.
  registrar_.channels = this;
  registrar_.handle_calls = [](PluginRegistrar* self, const char* channel,
                               ChannelCallHandler handler) {
    of(self).calls_[QString::fromUtf8(channel)] = handler;
  };
  registrar_.handle_stream = [](PluginRegistrar* self, const char* channel,
                                ChannelStreamHandler handler) {
    of(self).handleStream(QString::fromUtf8(channel), handler);
  };
  registrar_.send_event = [](PluginRegistrar* self, const char* channel, ChannelEvent event) {
    of(self).sendEvent(QString::fromUtf8(channel), event);
  };
  registrar_.call_later = [](PluginRegistrar* self, int32_t delay, void (*function)(void*),
                             void* context) {
    of(self).callLater(delay, [=] { function(context); });
  };
  registrar_.view_window = [](PluginRegistrar* self) { return of(self).viewWindow_(); };
  registrar_.handle_messages = [](PluginRegistrar* self, WindowMessageHandler handler) {
    auto& handlers = of(self).messageHandlers_;
    if (handler.handle) {
      handlers[handler.plugin] = handler;
    } else {
      handlers.erase(handler.plugin);
    }
  };
}

PluginChannels::~PluginChannels() {
  // Listeners go first, so an event sent during a release reaches nobody.
  listeners_.clear();
  for (const auto& [channel, handler] : streams_) handler.release(handler.plugin);
}

channel::MethodReply PluginChannels::call(const QString& channel,
                                          const channel::MethodCall& call) const {
  // Remains the answer when no handler is found, none replies, or the reply can't be decoded.
  channel::MethodReply answer = channel::NotImplemented{};
  const auto handler = calls_.find(channel);
  if (handler == calls_.end()) return answer;
  // Writes into a local of call(), so a reply has to come before the handler returns.
  const auto keep = [](void* context, const uint8_t* bytes, size_t size) {
    if (auto reply = channel::MethodReplyFromBytes({bytes, size})) {
      *static_cast<channel::MethodReply*>(context) = *std::move(reply);
    }
  };
  const channel::Bytes bytes = channel::ToBytes(call);
  handler->second.call(handler->second.plugin, bytes.data(), bytes.size(), {&answer, keep});
  return answer;
}

void PluginChannels::listen(const QString& channel,
                            std::function<void(const channel::Value&)> listener) {
  // Stored before the plug-in is told, so that an event it sends at once finds its listener.
  listeners_[channel] = std::move(listener);
  const auto handler = streams_.find(channel);
  if (handler != streams_.end()) handler->second.listen(handler->second.plugin);
}

void PluginChannels::handleStream(const QString& channel, const ChannelStreamHandler& handler) {
  streams_[channel] = handler;
  if (listeners_.contains(channel)) handler.listen(handler.plugin);
}

void PluginChannels::sendEvent(const QString& channel, const ChannelEvent& event) {
  const auto listener = listeners_.find(channel);
  if (listener == listeners_.end()) return;
  // This pointer counts as a use: an event sent while the listener runs gets other memory.
  const auto memory = unusedMemory();
  memory->resize(event.size);
  event.write(event.context, memory->data());
  if (const auto value = channel::ValueFromBytes(memory)) listener->second(*value);
}

// A listener may keep the pictures of its last events. New memory for each one would cost more than
// to fill it.
std::shared_ptr<channel::Bytes> PluginChannels::unusedMemory() {
  // A count of 1 means that only `eventMemory_` holds it. With two buffers still in use, the next
  // event adds a third; the list never shrinks.
  const auto isUnused = [](const auto& memory) { return memory.use_count() == 1; };
  const auto unused = std::find_if(eventMemory_.begin(), eventMemory_.end(), isUnused);
  if (unused != eventMemory_.end()) return *unused;
  return eventMemory_.emplace_back(std::make_shared<channel::Bytes>());
}

void PluginChannels::callLater(int delayMilliseconds, std::function<void()> function) {
  // Timers belong to a thread, and this may be another than theirs.
  const auto start = [this, delayMilliseconds, function = std::move(function)] {
    if (delayMilliseconds == 0) return function();
    QTimer::singleShot(delayMilliseconds, Qt::PreciseTimer, &later_, function);
  };
  // Without a delay the function is queued, so it never runs inside the plug-in's own call. With
  // one, the timer starts at once on the thread of `later_`, or is queued to it from another.
  QMetaObject::invokeMethod(&later_, start,
                            delayMilliseconds == 0 ? Qt::QueuedConnection : Qt::AutoConnection);
}

bool PluginChannels::offerMessage(void* window, uint32_t message, uintptr_t wparam, intptr_t lparam,
                                  intptr_t* result) {
  const auto handlers = messageHandlers_;  // One may go with the message that ends the window.
  for (const auto& [plugin, handler] : handlers) {
    // The first to return true keeps the message from the rest. The order is that of the plug-in
    // pointers, not of registration.
    if (handler.handle(plugin, window, message, wparam, lparam, result)) return true;
  }
  return false;
}
