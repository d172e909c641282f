/*
 * Holds one program list per device and keeps the lists, the stored copies and the lights in step.
 * Each change of the device list drops lists whose device is gone and makes those that are
 * missing. A new list starts from the cache; from then on, what the light tells is written back,
 * and a light that becomes ready is asked for its slots. Pages reach the editor through here,
 * which gets its arguments by way of the navigator.
 */
#include "programs_controller.h"

#include "log.h"
#include "program_editor_controller.h"
#include "program_slots.h"

namespace {

// What was remembered is only a help: without it the lights tell anew.
template <typename Work>
void tryToRemember(Work work) {
  try {
    work();
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[ProgramCacheRepository] %1").arg(QString::fromUtf8(error.what())));
  }
}

// Switches and the like wake nobody.
bool canWake(const BleDevice& light) { return !light.capabilities().hasSwitchType(); }

}  // namespace

ProgramsController::ProgramsController(Services services)
    : services_(services),
      cache_(services.database, services.clock),
      wakingLights_(services.lightCards, canWake) {}

void ProgramsController::onInit() {
  connect(&services_.devices, &DeviceManager::devicesChanged, this,
          &ProgramsController::followDevices);
  // The lists come first, so that they already listen and store when the answers to the questions
  // below arrive.
  followDevices();
  refreshFromDevices();
}

void ProgramsController::followDevices() {
  const DeviceList devices = services_.devices.devices();
  // Goes over a copy, because lists are taken out of `lists_` on the way.
  for (ProgramList* list : QList<ProgramList*>(lists_)) {
    if (devices.contains(list->device())) continue;
    lists_.removeOne(list);
    list->disconnect(this);
    // The list lives on until the frame is done. Cutting it off from the device keeps it from
    // writing to the cache in that time.
    list->device()->disconnect(list);
    services_.container.deleteAfterFrame(list);
  }
  for (const auto& device : devices) listOf(device);
  // A list that was taken out no longer reports its count, so the total has to be worked out here.
  countPrograms();
}

ProgramList* ProgramsController::listOf(const std::shared_ptr<BleDevice>& device) {
  // Compares the device object and not its id: a new object for the same light gets a list of its
  // own.
  const auto known = std::ranges::find(lists_, device, &ProgramList::device);
  if (known != lists_.end()) return *known;
  // The order matters: the list reads the slots when it is made, so they must be filled before.
  // Watching begins last, so that what was just read from the cache is not written straight back.
  tryToRemember([&] { cache_.hydrateDevice(*device); });
  auto* const list = new ProgramList(device, services_.clock, this);
  lists_ << list;
  watch(*list);
  return list;
}

void ProgramsController::watch(ProgramList& list) {
  const std::shared_ptr<BleDevice>& device = list.device();
  // The list is the context object, so the connection ends with it and the reference cannot
  // outlast it.
  connect(device.get(), &BleDevice::programSlotsChanged, &list,
          [this, &list] { tryToRemember([&] { cache_.persistDeviceSlots(*list.device()); }); });
  connect(&list, &ProgramList::countChanged, this, &ProgramsController::countPrograms);
  DeviceStatus& status = services_.status.watchPresence(*device);
  // The lambda remembers the last state, so only the step from not ready to ready asks the light.
  // Further signals while it stays ready ask nothing.
  connect(&status, &DeviceStatus::linkStateChanged, &list,
          [this, &list, &status, wasReady = status.presence().isReady()]() mutable {
            const bool isReady = status.presence().isReady();
            if (isReady && !wasReady) spawn(ask(list.device()), "[ProgramsController]");
            wasReady = isReady;
          });
}

void ProgramsController::countPrograms() {
  storeHasPrograms(std::ranges::any_of(lists_, [](auto* list) { return list->count() > 0; }));
}

ProgramList* ProgramsController::programsOf(PairedLight* light) { return listOf(light->device()); }

// ---- What the lights know

void ProgramsController::refreshFromDevices() {
  if (!loading()) spawn(askAll(), "[ProgramsController]");
}

QCoro::Task<void> ProgramsController::askAll() {
  const auto alive = keepAlive();
  storeLoading(true);
  // An own copy, as lights may come and go while the loop waits. They are asked one after the
  // other, not all at once.
  const DeviceList lights = services_.devices.connectedDevices();
  for (const auto& light : lights) co_await ask(light);
  storeLoading(false);
}

// One light that does not answer leaves the others their turn.
QCoro::Task<void> ProgramsController::ask(std::shared_ptr<BleDevice> device) {
  const auto alive = keepAlive();
  // The device is taken by value, so this coroutine holds it until the answer is there.
  if (!services_.status.isWritable(*device)) co_return;
  const Failure failure = co_await failureOf(device->queryAllTimerWakeSleepSlots());
  if (failure) appLog(QStringLiteral("[ProgramsController] ") + failure.text());
}

void ProgramsController::setProgramEnabled(PairedLight* light, int slot, bool enabled) {
  const std::shared_ptr<BleDevice>& device = light->device();
  const ProgramSlots programs = device->programSlots();
  // The list on the page may be older than the light's slots, so the slot may be gone by now.
  if (!programs.contains(slot) || !services_.status.isDeviceReady(*device)) return;
  ProgramScheduleData program = programs[slot];
  program.enabled = enabled;
  // The stored moment may be long past, so only its time of day is kept: a program from Monday
  // 07:05, switched on at 08:00 on Wednesday, is set for Thursday 07:05. Switching off leaves the
  // moment as it was.
  if (enabled) {
    const QTime time = scheduleDataToLocalTime(program).time();
    program.timestamp = computeNextTrigger(services_.clock.now(), time).toSecsSinceEpoch();
  }
  // What the light does not take springs back, and the light itself tells the person.
  spawn(device->saveTimerWakeSleepSlot(program), "[ProgramsController]");
}

// ---- The way to the editor

void ProgramsController::openFunctionPicker() {
  services_.navigator.push(QStringLiteral("/program/function-picker"));
}

void ProgramsController::openDevicePicker(WakeOrSleep type) {
  wakingLights_.invalidate();  // What has come since has told by now what it is.
  services_.navigator.push(QStringLiteral("/program/device-picker"), {.value = int(type)});
}

void ProgramsController::openNewProgram(WakeOrSleep type, PairedLight* light) {
  // Another app may have taken the place that seems to be free.
  spawn(ask(light->device()), "[ProgramsController]");
  // Does not wait for the answer: the editor asks once more for the slot it picks when saving.
  openEditor({.type = type, .device = light->device()});
}

void ProgramsController::openProgramEditor(PairedLight* light, int slot) {
  const ProgramSlots programs = light->device()->programSlots();
  // The program may have been deleted meanwhile; then the page stays where it is.
  if (!programs.contains(slot)) return;
  openEditor({programs[slot].wakeOrSleep, light->device(), programs[slot]});
}

void ProgramsController::openEditor(const ProgramEditorArguments& arguments) {
  services_.navigator.push(QStringLiteral("/program/editor"),
                           {.value = QVariant::fromValue(arguments)});
}

#include "moc_programs_controller.cpp"
