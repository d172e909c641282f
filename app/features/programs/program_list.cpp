/*
 * Shows the programs of one light as a list model. Whenever the light's slots change, follow
 * brings the rows in line, then the count, and then decides whether the minute timer has to run.
 * Day and activity are not stored but worked out from the clock on each read, and the timer makes
 * views read them again.
 */
#include "program_list.h"

#include "program_slots.h"

ProgramList::ProgramList(std::shared_ptr<BleDevice> device, Clock& clock, QObject* parent)
    : SteadyListModel(parent), device_(std::move(device)), clock_(clock), minutes_(clock) {
  // The lambda has the same name as the method, hence the `this->`. The first filling and later
  // changes take the same path.
  const auto follow = [this] { this->follow(device_->programSlots()); };
  connect(device_.get(), &BleDevice::programSlotsChanged, this, follow);
  follow();
}

int ProgramList::rowCount(const QModelIndex& parent) const {
  // A flat list: a row has no rows below it.
  return parent.isValid() ? 0 : int(programs_.size());
}

QVariant ProgramList::data(const QModelIndex& index, int role) const {
  if (!index.isValid()) return {};
  const ProgramScheduleData& program = programs_[index.row()];
  switch (role) {
    case SlotRole:
      return program.index;
    case TimeRole:
      return formatTimeOfDay(scheduleDataToLocalTime(program).time());
    case DayRole:
      // A program that is over has no day to show; otherwise one from this morning would still
      // read as today's.
      if (!program.isStillToCome(clock_.now())) return QString();
      return onlyOn(scheduleDataToLocalTime(program).date(), clock_.now().date());
    case WakesRole:
      return program.wakeOrSleep == WakeOrSleep::Wake;
    case ActiveRole:
      return program.isStillToCome(clock_.now());
    default:
      return {};
  }
}

QHash<int, QByteArray> ProgramList::roleNames() const {
  return {{SlotRole, "slot"},
          {TimeRole, "time"},
          {DayRole, "day"},
          {WakesRole, "wakes"},
          {ActiveRole, "active"}};
}

void ProgramList::follow(const ProgramSlots& programs) {
  // The slot index tells which row is which program across updates.
  bringInLine(programs_, programs.values(), &ProgramScheduleData::index);
  storeCount(int(programs_.size()));
  followTime();
}

// Programs start, and tomorrow becomes today, with a full minute. What seems to be over may still
// come: the computer's clock is put right at times, and the light has one of its own.
void ProgramList::followTime() {
  if (std::ranges::none_of(programs_, &ProgramScheduleData::enabled)) return minutes_.stop();
  minutes_.start([this] {
    // There is at least one row here, since none_of is true for an empty list and ends above. The
    // count must be stored before followTime runs, as the last row is taken from it.
    emit dataChanged(index(0), index(count() - 1), {DayRole, ActiveRole});
    followTime();
  });
}

#include "moc_program_list.cpp"
