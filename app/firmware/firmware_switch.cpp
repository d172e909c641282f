/*
 * Removes a light from the application first and from the system's pairings second, then tells the
 * person how to go on. If the first part fails, the second is not tried.
 */
#include "firmware_switch.h"

#include "log.h"
#include "scan_controller.h"
#include "translate.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kPairingLimit = 5s;

QString text(const char* key) { return translate(QString::fromLatin1(key)); }

// True means that no pairing is left, also when there was none to begin with. An error becomes
// false instead of passing on, so the caller can still give its notice.
QCoro::Task<bool> unpair(std::shared_ptr<BlePlugin> plugin, QString id) {
  try {
    const bool isPaired = co_await plugin->isPaired(id, kPairingLimit);
    if (isPaired) co_await plugin->unpair(id, kPairingLimit);
    co_return true;
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[DeviceSettings] Windows unpair failed: ") +
           QString::fromUtf8(error.what()));
    co_return false;
  }
}

}  // namespace

QCoro::Task<void> afterFirmwareSwitch(FirmwareSwitchServices services,
                                      std::shared_ptr<BleDevice> light) {
  try {
    // One made for this alone would keep all other lights from reconnecting.
    const auto scan = services.container.findIf<ScanController>();
    scan ? scan->forgetDevice(light) : services.devices.removeDevice(light);
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[DeviceSettings] Firmware switch cleanup failed: ") +
           QString::fromUtf8(error.what()));
    services.notices.notify(text("error"), text("device_management_remove_failed"));
    co_return;
  }
  // The shared pointer keeps the light alive here, although the application has just forgotten it.
  const bool isUnpaired = co_await unpair(services.adapters.plugin(), light->deviceId());
  services.notices.notify(
      text("hint"),
      text(isUnpaired ? "firmware_switch_pair_again" : "firmware_switch_remove_windows_pairing"),
      true);
}
