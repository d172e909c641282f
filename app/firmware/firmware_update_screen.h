/*
 * Feeds the QML page of a firmware update with texts, numbers and flags. Nothing about progress is
 * stored here: the getters ask the shared flow and its engine anew each time, and changed() tells
 * QML to read them again. The page's calls go the other way, into the flow. The title, the light's
 * name, icon and release notes are constant, so QML reads them without waiting for a signal.
 */
#pragma once

#include "container.h"
#include "firmware_flow_provider.h"
#include "wake_lock.h"

// What the update page says and offers at each step.
class FirmwareUpdateScreen : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QString title READ title CONSTANT)
  Q_PROPERTY(QString lightName READ lightName CONSTANT)
  Q_PROPERTY(int iconNumber READ iconNumber CONSTANT)
  Q_PROPERTY(QString releaseNotes READ releaseNotes CONSTANT)  // Empty when there are none.
  Q_PROPERTY(QString status READ status NOTIFY changed)
  Q_PROPERTY(QString newVersion READ newVersion NOTIFY changed)
  Q_PROPERTY(QString message READ message NOTIFY changed)
  Q_PROPERTY(bool updating READ updating NOTIFY changed)
  Q_PROPERTY(bool canLeave READ canLeave NOTIFY changed)
  Q_PROPERTY(bool succeeded READ succeeded NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  // 0..1; negative while nobody knows how long it takes.
  Q_PROPERTY(double progress READ progress NOTIFY changed)
  // The one thing to do now.
  Q_PROPERTY(QString actionText READ actionText NOTIFY changed)
  Q_PROPERTY(QString actionName READ actionName NOTIFY changed)
  Q_PROPERTY(bool canAct READ canAct NOTIFY changed)

 public:
  explicit FirmwareUpdateScreen(std::shared_ptr<FirmwareFlowProvider> flow);

  QString title() const;
  QString lightName() const { return flow_->device()->name(); }
  int iconNumber() const { return flow_->device()->iconCode(); }
  QString releaseNotes() const;
  QString status() const;
  QString newVersion() const;
  QString message() const;
  bool updating() const { return flow_->isUpdating(); }
  // A page may close when no run is active, or while one still downloads, since the light has been
  // told nothing by then.
  bool canLeave() const { return !flow_->engine().isActive() || flow_->engine().downloading(); }
  // False together with failed() in any other step, so the page cannot take one for the opposite
  // of the other.
  bool succeeded() const { return flow_->step() == Step::Success; }
  bool failed() const { return flow_->step() == Step::Failed; }
  double progress() const;
  QString actionText() const;
  QString actionName() const;
  // A step left over from a failed run can still hold the light after updating() turns false, so
  // the button waits for that too.
  bool canAct() const { return !updating() && !flow_->engine().stopPending(); }

  Q_INVOKABLE void act();
  // Whether the page may close while it updates. That ends the download.
  Q_INVOKABLE bool leave() { return flow_->giveUpDownload(); }

 signals:
  void changed();
  void closeRequested();

 protected:
  void onInit() override { syncWakeLock(); }

 private:
  using Step = FirmwareFlowProvider::FirmwareUpdateFlowStep;
  bool isSwitch() const { return flow_->target().isProtocolSwitch(); }
  void syncWakeLock();

  const std::shared_ptr<FirmwareFlowProvider> flow_;
  std::optional<WakeLock> wakeLock_;
};
