/*
 * Turns a snapshot of a capture into the flat map of named values that the application receives.
 * EventOf writes the general values first, then the rhythm, then the picture if the state holds
 * one. StoppedEvent takes the same path with a fresh state.
 */
#include "capture_event.h"

#include <string>

namespace desktop_capture {
namespace {

using channel::List;
using channel::Map;

Map FieldOf(const ColorField& colors) {
  List list;
  // Widened to 64 bits, opaque black (0xFF000000) stays 4278190080; as a signed 32-bit number it
  // would be negative.
  for (const uint32_t color : colors) list.push_back(int64_t(color));
  return {{"version", 1}, {"columns", 3}, {"rows", 3}, {"colors", std::move(list)}};
}

void AddRhythm(const Rhythm& rhythm, Map& event) {
  const char* const levels[] = {"bassLevel", "midLevel", "trebleLevel"};
  for (int i = 0; i < 3; ++i) {
    const Rhythm::Segment& segment = rhythm.segments[i];
    const std::string name = "seg" + std::to_string(i + 1);
    event[name + "Brightness"] = double(segment.brightness);
    event[name + "X"] = double(segment.x);
    event[name + "Y"] = double(segment.y);
    // The same brightness goes out under two keys: for the first segment, seg1Brightness and
    // bassLevel are equal.
    event[levels[i]] = double(segment.brightness);
  }
  event["transitionCode"] = rhythm.segments[0].transition_code;
  event["isBeat"] = rhythm.is_beat;
}

void AddFrame(const Frame& frame, std::chrono::milliseconds captured_at, Map& event) {
  event["hueVideoFrame"] = frame.pixels;
  event["hueVideoWidth"] = frame.width;
  event["hueVideoHeight"] = frame.height;
  event["hueVideoBytesPerRow"] = frame.width * 4;
  event["hueVideoCapturedAtMs"] = int64_t(captured_at.count());
}

}  // namespace

Map EventOf(const CaptureFrameState& state) {
  Map event = {
      {"isCapturing", state.is_capturing},
      {"fps", state.fps},
      {"processedFrames", state.processed_frames},
      {"screenColorField", FieldOf(state.colors)},
      {"audioPeakLevel", state.levels.peak},
      {"graphicsAudioLeft", double(state.levels.left)},
      {"graphicsAudioRight", double(state.levels.right)},
      {"graphicsAudioCapturedAtNs", int64_t(state.levels.captured_at.count())},
      {"nativeDspValid", state.has_rhythm},
      {"nativeRhythmFrameSequence", state.rhythm_count},
      {"bassOnset", 0.0},
  };
  AddRhythm(state.rhythm, event);
  if (state.frame) AddFrame(*state.frame, state.frame_captured_at, event);
  return event;
}

Map StoppedEvent(int64_t processed_frames) {
  CaptureFrameState state;
  state.processed_frames = processed_frames;
  // An empty picture, unlike none, makes AddFrame run, so the event tells of 0 x 0 pixels instead
  // of leaving those keys out.
  state.frame = Frame();
  return EventOf(state);
}

}  // namespace desktop_capture
