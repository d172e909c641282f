#pragma once

#include <QTemporaryDir>

#include "app_in_window.h"
#include "simulated_ble_plugin.h"
#include "vendor_server.h"

// The program in a home that has something of everything: lights of all kinds within reach, scenes,
// a room, new firmware. Without motion, so that a page is in its place at once.
class FullHome {
 public:
  explicit FullHome(const QString& language = "en");
  // What is under way ends before the program does.
  ~FullHome() { app.clock().advance(std::chrono::minutes(1)); }

  // One look of the program: a page, one of its modes, or what opens above it.
  struct Place {
    const char* name;
    std::function<void(FullHome&)> open;
  };
  static const QList<Place> places;

  // What Qt has complained of since the last call: a property that is missing, a loop of bindings.
  QStringList takeWarnings() { return std::exchange(warnings_, {}); }
  // The sheets and dialogs of all pages that are there, but not those of an earlier call.
  QObjectList newSheets();
  // Back to the first page as it was after the start.
  void goHome();

  void push(const char* route, const QVariant& argument = {}, const QVariantMap& parameters = {}) {
    app.context.navigator.push(route, {argument, parameters});
  }
  void pushFor(const std::shared_ptr<BleDevice>& light, const char* route) {
    push(route, QVariant::fromValue(light));
  }
  // What lies below the edge of a low window.
  void scrollAndClick(const QString& name);
  QString makePhoto();

  const QTemporaryDir folder;
  VendorServer server;
  std::shared_ptr<SimulatedBlePlugin> radio;
  AppInWindow app;
  std::shared_ptr<BleDevice> strip, bulb, lamp, wallSwitch;
  int scene = 0;

 private:
  QStringList warnings_;
};
