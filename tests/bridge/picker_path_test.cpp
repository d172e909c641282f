/*
 * Holds the path through the picker's pins to the same shape whether it comes from the library or
 * from the program's own fallback, then checks that frames give their stops the colours the mapper
 * gives. ColorBridge ties the parts together: its sessions must know a special session before its
 * paths can build a frame for it.
 */
#include "picker_path.h"

#include <gmock/gmock.h>

#include "color_bridge.h"

namespace {

double distance(QPointF a, QPointF b) { return std::hypot(a.x() - b.x(), a.y() - b.y()); }

const QList<QPointF> pins{{0.8, 0}, {0, 0.6}, {-0.7, -0.2}};

}  // namespace

TEST(PickerPath, LeadsSmoothlyThroughAllPins) {
  ColorBridge colors;
  for (const PickerPath& path :
       {colors.paths.buildPickerPath(pins), buildPickerPathFallback(pins)}) {
    EXPECT_EQ(path.inputs, pins);
    ASSERT_EQ(path.controls.size(), 5);
    ASSERT_EQ(path.samples.size(), 81);
    EXPECT_LT(distance(path.samples.first(), pins.first()), 1e-9);
    EXPECT_LT(distance(path.samples.last(), pins.last()), 1e-9);
    for (int j = 1; j < path.samples.size(); ++j) {
      EXPECT_LT(distance(path.samples[j], path.samples[j - 1]), 0.1) << "no jump at " << j;
    }
    for (const QPointF pin : pins) {
      // Inner pins need only lie near a sample, since samples fall at fixed steps along the curve;
      // the two ends must match exactly.
      EXPECT_TRUE(std::ranges::any_of(path.samples, [&](QPointF sample) {
        return distance(sample, pin) < 0.03;
      })) << pin.x();
    }
  }
}

TEST(PickerPath, IsThereForAnyNumberOfPins) {
  ColorBridge colors;
  EXPECT_EQ(colors.paths.buildPickerPath({}), PickerPath());
  EXPECT_EQ(colors.paths.buildPickerPath({{1, 0}}).samples, QList<QPointF>({{1, 0}}));
  // Nine pins go to the fallback, so both results are equal in full.
  EXPECT_EQ(colors.paths.buildPickerPath(pins + pins + pins),
            buildPickerPathFallback(pins + pins + pins))
      << "more than the library takes";
  EXPECT_EQ(buildPickerPathFallback({{1, 0}}).controls.size(), 5);
}

TEST(PickerPath, OwnPathGoesRoundTheMiddleUnlessAPinLiesThere) {
  const struct {
    const char* what;
    // The straight midpoint of opposite pins would be (0, 0); the expected (0, -0.5) keeps their
    // radius of 0.5. A pin in the centre has no direction, so there the plain midpoint (0, 0.4)
    // holds.
    QPointF from, to, middle;
  } cases[] = {
      {"opposite pins", {0.5, 0}, {-0.5, 0}, {0, -0.5}},
      {"a pin in the middle", {0, 0}, {0, 0.8}, {0, 0.4}},
  };
  for (const auto& c : cases) {
    EXPECT_LT(distance(buildPickerPathFallback({c.from, c.to}).controls[2], c.middle), 1e-9)
        << c.what;
  }
  // Pins that all coincide leave no curve to sample, and the controls serve as samples.
  const QList<QPointF> same(3, {0.2, 0.3});
  EXPECT_EQ(buildPickerPathFallback(same).samples, buildPickerPathFallback(same).controls);
}

TEST(PickerPath, FramesKnowTheColorsOfTheirStops) {
  ColorBridge colors;
  const auto frame = colors.paths.pickerFrame(pins);
  ASSERT_TRUE(frame);
  EXPECT_EQ(frame->path, colors.paths.buildPickerPath(pins));
  ASSERT_EQ(frame->controlSamples.size(), 5);
  for (const PickerFrameSample& stop : frame->controlSamples) {
    EXPECT_EQ(stop.color, colors.mapper.pickerDisplayPointToDisplayColor(stop.displayPoint));
    EXPECT_EQ(stop.xy, colors.mapper.pickerDisplayPointToXy(stop.displayPoint));
  }

  // Registers the session under its id; without this the frame below would be refused like the one
  // for "unknown".
  colors.sessions.specialSessionFor("path-test", {{{1, 0}, Qt::red}, {{-1, 0}, Qt::blue}});
  const auto special = colors.paths.pickerFrame(pins, "path-test");
  ASSERT_TRUE(special);
  EXPECT_EQ(special->inputSamples[0].color,
            colors.mapper.specialSessionPointToColor("path-test", pins[0]));
  EXPECT_FALSE(colors.paths.pickerFrame(pins, "unknown"));
  EXPECT_FALSE(colors.paths.pickerFrame(pins, ""));
  EXPECT_FALSE(colors.paths.pickerFrame({}));
}
