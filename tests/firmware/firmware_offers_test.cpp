/*
 * Follows an offer all the way from a light's version to its updateModel(), with a web server that
 * answers from the replies map. Each Run is one run of the program. Runs of the same test share
 * folder, database, clock and server, so a later one finds what an earlier one has kept. The
 * server answers in real time while the program's waits follow the stepped clock, which is why
 * tests wait through happens() or finish().
 */
#include <gmock/gmock.h>

#include <QTest>

#include "firmware_update_controller.h"
#include "server_environment.h"
#include "temporary_database.h"
#include "vendor_server.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using Status = FirmwareUpdateController::FirmwareCheckStatus;

namespace {

const QString kCheck = QStringLiteral("/api/v1/ota/check");

// What is passed as more lands right behind the version, inside the image's braces. It can add a
// field, or close the image and open a second one.
QByteArray offer(const char* model, int version, const char* more = "") {
  return QStringLiteral(R"({"data":{"firmware_list":[{"model":"%1","version":%2%3}]}})")
      .arg(model)
      .arg(version)
      .arg(more)
      .toUtf8();
}

// More than anybody makes.
QByteArray thousandsOfLists() {
  // LS05 and the numbers 0 to 999 make 1001 models, one more than parseOtaResponse() takes.
  QByteArray lists = "{\"LS05\":{}";
  for (int i = 0; i < 1000; ++i) lists += ",\"" + QByteArray::number(i) + "\":{}";
  return lists + '}';
}

// The lights of one home, and the vendor's server.
class FirmwareOffersTest : public testing::Test {
 protected:
  FirmwareOffersTest() {
    // The map is read at each request, so a test changes the server's answer by assigning to
    // replies, even in the middle of a run.
    server_.answer(kCheck, [this](const WebServer::Request& request) {
      return replies[request.query.queryItemValue("model")];
    });
  }

  struct Run {
    // The same address is given twice, so that a run switched over with setTest(true) still
    // reaches this server.
    Run(FirmwareOffersTest& home, const QString& server)
        : preferences(home.folder.filePath("preferences.json")),
          environment(preferences, home.clock, server, server),
          services{home.clock},
          devices(*home.database_, services, status),
          repository({.clock = home.clock,
                      .devices = devices,
                      .server = environment,
                      .dataFolder = [&home] { return QDir(home.folder.path()); },
                      .migrate = [](const QString&) {}}),
          updates(devices, repository, unfinished, services) {}

    std::shared_ptr<BleDevice> add(const QString& id, const QString& model, int version) {
      const auto light = BleDevice::create(3, id, "Lamp", services);
      // The version is stored before the state changes, so that whatever reacts to Authored
      // already finds it.
      light->storeDeviceInfo(DeviceInfo{.softwareVersion = version, .modelNumber = model});
      devices.addDevice(light);
      light->setSessionState(BleDeviceState::Authored);
      return light;
    }

    // The order matters: members take references to those above them, and are destroyed in
    // reverse.
    Preferences preferences;
    ServerEnvironment environment;
    LightServices services;
    DeviceStatusService status{services.clock};
    DeviceManager devices;
    UnfinishedUpdates unfinished{preferences, services, devices};
    FirmwareRepository repository;
    FirmwareUpdateController updates;
  };

  std::unique_ptr<Run> start() { return std::make_unique<Run>(*this, server_.url()); }

