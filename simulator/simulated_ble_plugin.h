#pragma once

#include <QHash>
#include <memory>
#include <vector>

#include "ble_plugin.h"
#include "clock.h"
#include "light_memory.h"
#include "simulated_light.h"
#include "tasks.h"

// A room full of simulated lights behind the same door as the real radio.
class SimulatedBlePlugin : public BlePlugin {
  Q_OBJECT

 public:
  explicit SimulatedBlePlugin(Clock& clock, const QList<LightModel>& roster = simulatedRoster(),
                              const LightKeys& keys = {});
  ~SimulatedBlePlugin() override;

  // In the order of the roster.
  const std::vector<std::unique_ptr<SimulatedLight>>& lights() const { return lights_; }
  SimulatedLight& light(size_t index) { return *lights_.at(index); }
  // The lights remember what they knew when the program ended, from a file.
  void keepMemoryIn(const QString& path);
  // Notes each packet in a file.
  void keepLogIn(const QString& path);
  // As if somebody used the switch in the system's settings.
  void setAvailability(BleAvailability availability);

  QFuture<BleAvailability> availability() override;
  QFuture<void> startScan() override;
  QFuture<void> stopScan() override;
  QFuture<void> connectDevice(const QString& deviceId, Milliseconds limit) override;
  QFuture<void> disconnectDevice(const QString& deviceId, Milliseconds limit) override;
  QFuture<QList<BleService>> discoverServices(const QString& deviceId, Milliseconds limit) override;
  QFuture<void> subscribe(const AdapterQualifiedCharacteristic& target, BleSubscription kind,
                          Milliseconds limit) override;
  QFuture<void> write(const AdapterQualifiedCharacteristic& target, const QByteArray& bytes,
                      BleWriteMode mode, Milliseconds limit) override;
  QFuture<int> requestMtu(const QString& deviceId, int wanted) override;
  QFuture<void> pair(const QString& deviceId, Milliseconds limit) override;
  QFuture<void> unpair(const QString& deviceId, Milliseconds limit) override;
  QFuture<bool> isPaired(const QString& deviceId, Milliseconds limit) override;

 private:
  // What the plug-in keeps about a light while somebody is interested in it.
  struct Link {
    int attempt = 0;  // Grows with every connect and disconnect: an older attempt gives up.
    bool subscribed = false;
    Milliseconds busyUntil{0};
  };

  template <typename Work>
  auto later(Milliseconds delay, Milliseconds limit, Work work)
      -> QFuture<std::invoke_result_t<Work>>;
  void tryToConnect(const QString& deviceId, int attempt, Milliseconds deadline,
                    Deferred<void> result);
  SimulatedLight::WriteAnswer handOver(const AdapterQualifiedCharacteristic& target,
                                       const QByteArray& bytes);
  void watch(SimulatedLight& light);
  void advertise();
  SimulatedLight* find(const QString& deviceId) const;
  SimulatedLight& connectedLight(const QString& deviceId) const;
  Link& linkOf(const QString& deviceId) { return links_[deviceId.toUpper()]; }

  Clock& clock_;
  BleAvailability availability_ = BleAvailability::PoweredOn;
  std::vector<std::unique_ptr<SimulatedLight>> lights_;
  std::unique_ptr<LightMemory> memory_;
  QHash<QString, Link> links_;
  Timer advertising_;
  // Calls that are on their way hold it weakly, and end with the plug-in.
  std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};
