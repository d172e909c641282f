/*
 * Makes four services of the application context available to QML as singletons. Each struct only
 * carries the registration of a foreign type; its create() finds the context through the engine
 * and hands out the object that already lives there, not a new one.
 */
#pragma once

#include <QtQml/qqml.h>
#include <QQmlEngine>

#include "app_context.h"
#include "qml_ownership.h"

// Without this the engine would take the singleton for its own and delete it at its end, though it
// is a member of the context.
template <typename T>
T* inCppHands(T* service) {
  keepFromQml(service);
  return service;
}

// What pages reach by name: Navigator.open("/scan"), Notices.toast(…). Each belongs to the context
// behind the engine.

struct NavigatorInQml {
  Q_GADGET
  QML_FOREIGN(Navigator)
  QML_NAMED_ELEMENT(Navigator)
  QML_SINGLETON

 public:
  static Navigator* create(QQmlEngine* engine, QJSEngine*) {
    return inCppHands(&AppContext::of(*engine).navigator);
  }
};

struct NoticesInQml {
  Q_GADGET
  QML_FOREIGN(Notices)
  QML_NAMED_ELEMENT(Notices)
  QML_SINGLETON

 public:
  static Notices* create(QQmlEngine* engine, QJSEngine*) {
    return inCppHands(&AppContext::of(*engine).notices);
  }
};

struct AppUpdatesInQml {
  Q_GADGET
  QML_FOREIGN(AppUpdateController)
  QML_NAMED_ELEMENT(AppUpdates)
  QML_SINGLETON

 public:
  static AppUpdateController* create(QQmlEngine* engine, QJSEngine*) {
    return inCppHands(&AppContext::of(*engine).appUpdates);
  }
};

struct BluetoothGateInQml {
  Q_GADGET
  QML_FOREIGN(BluetoothAvailabilityGate)
  QML_NAMED_ELEMENT(BluetoothGate)
  QML_SINGLETON

 public:
  static BluetoothAvailabilityGate* create(QQmlEngine* engine, QJSEngine*) {
    return inCppHands(&AppContext::of(*engine).bluetoothGate);
  }
};
