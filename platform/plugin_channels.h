#pragma once

#include <QObject>
#include <QString>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "plugin_registrar.h"
#include "value.h"

// Where the application and the program's plug-ins meet: calls go to a plug-in by the name of its
// channel, events come back. It ends the plug-ins when it goes.
class PluginChannels {
 public:
  PluginChannels();
  ~PluginChannels();
  PluginChannels(const PluginChannels&) = delete;
  PluginChannels& operator=(const PluginChannels&) = delete;

  // For the plug-ins.
  PluginRegistrar* registrar() { return &registrar_; }

  // `NotImplemented` also where there is no such plug-in.
  channel::MethodReply call(const QString& channel, const channel::MethodCall& call) const;

  // One listener for each channel; its plug-in may come later.
  void listen(const QString& channel, std::function<void(const channel::Value& event)> listener);

  // Windows: the application's view, and the messages of the window around it.
  void setViewWindow(std::function<void*()> viewWindow) { viewWindow_ = std::move(viewWindow); }
  bool offerMessage(void* window, uint32_t message, uintptr_t wparam, intptr_t lparam,
                    intptr_t* result);

 private:
  struct Registrar : PluginRegistrar {
    PluginChannels* channels;
  };
  static PluginChannels& of(PluginRegistrar* registrar) {
    return *static_cast<Registrar*>(registrar)->channels;
  }

  void handleStream(const QString& channel, const ChannelStreamHandler& handler);
  void sendEvent(const QString& channel, const ChannelEvent& event);
  std::shared_ptr<channel::Bytes> unusedMemory();
  void callLater(int delayMilliseconds, std::function<void()> function);

  Registrar registrar_;
  std::map<QString, ChannelCallHandler> calls_;
  std::map<QString, ChannelStreamHandler> streams_;
  std::map<QString, std::function<void(const channel::Value&)>> listeners_;
  std::vector<std::shared_ptr<channel::Bytes>> eventMemory_;
  std::map<void*, WindowMessageHandler> messageHandlers_;
  std::function<void*()> viewWindow_ = [] { return nullptr; };
  QObject later_;  // What is due when it goes never comes.
};
