#pragma once

#include <QObject>
#include <QObjectBindableProperty>

// What the person has asked of every program on this computer: calm screens, strong contrasts,
// larger letters. Followed while the program runs.
class UiPrefs : public QObject {
  Q_OBJECT
  // Nothing moves by itself, and changes show at once.
  Q_PROPERTY(bool reducedMotion READ reducedMotion WRITE setReducedMotion NOTIFY
                 reducedMotionChanged BINDABLE bindableReducedMotion)
  // Solid surfaces instead of glass, and stronger borders.
  Q_PROPERTY(bool highContrast READ highContrast WRITE setHighContrast NOTIFY highContrastChanged
                 BINDABLE bindableHighContrast)
  // A factor for every size of letters, 1 to 1.35: beyond that our pages break.
  Q_PROPERTY(double textScale READ textScale WRITE setTextScale NOTIFY textScaleChanged BINDABLE
                 bindableTextScale)

 public:
  explicit UiPrefs(QObject* parent = nullptr);

  bool reducedMotion() const { return reducedMotion_; }
  void setReducedMotion(bool reduced) { reducedMotion_ = reduced; }
  QBindable<bool> bindableReducedMotion() { return &reducedMotion_; }

  bool highContrast() const { return highContrast_; }
  void setHighContrast(bool high) { highContrast_ = high; }
  QBindable<bool> bindableHighContrast() { return &highContrast_; }

  double textScale() const { return textScale_; }
  void setTextScale(double scale);
  QBindable<double> bindableTextScale() { return &textScale_; }

 signals:
  void reducedMotionChanged();
  void highContrastChanged();
  void textScaleChanged();

 private:
  Q_OBJECT_BINDABLE_PROPERTY_WITH_ARGS(UiPrefs, bool, reducedMotion_, false,
                                       &UiPrefs::reducedMotionChanged)
  Q_OBJECT_BINDABLE_PROPERTY_WITH_ARGS(UiPrefs, bool, highContrast_, false,
                                       &UiPrefs::highContrastChanged)
  Q_OBJECT_BINDABLE_PROPERTY_WITH_ARGS(UiPrefs, double, textScale_, 1.0, &UiPrefs::textScaleChanged)
};
