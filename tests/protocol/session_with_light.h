#pragma once

#include <gtest/gtest.h>

#include <QRegularExpression>

#include "meet_light.h"
#include "simulated_ble_plugin.h"

using namespace std::chrono_literals;

// The application's session with one light of a simulated room.
class SessionWithLight : public testing::Test {
 protected:
  explicit SessionWithLight(size_t place = 0) : place_(place) {
    QObject::connect(&lamp(), &SimulatedLight::bytesTravelled, [this](bool toTheLight, auto bytes) {
      if (!toTheLight) return;
      const auto frame = LightFrame::open(bytes);
      heard << QString::fromLatin1(
          (frame ? bytesOf(frame->command) + frame->payload : bytes).toHex());
    });
  }

  // Nothing that still waits may outlive the clock.
  void TearDown() override { clock.advance(60s); }

  // Returns what went wrong.
  QString meet(Clock::Milliseconds time = 20s) { return failureOf(run(meetLight(device), time)); }

  template <typename T>
  QFuture<T> run(QCoro::Task<T> task, Clock::Milliseconds time = 1s) {
    const QFuture<T> result = toFuture(std::move(task));
    clock.advance(time);
    return result;
  }
  template <typename T>
  static QString failureOf(QFuture<T> result) {
    if (!result.isFinished()) return QStringLiteral("not finished");
    try {
      result.waitForFinished();
      return {};
    } catch (const std::exception& error) {
      return QString::fromUtf8(error.what());
    }
  }

  // What the light has been told since, in hex: the code, then the payload.
  QStringList takeHeard(const QString& start = {}) {
    return std::exchange(heard, {}).filter(QRegularExpression(u'^' + start));
  }
  SimulatedLight& lamp() { return plugin->light(place_); }

  SteppedClock clock;
  std::shared_ptr<SimulatedBlePlugin> plugin = std::make_shared<SimulatedBlePlugin>(clock);
  BleAdapterFactory adapters{plugin, clock};
  LightServices services{clock, &adapters};

 private:
  const size_t place_;

 protected:
  QStringList heard;
  std::shared_ptr<BleDevice> device =
      BleDevice::create(lamp().model().icon, lamp().address(), lamp().model().name, services);
};
