/*
 * Checks what a palette refuses and when it counts as a new one. The first test builds identities
 * and points directly and expects exceptions; the others open a picker on the simulated home and
 * read the context of its wheel. They also show that the pins of other lights are worked out from
 * the state those lights have at the moment of asking.
 */
#include "palette_context.h"

#include <gmock/gmock.h>

#include <limits>

#include "picker_at_home.h"

namespace {

// Complete in itself, so that a refusal in the cases below comes from the point and not from its
// identity.
PaletteIdentity identityOf(PaletteKind kind) {
  return {.paletteKey = "a", .kind = kind, .algorithmVersion = "1"};
}

}  // namespace

TEST(PaletteContext, RefusesWhatBelongsToNoPalette) {
  // Returns a step instead of making the point, so that the exception falls inside the try block
  // below. The point (0.8, 0.7) has both numbers within 1, but 0.64 + 0.49 = 1.13 puts it outside
  // the disk. Whites are measured on a square from 0 to 1 instead.
  const auto place = [](PaletteKind kind, double x, double y) {
    return [=] { PaletteContextPoint::create(identityOf(kind), {x, y}); };
  };
  const struct {
    const char* what;
    std::function<void()> step;
    const char* message;
  } cases[] = {
      {"no key", [] { PaletteIdentity::create({.algorithmVersion = "1"}); }, "empty identity"},
      {"a load before the first",
       [] {
         PaletteIdentity::create(
             {.paletteKey = "a", .contentRevision = -1, .algorithmVersion = "1"});
       },
       "must be non-negative"},
      {"no number", place(PaletteKind::Standard, std::numeric_limits<double>::quiet_NaN(), 0),
       "Non-finite palette point"},
      {"beside the wheel", place(PaletteKind::Standard, 0.8, 0.7),
       "Point lies outside the normalized disk"},
      {"beside the whites", place(PaletteKind::Temperature, 1.2, 0.5),
       "must be finite and in [0, 1]"},
      {"a point of another palette",
       [] {
         PaletteContextPoint::create(identityOf(PaletteKind::Special), {0.5, 0.5})
             .checkContext(identityOf(PaletteKind::Standard));
       },
       "Palette context mismatch"},
  };
  for (const auto& c : cases) {
    try {
      c.step();
      // Reached when nothing was thrown. An exception that is no logic_error passes the handler
      // and fails the test as well.
      ADD_FAILURE() << c.what << " is taken";
    } catch (const std::logic_error& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(c.message)) << c.what;
    }
  }
}

using PaletteContextTest = PickerAtHome;

TEST_F(PaletteContextTest, EveryLoadIsAPaletteOfItsOwn) {
  open(strip);
  wheel->reload();
  // A copy, because the next load replaces the context it is compared with.
  const PaletteSnapshot first = *wheel->paletteContext();
  EXPECT_EQ(first.identity.paletteKey, "standard_standard_bracket");
  EXPECT_EQ(first.identity.layoutRevision, 20000) << "a radius of 200 pixels";
  EXPECT_EQ(first.colors.size(), 5);
  wheel->reload();
  // Nothing has changed between the two loads, so the load alone must make the difference.
  EXPECT_FALSE(wheel->paletteContext()->identity == first.identity);
}

TEST_F(PaletteContextTest, OtherLightsLieWhereTheyShineNow) {
  open(strip);
  BleDevice& other = *lights[bulb];
  other.storeLightMode(LightMode::Color);
  const QList<PointColor> before = wheel->lightColorPoints(other);
  // Asking twice without a change gives the same points; the new colour below must then move them.
  EXPECT_EQ(wheel->lightColorPoints(other), before);
  const PickedColor blue = bridge.mapper.pickedColorFromXy(XyPoint{0.2, 0.2});
  other.storePickedColors(QList<PickedColor>{blue});
  EXPECT_EQ(wheel->lightColorPoints(other).first().displayPoint, blue.displayPoint());
  other.storeLightMode(LightMode::Temperature);
  other.storeColorTemperature(2700);
  // The blue is still stored, but in white mode the temperature decides where the pin lies.
  EXPECT_EQ(wheel->lightColorPoints(other).first(), wheel->colors().pointColorForWhite(2700));
}
