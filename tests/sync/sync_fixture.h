#pragma once

#include <gmock/gmock.h>

#include <QTemporaryDir>
#include <QTest>

#include "app_context.h"
#include "desktop_sync_session.h"
#include "light_session.h"
#include "simulated_ble_plugin.h"
#include "translation_store.h"

using namespace std::chrono_literals;

// A session with simulated lights, which tell what they hear.
class SyncFixture {
 public:
  explicit SyncFixture(std::unique_ptr<Clock> clock)
      : context(
            Storage(folder.path(), folder.path()),
            [this](Clock& clock, const Settings&) {
              return plugin = std::make_shared<SimulatedBlePlugin>(clock);
            },
            Settings(), std::move(clock)) {
    initTranslations();
    translationStore().setLocale({"en", {}});
    context.bluetoothGate.start();
  }

  // By their place among the simulated lights. The caller waits until they are ready.
  std::shared_ptr<BleDevice> addLight(size_t place) {
    SimulatedLight& lamp = plugin->light(place);
    const auto light = BleDevice::create(lamp.model().icon, lamp.address(), lamp.model().name,
                                         context.lightServices);
    context.devices.addDevice(light);
    const auto meet = [](std::shared_ptr<BleDevice> light) -> QCoro::Task<void> {
      co_await light->session().connect();
      co_await light->session().setupProtocolChannel();
      co_await light->session().pairRequest();
      co_await light->session().authenticate();
      light->session().schedulePostAuthInit();
    };
    spawn(meet(light), "[Test]");
    QObject::connect(&lamp, &SimulatedLight::bytesTravelled, [this, place](bool in, auto bytes) {
      const auto frame = in ? LightFrame::open(bytes) : std::nullopt;
      if (frame && frame->command == light_command::MusicFrame && !frame->payload.isEmpty()) {
        heard[place] << QString::fromLatin1(frame->payload.toHex());
        onHeard(place, frame->payload);
      }
    });
    return light;
  }

  std::shared_ptr<DesktopSyncSession> openSession() {
    context.container.lazy<DesktopSyncSession>([this] {
      return makeController<DesktopSyncSession>(
          DesktopSyncSession::Services{.clock = *context.clock,
                                       .devices = context.devices,
                                       .deviceStatus = context.deviceStatus,
                                       .bluetooth = context.bluetoothGate,
                                       .capture = context.capture,
                                       .renderer = context.colors.screen,
                                       .rhythmEngine = context.rhythmEngine,
                                       .preferences = context.preferences,
                                       .notices = context.notices,
                                       .pages = pages});
    });
    return context.container.find<DesktopSyncSession>();
  }
  void closeSession() { context.container.remove<DesktopSyncSession>(); }

  QTemporaryDir folder;
  std::shared_ptr<SimulatedBlePlugin> plugin;
  AppContext context;
  std::map<size_t, QStringList> heard;  // Payloads in hex.
  std::function<void(size_t place, const QByteArray& payload)> onHeard = [](auto, auto) {};
  SyncPages pages{
      .chooseLights = [](QStringList) -> QCoro::Task<std::optional<SyncLightChoice>> {
        co_return std::nullopt;
      },
      .chooseSource = [](QList<CaptureSource>) -> QCoro::Task<std::optional<CaptureSource>> {
        co_return std::nullopt;
      },
      .editLayout = [](QStringList, SyncMode) -> QCoro::Task<void> { co_return; },
      .loadLayout = []() -> QCoro::Task<SpatialLayoutRecord> { co_return SpatialLayoutRecord(); }};
};
