#include "firmware_failures.h"

using enum FirmwareUpdateFailureReason;

FirmwareUpdateException::FirmwareUpdateException(FirmwareUpdateFailureReason reason,
                                                 const char* name, const QString& message,
                                                 const QString& inner)
    : std::runtime_error(QStringLiteral("%1(message: %2%3)")
                             .arg(QLatin1String(name), message,
                                  inner.isEmpty() ? QString() : QStringLiteral(", inner: ") + inner)
                             .toStdString()),
      reason(reason) {}

FirmwareDownloadException::FirmwareDownloadException(const QString& cause)
    : FirmwareUpdateException(DownloadFailed, "FirmwareDownloadException",
                              QStringLiteral("Firmware binary download failed"), cause) {}

FirmwareIntegrityException::FirmwareIntegrityException(const QString& cause)
    : FirmwareUpdateException(IntegrityFailed, "FirmwareIntegrityException",
                              QStringLiteral("Firmware payload SHA512 mismatch"), cause) {}

FirmwareDisconnectedException::FirmwareDisconnectedException(const QString& cause)
    : FirmwareUpdateException(
          DeviceDisconnected, "FirmwareDisconnectedException",
          QStringLiteral("Device disconnected or failed to reconnect during OTA update"), cause) {}

FirmwareVerificationException::FirmwareVerificationException(const QString& before,
                                                             const QString& current,
                                                             const QString& update)
    : FirmwareUpdateException(
          ValidationFailed, "FirmwareVerificationException",
          QStringLiteral("Firmware verification failed: expected %1, got %2 (was %3)")
              .arg(update, current, before)) {}

FirmwareUpdateAbortedException::FirmwareUpdateAbortedException()
    : FirmwareUpdateException(Cancelled, "FirmwareUpdateAbortedException",
                              QStringLiteral("Firmware update flow was aborted")) {}

FirmwareUnknownFailureException::FirmwareUnknownFailureException(const QString& detail)
    : FirmwareUpdateException(Unknown, "FirmwareUnknownFailureException",
                              QStringLiteral("Unknown firmware update failure occurred"), detail) {}

FirmwareUpdateFailureReason reasonOf(const Failure& failure) {
  try {
    std::rethrow_exception(failure.error);
  } catch (const FirmwareUpdateException& known) {
    return known.reason;
  } catch (const TimeoutError&) {
    return Timeout;
  } catch (...) {
  }
  // What the layers below say, in their own words.
  const QString text = failure.text().toLower();
  const std::pair<const char*, FirmwareUpdateFailureReason> words[] = {
      {"battery", LowBattery},
      {"disconnect", DeviceDisconnected},
      {"not connected", DeviceDisconnected},
      {"timeout", Timeout},
  };
  for (const auto& [word, reason] : words) {
    if (text.contains(QLatin1String(word))) return reason;
  }
  return Unknown;
}

#include "moc_firmware_failures.cpp"
