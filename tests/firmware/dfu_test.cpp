/*
 * Sends firmware packages through the DFU service to a simulated light and checks the bytes that
 * travel, the outcome and the version the light ends up with. prepareLight() brings the light into
 * its waiting state and must come before a transfer to a light that runs normally; bring() then
 * does one attempt and returns its error text, empty on success. Faults set on the lamp between
 * the two decide what goes wrong. The package tests at the end check the reading of archives
 * without a light.
 */
#include <gmock/gmock.h>

#include "dfu_package.h"
#include "firmware_home.h"
#include "light_session.h"

// The road on which firmware reaches a light, and what it survives.

namespace {

using testing::ElementsAre;

class DfuTest : public FirmwareHome {
 protected:
  DfuTest() {
    QObject::connect(&lamp, &SimulatedLight::bytesTravelled, [this](bool toTheLight, auto bytes) {
      if (!toTheLight || !lamp.isAwaitingFirmware()) return;
      // Length tells the two kinds apart: a request such as "01 02 00 10 00 00" has 6 bytes,
      // whereas the init packet has 36 and counts as a packet.
      constexpr qsizetype longestRequest = 6;
      if (bytes.size() > longestRequest) {
        ++packets;
      } else {
        requests << bytes.toHex(' ').toStdString();
      }
    });
  }

  // The light goes dark and waits for firmware.
  void prepareLight() {
    if (!light) light = meetLight();
    light->endFirmwareUpdate();  // Of the time before.
    home.clock.advance(20s);
    light->beginFirmwareUpdate({});
    EXPECT_EQ(outcomeOf(light->setFirmwareType(FirmwareType::Zigbee), 1s), "");
    EXPECT_EQ(outcomeOf(light->session().disconnect(), 1s), "");
    EXPECT_TRUE(lamp.isAwaitingFirmware());
  }

  QString bring(const FirmwareImage& image, bool isProtocolSwitch = false) {
    // Requests and packets are those of the latest attempt. progress is not cleared and goes on
    // growing over several calls.
    requests.clear();
    packets = 0;
    const DfuTransferListener listener{.onProgress = [this](int part) { progress << part; }};
    return outcomeOf(dfu->startSecureDfuSession(lamp.address(), readDfuPackage(packageOf(image)),
                                                listener, isProtocolSwitch));
  }

