#pragma once

#include <QTemporaryDir>
#include <any>

#include "firmware_flow_registry.h"
#include "firmware_image.h"
#include "firmware_update_controller.h"
#include "firmware_update_screen.h"
#include "preferences.h"
#include "scan_controller.h"
#include "server_environment.h"
#include "simulated_ble_plugin.h"
#include "temporary_database.h"

// A program that can be killed in the middle of anything: from then on none of its code runs, and
// none of its objects is destroyed. What it has waited for, it awaits for ever.
class Life {
 public:
  bool isOver() const { return isOver_; }
  void end() { isOver_ = true; }
  // To destroy what somebody waits for would wake him.
  void bury(std::any remains) { remains_.push_back(std::move(remains)); }

 private:
  bool isOver_ = false;
  std::vector<std::any> remains_;
};

class MortalClock final : public Clock {
 public:
  MortalClock(Clock& world, Life& life) : world_(world), life_(life) {}
  QDateTime now() const override { return world_.now(); }
  Milliseconds elapsed() const override { return world_.elapsed(); }
  uint64_t schedule(Milliseconds delay, std::function<void()> action) override {
    return world_.schedule(delay,
                           [this, action] { life_.isOver() ? life_.bury(action) : action(); });
  }
  void cancel(uint64_t id) override { world_.cancel(id); }
  bool giveUp() override { return false; }  // The world goes on.

 private:
  Clock& world_;
  Life& life_;
};

// The system's Bluetooth as one run of the program reaches it.
class MortalRadio final : public BlePlugin {
 public:
  MortalRadio(BlePlugin& world, Life& life) : world_(world), life_(life) {
    pass(&BlePlugin::availabilityChanged);
    pass(&BlePlugin::advertisementReceived);
    pass(&BlePlugin::scanFailed);
    pass(&BlePlugin::connectionChanged);
    pass(&BlePlugin::valueReceived);
  }

  QFuture<BleAvailability> availability() override { return relay(world_.availability()); }
  QFuture<void> startScan() override { return relay(world_.startScan()); }
  QFuture<void> stopScan() override { return relay(world_.stopScan()); }
  QFuture<void> connectDevice(const QString& id, Milliseconds limit) override {
    return relay(world_.connectDevice(id, limit));
  }
  QFuture<void> disconnectDevice(const QString& id, Milliseconds limit) override {
    return relay(world_.disconnectDevice(id, limit));
  }
  QFuture<QList<BleService>> discoverServices(const QString& id, Milliseconds limit) override {
    return relay(world_.discoverServices(id, limit));
  }
  QFuture<void> subscribe(const AdapterQualifiedCharacteristic& target, BleSubscription kind,
                          Milliseconds limit) override {
    return relay(world_.subscribe(target, kind, limit));
  }
  QFuture<void> write(const AdapterQualifiedCharacteristic& target, const QByteArray& bytes,
                      BleWriteMode mode, Milliseconds limit) override {
    return relay(world_.write(target, bytes, mode, limit));
  }
  QFuture<int> requestMtu(const QString& id, int wanted) override {
    return relay(world_.requestMtu(id, wanted));
  }
  QFuture<void> pair(const QString& id, Milliseconds limit) override {
    return relay(world_.pair(id, limit));
  }
  QFuture<void> unpair(const QString& id, Milliseconds limit) override {
    return relay(world_.unpair(id, limit));
  }
  QFuture<bool> isPaired(const QString& id, Milliseconds limit) override {
    return relay(world_.isPaired(id, limit));
  }

 private:
  template <typename... Values>
  void pass(void (BlePlugin::*news)(Values...)) {
    connect(&world_, news, this, [this, news](Values... values) {
      if (!life_.isOver()) (this->*news)(values...);
    });
  }
  template <typename T>
  QFuture<T> relay(QFuture<T> work) {
    Deferred<T> result;
    spawn(answer(work, result), "[MortalRadio]");
    return result.future();
  }
  template <typename T>
  QCoro::Task<void> answer(QFuture<T> work, Deferred<T> result) {
    const Failure failure = co_await failureOf(work);
    if (life_.isOver()) {
      life_.bury(result);
    } else if (failure) {
      result.fail(failure.error);
    } else if constexpr (std::is_void_v<T>) {
      result.complete();
    } else {
      result.complete(work.result());
    }
  }

  BlePlugin& world_;
  Life& life_;
};

// What stays when the program ends: the lights, the time, the files, and the vendor's packages.
struct World {
  // The computer itself keeps its power, so nothing has to wait for the disk.
  World() { database->sqlite().execute("PRAGMA synchronous = OFF"); }

  SteppedClock clock;
  SimulatedBlePlugin lights{clock};
  TemporaryDatabase database;
  QTemporaryDir folder;

  // Its address is its version. From 10000 on, they make Matter lights.
  QByteArray packageAt(const QString& address);
  bool isVendorSilent = false;

 private:
  QHash<QString, QByteArray> packages_;
};

// One run of the program, as far as lights and their firmware go.
struct MortalProgram {
  explicit MortalProgram(World& world);

  // What the vendor's server has from now on, and nothing else.
  void offerNewest(const FirmwareImage& image);
  // The page with the button that a light is offered now, if there is one.
  FirmwareUpdateScreen* offer(const std::shared_ptr<BleDevice>& light);
  // The page on which a person adds lights opens, and closes.
  void beginSearch();
  void endSearch() { container.remove<ScanController>(); }

  Life life;
  MortalClock clock;
  std::shared_ptr<MortalRadio> radio;
  BleAdapterFactory adapters{radio, clock};
  LightServices lights{clock, &adapters};
  DeviceStatusService status{clock};
  DeviceManager devices;
  ReconnectScheduler reconnects{devices, status, lights};
  WindowsPermissionService permissions;
  Preferences preferences;
  UnfinishedUpdates unfinished{preferences, lights, devices};
  ServerEnvironment server{preferences, clock};
  FirmwareRepository repository;
  FirmwareUpdateController checks{devices, repository, unfinished, lights};
  Container container;
  Navigator navigator{container};
  FirmwareFlowRegistry updates;
  QStringList refused;

 private:
  QDir folder() const { return QDir(world_.folder.path()); }

  World& world_;
};
