/*
 * Speaks to simulated lights in raw frames, so that commands and answers stand here as hexadecimal
 * text. The fixture writes sealed frames to one light, collects what it notifies, and does the
 * handshake that most commands need first. A frame with an empty payload asks, one with a payload
 * mostly sets. Time passes only when a test moves the stepped clock, which is how timers, energy
 * and alarms are tried. The later tests go through the plug-in instead, for what it keeps in
 * files: the lights' memory and the packet log.
 */
#include "simulated_light.h"

#include <gmock/gmock.h>

#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QTemporaryDir>

#include "simulated_ble_plugin.h"

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

// The other side of a light, in plain bytes.
class SimulatedLightTest : public testing::Test {
 protected:
  // Each notification becomes one line, command and payload in hex: "0009 01". Bytes that do not
  // open as a frame are kept as "raw " and their hex.
  SimulatedLightTest() {
    QObject::connect(&light, &SimulatedLight::notified, [this](const QByteArray& bytes) {
      const auto frame = LightFrame::open(bytes);
      heard.append(frame ? bytesOf(frame->command).toHex() + ' ' + frame->payload.toHex()
                         : "raw " + bytes.toHex());
    });
  }

  // Takes the answer out of what was heard.
  QByteArray send(uint16_t command, const char* payload = "") {
    // Whatever was heard before is dropped, so the last line belongs to this write. `mid(5)` cuts
    // off the four digits of the command and the space: "0009 01" becomes "01". Silence gives an
    // empty text, and so does an answer without payload.
    heard.clear();
    light.write(LightFrame{command, QByteArray::fromHex(payload)}.seal());
    return heard.isEmpty() ? QByteArray() : heard.takeLast().mid(5);
  }

  // Both sides prove that they know the addend. The test sends the number 1, and the last four
  // bytes of the answer must be (1 + addend) << 3. The first four are the light's own number,
  // which the test treats in the same way and sends back. This begins with a new connection, so it
  // also serves after the light has dropped one.
  void authenticate() {
    light.connectLink();
    light.write("\1");
    const QByteArray answer = QByteArray::fromHex(send(0x0001, "0000000100000000"));
    ASSERT_EQ(answer.size(), 8);
    EXPECT_EQ(longAt(answer, 4), (1 + keys.authAddend) << 3);
    const uint32_t proof = (longAt(answer, 0) + keys.authAddend) << 3;
    send(0x0001, bytesOf(proof).toHex());
  }

  SteppedClock clock;
  // Used to build `light`, hence declared before it, and again by `authenticate()` to work out the
  // proofs.
  LightKeys keys;
  SimulatedLight light{simulatedRoster()[0], keys, clock};
  QList<QByteArray> heard;
};

TEST_F(SimulatedLightTest, ObeysOnlyThoseWhoProveThemselves) {
  light.connectLink();
  EXPECT_EQ(send(0x0009), "") << "a stranger hears nothing";
  send(0x0001, "0000000100000000");
  // A made-up proof instead of the one worked out from the light's number.
  send(0x0001, "12345678");
  EXPECT_FALSE(light.isConnected()) << "a liar is thrown out";
  authenticate();
  EXPECT_EQ(send(0x0009), "01");
  light.disconnectLink();
  light.connectLink();
  EXPECT_EQ(send(0x0009), "") << "trust ends with the connection";
}

