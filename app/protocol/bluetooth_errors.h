#pragma once

#include <QString>
#include <exception>
#include <stdexcept>

// What can go wrong between the application and one light.

class BluetoothException : public std::runtime_error {
 public:
  explicit BluetoothException(const QString& message, const QString& deviceId = {},
                              std::exception_ptr cause = {})
      : std::runtime_error(message.toStdString()), deviceId_(deviceId), cause_(std::move(cause)) {}

  const QString& deviceId() const { return deviceId_; }
  const std::exception_ptr& cause() const { return cause_; }

 private:
  QString deviceId_;
  std::exception_ptr cause_;
};

// The light, or we, could not prove to belong together.
struct BleAuthRejectedException : BluetoothException {
  using BluetoothException::BluetoothException;
};

// The link ended in the middle of something.
struct BleDisconnectedException : BluetoothException {
  using BluetoothException::BluetoothException;
};

// A newer attempt, or a disconnection, has taken over.
struct StaleConnectionAttempt : std::runtime_error {
  StaleConnectionAttempt() : std::runtime_error("Stale connection attempt") {}
};