  // Steps the clock, too, so that repetitions come.
  bool happens(const std::function<bool()>& holds) {
    // Two times pass here: up to 20 real seconds for the server, and 100 ms of the program's clock
    // at each look that fails. The condition is checked again after the step, as the step itself
    // may have fulfilled it. How far the clock has moved at the end depends on the number of
    // looks.
    return QTest::qWaitFor(
        [&] {
          if (holds()) return true;
          clock.advance(100ms);
          return holds();
        },
        20'000);
  }
  // Counts over all runs of a test, not just the current one.
  int asked() const { return int(server_.requests().size()); }
  // Whether all that was begun has come to its end.
  void finish(QCoro::Task<void> task) {
    const QFuture<void> done = toFuture(std::move(task));
    EXPECT_TRUE(happens([&] { return done.isFinished(); }));
  }

  std::map<QString, WebServer::Reply> replies;
  SteppedClock clock;
  const QTemporaryDir folder;

 private:
  TemporaryDatabase database_;
  // Declared after replies and so destroyed before it: the handler above reads that map.
  VendorServer server_;
};

}  // namespace

TEST(NewestFirmware, IsOfTheLightsOwnKindAndNewer) {
  const DeviceInfo light{.softwareVersion = 10, .modelNumber = "LS05"};
  const auto image = [](int version, auto change) {
    FirmwareModel firmware{.version = version, .model = "LS05"};
    change(firmware);
    return firmware;
  };
  const auto asItIs = [](FirmwareModel&) {};
  // The light has version 10. Of 12, 15 and 14 it gets 15, whatever their order. A range from 11
  // to 20 leaves it out, while a maxFW of 10 still includes it.
  const struct {
    const char* what;
    QList<FirmwareModel> firmwares;
    int offered;  // 0: none
  } cases[] = {
      {"newer", {image(12, asItIs)}, 12},
      {"the newest", {image(12, asItIs), image(15, asItIs), image(14, asItIs)}, 15},
      {"the same", {image(10, asItIs)}, 0},
      {"only for newer ones", {image(12, [](auto& f) { f.minFW = 11, f.maxFW = 20; })}, 0},
      {"up to this one", {image(12, [](auto& f) { f.maxFW = 10; })}, 12},
      {"another model", {image(12, [](auto& f) { f.model = "LB01"; })}, 0},
      {"another kind", {image(12, [](auto& f) { f.type = FirmwareType::Matter; })}, 0},
  };
  for (const auto& c : cases) {
    const auto update = newestFirmwareFor(light, c.firmwares);
    EXPECT_EQ(update ? update->firmware.version : 0, c.offered) << c.what;
  }
}

TEST_F(FirmwareOffersTest, ALightIsOfferedWhatItsVersionLacksAndTheBootLoaderFirst) {
  replies["LS05"].body = offer("LS05", 261);
  const auto run = start();
  const auto light = run->add("a", "LS05", 260);
  ASSERT_TRUE(happens([&] { return light->updateModel().has_value(); }));
  EXPECT_EQ(light->updateModel()->firmware.version, 261);

  // The extra text closes the first image and opens another, so both 300 for the light and 4 for
  // its boot loader are on offer. Both are newer than the 260 and 3 installed, and the boot loader
  // wins.
  replies["LS05"].body = offer("LS05", 300, R"(},{"model":"LS05","version":4,"type":2)");
  light->storeBootInfo(
      DeviceInfo{.softwareVersion = 3, .modelNumber = "LS05", .firmwareType = FirmwareType::Boot});
  finish(run->updates.checkAllUpdates(true));
  EXPECT_EQ(light->updateModel()->firmware.type, FirmwareType::Boot);

  // While an update is stored as active, an empty answer must not take the offer away. The same
  // answer does so once the active update is cleared.
  light->storeActiveFirmwareUpdate(light->updateModel());
  replies["LS05"].body = R"({"data":[]})";
  finish(run->updates.checkAllUpdates(true));
  EXPECT_TRUE(light->updateModel().has_value()) << "while it is being installed";
  light->storeActiveFirmwareUpdate({});
  finish(run->updates.checkAllUpdates(true));
  EXPECT_FALSE(light->updateModel().has_value());
}

TEST_F(FirmwareOffersTest, AsksOnceForAModelUntilItIsTimeAgain) {
  replies["LS05"].body = offer("LS05", 261);
  const auto run = start();
  run->add("a", "LS05", 260);
  // This light has nothing to gain from 261, but it shares its model with the first, and one
  // request has to do for both.
  run->add("b", "LS05", 261);
  emit run->services.versionTold("a");
  emit run->services.versionTold("b");
  ASSERT_TRUE(happens([&] { return run->repository.cachedFirmwareList("LS05") != nullptr; }));
  clock.advance(10min);
  finish(run->updates.checkAllUpdates(false));
  EXPECT_EQ(asked(), 1);

  finish(run->updates.checkAllUpdates(true));
  EXPECT_EQ(asked(), 2) << "somebody wants to know";
  // Ten minutes were too few for an unforced check to ask again; fifteen after the forced one are
  // enough.
  clock.advance(15min);
  finish(run->updates.checkAllUpdates(false));
  EXPECT_EQ(asked(), 3);
}

TEST_F(FirmwareOffersTest, TheLastListsServeUntilTheServerAnswers) {
  replies["LS05"].body = offer("LS05", 261);
  {
    // This run ends with the block and leaves behind the light in the database and the list with
    // 261 in the folder.
    const auto run = start();
    const auto light = run->add("a", "LS05", 260);
    ASSERT_TRUE(happens([&] { return light->updateModel().has_value(); }));
  }
  // A failed request, a body that is no JSON, a remark of the wrong type and too many models must
  // all end alike: with an error, and with the old list in force.
  for (const WebServer::Reply& broken :
       {WebServer::Reply{.status = 500}, WebServer::Reply{.body = "<html>"},
        WebServer::Reply{.body = offer("LS05", 300, R"(,"remarks":1)")},
        WebServer::Reply{.body = thousandsOfLists()}}) {
    replies["LS05"] = broken;
    const auto run = start();
    run->devices.loadDevices();
    run->repository.start();
    // The light comes from the database, and 261 can only come from the kept list, as this run
    // gets nothing but the broken answer. The 300 in one of the answers must not show up.
    const auto light = run->devices.findById("a");
    light->storeDeviceInfo(DeviceInfo{.softwareVersion = 260, .modelNumber = "LS05"});
    light->setSessionState(BleDeviceState::Authored);
    finish(run->updates.checkAllUpdates(true));
    EXPECT_EQ(run->updates.status(), Status::Error);
    EXPECT_EQ(run->updates.errorText(), "OTA check failed for [LS05]");
    ASSERT_TRUE(light->updateModel().has_value());
    EXPECT_EQ(light->updateModel()->firmware.version, 261);
  }
}

TEST_F(FirmwareOffersTest, WhatABrokenServerLeftBehindIsForgotten) {
  QFile file(folder.filePath("ota_lists_cache_v4_prod.json"));
  ASSERT_TRUE(file.open(QIODevice::WriteOnly));
  // LS05 is among the models in the file, yet it is not found afterwards: a file with too many
  // models is dropped as a whole.
  file.write(thousandsOfLists());
  file.close();
  const auto run = start();
  run->repository.start();
  EXPECT_FALSE(run->repository.cachedFirmwareList("LS05"));
}

TEST_F(FirmwareOffersTest, AnotherServerBringsItsOwnLists) {
  replies["LS05"].body = offer("LS05", 261);
  const auto run = start();
  const auto light = run->add("a", "LS05", 260);
  ASSERT_TRUE(happens([&] { return light->updateModel().has_value(); }));

  replies["LS05"].manner = WebServer::Reply::Manner::Silent;
  const QFuture<void> late = toFuture(run->updates.checkAllUpdates(true));
  // Waits without stepping the clock, unlike happens(), so that the silent request is still open
  // when the server changes.
  ASSERT_TRUE(QTest::qWaitFor([&] { return asked() == 2; }, 20'000));
  replies["LS05"] = {.body = offer("LS05", 280)};
  run->environment.setTest(true);
  // No event loop runs in between, so the old server's offer has to go during setTest() itself.
  EXPECT_FALSE(light->updateModel().has_value());
  ASSERT_TRUE(happens([&] { return light->updateModel().has_value(); }));
  EXPECT_EQ(light->updateModel()->firmware.version, 280);
  // Now the clock moves on until the old check ends too. Its end must leave the offer of 280
  // alone.
  EXPECT_TRUE(happens([&] { return late.isFinished(); }));
  EXPECT_EQ(light->updateModel()->firmware.version, 280);
}

TEST_F(FirmwareOffersTest, WithoutAServerNothingIsAskedAndOnlyWhoAsksIsTold) {
  const auto run = std::make_unique<Run>(*this, QString());
  run->add("a", "LS05", 260);
  run->repository.start();
  // The two checks differ only in their flag: without a server, the unforced one still ends in
  // Success and the forced one in Error.
  finish(run->updates.checkAllUpdates(false));
  EXPECT_EQ(run->updates.status(), Status::Success);
  finish(run->updates.checkAllUpdates(true));
  EXPECT_EQ(run->updates.status(), Status::Error);
}
