#pragma once

#include <gtest/gtest.h>

#include "firmware_image.h"
#include "lights_at_home.h"
#include "windows_dfu_service.h"

using namespace std::chrono_literals;

// A home whose first light can take firmware.
class FirmwareHome : public testing::Test {
 protected:
  // As the vendor hands it out. The light reports 260 before.
  static QByteArray packageOf(const FirmwareImage& image, qsizetype size = 10'000) {
    return firmwarePackage(image.bytes(size));
  }

  // The light knows us and shines.
  std::shared_ptr<BleDevice> meetLight() {
    const auto light = home.know(lamp);
    home.reconnects.onFirstFrameDisplayed();
    home.clock.advance(20s);
    EXPECT_TRUE(light->isAuthorized());
    return light;
  }

  // What came of it: empty for success.
  template <typename T>
  QString outcomeOf(QCoro::Task<T> task, Clock::Milliseconds time = 60s) {
    QFuture<T> result = toFuture(std::move(task));
    home.clock.advance(time);
    if (!result.isFinished()) return QStringLiteral("still under way");
    try {
      result.waitForFinished();
      return {};
    } catch (...) {
      return describe(std::current_exception());
    }
  }

  LightsAtHome home;
  SimulatedLight& lamp = home.plugin->light(0);
};