TEST_F(SimulatedLightTest, ShowsWhatItIsTold) {
  authenticate();
  // Each row sends `payload` to `command`, then asks `question` and compares the answer. The rows
  // build on each other: the light is off after the first, and it is a brightness that brings it
  // back on. 0x1388 is 5000 of 10000, thus a half. Two colours fill five points: the first has
  // one, and the second is repeated over the other four.
  const struct {
    const char* what;
    uint16_t command;
    const char* payload;
    uint16_t question;
    const char* answer;
  } steps[] = {
      {"off", 0x0009, "00", 0x0009, "00"},
      {"half as bright", 0x0002, "1388", 0x0002, "1388"},
      {"which switches it on", 0x0002, "1388", 0x0009, "01"},
      {"warm white", 0x0004, "0a8c", 0x0004, "0a8c03e84e20"},
      {"in white mode", 0x0004, "0a8c", 0x0012, "01"},
      {"two colours", 0x0003, "1111111122222222", 0x0003,
       "1111111122222222222222222222222222222222"},
      {"in colour mode", 0x0003, "11111111", 0x0012, "02"},
      {"an effect", 0x0011, "02fe0601500d5439", 0x0011, "02fe0601500d5439"},
      {"in effect mode", 0x0011, "02fe0601500d5439", 0x0012, "03"},
      {"a scene, with how it plays", 0x000E, "11111111fe0901", 0x0003,
       "1111111111111111111111111111111111111111fe0901"},
      {"a scene has no mode of its own", 0x000D, "fe03", 0x0012, "00"},
      {"a timer", 0x000F, "65f00000011401000102", 0x000F, "00000000000000000000"},
      {"its last word on power", 0x000B, "c80fa0", 0x000B, "c80fa0"},
  };
  for (const auto& step : steps) {
    EXPECT_EQ(send(step.command, step.payload), "") << step.what << ": writes have no answer";
    // A question about timers must name a slot. The row's timer goes into slot 2, its last byte,
    // while slot 0 is asked for, so the answer is an empty slot: ten zero bytes.
    const char* selector = step.question == 0x000F ? "00" : "";
    EXPECT_EQ(send(step.question, selector), step.answer) << step.what;
  }
}

TEST_F(SimulatedLightTest, DancesWithoutForgettingItsColors) {
  authenticate();
  send(0x0003, "11111111");
  EXPECT_EQ(send(0x0029, "ff60500d543901"), "01");
  // Six of the seven bytes sent are kept as music; the last is not among them. The colour set
  // before is still there when asked for.
  EXPECT_EQ(light.glow().music.toHex(), "ff60500d5439");
  EXPECT_TRUE(send(0x0003).startsWith("11111111"));
  send(0x0028, "00");
  EXPECT_TRUE(light.glow().music.isEmpty());
}

TEST_F(SimulatedLightTest, WakesAndSleepsByItsOwnClock) {
  authenticate();
  send(0x0009, "00");
  // Sets the light's own clock, from which the timers below are counted.
  send(0x0010, "65f00000");
  const QByteArray inAnHour = bytesOf(uint32_t(0x65F00000 + 3600)).toHex();
  // After the time come 01 to wake, 0a for ten minutes of brightening, and at the end 01 for
  // enabled and 02 for the slot.
  send(0x000F, inAnHour + "010a01000102");
  clock.advance(59min);
  EXPECT_FALSE(light.glow().on);
  heard.clear();
  clock.advance(1min);
  // At the hour the light reports by itself that it is on and in mode 05. Five minutes later it
  // has half its brightness, after ten all of it.
  EXPECT_THAT(heard, ElementsAre("0009 01", "0012 05"));
  clock.advance(5min);
  EXPECT_NEAR(light.glow().brightness, 0.5, 0.02);
  clock.advance(5min);
  EXPECT_EQ(light.glow().brightness, 1);
  // The same timer comes back with its enabled byte changed from 01 to 00.
  EXPECT_EQ(send(0x000F, "02"), inAnHour + "010a01000002") << "it has run and is off";

  const QByteArray inTwoHours = bytesOf(uint32_t(0x65F00000 + 7200)).toHex();
  send(0x000F, inTwoHours + "020a03000103");
  // 70 minutes have passed since the clock was set, so this makes 130: the two hours until the
  // timer starts and the ten minutes it takes to go dark.
  clock.advance(1h);
  EXPECT_FALSE(light.glow().on);
  EXPECT_EQ(send(0x0012), "04");
}

TEST_F(SimulatedLightTest, CountsWhatItUses) {
  authenticate();
  send(0x0002, "1388");
  // Power and energy travel as whole numbers, 10000 to the unit. Half brightness draws 12 watts.
  EXPECT_EQ(send(0x0020), bytesOf(uint32_t(12 * 10000)).toHex());
  clock.advance(24h);
  // 12 watts for 24 hours are 0.288 kWh. Midnight falls halfway through, so this day and the one
  // before, asked for with 01, have 0.144 each, while 0x0022 gives the sum.
  EXPECT_EQ(send(0x0021), bytesOf(uint32_t(0.144 * 10000)).toHex());
  EXPECT_EQ(send(0x0023, "01"), bytesOf(uint32_t(0.144 * 10000)).toHex());
  EXPECT_EQ(send(0x0022), bytesOf(uint32_t(0.288 * 10000)).toHex());
  EXPECT_EQ(send(0x0024), "01");
  EXPECT_EQ(send(0x0022), "00000000");
}

