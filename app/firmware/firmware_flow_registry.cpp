#include "firmware_flow_registry.h"

#include <QPointer>

#include "firmware_update_screen.h"

QCoro::Task<void> FirmwareFlowRegistry::openFirmwareUpdatePage(
    std::shared_ptr<BleDevice> device, std::optional<FirmwareUpdateTarget> target) {
  const bool isOrdinary = !target;
  if (!target) target = device->updateModel();
  const QString id = device->deviceId();
  if (!target || device->activeFirmwareUpdate() || openPages_.contains(id)) co_return;

  const QPointer self(this);
  const Flow flow = isOrdinary ? obtain(device, *target)
                               : std::make_shared<FirmwareFlowProvider>(services_, device, *target);
  openPages_.insert(id);
  const Failure failure = co_await failureOf(show(flow));
  if (!self) co_return;
  flow->giveUpDownload();  // However the page has closed, nothing begins that nobody sees.
  openPages_.remove(id);
  if (isOrdinary) release(flow);
  if (failure) std::rethrow_exception(failure.error);
  const bool isCompleted = flow->step() == FirmwareFlowProvider::FirmwareUpdateFlowStep::Success;
  if (isCompleted && flow->target().isProtocolSwitch()) services_->onSwitched(device);
}

QFuture<QVariant> FirmwareFlowRegistry::show(const Flow& flow) {
  const QString tag = flow->device()->deviceId();
  return navigator_.show(
      {.name = QStringLiteral("/firmware-update"),
       .page = QUrl(QStringLiteral("qrc:/qt/qml/Vantrel/firmware/FirmwareUpdatePage.qml")),
       .binding =
           [flow, tag](Container& container, const RouteArguments&) {
             container.put(makeController<FirmwareUpdateScreen>(flow), tag);
           },
       .properties =
           [tag](Container& container, const RouteArguments&) {
             return QVariantMap{
                 {QStringLiteral("controller"),
                  QVariant::fromValue(container.find<FirmwareUpdateScreen>(tag).get())}};
           }});
}

FirmwareFlowRegistry::Flow FirmwareFlowRegistry::obtain(const std::shared_ptr<BleDevice>& device,
                                                        const FirmwareUpdateTarget& target) {
  Flow& flow = flows_[device->deviceId()];
  const bool fits =
      flow && flow->device() == device && (flow->isUpdating() || flow->target() == target);
  if (!fits) {
    flow = std::make_shared<FirmwareFlowProvider>(services_, device, target);
  }
  return flow;
}

void FirmwareFlowRegistry::release(const Flow& flow) {
  if (flow->isIdle()) flows_.erase(flow->device()->deviceId());
}