  const FirmwareImage newer{"LS05", FirmwareImage::Zigbee, 261};
  std::shared_ptr<WindowsDfuService> dfu =
      std::make_shared<WindowsDfuService>(home.adapters, home.clock);
  std::shared_ptr<BleDevice> light;
  QList<std::string> requests;
  int packets = 0;
  QList<int> progress;
};

TEST_F(DfuTest, ALightGetsItsFirmwareObjectByObject) {
  prepareLight();
  EXPECT_EQ(bring(newer), "");
  // The sizes are little-endian: 24 00 00 00 is the init packet of 36 bytes, 00 10 00 00 is 4,096
  // and 10 07 00 00 is 1,808. Two full objects and the rest make 4,096 + 4,096 + 1,808 = 10,000
  // bytes.
  EXPECT_THAT(requests,
              ElementsAre("02 00 00", "06 01", "01 01 24 00 00 00", "03", "04", "06 02",  //
                          "01 02 00 10 00 00", "03", "04", "01 02 00 10 00 00", "03", "04",
                          "01 02 10 07 00 00", "03", "04"));
  EXPECT_EQ(packets, 1 + 42);  // The first is the init packet.
  // Reported once per object and rounded down: 4,096 of 10,000 bytes are 40 %, 8,192 are 81 %.
  EXPECT_THAT(progress, ElementsAre(40, 81, 100));
  EXPECT_EQ(lamp.firmware().version, 261);
  EXPECT_FALSE(lamp.isAwaitingFirmware());
}

TEST_F(DfuTest, WhatHasArrivedIsNotSentAgain) {
  // A full object takes 17 packets. After packet 20 of 42 there are 22 left; if the second object
  // is forgotten or has a hole, it starts again after packet 17, which leaves 25. Packet 34 ends
  // the second object, so 8 remain. The init packet is not sent again, or the numbers would be one
  // higher.
  const struct {
    const char* what;
    FirmwareFaults faults;
    int packets;  // That the second attempt sends.
  } cases[] = {
      {"the link is lost", {.losesLinkAfterPacket = 20}, 22},
      {"the light forgets half an object",
       {.losesLinkAfterPacket = 20, .forgetsHalfAnObject = true},
       25},
      {"the half object has a hole", {.losesPacket = 19, .losesLinkAfterPacket = 20}, 25},
      {"the link is lost between two objects", {.losesLinkAfterPacket = 34}, 8},
  };
  for (const auto& c : cases) {
    prepareLight();
    lamp.firmwareFaults() = c.faults;
    EXPECT_NE(bring(newer), "") << c.what;
    lamp.firmwareFaults() = {};
    EXPECT_EQ(bring(newer), "") << c.what;
    EXPECT_EQ(packets, c.packets) << c.what;
    EXPECT_EQ(lamp.firmware().version, 261) << c.what;
  }
}

TEST_F(DfuTest, ALightThatMisbehavesIsMetWithPatience) {
  const struct {
    const char* what;
    FirmwareFaults faults;
    bool isProtocolSwitch;
    const char* outcome;
  } cases[] = {
      {"a packet is lost", {.losesPacket = 20}, false, ""},
      {"it restarts before its last answer", {.restartsWithoutAnswer = true}, false, ""},
      {"the same, as another kind of light", {.restartsWithoutAnswer = true}, true, ""},
      {"it refuses", {.refuses = 1}, false, "DFU opcode 1 was rejected: 60 01 0a"},
      {"it is silent", {.silentOn = 3}, false, "Timed out waiting for DFU opcode 3 notification"},
  };
  for (const auto& c : cases) {
    prepareLight();
    lamp.firmwareFaults() = c.faults;
    EXPECT_EQ(bring(newer, c.isProtocolSwitch), c.outcome) << c.what;
    // Where the first attempt succeeded, the light no longer waits and the second outcome stays
    // empty. Where it failed, the second must succeed with the fault removed.
    lamp.firmwareFaults() = {};
    // Whatever it was, nothing of it stays.
    const QString second = lamp.isAwaitingFirmware() ? bring(newer) : QString();
    EXPECT_EQ(second, "") << c.what;
    EXPECT_FALSE(lamp.isAwaitingFirmware()) << c.what;
  }
  // Packet 20 falls into the second object, packets 18 to 34, so that one is created a second time
  // while the first is kept.
  prepareLight();
  lamp.firmwareFaults() = {.losesPacket = 20};
  bring(newer);
  EXPECT_EQ(requests.count("01 02 00 10 00 00"), 3);  // One more than there are such objects.
}

TEST_F(DfuTest, HalfOfAnotherImageIsNoObstacle) {
  prepareLight();
  lamp.firmwareFaults().losesLinkAfterPacket = 30;
  EXPECT_NE(bring(newer), "");
  FirmwareImage evenNewer = newer;
  evenNewer.version = 262;
  lamp.firmwareFaults() = {};
  EXPECT_EQ(bring(evenNewer), "");
  // Nothing is resumed here: the init packet and all 42 image packets travel again, because the
  // half in the light belongs to version 261.
  EXPECT_EQ(packets, 1 + 42);
  EXPECT_EQ(lamp.firmware().version, 262);
}

TEST_F(DfuTest, ASystemMayShowTheServicesOfBefore) {
  prepareLight();
  // The two halves of this test fix the limit: with 2 the transfer still succeeds, with 3 it gives
  // up and names the characteristics.
  lamp.faults.showsOldServices = 2;
  EXPECT_EQ(bring(newer), "");

  prepareLight();
  lamp.faults.showsOldServices = 3;
  EXPECT_EQ(bring(newer), "Secure DFU control or packet characteristic unavailable");
}

TEST_F(DfuTest, OneTransferAtATimeAndAnEndWhenSomebodyWantsIt) {
  prepareLight();
  // A package of 100,000 bytes is large enough that the transfer is still running after the 2 s
  // below.
  const DfuPackage package = readDfuPackage(packageOf(newer, 100'000));
  const QFuture<void> first =
      toFuture(dfu->startSecureDfuSession(lamp.address(), package, {}, false));
  home.clock.advance(2s);
  // The address in lower case must count as the same light, and a limit of 0 s means that the
  // refusal has to come at once.
  EXPECT_EQ(outcomeOf(dfu->startSecureDfuSession(lamp.address().toLower(), package, {}, false), 0s),
            "DFU already active");
  dfu->abortSecureDfuSession(lamp.address());
  home.clock.advance(1s);
  ASSERT_TRUE(first.isFinished());
  // Waiting rethrows the stored exception. It needs a future that is not const, hence the copy,
  // which shares its state with first.
  EXPECT_THROW(QFuture(first).waitForFinished(), DfuCancelled);
  EXPECT_FALSE(lamp.isConnected());
  EXPECT_EQ(bring(newer), "");
}

TEST(DfuPackageTest, OnlyAWholePackageIsOne) {
  const QByteArray image = FirmwareImage{"LS05", FirmwareImage::Zigbee, 261}.bytes(5000);
  const DfuPackage package = readDfuPackage(firmwarePackage(image));
  EXPECT_EQ(package.image, image);
  EXPECT_EQ(package.initPacket, initPacketOf(image));

  // The archive has usable entries a and b and an empty c, so a case differs from a good package
  // just by what its manifest says.
  const auto manifest = [](const QByteArray& content) {
    return zipArchive({{"manifest.json", content}, {"a", "init"}, {"b", "image"}, {"c", ""}});
  };
  const auto files = [&manifest](const char* dat, const char* bin) {
    return manifest(QByteArray(R"({"manifest":{"application":{"dat_file":")") + dat +
                    R"(","bin_file":")" + bin + R"("}}})");
  };
  // One entry of 17 MiB, which compresses to very little: the limit has to apply to the unpacked
  // size.
  const QByteArray gigabytes = zipArchive(
      {{"manifest.json", R"({"manifest":{"application":{"dat_file":"a","bin_file":"b"}}})"},
       {"a", "init"},
       {"b", QByteArray(17 * 1024 * 1024, 0)}});
  const struct {
    QByteArray archive;
    const char* problem;
  } cases[] = {
      {"no archive", "The firmware package is no ZIP archive"},
      {firmwarePackage(image).first(2000), "The firmware package is no ZIP archive"},
      {zipArchive({{"a", "init"}}), "DFU ZIP is missing a nonempty manifest.json"},
      {manifest("\xff"), "The DFU manifest is no text"},
      {manifest("{"), "Expected a single Nordic DFU application"},
      {manifest(R"({"manifest":{"application":{},"more":{}}})"),
       "Expected a single Nordic DFU application"},
      {manifest(R"({"manifest":{"softdevice":{}}})"), "DFU manifest is missing the application"},
      {manifest(R"({"manifest":{"application":{"dat_file":1,"bin_file":"b"}}})"),
       "DFU manifest is missing a file name"},
      {files("a", "a"), "DFU application entries must be distinct"},
      {files("manifest.json", "b"), "DFU application entries must be distinct"},
      {files("a", "c"), "DFU ZIP is missing a nonempty c"},
      {files("a", "../b"), "DFU ZIP is missing a nonempty ../b"},
      {gigabytes, "b is too large for a light"},
  };
  for (const auto& c : cases) {
    try {
      readDfuPackage(c.archive);
      // Reached when nothing was thrown, which means that a broken archive was accepted.
      ADD_FAILURE() << c.problem;
    } catch (const DfuFormatError& error) {
      EXPECT_STREQ(error.what(), c.problem);
    }
  }
}

}  // namespace
