/*
 * Sets up one run of the program on a World that outlasts it, and gives tests the steps a person
 * or the vendor would take. offerNewest() writes a list where the repository reads its kept ones,
 * and offer() opens the light's update page. A download takes its package from the World under the
 * address in that list, so package and hash agree.
 */
#include "mortal_program.h"

#include <QCryptographicHash>
#include <QFile>

namespace {

constexpr qsizetype kImageSize = 10'000;

void write(const QString& path, const QByteArray& content) {
  QFile file(path);
  if (file.open(QIODevice::WriteOnly)) file.write(content);
}

std::shared_ptr<FirmwareUpdateServices> makeServices(MortalProgram& program, World& world) {
  const auto download = [&world](const QUrl& url, const QString& path,
                                 const FirmwarePackages::OnProgress&, const QFuture<void>& stop) {
    // The download then ends only when stop does, so it hangs until somebody cancels it.
    if (world.isVendorSilent) return stop;
    write(path, world.packageAt(url.toString()));
    return finished();
  };
  // Called while updates is being initialised: every member of the program used here has to be
  // declared before updates, and has to outlive these services.
  return std::make_shared<FirmwareUpdateServices>(FirmwareUpdateServices{
      .clock = program.clock,
      .permissions = program.permissions,
      .reconnects = program.reconnects,
      .packages = FirmwarePackages(world.folder.path(), program.clock, download),
      .unfinished = program.unfinished,
      .dfu = std::make_shared<WindowsDfuService>(program.adapters, program.clock),
      .onSwitched = [&program](const std::shared_ptr<BleDevice>& light) {
        program.devices.removeDevice(light);
      }});
}

}  // namespace

QByteArray World::packageAt(const QString& address) {
  // Each package is made once and then kept, so the bytes hashed in offerNewest() are those
  // downloaded later, in another run too.
  QByteArray& package = packages_[address];
  if (package.isEmpty()) {
    // Address "261" gives a Zigbee image of version 261, "10000" a Matter one. An address that is
    // no number up to 65535 gives version 0.
    const uint16_t version = address.toUShort();
    const auto type = version < 10'000 ? FirmwareImage::Zigbee : FirmwareImage::Matter;
    package = firmwarePackage(FirmwareImage{"LS05", type, version}.bytes(kImageSize));
  }
  return package;
}

MortalProgram::MortalProgram(World& world)
    : clock(world.clock, life),
      radio(std::make_shared<MortalRadio>(world.lights, life)),
      devices(*world.database, lights, status),
      preferences(world.folder.filePath("preferences.json")),
      repository({.clock = clock,
                  .devices = devices,
                  .server = server,
                  .dataFolder = [this] { return folder(); },
                  .migrate = [](const QString&) {}}),
      updates(navigator, makeServices(*this, world)),
      world_(world) {
  navigator.show({.name = "/"});
  devices.loadDevices();
  // Only the first run in a World adds the light; later ones load it from the database.
  if (devices.devices().isEmpty()) {
    const LightModel& model = world.lights.light(0).model();
    devices.addDevice(BleDevice::create(model.icon, model.address, model.name, lights));
  }
}

void MortalProgram::offerNewest(const FirmwareImage& image) {
  const QString address = QString::number(image.version);
  const QByteArray hash =
      QCryptographicHash::hash(world_.packageAt(address), QCryptographicHash::Sha512);
  FirmwareLists lists;
  lists.put("LS05", {.firmwares = {{.version = image.version,
                                    .model = "LS05",
                                    .sha512 = QString::fromLatin1(hash.toHex()),
                                    .url = address}}});
  // There is no server here, only what one has said before. With each change it is read anew.
  write(folder().filePath("ota_lists_cache_v4_prod.json"), lists.toJson());
  // The file must be written before this, as the change of version is what has it read again.
  server.storeEnvironmentVersion(server.environmentVersion() + 1);
}

FirmwareUpdateScreen* MortalProgram::offer(const std::shared_ptr<BleDevice>& light) {
  // Nothing waits for the task here, so the page is found only if it opens before spawn() returns.
  // The pointer is borrowed from the container.
  spawn(updates.openFirmwareUpdatePage(light), "[Test]");
  return container.findIf<FirmwareUpdateScreen>(light->deviceId()).get();
}

void MortalProgram::beginSearch() {
  // Registers only how to make the controller; find() then makes it. As endSearch() removes it,
  // each search starts with a new one.
  container.lazy<ScanController>([this] {
    return makeController<ScanController>(
        lights, devices, reconnects, permissions, refused,
        [this](const QString& id) { return unfinished.contains(id); });
  });
  container.find<ScanController>()->startScan();
}
