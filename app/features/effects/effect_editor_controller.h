#pragma once

#include <QtQml/qqmlregistration.h>

#include "color_bridge.h"
#include "color_picker_controller.h"
#include "effect_preset_catalogue.h"
#include "light_loans.h"
#include "notices.h"

// Sets how one effect looks. The light plays it from the start, with every change at once. "Done"
// keeps it; whoever leaves without it finds the light as it was.
class EffectEditorController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  OBSERVABLE(EffectEditorController, bool, busy, storeBusy, false)  // About to leave.
  OBSERVABLE(EffectEditorController, QString, title, storeTitle)
  OBSERVABLE(EffectEditorController, EffectSelection, selection, storeSelection)
  OBSERVABLE(EffectEditorController, bool, hasUnsavedChanges, storeUnsavedChanges, false)

  Q_PROPERTY(bool isCustom READ isCustom CONSTANT)  // The person's own: it has a name, and can go.
  Q_PROPERTY(light_enums::EffectVisualKind kind READ kind CONSTANT)
  Q_PROPERTY(int brightness READ brightness NOTIFY selectionChanged)  // 1..255
  Q_PROPERTY(int brightnessPercent READ brightnessPercent NOTIFY selectionChanged)
  Q_PROPERTY(int speed READ speed NOTIFY selectionChanged)  // 1..12
  Q_PROPERTY(QString speedText READ speedText NOTIFY selectionChanged)
  Q_PROPERTY(QColor color READ color NOTIFY selectionChanged)
  Q_PROPERTY(QPointF colorPlace READ colorPlace NOTIFY selectionChanged)  // On the unit disc.

 public:
  struct Services {
    EffectPresetCatalogue& presets;
    ColorBridge& colors;
    LightLoans& loans;
    LightServices& lights;
    Notices& notices;
  };
  EffectEditorController(std::shared_ptr<ColorPickerController> picker, EffectPresetModel preset,
                         Services services);

  bool isCustom() const { return !services_.presets.isBuiltIn(preset_.id); }
  EffectVisualKind kind() const { return preset_.visualKind; }
  int brightness() const { return selection().brightness; }
  int brightnessPercent() const;
  int speed() const { return selection().speed; }
  QString speedText() const;
  QColor color() const { return selection().color.color(); }
  QPointF colorPlace() const { return selection().color.displayPoint(); }

  Q_INVOKABLE void setBrightness(double brightness);
  Q_INVOKABLE void setSpeed(double speed);
  void updateEffectSelection(const PickedColor& color);

  // The sheet of colours: each is tried at once, and the last one stays unless it is taken back.
  Q_INVOKABLE void beginColor() { colorBefore_ = selection().color; }
  // A place outside the disc counts as its rim.
  Q_INVOKABLE void tryColor(QPointF place);
  Q_INVOKABLE void takeColorBack();

  Q_INVOKABLE void reset();                      // As the preset ships.
  Q_INVOKABLE void rename(const QString& name);  // Blanks alone are no name.

  // Each ends with left(), unless it fails: then the person is told and can go on.
  Q_INVOKABLE void savePresetAndClose();
  Q_INVOKABLE void deleteCustom();
  Q_INVOKABLE void close();

 signals:
  void left();

 protected:
  void onInit() override;
  void onClose() override { close(); }

 private:
  void change(const EffectSelection& selection);
  void applySelection(const EffectSelection& selection);
  QCoro::Task<void> save();
  QCoro::Task<void> remove();
  QCoro::Task<void> putBack();
  QCoro::Task<void> runGuarded(std::function<QCoro::Task<void>()> action);

  const std::shared_ptr<ColorPickerController> picker_;
  const std::shared_ptr<BleDevice> light_;
  const EffectPresetModel preset_;
  const Services services_;
  const QString initialEffectId_;
  BorrowedLights borrowed_;
  PickedColor colorBefore_;
};
