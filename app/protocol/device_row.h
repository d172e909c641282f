#pragma once

#include "ble_device.h"
#include "rows.h"

// How a light is written into the database, and what it knows of itself before it is connected.
db::Device toRow(const BleDevice& device, int sortOrder, const QDateTime& now);
void restoreCapabilities(const db::Device& row, DeviceCapabilities& capabilities);
