#pragma once

#include <map>
#include <memory>

#include "ble_adapter.h"
#include "dfu_transfer.h"

// What a transfer tells on its way.
struct DfuTransferListener {
  std::function<void()> onConnecting = [] {};
  std::function<void()> onTransferStarting = [] {};
  std::function<void(int percent)> onProgress = [](int) {};
};

// The light does not wait for firmware.
struct DfuServiceMissing : DfuError {
  DfuServiceMissing()
      : DfuError(QStringLiteral("Secure DFU control or packet characteristic unavailable")) {}
};

// Brings new firmware to lights that wait for it, one transfer for each at a time.
class WindowsDfuService : public std::enable_shared_from_this<WindowsDfuService> {
 public:
  WindowsDfuService(BleAdapterFactory& adapters, Clock& clock)
      : adapters_(adapters), clock_(clock) {}

  // Done when the light has taken all and restarts. Throws DfuCancelled after an abort. Whatever
  // happens, a new session goes on where this one ended.
  QCoro::Task<void> startSecureDfuSession(QString deviceId, DfuPackage package,
                                          DfuTransferListener listener, bool isProtocolSwitch);
  // Ends it at the next step, which may take some seconds.
  void abortSecureDfuSession(const QString& deviceId);

 private:
  struct DfuSession;

  BleAdapterFactory& adapters_;
  Clock& clock_;
  std::map<QString, std::shared_ptr<DfuSession>> sessions_;  // By device key.
};
