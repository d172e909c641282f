/*
 * Lets a person try an effect on a light and then keep, delete or undo it. Setters copy the
 * selection, alter one part and pass it through change() to applySelection(), which stores it,
 * borrows the light and has the picker play it. Leaving runs save(), remove() or putBack() inside
 * runGuarded(), which lets one of them run at a time and emits left() on success. While one runs,
 * busy also stops further selections from reaching the light.
 */
#include "effect_editor_controller.h"

#include <algorithm>
#include <cmath>

#include "color_maths.h"
#include "effect_selection.h"
#include "effect_speed_grade.h"
#include "log.h"
#include "translate.h"

namespace {

// What the light plays, when it is this kind of effect; else what the preset begins with.
EffectSelection initialSelection(const BleDevice& light, const EffectPresetModel& preset,
                                 ColorBridge& colors) {
  const std::optional<EffectSelection> played = light.currentEffect();
  const bool plays = light.lightMode() == LightMode::Effect && played;
  return plays && played->effectType == preset.effectType
             ? *played
             : effectSelectionFromPreset(preset, colors);
}

// Shortens the way from the centre but keeps its direction: (3, 4) has length 5 and becomes (0.6,
// 0.8).
QPointF withinDisc(QPointF place) {
  const double distance = std::hypot(place.x(), place.y());
  return distance > 1 ? place / distance : place;
}

}  // namespace

EffectEditorController::EffectEditorController(std::shared_ptr<ColorPickerController> picker,
                                               EffectPresetModel preset, Services services)
    : picker_(std::move(picker)),
      light_(picker_->light()),
      preset_(std::move(preset)),
      services_(services),
      initialEffectId_(picker_->effectId()),
      borrowed_(services.loans) {
  storeTitle(effectTitle(preset_, services_.presets));
  storeSelection(initialSelection(*light_, preset_, services_.colors));
  // The captured title and selection are the baseline, so they have to be stored before this line.
  // Going back to both of them by hand clears the mark again.
  const auto compare = [this, name = title(), begun = selection()] {
    storeUnsavedChanges(title() != name || selection() != begun);
  };
  connect(this, &EffectEditorController::titleChanged, this, compare);
  connect(this, &EffectEditorController::selectionChanged, this, compare);
}

void EffectEditorController::onInit() {
  // What the light did not take springs back.
  connect(&services_.lights, &LightServices::changeRefused, this, [this](const QString& deviceId) {
    if (deviceId != light_->deviceId()) return;
    // This only stores, as applySelection() would send the light another change right after it
    // refused one.
    storeSelection(initialSelection(*light_, preset_, services_.colors));
  });
  applySelection(selection());  // One sees at once what is to be changed.
}

int EffectEditorController::brightnessPercent() const {
  // Brightness 1 is 0.39 percent and would round to 0; the lower bound shows it as 1.
  return std::clamp(int(std::lround(brightness() / 255.0 * 100)), 1, 100);
}

QString EffectEditorController::speedText() const {
  return QString::number(speed()) + QStringLiteral(" - ") + speedGradeText(speedGradeOf(speed()));
}

// ---- Trying

void EffectEditorController::change(const EffectSelection& selection) {
  // Rounding in the setters often gives the value already set, as 100.2 and 100.4 both give 100.
  // Such calls end here and the light hears nothing.
  if (selection != this->selection()) applySelection(selection);
}

void EffectEditorController::applySelection(const EffectSelection& selection) {
  if (busy()) return;
  storeSelection(selection);
  // The loan comes before the effect, since putBack() has to return the light to what it was
  // before the editor touched it.
  borrowed_.borrow(*light_);
  picker_->applyEffect(selection, preset_.id);
}

void EffectEditorController::setBrightness(double brightness) {
  EffectSelection changed = selection();
  changed.brightness = int(std::lround(brightness));
  change(changed);
}

void EffectEditorController::setSpeed(double speed) {
  EffectSelection changed = selection();
  changed.speed = int(std::lround(speed));
  change(changed);
}

void EffectEditorController::updateEffectSelection(const PickedColor& color) {
  EffectSelection changed = selection();
  changed.color = color;
  change(changed);
}

