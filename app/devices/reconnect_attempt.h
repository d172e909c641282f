#pragma once

#include <QCoroTask>
#include <memory>

class BleDevice;

// Connects once more to a light that knows us already. False when it did not work: then the light
// is offline again, and its last failure says why. Never throws.
QCoro::Task<bool> reconnect(std::shared_ptr<BleDevice> light);
