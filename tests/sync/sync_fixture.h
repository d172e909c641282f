/*
 * Runs a desktop sync session against simulated lights, so that a test can see which music frames
 * reach them. addLight registers a device and begins to connect it, and openSession makes the
 * session through the container. Payloads that arrive are then collected by place and passed to
 * onHeard. On destruction the session closes first and the lights get time to finish.
 */
#pragma once

#include <gmock/gmock.h>

#include <QTemporaryDir>
#include <QTest>
#include <tuple>

#include "color_bridge.h"
#include "desktop_sync_session.h"
#include "meet_light.h"
#include "pulsewell_native_ffi.h"
#include "simulated_ble_plugin.h"
#include "temporary_database.h"
#include "translation_store.h"
#include "white_by_hand.h"

using namespace std::chrono_literals;

// A session with simulated lights, which tell what they hear.
class SyncFixture {
 public:
  explicit SyncFixture(std::unique_ptr<Clock> ownClock,
                       const QStringList& colorLibrary = ColorLibrary::usualPlaces())
      : clock(std::move(ownClock)), colors(colorLibrary) {
    initTranslations();
    translationStore().setLocale({"en", {}});
    bluetooth.start();
  }
  // What is under way ends before the lights do.
  ~SyncFixture() {
    // A test's callback may refer to local variables that were declared after the fixture and are
    // gone by now, while payloads can still arrive during the steps below.
    onHeard = [](const QByteArray&) {};
    closeSession();
    if (auto* const stepped = dynamic_cast<SteppedClock*>(clock.get())) stepped->advance(1min);
    // Waits five seconds at most, which is Qt's default, and goes on even if the restoring is not
    // done by then.
    std::ignore = QTest::qWaitFor([this] { return services.restorations.isDone(); });
  }

  // By its place among the simulated lights. The caller waits until it is ready.
  std::shared_ptr<BleDevice> addLight(size_t place) {
    SimulatedLight& lamp = radio->light(place);
    const auto light =
        BleDevice::create(lamp.model().icon, lamp.address(), lamp.model().name, services);
    devices.addDevice(light);
    connectTo(light);
    QObject::connect(&lamp, &SimulatedLight::bytesTravelled, [this, place](bool in, auto bytes) {
      const auto frame = in ? LightFrame::open(bytes) : std::nullopt;
      if (!frame || frame->command != light_command::MusicFrame) return;
      heard[place] << QString::fromLatin1(frame->payload.toHex());
      // The place is not passed on, so with several lights a listener has to tell the payloads
      // apart itself, for example by their size.
      onHeard(frame->payload);
    });
    return light;
  }

  static void connectTo(const std::shared_ptr<BleDevice>& light) {
    spawn(meetLight(light), "[Test]");
  }

  std::shared_ptr<DesktopSyncSession> openSession() {
    container.lazy<DesktopSyncSession>([this] {
      return makeController<DesktopSyncSession>(
          DesktopSyncSession::Services{.clock = *clock,
                                       .devices = devices,
                                       .deviceStatus = status,
                                       .loans = loans,
                                       .bluetooth = bluetooth,
                                       .capture = captureClient,
                                       .renderer = colors.screen,
                                       .rhythmEngine = rhythmEngine,
                                       .preferences = preferences,
                                       .notices = notices,
                                       .pages = pages});
    });
    return container.find<DesktopSyncSession>();
  }
  // A test may call this itself; the destructor then does so again, when the session has already
  // been removed.
  void closeSession() { container.remove<DesktopSyncSession>(); }

  // Stands first because the radio, the services and others take it in their initializers. Members
  // are made in this order and destroyed in reverse, so a member that needs another has to stand
  // below it.
  const std::unique_ptr<Clock> clock;
  QTemporaryDir folder;
  TemporaryDatabase database;
  std::shared_ptr<SimulatedBlePlugin> radio = std::make_shared<SimulatedBlePlugin>(*clock);
  BleAdapterFactory adapters{radio, *clock};
  LightServices services{*clock, &adapters};
  DeviceStatusService status{*clock};
  DeviceManager devices{*database, services, status};
  WhiteByHand whites{devices, status, services};
  LightLoans loans{devices, status, services};
  BluetoothAvailabilityGate bluetooth{services};
  PluginChannels plugins;
  DesktopCaptureClient captureClient{plugins};
  ColorBridge colors;  // The lights themselves do without it.
  PulsewellNativeFfi rhythmEngine;
  Preferences preferences{folder.filePath("preferences.json")};
  Notices notices;
  Container container;

  std::map<size_t, QStringList> heard;  // Payloads in hex.
  // Must never be empty, as it is called for each music frame without a check.
  std::function<void(const QByteArray& payload)> onHeard = [](const QByteArray&) {};
  // Each question is answered at once, the choices with none, so a session never waits for a
  // person.
  SyncPages pages{
      .chooseLights = [](QStringList) -> QCoro::Task<std::optional<MusicSyncPickerResult>> {
        co_return std::nullopt;
      },
      .lightsRestored = [](QStringList) -> QCoro::Task<void> { co_return; },
      .chooseSource = [](QList<CaptureSource>) -> QCoro::Task<std::optional<CaptureSource>> {
        co_return std::nullopt;
      },
      .editPalette = [](auto) -> QCoro::Task<std::optional<PaletteEdit>> {
        co_return std::nullopt;
      },
      .editLayout = [](QStringList, SyncMode) -> QCoro::Task<void> { co_return; },
      .loadLayout = []() -> QCoro::Task<SpatialLayoutRecord> { co_return SpatialLayoutRecord(); }};
};
