#pragma once

#include "clock.h"
#include "hue_cpp_picker_mapper.h"
#include "palette_choice.h"
#include "pin_board.h"

// Up to five colours of a palette as pins on the standard wheel. It stores nothing: the sheet
// closes with what it has made.
class RhythmPaletteEditor : public PinBoard {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its sheet")
  Q_PROPERTY(bool canDelete READ canDelete CONSTANT)
  OBSERVABLE(RhythmPaletteEditor, QList<QColor>, colors, storeColors)

 public:
  // One that came with the program stays as it is: it is changed into a new one.
  RhythmPaletteEditor(const std::optional<SyncPalette>& palette, HueCppPickerMapper& mapper,
                      const Clock& clock);

  bool canDelete() const { return own_.has_value(); }
  // At a place in the coordinates of the pins.
  Q_INVOKABLE void addColor(QPointF place);
  // Both are what the sheet closes with.
  Q_INVOKABLE QVariant saved() const;
  Q_INVOKABLE QVariant deleted() const;

 protected:
  void tapPin(const QString& key) override { select(key.toInt()); }
  bool beginDrag(const QString& key) override;
  void moveDraggedPin(QPointF place) override;
  void dropDraggedPin() override {}
  void cancelDrag() override;

 private:
  void select(int index);
  void putAt(int index, QPointF point);
  QPointF pointAt(QPointF place) const;
  void showPins();

  const std::optional<SyncPalette> own_;
  HueCppPickerMapper& mapper_;
  const Clock& clock_;
  QList<QPointF> points_;  // Of the colours on the unit disc.
  int selected_ = -1;
  QPointF before_;  // Where the dragged one was.
};