TEST_F(SimulatedLightTest, TellsWhatAHandHasChanged) {
  authenticate();
  heard.clear();
  light.operate({light_command::Power, QByteArray(1, 0)});
  light.operate({light_command::Color, QByteArray(4, 0x11)});
  // One colour is reported for all five points, which makes 40 digits. It also changes the mode
  // and switches the light on again, and each change has its own notification.
  EXPECT_THAT(heard, ElementsAre("0009 00", "0003 " + QByteArray(40, '1'), "0012 02", "0009 01"));
}

TEST_F(SimulatedLightTest, ForgetsEverythingOnlyWhenToldProperly) {
  authenticate();
  // Names are taken in pairs and the second of each pair is compared, both here and after the
  // reset.
  light.nextAdvertisedName();
  EXPECT_EQ(light.nextAdvertisedName(), "Shelf strip");
  send(0x000A, "00000001");
  EXPECT_TRUE(light.isConnected());
  send(0x000A, "52534554");
  EXPECT_FALSE(light.isConnected());
  light.nextAdvertisedName();
  // The given name is gone; the four digits are the end of the light's address.
  EXPECT_EQ(light.nextAdvertisedName(), "vantrel (1A2B)");
}

TEST_F(SimulatedLightTest, ReturnsToTheMainsAsItWasTold) {
  authenticate();
  send(0x0004, "0a8c");
  // 0x7f is 127 of 254, exactly the 0.5 expected below, and the other four bytes are a colour. The
  // light is made white first, so the colour mode after `plugIn()` can come only from this
  // setting.
  send(0x000B, "7f500d5439");
  light.unplug();
  EXPECT_FALSE(light.isAdvertising());
  light.plugIn();
  EXPECT_EQ(light.glow().mode, SimulatedLamp::Mode::Color);
  EXPECT_EQ(light.glow().brightness, 0.5);
}

TEST_F(SimulatedLightTest, FailsOnDemand) {
  authenticate();
  // Matches the command together with the start of its payload: 0x0023 stays silent for 05 but
  // still answers for 04.
  light.faults.silentOn = {QByteArray::fromHex("002305")};
  EXPECT_NE(send(0x0023, "04"), "");
  EXPECT_EQ(send(0x0023, "05"), "");
  light.faults.badChecksum = true;
  send(0x0009);
  // The write that is too long does not count: "1" and "2" are the first two, and "3" is the
  // third, which loses the link.
  light.faults.losesLinkAtWrite = 3;
  light.disconnectLink();
  light.connectLink();
  EXPECT_EQ(light.write("1"), SimulatedLight::WriteAnswer::Taken);
  EXPECT_EQ(light.write(QByteArray(245, 1)), SimulatedLight::WriteAnswer::TooLong);
  EXPECT_EQ(light.write("2"), SimulatedLight::WriteAnswer::Taken);
  EXPECT_EQ(light.write("3"), SimulatedLight::WriteAnswer::LinkLost);
}

TEST_F(SimulatedLightTest, KnowsOnlyWhatItsKindCanDo) {
  // `model` is the place in the roster: 0 is the strip, 1 the bulb, 2 the white lamp and 3 the
  // switch.
  const struct {
    const char* what;
    int model;
    uint16_t question;
    bool answers;
  } cases[] = {
      {"a bulb has colours", 1, 0x0003, true},
      {"a bulb measures nothing", 1, 0x0020, false},
      {"a white lamp has no colours", 2, 0x0003, false},
      {"a white lamp has warmth", 2, 0x0004, true},
      {"a switch has a type", 3, 0x0014, true},
      {"a switch does not shine", 3, 0x0002, false},
      {"a strip is no switch", 0, 0x0014, false},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(simulatedRoster()[c.model].understands(c.question), c.answers) << c.what;
  }
}

