#include "session_with_light.h"

#include "bluetooth_errors.h"

namespace {

using LightSessionTest = SessionWithLight;

TEST_F(LightSessionTest, LearnsAllThatTheLightIsAndShows) {
  lamp().operate({light_command::Color, QByteArray::fromHex("500d5439")});
  EXPECT_EQ(meet(), "");
  EXPECT_TRUE(device->isAuthorized());
  EXPECT_TRUE(device->isLightModeConfirmed());
  ASSERT_TRUE(device->deviceInfo());
  EXPECT_EQ(device->deviceInfo()->modelNumber, QString::fromLatin1(lamp().model().number));
  EXPECT_EQ(device->pickedColors().value_or(QList<PickedColor>()).size(), 5);
  EXPECT_TRUE(device->capabilities().supports2ByteBrightness());
  EXPECT_EQ(device->capabilities().phoneMicrophoneRhythmSupport(), CapabilitySupport::Supported);
  EXPECT_EQ(device->capabilities().musicModeColorSupport(), CapabilitySupport::Supported);
  EXPECT_EQ(device->capabilities().rhythmSegmentCount(), lamp().model().segments);
  EXPECT_EQ(device->temperatureMaximum(), 20000);
  EXPECT_TRUE(device->power());
}

TEST_F(LightSessionTest, AsksInTheOrderThatLightsExpect) {
  lamp().operate({light_command::Color, QByteArray::fromHex("500d5439")});
  meet();
  const QStringList told = takeHeard();
  QStringList codes;
  for (const QString& command : told.mid(1)) codes << command.left(4);
  EXPECT_EQ(told.first(), "01") << "the wish to pair, without a frame";
  EXPECT_EQ(codes.join(' '),
            "0001 0001 0010 0012 0009 0002 0003 0005 0006 0007 0008 0013 0013 000b 0018 "
            "0019 0020 0025 0027 0028 0030 0031");
  EXPECT_EQ(told[1].size(), 4 + 16);
  EXPECT_EQ(told[2].size(), 4 + 8);
}

TEST_F(LightSessionTest, ALightThatHidesItsModeIsAskedForEverything) {
  lamp().faults.silentOn = {bytesOf(uint16_t(light_command::Mode))};
  meet();
  EXPECT_EQ(takeHeard("00(11|04|03)"), QStringList({"0011", "0004", "0003"}));
  EXPECT_FALSE(device->lightMode());
  EXPECT_EQ(device->capabilities().rhythmSegmentCount(), lamp().model().segments);
}

// Also when some of the questions get lost on the way to it.
TEST_F(LightSessionTest, AsksAgainForWhatTheRadioHasLost) {
  for (const int oneIn : {2, 3, 5}) {
    lamp().operate({light_command::Brightness, QByteArray::fromHex("40")});
    lamp().faults.losesOneWriteIn = oneIn;
    EXPECT_EQ(meet(1min), "");
    EXPECT_TRUE(device->power()) << oneIn;
    EXPECT_NEAR(device->brightness(), 64 / 254.0, 0.01) << oneIn;
    EXPECT_TRUE(device->deviceInfo()) << oneIn;
    EXPECT_EQ(device->capabilities().musicModeColorSupport(), CapabilitySupport::Supported);
    run(device->session().disconnect());
  }
}

// In its answers to the questions for colours and effects a light repeats what it was told.
TEST_F(LightSessionTest, ALightIsAsBrightAsItSaysItself) {
  const struct {
    const char* what;
    uint16_t command;
    const char* payload;
  } cases[] = {
      {"a scene", light_command::CustomScene, "500d5439500d5439500d5439500d5439500d5439f20601"},
      {"a candle", light_command::Effect, "01f20601500d5439"},
  };
  for (const auto& c : cases) {
    lamp().operate({c.command, QByteArray::fromHex(c.payload)});
    lamp().operate({light_command::Brightness, QByteArray::fromHex("17")});
    meet();
    EXPECT_NEAR(device->brightness(), 23 / 254.0, 0.005) << c.what;
    device->session().schedulePostAuthInit();  // As when the window comes back.
    clock.advance(20s);
    EXPECT_NEAR(device->brightness(), 23 / 254.0, 0.005) << c.what;
    run(device->session().disconnect());
  }
}

QString& collectedLog() {
  static QString log;
  return log;
}

TEST_F(LightSessionTest, SetupCodesStayOutOfTheLog) {
  collectedLog().clear();
  const auto before = qInstallMessageHandler(
      [](QtMsgType, const QMessageLogContext&, const QString& line) { collectedLog() += line; });
  meet();
  lamp().say(encodeBlePacket(CommandType::GetPinCode, "31415926"));
  // The checksum is wrong, the code is not.
  lamp().say(encodeBlePacket(CommandType::MatterPairingCode, "27182818284").chopped(1) + 'x');
  clock.advance(1s);
  qInstallMessageHandler(before);
  ASSERT_TRUE(device->matterPairingCode());
  const QString log = collectedLog() + device->diagnosticTrailText();
  ASSERT_TRUE(log.contains("redacted"));
  for (const QString& code : {*device->matterPairingCode(), *device->matterQrCode(),
                              QString("31415926"), QString("27182818284")}) {
    EXPECT_FALSE(log.contains(code));
    EXPECT_FALSE(log.contains(QString::fromLatin1(code.toLatin1().toHex())));
    EXPECT_FALSE(log.contains(QString::fromLatin1(code.toLatin1().toHex(' '))));
  }
}

TEST_F(LightSessionTest, ASliderSendsSeldomAndItsLastValueArrives) {
  meet();
  takeHeard();
  for (int i = 1; i <= 1000; ++i) {
    device->setBrightness(i / 1250.0);
    clock.advance(2ms);
  }
  clock.advance(1s);
  const QStringList writes = takeHeard("0002");
  EXPECT_LE(writes.size(), 21);
  EXPECT_GE(writes.size(), 15) << "the light follows the finger";
  EXPECT_NEAR(lamp().glow().brightness, 0.8, 0.001);
}

TEST_F(LightSessionTest, TurnsAwayALightThatCannotProveItself) {
  lamp().faults.wrongProof = true;
  EXPECT_EQ(meet(), "Authentication rejected by device");
  EXPECT_FALSE(device->isAuthorized());
  EXPECT_EQ(takeHeard().size(), 2) << "nothing after the challenge";
}

TEST_F(LightSessionTest, BelievesNobodyBeforeTheProof) {
  const auto talk = [this] {
    lamp().say(encodeBlePacket(CommandType::SwitchType, QByteArray(1, 1)));
    lamp().say(QByteArray::fromHex("7f30010000030000f301020304050607222222222222222234120f00"));
    clock.advance(1s);
  };
  run(device->session().connect(), 5s);
  run(device->session().setupProtocolChannel());
  talk();
  EXPECT_FALSE(device->switchType());
  EXPECT_FALSE(device->rhythmGroup().snapshot().status);

  run(device->session().pairRequest());
  run(device->session().authenticate());
  talk();
  EXPECT_TRUE(device->switchType());
  EXPECT_TRUE(device->rhythmGroup().snapshot().status);
}

TEST_F(LightSessionTest, TheCodeToScanLeadsToNoWebPage) {
  meet();
  const std::optional<QString> own = device->matterQrCode();
  ASSERT_TRUE(own);
  lamp().say(encodeBlePacket(CommandType::MatterQRCode, "https://a.example/free"));
  clock.advance(1s);
  EXPECT_EQ(device->matterQrCode(), own);
}

TEST_F(LightSessionTest, ALostLinkEndsEveryWait) {
  lamp().faults.losesLinkAtWrite = 2;  // The challenge.
  EXPECT_NE(meet(4s), "not finished") << "without waiting for the answer's limit";
  EXPECT_EQ(device->sessionState(), BleDeviceState::Offline);
  EXPECT_TRUE(device->needsReconnect());
}

TEST_F(LightSessionTest, TheSupportReadsWhatEndedAProbe) {
  const auto tells = [this](const char* text) {
    return device->diagnosticTrailText().contains(QLatin1String(text));
  };
  meet(0ms);
  for (int i = 0; i < 2000 && !tells("capabilityProbe sending command="); ++i) clock.advance(10ms);
  clock.advance(50ms);  // Until it has the question.
  lamp().unplug();
  clock.advance(200ms);
  EXPECT_TRUE(tells("capabilityProbe stopped epoch=")) << qPrintable(device->diagnosticTrailText());
}

TEST_F(LightSessionTest, ASilentLightFailsWithATimeout) {
  lamp().unplug();
  const QString failure = meet(60s);
  EXPECT_TRUE(isTimeoutFailureText(failure)) << failure.toStdString();
  EXPECT_EQ(device->lastConnectionFailureReason(), failure);
  EXPECT_TRUE(device->needsReconnect());
}

TEST_F(LightSessionTest, ADisconnectionOverridesAConnectionUnderWay) {
  lamp().unplug();
  const QFuture<void> connection = run(device->session().connect());
  run(device->session().disconnect(), 5s);
  EXPECT_EQ(failureOf(connection), "Stale connection attempt");
  EXPECT_FALSE(device->needsReconnect());
}

TEST_F(LightSessionTest, WritesDownWhatALightCanDoOnlyWhenThatIsNew) {
  meet();
  int writes = 0;
  QObject::connect(&services, &LightServices::capabilitiesTold, [&writes] { ++writes; });
  const QByteArray frame(7, 1);
  for (int i = 0; i < 20; ++i) {
    run(device->session().send(BlePacket(CommandType::PhoneMicrophoneRhythm, frame)), 50ms);
  }
  EXPECT_EQ(writes, 0) << "each frame of music is acknowledged";
  lamp().say(encodeBlePacket(CommandType::GetRhythmSegmentCount, QByteArray(1, 30)));
  clock.advance(50ms);
  EXPECT_EQ(writes, 1);
}

}  // namespace
