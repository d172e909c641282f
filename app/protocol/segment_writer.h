#pragma once

#include <QHash>

#include "ble_device.h"

// Sends the frames of music, films and games to lights, without response. A frame that waits in a
// queue is a frame too late, so a light that has not acknowledged its last two gets no other, for a
// second at most. Lights that acknowledge none are trusted to keep up.
class SegmentWriter {
 public:
  using Segments = QList<RhythmSegmentColor>;
  // Asked when a frame goes out: while it waited, a person may have switched its light off, or
  // chosen a scene for it.
  using Follows = std::function<bool(const std::shared_ptr<BleDevice>& light)>;

  explicit SegmentWriter(
      Clock& clock, Follows follows = [](const auto&) { return true; })
      : clock_(clock), follows_(std::move(follows)) {}
  ~SegmentWriter() { stop(); }

  // A busy light needs no frame: whoever makes films asks before the work.
  bool isBusy(const BleDevice& light) const;
  // Since the first use, when the light's last frame went out.
  std::optional<Clock::Milliseconds> lastWrite(const BleDevice& light) const;

  // For films and games: a light that is busy leaves this frame out.
  void writeNow(const std::shared_ptr<BleDevice>& light, const Segments& segments);
  // The same with nothing new in it: a light that has acknowledged just that stays free for what
  // comes next.
  void repeat(const std::shared_ptr<BleDevice>& light, const Segments& segments);
  // For music: a busy light shows it next, unless a newer frame comes before.
  void schedule(const std::shared_ptr<BleDevice>& light, const Segments& segments);
  // The light has no time for this one, but makes up for its beat with the next.
  void leaveOut(const std::shared_ptr<BleDevice>& light, const Segments& segments);
  // Nothing follows what is on its way. Done when that has arrived.
  QFuture<void> stop();

 private:
  struct Light;

  static void sendWaiting(const std::shared_ptr<Light>& light);
  static QCoro::Task<void> send(std::shared_ptr<Light> light, std::shared_ptr<BleDevice> device,
                                Segments segments);
  std::shared_ptr<Light> stateOf(const std::shared_ptr<BleDevice>& light);

  Clock& clock_;
  const Follows follows_;
  QHash<QString, std::shared_ptr<Light>> lights_;  // By id.
};