TEST(LightMemory, ALightIsTheSameAfterARestart) {
  const QTemporaryDir folder;
  const QString path = folder.filePath("lights");
  SteppedClock clock;
  const LightFrame effect{0x0011, QByteArray::fromHex("02fe0601500d5439")};
  {
    // Lives only in this block, as if the program were closed before the next plug-in reads the
    // same file.
    SimulatedBlePlugin lights(clock);
    lights.keepMemoryIn(path);
    lights.light(0).operate(effect);
    lights.light(0).operate({0x000F, QByteArray::fromHex("75f00000011401000102")});
    lights.light(0).connectLink();
    lights.light(0).write("\1");
    clock.advance(1h);
  }
  SimulatedBlePlugin lights(clock);
  lights.keepMemoryIn(path);
  EXPECT_EQ(lights.light(0).glow().effect, effect.payload);
  EXPECT_EQ(lights.light(0).glow().mode, SimulatedLamp::Mode::Effect);
  // The link was open when the first plug-in went, but a connection is not remembered.
  EXPECT_TRUE(lights.light(0).isAdvertising());

  // A file cut short is not half believed: the light starts in white mode, although the effect had
  // been saved.
  QFile(path).resize(100);
  SimulatedBlePlugin others(clock);
  others.keepMemoryIn(path);
  EXPECT_EQ(others.light(0).glow().mode, SimulatedLamp::Mode::White) << "as good as new";
}

TEST(LightMemory, AnAlarmRingsWhileTheProgramIsClosed) {
  // The alarm starts after 60 minutes and takes ten. After 59 the light still has its 3000 of
  // 10000, after 65 it is halfway, and after 48 hours it is long done. Halfway means 0.5 and not
  // 0.65, so it brightens from dark and not from the 0.3 it had.
  const struct {
    const char* what;
    std::chrono::minutes closedFor;
    double brightness;
  } cases[] = {
      {"not yet", 59min, 0.3},
      {"in the middle of it", 65min, 0.5},
      {"long ago", 48h, 1},
  };
  for (const auto& c : cases) {
    const QTemporaryDir folder;
    SteppedClock clock;
    {
      SimulatedBlePlugin lights(clock);
      lights.keepMemoryIn(folder.filePath("lights"));
      lights.light(0).operate({light_command::Brightness, bytesOf(uint16_t(3000))});
      const auto inAnHour = uint32_t(clock.now().toSecsSinceEpoch() + 3600);
      lights.light(0).operate({0x000F, bytesOf(inAnHour) + QByteArray::fromHex("010a01000100")});
    }
    // No plug-in exists while this time passes; the next one has to work out from its file what
    // happened meanwhile.
    clock.advance(c.closedFor);
    SimulatedBlePlugin lights(clock);
    lights.keepMemoryIn(folder.filePath("lights"));
    EXPECT_NEAR(lights.light(0).glow().brightness, c.brightness, 0.01) << c.what;
    clock.advance(1h);
    // One more hour takes even the first case to 119 minutes, past the end at 70.
    EXPECT_EQ(lights.light(0).glow().brightness, 1) << c.what;
  }
}

TEST(PacketLog, NotesEachPacketAsALine) {
  const QTemporaryDir folder;
  const QString path = folder.filePath("lights.jsonl");
  SteppedClock clock;
  SimulatedBlePlugin lights(clock);
  lights.keepLogIn(path);
  lights.light(0).connectLink();
  lights.light(0).write("\1");
  lights.light(0).write(LightFrame{0x0009, "\1"}.seal());
  QFile file(path);
  ASSERT_TRUE(file.open(QIODevice::ReadOnly));
  QStringList lines;
  while (!file.atEnd()) {
    const QJsonValue line(QJsonDocument::fromJson(file.readLine()).object());
    lines.append(line["light"].toString() + ' ' + line["direction"].toString() + ' ' +
                 line["command"].toString() + ' ' + line["payload"].toString());
  }
  // The first write is a bare byte and not a frame, so its command is empty and two spaces meet.
  // Packets are noted even though nobody has authenticated.
  EXPECT_THAT(lines,
              ElementsAre("C4:5D:83:10:1A:2B toLight  01", "C4:5D:83:10:1A:2B toLight 0009 01"));
}

}  // namespace
