/*
 * Turns an event, a map of loosely typed values, into a CaptureSyncState. The small readers at the
 * top replace or limit numbers that cannot be used, so a bad field does not spoil the others. The
 * picture comes last, because frameOf needs the finished state as well as what the previous event
 * left behind. That memory makes the order of calls matter: one reader should see the events of
 * one capture one after the other.
 */
#include "capture_event_reader.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>

namespace {

using channel::BoolIn;
using channel::IntegerIn;
using channel::List;
using channel::ListIn;
using channel::NumberIn;
using channel::TextIn;
using channel::Value;

double finiteIn(const Value& map, std::string_view key, double otherwise = 0) {
  const double number = NumberIn(map, key, otherwise);
  // NaN and infinity would otherwise spread through later calculations and pass unnoticed through
  // comparisons.
  return std::isfinite(number) ? number : otherwise;
}

// Also a number with a fraction, which is cut off.
qint64 wholeIn(const Value& map, std::string_view key, qint64 otherwise = 0) {
  constexpr double kLargest = 0x1p62;  // Beyond it, the conversion has no defined result.
  const double number = finiteIn(map, key, double(otherwise));
  // The cut-off number is only the fallback: 29.97 gives 29. A true integer goes through IntegerIn
  // and so avoids the rounding that a double brings beyond 2^53.
  return IntegerIn(map, key, std::abs(number) < kLargest ? qint64(number) : otherwise);
}

int smallIn(const Value& map, std::string_view key, int otherwise = 0) {
  using Limits = std::numeric_limits<int>;
  // Limited before the cast, so 3000000000 becomes 2147483647 and does not turn negative.
  return int(std::clamp<qint64>(wholeIn(map, key, otherwise), Limits::min(), Limits::max()));
}

RhythmSegment segmentOf(const Value& event, int number, int transition) {
  // Number 2 reads "seg2Brightness", "seg2TransitionCode", "seg2X" and "seg2Y". A segment without
  // its own transition code takes the one handed in.
  const std::string name = "seg" + std::to_string(number);
  return {.brightness = finiteIn(event, name + "Brightness"),
          .transition = smallIn(event, name + "TransitionCode", transition),
          .point = {finiteIn(event, name + "X", 0.4), finiteIn(event, name + "Y", 0.4)}};
}

QList<SpatialSegment> spatialSegmentsOf(const Value& event) {
  QList<SpatialSegment> segments;
  for (const Value& map : ListIn(event, "spatialSegments")) {
    // Entries that are not maps are dropped, so the result can be shorter than the list and its
    // positions need not match.
    if (!map.As<channel::Map>()) continue;
    // Missing numbers become 0 here, the transition and the point included, unlike in segmentOf.
    segments.append({.deviceId = QString::fromStdString(TextIn(map, "deviceId")),
                     .segmentIndex = smallIn(map, "segmentIndex"),
                     .rhythm = {.brightness = finiteIn(map, "brightness"),
                                .transition = smallIn(map, "transitionCode"),
                                .point = {finiteIn(map, "x"), finiteIn(map, "y")}},
                     .red = finiteIn(map, "r"),
                     .green = finiteIn(map, "g"),
                     .blue = finiteIn(map, "b")});
  }
  return segments;
}

QColor colorOf(const List& colors, size_t index) {
  // An index past the end and an entry that is not an integer both end as black, so callers need
  // not check the length.
  const auto color = index < colors.size() ? colors[index].AsInteger() : std::nullopt;
  // The lower 32 bits are read as alpha, red, green and blue: 0xFF3366CC is an opaque 51, 102,
  // 204. The alpha is kept, so a value without those top bits is transparent.
  return color ? QColor::fromRgba(QRgb(*color)) : QColor(Qt::black);
}

ScreenColorGrid gridOf(const Value& event) {
  ScreenColorGrid grid;
  const Value* const field = event.Find("screenColorField");
  if (field && field->As<channel::Map>()) {
    const List& colors = ListIn(*field, "colors");
    const bool isKnown = IntegerIn(*field, "version") == 1 &&
                         IntegerIn(*field, "columns") == grid.kColumns &&
                         IntegerIn(*field, "rows") == grid.kRows;
    // Once the newer field is a map, it decides alone: a version or size that does not fit leaves
    // the grid black, and the older form is not tried.
    if (!isKnown || colors.size() != grid.colors.size()) return grid;
    for (size_t i = 0; i < grid.colors.size(); ++i) grid.colors[i] = colorOf(colors, i);
    return grid;
  }
  // An older form: top, bottom, left, right, centre.
  constexpr size_t kZones[] = {0, 0, 0, 2, 4, 3, 1, 1, 1};
  const List& zones = ListIn(event, "sampledZones");
  // The whole upper row takes zone 0 and the whole lower row zone 1, corners included. Only the
  // middle row uses left (2), centre (4) and right (3).
  for (size_t i = 0; i < grid.colors.size(); ++i) grid.colors[i] = colorOf(zones, kZones[i]);
  return grid;
}

}  // namespace