void EffectEditorController::tryColor(QPointF place) {
  const QPointF point = withinDisc(place);
  const QColor color = services_.colors.mapper.displayColorOrFallback(point);
  // The screen shows colours that no light can.
  const XyPoint xy = clampToGamutTriangle(rgbToXy(RgbColor::of(color)));
  // Only the xy value is clamped for the light. The point and the shown colour stay as picked, so
  // colorPlace does not jump away from where the person pointed.
  updateEffectSelection(PickedColor::create(xy, point, color));
}

// Needs beginColor() first, which remembers the colour. If nothing else was tried since, change()
// finds no difference and sends nothing.
void EffectEditorController::takeColorBack() { updateEffectSelection(colorBefore_); }

void EffectEditorController::reset() {
  const auto shipped = services_.presets.builtInPreset(preset_.id);
  // Goes past change(), so the light gets the shipped look even when the selection already equals
  // it. Without a built-in preset of this id nothing happens.
  if (shipped) applySelection(effectSelectionFromPreset(*shipped, services_.colors));
}

void EffectEditorController::rename(const QString& name) {
  // The new name lives only in the title until save() writes it into the preset.
  if (isCustom() && !name.trimmed().isEmpty()) storeTitle(name.trimmed());
}

// ---- Leaving

void EffectEditorController::savePresetAndClose() {
  spawn(runGuarded([this] { return save(); }), "[EffectEditor]");
}

void EffectEditorController::deleteCustom() {
  if (isCustom()) spawn(runGuarded([this] { return remove(); }), "[EffectEditor]");
}

void EffectEditorController::close() {
  spawn(runGuarded([this] { return putBack(); }), "[EffectEditor]");
}

// The action is taken by value, so the coroutine's frame owns it across the wait; keepAlive() does
// the same for the controller. A call that comes while another runs is dropped, not queued.
QCoro::Task<void> EffectEditorController::runGuarded(std::function<QCoro::Task<void>()> action) {
  const auto alive = keepAlive();
  if (busy()) co_return;
  storeBusy(true);
  const Failure failure = co_await failureOf(action());
  // Busy ends before the outcome is handled, so that after a failure the person can change the
  // effect or try to leave again. A page closed meanwhile gets neither left() nor the notice.
  storeBusy(false);
  if (isClosed()) co_return;
  if (!failure) {
    emit left();
    co_return;
  }
  appLog(QStringLiteral("[EffectEditor] ") + failure.text());
  services_.notices.notify(translate(QStringLiteral("error")),
                           translate(QStringLiteral("effect_not_saved")));
}

QCoro::Task<void> EffectEditorController::save() {
  EffectPresetModel preset = preset_.withSelection(selection());
  // Only a preset of the person's own takes the title; a built-in one keeps its keys and changes
  // just its selection.
  if (isCustom()) {
    preset.titleKey = title();
    preset.subtitleKey.clear();
  }
  services_.presets.save(preset);
  picker_->rebuildEffectSections();
  picker_->applyEffect(selection(), preset.id);
  borrowed_.keep();
  // Nothing is awaited here. The co_return makes this a coroutine, so that an exception from the
  // lines above reaches runGuarded() through the task.
  co_return;
}

QCoro::Task<void> EffectEditorController::remove() {
  services_.presets.remove(preset_.id);
  picker_->rebuildEffectSections();
  // Asked for after the removal, so that the preset just removed is no candidate.
  const EffectPresetModel next = services_.presets.fallbackPreset(preset_.effectType);
  picker_->applyEffect(effectSelectionFromPreset(next, services_.colors), next.id);
  borrowed_.keep();
  co_return;
}

QCoro::Task<void> EffectEditorController::putBack() {
  if (borrowed_.ids().isEmpty()) co_return;
  // The picker names the earlier effect again before the wait for the light begins.
  picker_->storeEffectId(initialEffectId_);
  const QStringList gone = co_await borrowed_.giveBack();
  // The picker may have closed during the wait, and then its page must not be switched.
  if (picker_->isClosed()) co_return;
  picker_->setPageMode(PickerPage::Effect);  // From where the person came.
  if (!gone.isEmpty()) emit services_.lights.changeRefused(light_->deviceId());
}

#include "moc_effect_editor_controller.cpp"
