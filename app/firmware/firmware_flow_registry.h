#pragma once

#include <QSet>
#include <map>

#include "firmware_flow_provider.h"
#include "navigator.h"

// Opens the update page of a light, and keeps an update that outlasts it: whoever opens the page
// again sees how far the update is.
class FirmwareFlowRegistry : public QObject {
 public:
  FirmwareFlowRegistry(Navigator& navigator, std::shared_ptr<FirmwareUpdateServices> services)
      : navigator_(navigator), services_(std::move(services)) {}

  // Done when the page has closed; at once when there is nothing to install, or when the light is
  // being updated or has its page open. Without a target, it is what the light is offered.
  QCoro::Task<void> openFirmwareUpdatePage(std::shared_ptr<BleDevice> device,
                                           std::optional<FirmwareUpdateTarget> target = {});

 private:
  using Flow = std::shared_ptr<FirmwareFlowProvider>;
  Flow obtain(const std::shared_ptr<BleDevice>& device, const FirmwareUpdateTarget& target);
  void release(const Flow& flow);
  QFuture<QVariant> show(const Flow& flow);

  Navigator& navigator_;
  const std::shared_ptr<FirmwareUpdateServices> services_;
  std::map<QString, Flow> flows_;  // By device id.
  QSet<QString> openPages_;        // The same.
};
