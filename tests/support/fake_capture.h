/*
 * Stands in for the native capture plug-in on the same two channels, one for calls and one for
 * events. Calls from the application arrive at `answer()`, which notes them and replies from the
 * public fields that a test sets beforehand. In the other direction the test pushes events itself:
 * pictures, music or a granted permission. The channels hold a bare pointer to this object, so it
 * must stay where it is for as long as they may call.
 */
#pragma once

#include <QColor>
#include <QStringList>

#include "plugin_channels.h"
#include "value_bytes.h"

// A capture plug-in that sees and hears what the test tells it.
class FakeCapture {
 public:
  explicit FakeCapture(PluginChannels& channels) : registrar_(channels.registrar()) {
    const auto call = [](void* self, const uint8_t* bytes, size_t size, ChannelReply reply) {
      // `answer` owns the bytes that the reply points to, so it has to last until `send` returns.
      const auto answer = channel::ToBytes(
          static_cast<FakeCapture*>(self)->answer(*channel::MethodCallFromBytes({bytes, size})));
      reply.send(reply.context, answer.data(), answer.size());
    };
    const auto ignore = [](void*) {};
    registrar_->handle_calls(registrar_, kCalls, {this, call});
    registrar_->handle_stream(registrar_, kEvents, {this, ignore, ignore, ignore});
  }

  void send(const channel::Map& event) { channel::SendEvent(registrar_, kEvents, event); }
  // The system allows it now.
  void grant() {
    // Set before the event goes out, so that whoever checks again on hearing it already gets the
    // new state.
    permission = 0;
    channel::SendEvent(registrar_, kCalls, channel::Map{{"method", "onPermissionGranted"}});
  }

  // A picture of one colour.
  void show(QRgb color) {
    constexpr int kWidth = 320, kHeight = 180;
    channel::Bytes pixels;
    for (int i = 0; i < kWidth * kHeight; ++i) {
      // Lowest byte first, which makes the order blue, green, red, alpha: 0xFF102030 goes out as
      // 30 20 10 FF.
      for (int shift = 0; shift < 32; shift += 8) pixels.push_back(uint8_t(color >> shift));
    }
    send({{"isCapturing", true},
          {"processedFrames", ++frames},
          {"hueVideoFrame", std::move(pixels)},
          {"hueVideoWidth", kWidth},
          {"hueVideoHeight", kHeight},
          {"hueVideoBytesPerRow", 4 * kWidth}});
  }

  // A loud moment of music.
  void play() {
    // The entries are evaluated in order, so the brightness sees the frame number already raised:
    // 0.8, 0.9, 0.7 and again from the start. No two moments in a row are alike.
    send({{"isCapturing", true},
          {"nativeDspValid", true},
          {"nativeRhythmFrameSequence", ++frames},
          {"seg1Brightness", 0.7 + 0.1 * double(frames % 3)}});
  }

  QStringList methods;  // Called since the test last looked.
  channel::Value lastStart;
  bool refuses = false;
  bool hasSound = true;  // Else it refuses to record any.
  bool hasDisplay = true;
  std::string displayTitle = "Primary Display";
  int32_t permission = 0;  // 1: denied.
  std::function<void()> whileStarting = [] {};
  int64_t frames = 0;

 private:
  static constexpr char kCalls[] = "com.vantrel.desktop_capture";
  static constexpr char kEvents[] = "com.vantrel.desktop_capture/stream";

  channel::MethodReply answer(const channel::MethodCall& call) {
    methods << QString::fromStdString(call.method);
    if (call.method == "getAvailableSources") {
      channel::List sources{
          channel::Map{{"id", int64_t(7)}, {"title", "Editor"}, {"targetType", 1}}};
      if (hasDisplay) {
        sources.push_back(
            channel::Map{{"id", int64_t(5)}, {"title", displayTitle}, {"targetType", 0}});
      }
      return channel::Value(sources);
    }
    if (call.method == "checkPermission") return channel::Value(permission);
    // Calls not known here are noted in `methods` and get an empty value.
    if (call.method != "startCapture") return channel::Value();
    lastStart = call.arguments;
    frames = 0;
    // Runs in the middle of the call, before the answer is worked out, so a test can send events
    // here or still change `refuses`. Missing sound matters only if the caller asked for audio.
    whileStarting();
    return channel::Value(!refuses && (hasSound || !channel::BoolIn(lastStart, "enableAudio")));
  }

  PluginRegistrar* const registrar_;
};
