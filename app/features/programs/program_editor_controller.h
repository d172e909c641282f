#pragma once

#include "ble_device.h"
#include "navigator.h"
#include "notices.h"

// What the editor begins with. Without a slot it makes a new program.
struct ProgramEditorArguments {
  WakeOrSleep type = WakeOrSleep::Wake;
  std::shared_ptr<BleDevice> device;
  std::optional<ProgramScheduleData> slot = {};
};

// A wake-up or sleep program while a person changes it. The light gets it when they are done.
class ProgramEditorController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(bool isNew READ isNew CONSTANT)
  Q_PROPERTY(bool wakes READ wakes CONSTANT)  // Otherwise it lulls to sleep.
  Q_PROPERTY(QString lightName READ lightName CONSTANT)
  // "07:05"
  Q_PROPERTY(QString start READ start NOTIFY startTimeChanged)
  Q_PROPERTY(QString end READ end NOTIFY endChanged)  // Fully bright, or dark.
  Q_PROPERTY(QString day READ day NOTIFY dayChanged)  // "only tomorrow", or "off".
  Q_PROPERTY(int startHour READ startHour NOTIFY startTimeChanged)
  Q_PROPERTY(int startMinute READ startMinute NOTIFY startTimeChanged)
  OBSERVABLE(ProgramEditorController, QTime, startTime, storeStartTime)
  ADJUSTABLE(ProgramEditorController, timer_enums::FadeTime, fadeTime, setFadeTime,
             FadeTime::TenMinutes)
  ADJUSTABLE(ProgramEditorController, timer_enums::TimerStyle, style, setStyle, TimerStyle::Sunrise)
  ADJUSTABLE(ProgramEditorController, bool, active, setActive, true)
  OBSERVABLE(ProgramEditorController, bool, saving, storeSaving, false)
  OBSERVABLE(ProgramEditorController, bool, hasUnsavedChanges, storeUnsavedChanges, false)

 public:
  ProgramEditorController(ProgramEditorArguments arguments, Clock& clock, Navigator& navigator,
                          Notices& notices);

  bool isNew() const { return !arguments_.slot; }
  bool wakes() const { return arguments_.type == WakeOrSleep::Wake; }
  QString lightName() const { return arguments_.device->name(); }
  QString start() const;
  QString end() const;
  QString day() const;
  int startHour() const { return startTime().hour(); }
  int startMinute() const { return startTime().minute(); }

  // Who gives a program a time wants it to begin then.
  Q_INVOKABLE void setStart(int hour, int minute);
  // Both close the page when the light has taken it.
  Q_INVOKABLE void save();
  Q_INVOKABLE void deleteProgram();

 signals:
  void endChanged();
  void dayChanged();

 protected:
  void onInit() override;

 private:
  using Choices = std::tuple<QTime, FadeTime, TimerStyle, bool>;
  Choices choices() const { return {startTime(), fadeTime(), style(), active()}; }
  void compare() { storeUnsavedChanges(choices() != begun_); }
  void followTime();
  ProgramScheduleData programFor(int slot) const;
  QCoro::Task<void> saveIn(int slot);
  QCoro::Task<void> saveNew();
  QCoro::Task<void> leaveWhenTaken(QCoro::Task<void> change, QString words = {});
  void leave();

  const ProgramEditorArguments arguments_;
  Clock& clock_;
  Navigator& navigator_;
  Notices& notices_;
  MinuteTimer minutes_;
  Choices begun_;  // What the light has, or what a new program is offered with.
};
