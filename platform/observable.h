#pragma once

#include <QBindable>
#include <QObject>
#include <QProperty>

// A value that announces itself, in one line:
//
//   OBSERVABLE(BleDevice, double, brightness, Brightness, 1.0)
//
// declares the Qt property `brightness` with brightness(), setBrightness(), bindableBrightness()
// and the signal brightnessChanged(). Setting an equal value is silent; listeners run at once, in
// the order of their connection. A type with a comma in its name needs an alias.
#define OBSERVABLE(Class, Type, name, Name, ...)                                \
 public:                                                                        \
  Q_PROPERTY(Type name READ name NOTIFY name##Changed BINDABLE bindable##Name)  \
  Type name() const { return name##_.value(); }                                 \
  void set##Name(const Type& value) { name##_ = value; }                        \
  QBindable<Type> bindable##Name() { return &name##_; }                         \
  Q_SIGNAL void name##Changed();                                                \
                                                                                \
 private:                                                                       \
  Q_OBJECT_BINDABLE_PROPERTY_WITH_ARGS(Class, Type, name##_, Type(__VA_ARGS__), \
                                       &Class::name##Changed)                   \
                                                                                \
 public:
