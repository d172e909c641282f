#pragma once

#include <QtQml/qqmlregistration.h>

#include "device_status_service.h"
#include "observable.h"

// One light as its card on the home page shows it, and what the card does with it.
class PairedLight : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with the lights")
  Q_PROPERTY(QString deviceId READ deviceId CONSTANT)
  OBSERVABLE(PairedLight, QString, name, storeName)
  OBSERVABLE(PairedLight, QString, status, storeStatus)  // One line below the name.
  // "Wake Up", while it does. For who can't see it grow brighter.
  OBSERVABLE(PairedLight, QString, program, storeProgram)
  OBSERVABLE(PairedLight, bool, ready, storeReady)    // It can be reached.
  OBSERVABLE(PairedLight, bool, synced, storeSynced)  // Music leads it, and nobody else.
  OBSERVABLE(PairedLight, bool, on, storeOn)
  OBSERVABLE(PairedLight, double, brightness, storeBrightness, 1.0)
  OBSERVABLE(PairedLight, QList<QColor>, colors, storeColors)
  OBSERVABLE(PairedLight, bool, moving, storeMoving)  // Its colours change by themselves,
  OBSERVABLE(PairedLight, int, period, storePeriod)   // all of them once in so many milliseconds.
  OBSERVABLE(PairedLight, int, iconNumber, storeIconNumber)
  // For lists of settings.
  OBSERVABLE(PairedLight, QString, presence, storePresence)               // "Connected".
  OBSERVABLE(PairedLight, bool, known, storeKnown)                        // It has told what it is.
  OBSERVABLE(PairedLight, int, offeredFirmware, storeOfferedFirmware, 0)  // 0: nothing newer.
  OBSERVABLE(PairedLight, bool, takesFirmware, storeTakesFirmware)        // Nothing else goes then.
  OBSERVABLE(PairedLight, bool, halfUpdated, storeHalfUpdated)            // It waits for the rest.

 public:
  PairedLight(std::shared_ptr<BleDevice> device, DeviceStatusService& status,
              QObject* parent = nullptr);

  const std::shared_ptr<BleDevice>& device() const { return device_; }
  const QString& deviceId() const { return device_->deviceId(); }
  DeviceAvailability availability() const {
    return statusService_.presenceOf(*device_).availability;
  }

  Q_INVOKABLE void togglePower();
  Q_INVOKABLE void setBrightness(double brightness);

 private:
  void refresh();
  QString statusText(const DevicePresence& presence) const;

  const std::shared_ptr<BleDevice> device_;
  DeviceStatusService& statusService_;
};

// Whether a light follows the music that its own microphone hears.
bool isDeviceInMusicMode(BleDevice& device, DeviceStatusService& status);
