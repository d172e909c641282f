/*
 * Lets a person edit one wake-up or sleep program and sends it to the light on saving. onInit
 * fills the values from the given slot, or with an offer for a new program, and remembers them in
 * `begun_`, against which later changes are compared. Saving an existing program writes to its own
 * slot, while a new one first looks for a slot that is really free. Both, and deleting too, end in
 * leaveWhenTaken, which holds `saving` while the light is busy and closes the page only on
 * success.
 */
#include "program_editor_controller.h"

#include "log.h"
#include "program_slots.h"
#include "translate.h"

using namespace std::chrono_literals;

ProgramEditorController::ProgramEditorController(ProgramEditorArguments arguments, Clock& clock,
                                                 Navigator& navigator, Notices& notices)
    : arguments_(std::move(arguments)),
      clock_(clock),
      navigator_(navigator),
      notices_(notices),
      minutes_(clock) {}

void ProgramEditorController::onInit() {
  // The end is worked out from start and fade, the day from start and active. Neither is stored,
  // so their signals have to be passed on from the values behind them.
  connect(this, &ProgramEditorController::startTimeChanged, this,
          &ProgramEditorController::endChanged);
  connect(this, &ProgramEditorController::fadeTimeChanged, this,
          &ProgramEditorController::endChanged);
  connect(this, &ProgramEditorController::startTimeChanged, this,
          &ProgramEditorController::dayChanged);
  connect(this, &ProgramEditorController::activeChanged, this,
          &ProgramEditorController::dayChanged);
  if (const auto& slot = arguments_.slot) {
    storeStartTime(scheduleDataToLocalTime(*slot).time());
    setFadeTime(slot->fadeTime);
    setStyle(slot->style);
    // An old program opens as inactive when its time is over, whatever was switched on when it was
    // stored.
    setActive(slot->isStillToCome(clock_.now()));
  } else {
    // QTime wraps at midnight: at 23:30 the offer is 00:30, which day() then places on the next
    // day.
    const QTime inAnHour = clock_.now().time().addSecs(3600);
    setStart(inAnHour.hour(), inAnHour.minute());
    setStyle(wakes() ? TimerStyle::Sunrise : TimerStyle::Sunset);
  }
  // Taken after the first values are set and before compare is connected. Earlier, the filling
  // itself would count as an unsaved change.
  begun_ = choices();
  for (const auto changed :
       {&ProgramEditorController::startTimeChanged, &ProgramEditorController::fadeTimeChanged,
        &ProgramEditorController::styleChanged, &ProgramEditorController::activeChanged}) {
    connect(this, changed, this, &ProgramEditorController::compare);
  }
  minutes_.start([this] { followTime(); });
}

void ProgramEditorController::followTime() {
  // Bound by reference, so that setting `wasActive` below changes `begun_` itself.
  auto& [start, fade, style, wasActive] = begun_;
  if (!isNew() && wasActive && !arguments_.slot->isStillToCome(clock_.now())) {
    wasActive = false;  // It has started, and the light has switched it off.
    // Someone who has already picked another time wants the program to run then, so it stays
    // active in that case.
    if (startTime() == start) setActive(false);
    // Needed even if no value changed just now, because the state to compare with did.
    compare();
  }
  emit dayChanged();
}

QString ProgramEditorController::start() const { return formatTimeOfDay(startTime()); }

QString ProgramEditorController::end() const {
  // The number of the fade time counts as minutes. The sum wraps at midnight: 23:55 and a value of
  // 10 give 00:05.
  return formatTimeOfDay(startTime().addSecs(60 * int(fadeTime())));
}

QString ProgramEditorController::day() const {
  const QDateTime now = clock_.now();
  return active() ? onlyOn(computeNextTrigger(now, startTime()).date(), now.date())
                  : translate(QStringLiteral("off")).toLower();
}

void ProgramEditorController::setStart(int hour, int minute) {
  storeStartTime({hour, minute});
  setActive(true);
}

void ProgramEditorController::save() {
  if (saving()) return;
  spawn(arguments_.slot ? saveIn(arguments_.slot->index) : saveNew(), "[ProgramEditor]");
}

QCoro::Task<void> ProgramEditorController::saveIn(int slot) {
  // This is a plain function that returns a task: program and words are both put together at the
  // call, so the notice names what was sent, even if minutes pass before the light answers.
  const QString kind =
      translate(wakes() ? QStringLiteral("programWakeUp") : QStringLiteral("programGoToSleep"));
  return leaveWhenTaken(arguments_.device->saveTimerWakeSleepSlot(programFor(slot)),
                        QStringList{start(), kind, day(), lightName()}.join(QStringLiteral(", ")));
}

QCoro::Task<void> ProgramEditorController::saveNew() {
  const auto alive = keepAlive();
  BleDevice& light = *arguments_.device;
  // Set before the first wait, so that a second click on save is turned away while a slot is being
  // looked for.
  storeSaving(true);
  while (const std::optional<int> slot = firstFreeSlotIndex(light.programSlots())) {
    // Another app may have taken it since the light was asked.
    spawn(failureOf(light.queryTimerWakeSleepSlot(*slot)), "[ProgramEditor]");
    co_await clock_.wait(500ms);  // A light that is silent will not take the program either.
    // If the answer has filled the slot, the next round looks again: with 0 and 1 taken and 2 just
    // found taken, it tries 3. `saving` stays set on the way into saveIn, which clears it on
    // failure.
    if (!light.programSlots().contains(*slot)) co_return co_await saveIn(*slot);
  }
  // Reached only when no slot is free, so the person can go on editing.
  storeSaving(false);
  notices_.notify(translate(QStringLiteral("program")),
                  translate(QStringLiteral("programSlotFull")));
}

ProgramScheduleData ProgramEditorController::programFor(int slot) const {
  // The time goes along even when the program is off, so that its time of day is still known when
  // it is switched on again.
  return {.timestamp = computeNextTrigger(clock_.now(), startTime()).toSecsSinceEpoch(),
          .wakeOrSleep = arguments_.type,
          .fadeTime = fadeTime(),
          .style = style(),
          .enabled = active(),
          .index = slot};
}

void ProgramEditorController::deleteProgram() {
  // A new program has no slot on the light that could be deleted.
  if (saving() || isNew()) return;
  spawn(leaveWhenTaken(arguments_.device->deleteTimerWakeSleepSlot(arguments_.slot->index)),
        "[ProgramEditor]");
}

QCoro::Task<void> ProgramEditorController::leaveWhenTaken(QCoro::Task<void> change, QString words) {
  const auto alive = keepAlive();
  storeSaving(true);
  const Failure failure = co_await failureOf(std::move(change));
  if (!failure) {
    notices_.say(words);
    co_return leave();  // Still `saving`: a second click on the way out does nothing.
  }
  // The light itself tells the person, who finds all as they left it.
  appLog(QStringLiteral("[ProgramEditor] ") + failure.text());
  storeSaving(false);
}

void ProgramEditorController::leave() {
  const QString editor = QStringLiteral("/program/editor");
  // The wait may have outlasted the page. Popping now would close a page that the person has
  // opened since.
  if (isClosed() || navigator_.topName() != editor) return storeSaving(false);  // They were faster.
  // A new program came by way of the pickers, which must not show up again, so everything above
  // the first page goes. An existing one returns to the page it was opened from.
  if (isNew()) {
    navigator_.popUntil([](const QString& name) { return name == QLatin1String("/"); });
  } else {
    navigator_.pop();
  }
}

#include "moc_program_editor_controller.cpp"
