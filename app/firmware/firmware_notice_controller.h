#pragma once

#include <QtQml/qqmlregistration.h>

#include "container.h"
#include "firmware_offers.h"
#include "observable.h"

class Preferences;

// Tells on the home page that there is new firmware, once for each image: what a person has waved
// away does not come back.
class FirmwareNoticeController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  OBSERVABLE(FirmwareNoticeController, QString, message, storeMessage)  // Empty: no news.

 public:
  FirmwareNoticeController(DeviceManager& devices, Preferences& preferences)
      : offers_(devices), preferences_(preferences) {}

  // The lights that the notice is about.
  DeviceList visibleFirmwareNotices() const;
  Q_INVOKABLE void dismissVisibleNotices();

 protected:
  void onInit() override;

 private:
  void refresh();

  const FirmwareOffers offers_;
  Preferences& preferences_;
  QStringList dismissed_;
};
