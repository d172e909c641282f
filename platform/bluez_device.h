#pragma once

#include <QBluetoothAddress>
#include <QCoroTask>
#include <QStringList>

// What the Bluetooth service of Linux knows about a connected device, and Qt does not ask for.
struct BluezDevice {
  int mtu = 0;                // How many bytes one packet may have. 0 when nobody knows.
  QStringList services = {};  // Their UUIDs, also of those that it hides from programs.
};

// Empty on other systems, and when there is no answer.
QCoro::Task<BluezDevice> askBluezAbout(QBluetoothAddress device, int limitMs);
