#pragma once

#include <QColor>
#include <QList>
#include <array>
#include <optional>

#include "color_values.h"
#include "value.h"

// A picture of the screen: blue, green, red and a byte that nobody reads for each pixel, rows from
// the top.
struct CapturedVideoFrame {
  channel::SharedBytes pixels;
  int width = 0;
  int height = 0;
  int bytesPerRow = 0;
  qint64 capturedAtMs = 0;  // Since 1970.

  bool isValid() const {
    return width >= 1 && height >= 1 && bytesPerRow >= 4 * qint64(width) &&
           pixels.size() >= size_t(height) * size_t(bytesPerRow);
  }
};

// The screen in 3 x 3 colours, row by row.
struct ScreenColorGrid {
  static constexpr int kColumns = 3;
  static constexpr int kRows = 3;

  std::array<QColor, kColumns * kRows> colors;
  ScreenColorGrid() { colors.fill(Qt::black); }
  bool operator==(const ScreenColorGrid&) const = default;
};

// What music looks like on one segment of a light.
struct RhythmSegment {
  double brightness = 0;  // 0..1, but not checked.
  int transition = 96;
  XyPoint point{0.4, 0.4};
};

// The same for a light whose place in the room is known.
struct SpatialSegment {
  QString deviceId;
  int segmentIndex = 0;
  RhythmSegment rhythm;
  double red = 0;
  double green = 0;
  double blue = 0;
};

// What the capture plug-in has seen and heard last, some thirty times a second.
struct CaptureSyncState {
  bool isCapturing = false;
  double fps = 0;
  double audioPeak = 0;  // 0..1
  std::array<RhythmSegment, 3> segments;
  QList<SpatialSegment> spatialSegments;
  bool hasRhythm = false;
  qint64 rhythmSequence = 0;
  qint64 processedFrames = 0;
  ScreenColorGrid colorGrid;
  std::optional<CapturedVideoFrame> videoFrame;
  // How loud each side is, as the rendering of films and games takes it.
  double audioLeft = 0;
  double audioRight = 0;
  qint64 audioCapturedAtNs = 0;

  // Each one is news.
  friend bool operator==(const CaptureSyncState&, const CaptureSyncState&) { return false; }
};
