#pragma once

#include <QFuture>
#include <QSet>
#include <map>

#include "device_manager.h"
#include "tasks.h"
#include "turns.h"

// While it lives, nobody reconnects.
struct ReconnectPause {
  Subscription hold;
  QFuture<void> quiet;  // The attempts that were under way have ended.
};

// Brings known lights back that have lost their link, all at the same time and each as often as it
// takes. Rests while nobody can see the application or needs its lights, while Bluetooth is off,
// and while somebody needs the radio for something else.
class ReconnectScheduler : public QObject {
  Q_OBJECT

 public:
  ReconnectScheduler(DeviceManager& devices, DeviceStatusService& status, LightServices& services);

  // Begins only now: the first picture comes first.
  void onFirstFrameDisplayed();
  void setVisible(bool isVisible);
  // Lights that follow a film are wanted all the same while the window is out of its way.
  void setNeeded(bool isNeeded);
  [[nodiscard]] ReconnectPause pause();

 private:
  bool isActive() const { return hasFirstFrame_ && (isVisible_ || isNeeded_) && pauses_ == 0; }
  bool isEligible(BleDevice& light) const;
  void evaluate();
  void resume();
  QCoro::Task<void> tick();
  QCoro::Task<bool> isAdapterReady();
  QCoro::Task<void> attempt(std::shared_ptr<BleDevice> light);

  DeviceManager& devices_;
  DeviceStatusService& status_;
  LightServices& services_;
  bool hasFirstFrame_ = false;
  bool isVisible_ = true;
  bool isNeeded_ = false;
  int pauses_ = 0;
  std::map<QString, Deferred<void>> attempts_;  // By device id, like the next.
  QSet<QString> resting_;                       // Failed a moment ago.
  Timer ticking_;
  // A light asks for its link in the middle of losing it, and must have ended that first.
  Coalesced evaluation_;
};
