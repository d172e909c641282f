/*
 * Checks that a QML item reaches the gradient through the engine that made it, and gets none until
 * a bridge is attached to that engine.
 */
#include <gtest/gtest.h>

#include <QQmlComponent>
#include <QQmlEngine>

#include "color_bridge.h"
#include "palette_resampling.h"
#include "picker_gradient.h"
#include "smooth_gradient.h"

TEST(ColorBridge, ItemsFindItBehindTheirEngine) {
  QQmlEngine engine;
  QQmlComponent component(&engine);
  component.setData("import QtQml; QtObject {}", {});
  const std::unique_ptr<QObject> item(component.create());
  EXPECT_FALSE(ColorBridge::gradientFor(item.get())) << "an item in a test of its own";

  const QList<QColor> ends{QColor(255, 0, 0), QColor(0, 0, 255)};
  ColorBridge colors;
  colors.attachTo(engine);
  const WheelGradient gradient = ColorBridge::gradientFor(item.get());
  ASSERT_TRUE(gradient);
  EXPECT_EQ(gradient(ends, 5), buildNativePickerGradient(colors.mapper, colors.paths, ends, 5));
  // Differs from plain mixing, which shows that the gradient handed in was really used.
  EXPECT_NE(smoothGradientColors(ends, gradient), resamplePalette(ends, 5));
}
