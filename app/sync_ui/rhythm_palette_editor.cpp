/*
 * Edits the colours of a palette as numbered pins on a colour disc. Points on the unit disc are
 * kept beside the colours, index by index, and the mapper turns one into the other. Adding,
 * dragging and cancelling all go through putAt, which stores the colour, selects it and draws the
 * pins anew.
 */
#include "rhythm_palette_editor.h"

#include <cmath>

#include "color_name.h"
#include "log.h"
#include "tasks.h"

namespace {

constexpr int kMostColors = 5;

}  // namespace

RhythmPaletteEditor::RhythmPaletteEditor(const std::optional<SyncPalette>& palette,
                                         HueCppPickerMapper& mapper, const Clock& clock)
    : own_(palette && palette->isCustom ? palette : std::nullopt), mapper_(mapper), clock_(clock) {
  // The points don't depend on the size of the disc, so a changed disc only needs its pins placed
  // again.
  connect(this, &PinBoard::discChanged, this, &RhythmPaletteEditor::showPins);
  if (!palette || palette->colors.isEmpty()) return;
  for (const QColor& color : palette->colors) points_ << mapper_.pickerDisplayColorToPoint(color);
  storeColors(palette->colors);
  selected_ = 0;
}

void RhythmPaletteEditor::addColor(QPointF place) {
  if (colors().size() < kMostColors) putAt(int(colors().size()), pointAt(place));
}

bool RhythmPaletteEditor::beginDrag(const QString& key) {
  select(key.toInt());
  // Kept for cancelDrag, which puts the pin back here.
  before_ = points_[selected_];
  return true;
}

void RhythmPaletteEditor::moveDraggedPin(QPointF place) { putAt(selected_, pointAt(place)); }

void RhythmPaletteEditor::cancelDrag() { putAt(selected_, before_); }

void RhythmPaletteEditor::select(int index) {
  selected_ = index;
  showPins();
}

// The place after the last is that of a new colour.
void RhythmPaletteEditor::putAt(int index, QPointF point) {
  QList<QColor> changed = colors();
  if (index == changed.size()) {
    changed.append(QColor());
    points_.append(point);
  }
  try {
    changed[index] = mapper_.pickerDisplayPointToDisplayColor(point);
  } catch (...) {
    // Takes back a point appended above. The stored colours are untouched, as only the copy was
    // changed, so both lists are equally long again.
    points_.resize(colors().size());
    return appLog(QStringLiteral("[RhythmPaletteEditor] ") + describe(std::current_exception()));
  }
  // Has to be in place before select, because showPins reads points and colours by the same index.
  points_[index] = point;
  storeColors(changed);
  select(index);
}

QPointF RhythmPaletteEditor::pointAt(QPointF place) const {
  const QPointF point = (place - disc().center()) / (disc().width() / 2);
  // Pulls places outside the disc to its rim. With centre (100, 100) and width 200, (250, 100)
  // becomes (1.5, 0) and then (1, 0), while (150, 100) stays (0.5, 0).
  return point / std::max(1.0, std::hypot(point.x(), point.y()));
}

void RhythmPaletteEditor::showPins() {
  QList<PinLook> pins;
  for (int i = 0; i < points_.size(); ++i) {
    const QString number = QString::number(i + 1);
    // The key is the index from 0, which tapPin and beginDrag read back; the number people see
    // starts at 1.
    pins.append({.key = QString::number(i),
                 .identifier = QStringLiteral("palette.pin.") + number,
                 .name = number + QStringLiteral(", ") + nameOfColor(colors()[i]),
                 .place = disc().center() + points_[i] * disc().width() / 2,
                 .from = {},
                 .color = colors()[i],
                 .diameter = double(HuePinSize::Medium),
                 .chosen = true,
                 .rim = i == selected_ ? 3.0 : 0.0,
                 .z = i == selected_ ? 1.0 : 0.0,
                 .label = number});
  }
  setPins(pins);
}

QVariant RhythmPaletteEditor::saved() const {
  // A palette of one's own keeps its id and name. Otherwise the id is made from the present time
  // in milliseconds.
  SyncPalette palette = own_.value_or(
      SyncPalette{.id = QStringLiteral("custom_%1").arg(clock_.now().toMSecsSinceEpoch()),
                  .name = QStringLiteral("自定义调色板"),
                  .colors = {}});
  palette.colors = colors();
  return QVariant::fromValue(PaletteEdit{palette});
}

QVariant RhythmPaletteEditor::deleted() const {
  // Needs canDelete() to be true, as own_ is empty otherwise.
  return QVariant::fromValue(PaletteEdit{*own_, true});
}

#include "moc_rhythm_palette_editor.cpp"
