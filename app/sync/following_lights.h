#pragma once

#include "light_loans.h"

// The lights that follow music or the screen. They are borrowed as they join, and follow no more
// once a person chooses something else for them.
class FollowingLights {
 public:
  FollowingLights(LightLoans& loans, Clock& clock)
      : clock_(clock), borrowed_(loans, LightLoans::ByHand::Counts) {}

  // Those of the given lights that follow now. Some join later: they were out of reach.
  DeviceList among(DeviceList lights);
  // How bright the music is from now on, if a person has dimmed some of these on another page since
  // it was asked last: as they want the brightest of them.
  double brightnessFrom(double brightness, const DeviceList& lights);
  // How far one of them stays below that, 0..1.
  double shareOf(const BleDevice& light) const;
  // There were some, and a person has something else on each of them. One that was out of reach of
  // that is not left to follow alone when it returns. `lights` are those in reach.
  bool areAllTaken(const DeviceList& lights);
  void giveBack(const QFuture<void>& afterLastFrames);

 private:
  struct Follower {
    int session = -1;       // In which it has told its timers.
    bool wasOn = false;     // At some time.
    double brightness = 1;  // Before it joined, or as a person wants it since.
    double share = 1;       // Of the brightness of the music.
  };

  bool hasJustSlept();

  Clock& clock_;
  QDateTime lastBeat_;  // The date goes on while the computer sleeps.
  Timer beat_{clock_};
  Timer afterSleep_{clock_};
  BorrowedLights borrowed_;
  QHash<QString, Follower> followers_;  // By id: all that have joined.
  qsizetype left_ = 0;                  // How many nobody had taken, when asked last.
};
