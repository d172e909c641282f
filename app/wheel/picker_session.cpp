#include "picker_session.h"

PickerSession::PickerSession(const std::shared_ptr<BleDevice>& light,
                             const PickerServices& services, DeviceColorWriter& writer)
    : services_(services),
      writes_(std::make_shared<ColorWriteSession>(services.lights, writer)),
      coordinator_(makeController<ColorPickerCoordinator>(light)) {}

QString PickerSession::tagOf(WheelKind kind) {
  return kind == WheelKind::Standard ? QStringLiteral("standardColorWheelController")
                                     : QStringLiteral("specialColorWheelController");
}

std::shared_ptr<PickerSession> PickerSession::open(Container& container,
                                                   const std::shared_ptr<BleDevice>& light,
                                                   const PickerServices& services,
                                                   DeviceColorWriter& writer) {
  const auto session = makeController<PickerSession>(light, services, writer);
  container.put(session);
  container.put(session->coordinator());
  for (const WheelKind kind : {WheelKind::Standard, WheelKind::Special}) {
    container.lazy<ColorWheelController>(
        [kind, services, coordinator = session->coordinator(), writes = session->writes()] {
          return makeController<ColorWheelController>(kind, coordinator, writes, services);
        },
        false, tagOf(kind));
  }
  return session;
}

void PickerSession::onInit() {
  watch_.followAll(services_.devices);
  connect(&services_.devices, &DeviceManager::devicesChanged, this,
          [this] { coordinator_->onDeviceListChanged(services_.devices.devices()); });
  connect(coordinator_.get(), &ColorPickerCoordinator::selectionReadyChanged, this, [this] {
    if (!coordinator_->selectionReady()) writes_->clearSelection();
  });
  connect(&services_.lightServices, &LightServices::deviceControlHook, this,
          [this](const HandChange& byHand) {
            const std::optional<LightMode> mode = modeChosenBy(byHand.change);
            const bool isByOthers = byHand.toldAfter && mode;
            const auto light = services_.devices.findById(byHand.deviceId);
            if (!light || !(isByOthers || mode == LightMode::PreScene)) return;
            recolored_ << light;
            part_.request();  // A scene reaches one light after the other.
          });
}

#include "moc_picker_session.cpp"
