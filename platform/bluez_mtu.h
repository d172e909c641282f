#pragma once

#include <QBluetoothAddress>
#include <QCoroTask>

// How many bytes one packet to a connected device may have, as the Bluetooth service of Linux tells
// it. Qt does not ask. 0 when nobody knows.
QCoro::Task<int> askBluezForMtu(QBluetoothAddress device, int limitMs);
