/*
 * Sums up which lights have firmware on offer and opens the pages for updating, adding and setting
 * up lights. The names and the update button follow the offers through refresh. After a visit to
 * the scan or settings page, checkAfter looks for updates again.
 */
#include "device_management_controller.h"

void DeviceManagementController::onInit() {
  connect(&offers_, &FirmwareOffers::changed, this, &DeviceManagementController::refresh);
  refresh();
}

void DeviceManagementController::refresh() {
  const DeviceList lights = offers_.lights();
  QStringList names;
  for (const std::shared_ptr<BleDevice>& light : lights) names << light->name();
  storeUpdateNames(names.join(QStringLiteral(" · ")));
  // The empty list is ruled out before first() is called. While the first light is being updated,
  // the button stays off, even if others wait.
  storeCanUpdate(!lights.isEmpty() && !lights.first()->activeFirmwareUpdate());
}

void DeviceManagementController::updateFirst() {
  if (canUpdate()) openUpdate(offers_.lights().first());
}

void DeviceManagementController::addLight() {
  spawn(checkAfter(navigator_.push(QStringLiteral("/scan"))), "[DeviceManagement]");
}

void DeviceManagementController::openSettings(PairedLight* light) {
  if (light->takesFirmware()) return;
  // Tells the settings page where to go back to once the light has been removed.
  const QVariantMap parameters{{QStringLiteral("returnTo"), QStringLiteral("/device-management")}};
  spawn(checkAfter(navigator_.push(QStringLiteral("/device-setting"),
                                   {QVariant::fromValue(light->device()), parameters})),
        "[DeviceManagement]");
}

QCoro::Task<void> DeviceManagementController::checkAfter(QFuture<QVariant> page) {
  const auto alive = keepAlive();
  co_await page;
  // This page may itself have been closed during the wait, and then nobody needs the check.
  if (!isClosed()) co_await checks().checkAllUpdates(false);
}

#include "moc_device_management_controller.cpp"
