/*
 * Gives the picker tests a home whose lamps are simulated and whose clock moves on request. A test
 * opens the picker on a light, which creates the session and finds its wheel, then drags pins and
 * lets time pass; the writes go through the queues to the lamps, whose frames and glow are
 * compared. Opening comes first, because the wheel and the session are null until then.
 */
#pragma once

#include <gtest/gtest.h>

#include "command_requests.h"
#include "light_frame.h"
#include "lights_at_home.h"
#include "picker_session.h"
#include "preferences.h"
#include "reactive_ble_facade.h"

// An open colour picker in a home with simulated lights, judged by what the lights receive.
class PickerAtHome : public testing::Test {
 protected:
  enum { strip, bulb, whiteLamp };  // As the simulated home lists them.

  // Connects the listeners before the lights, waits until the connections have settled, and then
  // forgets the frames of that time, so that a test sees just its own.
  PickerAtHome() {
    home.services.askForColors(bridge);
    for (const auto& lamp : home.plugin->lights()) {
      lights.append(home.know(*lamp));
      QObject::connect(lamp.get(), &SimulatedLight::bytesTravelled, &listener,
                       [this, id = lamp->address()](bool toTheLight, const QByteArray& bytes) {
                         const auto frame = LightFrame::open(bytes);
                         if (toTheLight && frame) heard[id].append(*frame);
                       });
    }
    home.reconnects.onFirstFrameDisplayed();
    home.clock.advance(std::chrono::seconds(20));
    heard.clear();
  }
  ~PickerAtHome() override { close(); }

  // The tag of the standard wheel finds the controller that the session has put into the
  // container. The canvas of 400 pixels gives the wheel a radius of 200, which has to be known
  // before a pin can be placed.
  void open(int light) {
    session = PickerSession::open(container, lights[light], services, writer);
    wheel = container.find<ColorWheelController>(PickerSession::tagOf(WheelKind::Standard));
    wheel->palette()->setCanvas({.size = 400, .left = 10, .top = 60});
  }
  // Lets go of the wheel before the session and the container it came from, then gives what is
  // still under way 30 seconds to end. The destructor calls it too, while all members still exist;
  // a second call finds the pointers null already.
  void close() {
    wheel.reset();
    session.reset();
    container.clear();
    home.clock.advance(std::chrono::seconds(30));
  }
  ColorPickerCoordinator& picker() { return *session->coordinator(); }

  // From where the pin lies, in steps of 10 ms.
  void drag(int slot, QPointF to, Clock::Milliseconds time = std::chrono::milliseconds(100),
            const QList<ColorPickerElementId>& onto = {}) {
    const QPointF from = wheel->palette()->pin(slot)->point.displayPoint;
    // A failed assertion leaves this function but not the test that called it.
    ASSERT_TRUE(wheel->beginDrag(slot));
    // 100 ms make ten steps, the third of which lies at three tenths of the way; the last one
    // reaches the goal exactly. Below 10 ms there is no step, just the drop.
    const int steps = int(time.count() / 10);
    for (int i = 1; i <= steps; ++i) {
      wheel->dragTo(from + (to - from) * i / steps);
      home.clock.advance(std::chrono::milliseconds(10));
    }
    wheel->finishDrag(to, onto);
  }
  void settle() { home.clock.advance(std::chrono::seconds(2)); }

  SimulatedLight& lamp(int index) { return home.plugin->light(index); }
  QStringList commandsTo(int index) {
    QStringList codes;
    for (const LightFrame& frame : heard[lamp(index).address()]) {
      codes.append(QString::number(frame.command, 16).rightJustified(4, u'0'));
    }
    return codes;
  }
  // The first of its colours as it shows them, in hexadecimal numbers.
  QString glowOf(int index) {
    // A colour takes four bytes, hence eight digits.
    return QString::fromLatin1(lamp(index).glow().colors.left(4).toHex());
  }

  // One pixel of the wheel is at most so much of a colour's numbers.
  void expectGlow(int index, const QList<quint32>& colors) {
    const QByteArray shown = lamp(index).glow().colors;
    // Keeps the reads below within the bytes that the lamp shows.
    ASSERT_GE(shown.size(), colors.size() * 4);
    for (int i = 0; i < colors.size(); ++i) {
      const auto number = [&](int at) {
        // The high byte comes first. Without the cast a byte from 0x80 up could count as negative
        // and spoil the sum.
        return quint8(shown[i * 4 + at]) << 8 | quint8(shown[i * 4 + at + 1]);
      };
      EXPECT_NEAR(number(0), colors[i] >> 16, 0x180) << "x of colour " << i;
      EXPECT_NEAR(number(2), colors[i] & 0xffff, 0x180) << "y of colour " << i;
    }
  }

  // The light under each pin of the active one shines in the pin's colour.
  void expectPinsTellTheTruth() {
    const QString id = picker().activeDevice()->deviceId();
    const auto& lamps = home.plugin->lights();
    const auto lamp = std::find_if(lamps.begin(), lamps.end(),
                                   [&](const auto& other) { return other->address() == id; });
    const WheelPalette& palette = *wheel->palette();
    for (const int slot : palette.grouping().groupKeys()) {
      EXPECT_EQ((*lamp)->glow().colors.mid(slot * 4, 4).toHex(),
                encodeBleXyColor(palette.state().points[slot].xy).toHex())
          << "colour " << slot;
    }
  }

  ColorBridge bridge;
  LightsAtHome home;
  DeviceList lights;
  // Filed under the lamp's address, which is also the id of its light object.
  QHash<QString, QList<LightFrame>> heard;
  QObject listener;
  LightRegistry registry{home.devices, home.status};
  LightLoans loans{home.devices, home.status, home.services};
  ReactiveBleFacade queues{std::make_unique<ReactiveBlePlatform>(), home.clock};
  DeviceColorWriter writer{queues};
  // A folder of its own for each test, removed afterwards, so that no preferences pass from one
  // test to the next.
  QTemporaryDir folder;
  Preferences preferences{folder.filePath(QStringLiteral("preferences.json"))};
  PickerServices services{bridge, home.devices,  home.status, registry,
                          loans,  home.services, preferences};
  Container container;
  std::shared_ptr<PickerSession> session;
  std::shared_ptr<ColorWheelController> wheel;
};
