#pragma once

#include "light_services.h"
#include "observable.h"
#include "rhythm_group_status.h"

// The last that a light has told about its music group. None: it has told nothing, or it has left
// its group and forgotten it.
struct RhythmGroupSnapshot {
  std::optional<RhythmGroupState> status = {};
  int sessionEpoch = 0;  // Of the light, when it was told.
  int sequence = 0;      // Grows with every report, also with one that repeats the last.
  QDateTime at = {};

  // Each report counts as another.
  bool operator==(const RhythmGroupSnapshot& other) const { return sequence == other.sequence; }
};

class RhythmGroupRecord : public QObject {
  Q_OBJECT
  OBSERVABLE(RhythmGroupRecord, RhythmGroupSnapshot, snapshot, storeSnapshot)

 public:
  RhythmGroupRecord(BleDevice& device, LightServices& services)
      : device_(device), services_(services) {}

  // A notification that isRhythmGroupNotification() has recognised.
  void receive(const QByteArray& notification);
  void apply(const RhythmGroupState& status);

 signals:
  // Every answer, for whoever has asked the light to form, join or leave a group.
  void answered(const RhythmGroupState& status);
  void unreadable(const RhythmGroupParseException& error);

 private:
  void store(const std::optional<RhythmGroupState>& status);

  BleDevice& device_;
  LightServices& services_;
};
