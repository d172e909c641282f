#pragma once

#include <QObject>
#include <stdexcept>

#include "tasks.h"

namespace firmware_update {
Q_NAMESPACE

// What a person is told about an update that failed.
enum class FirmwareUpdateFailureReason {
  None,
  LowBattery,
  DownloadFailed,
  IntegrityFailed,
  DeviceDisconnected,
  Timeout,
  ValidationFailed,
  Cancelled,
  Unknown
};
Q_ENUM_NS(FirmwareUpdateFailureReason)

}  // namespace firmware_update
using namespace firmware_update;

// An update that failed, for a reason that we know.
struct FirmwareUpdateException : std::runtime_error {
  FirmwareUpdateException(FirmwareUpdateFailureReason reason, const char* name,
                          const QString& message, const QString& inner = {});

  const FirmwareUpdateFailureReason reason;
};

struct FirmwareDownloadException : FirmwareUpdateException {
  explicit FirmwareDownloadException(const QString& cause);
};
struct FirmwareIntegrityException : FirmwareUpdateException {
  explicit FirmwareIntegrityException(const QString& cause = {});
};
struct FirmwareDisconnectedException : FirmwareUpdateException {
  explicit FirmwareDisconnectedException(const QString& cause);
};
// Each text is "model/type/version".
struct FirmwareVerificationException : FirmwareUpdateException {
  FirmwareVerificationException(const QString& before, const QString& current,
                                const QString& update);
};
struct FirmwareUpdateAbortedException : FirmwareUpdateException {
  FirmwareUpdateAbortedException();
};
struct FirmwareUnknownFailureException : FirmwareUpdateException {
  explicit FirmwareUnknownFailureException(const QString& detail);
};

FirmwareUpdateFailureReason reasonOf(const Failure& failure);
