#pragma once

// How a plug-in, such as the one that captures the screen, meets the application. The two may come
// from different compilers, so nothing but plain C passes between them; what they tell each other
// travels as the bytes of value_bytes.h.
//
// Every call, in both directions, comes from the main thread, unless it says otherwise.

#include <stddef.h>
#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

// Takes the bytes of an answer, which are valid during the call only.
typedef struct ChannelReply {
  void* context;
  void (*send)(void* context, const uint8_t* bytes, size_t size);
} ChannelReply;

// Answers the application's calls. `call` gets the bytes of a MethodCall and sends those of a
// MethodReply, once, before it returns.
typedef struct ChannelCallHandler {
  void* plugin;
  void (*call)(void* plugin, const uint8_t* bytes, size_t size, ChannelReply reply);
} ChannelCallHandler;

// An event of `size` bytes, those of a Value. `write` puts them where the application reads them:
// some are pictures, which nobody wants to copy twice.
typedef struct ChannelEvent {
  const void* context;
  size_t size;
  void (*write)(const void* context, uint8_t* memory);
} ChannelEvent;

// Learns whether the application listens to a stream of events. A second `listen` without a
// `cancel` is a new listener that takes the place of the first.
typedef struct ChannelStreamHandler {
  void* plugin;
  void (*listen)(void* plugin);
  void (*cancel)(void* plugin);
  void (*release)(void* plugin);  // The engine ends. The last call that the plug-in gets.
} ChannelStreamHandler;

// Sees each message of the program's top-level window. Answers 1 and sets `result` when it has
// dealt with the message.
typedef struct WindowMessageHandler {
  void* plugin;
  int32_t (*handle)(void* plugin, void* window, uint32_t message, uintptr_t wparam, intptr_t lparam,
                    intptr_t* result);
} WindowMessageHandler;

// What the engine offers a plug-in. Valid until `release` has returned.
typedef struct PluginRegistrar PluginRegistrar;
struct PluginRegistrar {
  void (*handle_calls)(PluginRegistrar* registrar, const char* channel, ChannelCallHandler handler);
  void (*handle_stream)(PluginRegistrar* registrar, const char* channel,
                        ChannelStreamHandler handler);

  // Tells whoever listens. Writes the event at once, or never when nobody does.
  void (*send_event)(PluginRegistrar* registrar, const char* channel, ChannelEvent event);

  // Calls back on the main thread, once. From any thread. What is still due when the plug-in is
  // released never comes.
  void (*call_later)(PluginRegistrar* registrar, int32_t delay_milliseconds,
                     void (*function)(void* context), void* context);

  // ---- Where the program owns the top-level window: Windows.

  // The view's native window, or null.
  void* (*view_window)(PluginRegistrar* registrar);

  // One handler for each plug-in; one whose `handle` is null takes it away. Nothing comes
  // elsewhere.
  void (*handle_messages)(PluginRegistrar* registrar, WindowMessageHandler handler);
};

#ifdef __cplusplus
}
#endif
