#pragma once

#include "capture_sync_state.h"
#include "device_manager.h"
#include "segment_writer.h"
#include "spatial_layout_record.h"
#include "sync_values.h"
#include "tintmill.h"

class HueSpatialNativeFfi;
class PulsewellNativeFfi;

// Makes the lights follow what is captured. Music is shown as it comes; the pictures of games and
// films at most thirty times a second, the newest first.
class SyncFrameProcessor : public QObject {
  Q_OBJECT

 public:
  // Asked for each frame, since all but the mode may change while the lights follow.
  struct Stage {
    SyncMode mode = SyncMode::Music;
    DeviceList lights;
    QList<double> dimmed;  // How bright a person wants each of them meanwhile, 0..1.
    SpatialLayoutRecord layout;
    double brightness = 1;     // 0..1, for games and films.
    bool followsAudio = true;  // The same.
    bool operator==(const Stage&) const = default;
  };
  // What the lights show, for the page.
  struct Preview {
    QList<QColor> colors;
    double level = 0;  // 0..1
  };

  SyncFrameProcessor(Clock& clock, HueSpatialNativeFfi& renderer, PulsewellNativeFfi& rhythmEngine,
                     std::function<Stage()> stage);

  void start();
  // What is on its way to a light arrives; nothing follows it.
  // Done when the last frames have arrived.
  QFuture<void> stop();
  void receive(const CaptureSyncState& state);

 signals:
  void previewed(const Preview& preview);

 private:
  using Segments = SegmentWriter::Segments;

  struct Picture {
    CapturedVideoFrame frame;
    double audioLeft = 0;
    double audioRight = 0;
    qint64 audioCapturedAtNs = 0;
  };

  void showMusic(const CaptureSyncState& state);
  Segments rhythmOf(const CaptureSyncState& state, const BleDevice& light) const;

  void tickWhenDue();
  void tick();
  void showPicture(const CaptureSyncState& state, const Stage& stage);
  void sendColors(const std::vector<RenderFixtureColor>& colors, const Stage& stage,
                  bool isRepeated);
  bool isNewPicture(const CaptureSyncState& state) const;
  bool hasNews(const CaptureSyncState& state, const Stage& stage) const;
  std::optional<Picture> nextPicture(const CaptureSyncState& state, const Stage& stage);
  std::vector<RenderFixtureColor> render(const Picture& picture, const Stage& stage);
  bool isPictureFresh() const;

  // With several lights the radio needs a pause between two frames of one.
  bool mayWrite(const BleDevice& light, qsizetype lightCount) const;

  Clock& clock_;
  HueSpatialNativeFfi& renderer_;
  PulsewellNativeFfi& rhythmEngine_;
  const std::function<Stage()> stage_;
  SegmentWriter writer_;

  bool isRunning_ = false;
  qint64 lastRhythm_ = 0;

  Timer tick_;
  Clock::Milliseconds due_{0};  // No picture is shown before.
  std::optional<CaptureSyncState> newest_;
  Clock::Milliseconds movedAt_{0};     // When the last new picture was shown.
  Clock::Milliseconds freshSince_{0};  // When the picture became new to the lights.
  std::optional<Stage> shownOn_;
  qint64 lastPicture_ = 0;  // By number.
  qint64 lastAudio_ = 0;
  std::optional<Picture> waiting_;       // Films are shown one picture late.
  std::vector<RenderFixture> fixtures_;  // Filled anew for each picture.
};
