#include "mortal_program.h"

#include <QFile>

namespace {

std::shared_ptr<FirmwareUpdateServices> makeServices(MortalProgram& program,
                                                     const QString& folder) {
  const auto download = [&program](const QUrl&, const QString& path,
                                   const FirmwarePackages::OnProgress&) {
    QFile file(path);
    if (file.open(QIODevice::WriteOnly)) file.write(firmwarePackage(program.newest.bytes(10'000)));
    return QtFuture::makeReadyFuture();
  };
  return std::make_shared<FirmwareUpdateServices>(FirmwareUpdateServices{
      .clock = program.clock,
      .permissions = program.permissions,
      .reconnects = program.reconnects,
      .packages = FirmwarePackages(folder, program.clock, download),
      .unfinished = program.unfinished,
      .dfu = std::make_shared<WindowsDfuService>(program.adapters, program.clock)});
}

}  // namespace

MortalProgram::MortalProgram(World& world)
    : clock(world.clock, life),
      radio(std::make_shared<MortalRadio>(world.lights, life)),
      devices(*world.database, lights, status),
      preferences(world.folder.filePath("preferences.json")),
      updates(navigator, makeServices(*this, world.folder.path())) {
  navigator.show({.name = "/"});
  devices.loadDevices();
  if (devices.devices().isEmpty()) {
    const LightModel& model = world.lights.light(0).model();
    devices.addDevice(BleDevice::create(model.icon, model.address, model.name, lights));
  }
  check = lights.versionReplies.subscribe([this](const QString& id) {
    if (const auto light = devices.findById(id)) checkForUpdate(*light);
  });
}

void MortalProgram::offerNewest(const FirmwareImage& image) {
  newest = image;
  for (const auto& light : devices.devices()) checkForUpdate(*light);
}

void MortalProgram::checkForUpdate(BleDevice& light) {
  if (light.activeFirmwareUpdate() || unfinished.contains(light.deviceId())) return;
  if (!light.deviceInfo()) return;
  const FirmwareModel firmware{.version = newest.version, .model = "LS05"};
  const bool isNewer = newest.version > light.deviceInfo()->softwareVersion;
  light.storeUpdateModel(
      isNewer ? std::optional(FirmwareUpdateTarget::forLight(firmware, *light.deviceInfo()))
              : std::nullopt);
}

FirmwareUpdateScreen* MortalProgram::offer(const std::shared_ptr<BleDevice>& light) {
  spawn(updates.openFirmwareUpdatePage(light), "[Test]");
  return container.findIf<FirmwareUpdateScreen>(light->deviceId()).get();
}