CaptureSyncState CaptureEventReader::read(const Value& event) {
  // Read first, as it is the default for the three segments; without it they get 96.
  const int transition = smallIn(event, "transitionCode", 96);
  CaptureSyncState state{
      .isCapturing = BoolIn(event, "isCapturing"),
      .fps = finiteIn(event, "fps"),
      .audioPeak = finiteIn(event, "audioPeakLevel"),
      .segments = {segmentOf(event, 1, transition), segmentOf(event, 2, transition),
                   segmentOf(event, 3, transition)},
      .spatialSegments = spatialSegmentsOf(event),
      .hasRhythm = BoolIn(event, "nativeDspValid"),
      .rhythmSequence = wholeIn(event, "nativeRhythmFrameSequence"),
      .processedFrames = wholeIn(event, "processedFrames"),
      .colorGrid = gridOf(event),
      .audioLeft = finiteIn(event, "graphicsAudioLeft"),
      .audioRight = finiteIn(event, "graphicsAudioRight"),
      .audioCapturedAtNs = wholeIn(event, "graphicsAudioCapturedAtNs"),
  };
  // Must run before the two members below are replaced, since it compares with the event before.
  state.videoFrame = frameOf(event, state);
  // Also stores an empty result, so a picture once dropped cannot return with a later event.
  lastFrame_ = state.videoFrame;
  // Forgotten while nothing is captured. Otherwise a new capture whose count happens to match
  // could bring back a picture of the old one.
  lastProcessedFrames_ = state.isCapturing ? std::optional(state.processedFrames) : std::nullopt;
  return state;
}

std::optional<CapturedVideoFrame> CaptureEventReader::frameOf(const Value& event,
                                                              const CaptureSyncState& state) {
  const Value* const value = event.Find("hueVideoFrame");
  const auto* const pixels = value ? value->As<channel::SharedBytes>() : nullptr;
  if (!pixels) {
    // If the last event had count 120 and a picture, another 120 without one keeps it, while 121
    // drops it. An empty count equals no number.
    const bool isSame = state.isCapturing && state.processedFrames == lastProcessedFrames_;
    return isSame ? lastFrame_ : std::nullopt;
  }
  const CapturedVideoFrame frame{.pixels = *pixels,
                                 .width = smallIn(event, "hueVideoWidth"),
                                 .height = smallIn(event, "hueVideoHeight"),
                                 .bytesPerRow = smallIn(event, "hueVideoBytesPerRow"),
                                 .capturedAtMs = wholeIn(event, "hueVideoCapturedAtMs")};
  // A picture whose measures do not fit its bytes is dropped, and the one before does not take its
  // place.
  return frame.isValid() ? std::optional(frame) : std::nullopt;
}
