#pragma once

#include "ble_adapter.h"
#include "light_services.h"
#include "observable.h"
#include "tasks.h"

// Without Bluetooth no light can be reached. The gate covers the application until Bluetooth is on,
// or until the person wants to go on without it.
class BluetoothAvailabilityGate : public QObject {
  Q_OBJECT
  OBSERVABLE(BluetoothAvailabilityGate, std::optional<AdapterBluetoothState>, state, storeState)
  OBSERVABLE(BluetoothAvailabilityGate, bool, isRefreshing, storeRefreshing, false)
  OBSERVABLE(BluetoothAvailabilityGate, bool, isPassed, storePassed, true)
  // Why the settings did not open.
  OBSERVABLE(BluetoothAvailabilityGate, QString, settingsProblem, storeSettingsProblem)
  Q_PROPERTY(bool isClosed READ isClosed NOTIFY changed)
  // Empty while nobody knows yet what is the matter.
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString description READ description NOTIFY changed)
  Q_PROPERTY(bool canTurnOn READ canTurnOn NOTIFY changed)
  Q_PROPERTY(bool canOpenSettings READ canOpenSettings NOTIFY changed)

 public:
  explicit BluetoothAvailabilityGate(LightServices& services);

  // Open until then: the first questions of a new installation come before the lights.
  void start();

  bool isClosed() const { return !isPassed() && state() != AdapterBluetoothState::On; }
  QString title() const;
  QString description() const;
  bool canTurnOn() const;
  bool canOpenSettings() const;

  // For whoever wants something of a light that is not there.
  QString outOfReachText(const QString& lightName) const;

  Q_INVOKABLE void openSettings();
  Q_INVOKABLE void refresh();
  // Until Bluetooth has been on again.
  Q_INVOKABLE void continueWithout() { storePassed(true); }

 signals:
  void changed();

 private:
  void apply(AdapterBluetoothState state);
  void startGrace();
  QCoro::Task<void> readState();
  QCoro::Task<void> askAgain();

  LightServices& services_;
  std::shared_ptr<BleAdapter> adapter_;
  Subscription states_;
  Timer grace_;
};
