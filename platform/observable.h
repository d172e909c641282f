#pragma once

#include <QObject>
#include <QProperty>

// A value that announces itself, in one line:
//
//   OBSERVABLE(BleDevice, double, brightness, storeBrightness, 1.0)
//
// declares the Qt property `brightness` with brightness(), the setter storeBrightness() and the
// signal brightnessChanged(). Setting an equal value is silent; listeners run at once, in the order
// of their connection. A type with a comma in its name needs an alias.
//
// ADJUSTABLE is the same for an item whose values are set in QML.
// clang-format off
#define OBSERVABLE(Class, Type, name, setter, ...)                                  \
 public:                                                                            \
  Q_PROPERTY(Type name READ name NOTIFY name##Changed)                              \
  OBSERVABLE_VALUE(Class, Type, name, setter, __VA_ARGS__)

#define ADJUSTABLE(Class, Type, name, setter, ...)                                  \
 public:                                                                            \
  Q_PROPERTY(Type name READ name WRITE setter NOTIFY name##Changed)                 \
  OBSERVABLE_VALUE(Class, Type, name, setter, __VA_ARGS__)

#define OBSERVABLE_VALUE(Class, Type, name, setter, ...)                            \
  Type name() const { return name##_.value(); }                                     \
  void setter(const Type& value) { name##_ = value; }                               \
  Q_SIGNAL void name##Changed();                                                    \
                                                                                    \
 private:                                                                           \
  Q_OBJECT_BINDABLE_PROPERTY_WITH_ARGS(Class, Type, name##_, Type(__VA_ARGS__),     \
                                       &Class::name##Changed)                       \
                                                                                    \
 public:
// clang-format on
