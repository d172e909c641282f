/*
 * Checks how the colours of numbered zones become the colour of one light at a given place, and
 * how a sphere effect weakens with distance. Render hands a single fixture, made by Fixture, to
 * RenderZones and returns what it wrote; the tables of cases compare the channels with worked
 * values.
 */
#include "video/spatial_mixer.h"

#include <gtest/gtest.h>

#include <limits>

using namespace hue_recovered::video;

namespace {

// Zeroed first, because copy adds no terminator: a short id ends at the zeros, while one of 64
// letters runs on to the end of the field.
RenderFixture Fixture(double x, double z, const std::string& id = "light") {
  RenderFixture fixture{};
  id.copy(fixture.id, sizeof fixture.id);
  fixture.x = x;
  fixture.z = z;
  return fixture;
}

RenderFixtureColor Render(const RenderFixture& fixture, const std::vector<ZoneColor>& zones,
                          double brightness = 1) {
  RenderFixtureColor color{};
  RenderZones({&fixture, 1}, zones, brightness, &color);
  return color;
}

}  // namespace

TEST(SpatialRender, ALightTakesTheColorOfTheLastZoneThatItStandsIn) {
  std::vector<ZoneColor> zones;
  // Red tells which zone won: i / 13 is 3/13 for zone 3 and 1 for zone 13.
  for (int i = 0; i < 14; ++i) zones.push_back({i, i / 13.0, 0, 0});
  const struct {
    const char* what;
    double x, z;
    int zone;
  } cases[] = {
      {"centre", 0, 0, 3},        {"right", 0.9, 0, 6},
      {"left", -0.9, 0, 12},      {"top left", -0.9, 0.9, 11},
      {"top right", 0.9, 0.9, 7}, {"bottom left", -0.9, -0.9, 13},
      {"bottom", 0, -0.9, 4},     {"bottom right", 0.9, -0.9, 5},
      {"a border", 0.33, 0, 6},   {"above the centre", 0, 0.9, 9},
  };
  for (const auto& c : cases) {
    EXPECT_DOUBLE_EQ(Render(Fixture(c.x, c.z), zones).red, c.zone / 13.0) << c.what;
  }
  EXPECT_EQ(Render(Fixture(1.5, 0), zones).brightness, 0) << "nowhere near the screen";
}

TEST(SpatialRender, KeepsTheHueOfAColorThatIsTooBright) {
  // Red 2 with green 1 is divided by 2 and gives 1 and 0.5; cutting red alone would leave 1 and 1,
  // another hue. NaN counts as 0 and doesn't spoil the green beside it.
  const struct {
    const char* what;
    ZoneColor zone;
    double brightness;
    double red, green;
  } cases[] = {
      {"too bright", {3, 2, 1, 0}, 1, 1, 0.5},
      {"too bright by its scale", {3, 1, 0.5, 0}, 3, 1, 0.5},
      {"half as bright", {3, 1, 0.5, 0}, 0.5, 0.5, 0.25},
      {"darker than dark", {3, 1, 0.5, 0}, -1, 0, 0},
      {"no number", {3, std::numeric_limits<double>::quiet_NaN(), 0.5, 0}, 1, 0, 0.5},
      {"no such zone", {14, 1, 1, 1}, 1, 0, 0},
  };
  for (const auto& c : cases) {
    const RenderFixtureColor color = Render(Fixture(0, 0), {c.zone}, c.brightness);
    EXPECT_DOUBLE_EQ(color.red, c.red) << c.what;
    EXPECT_DOUBLE_EQ(color.green, c.green) << c.what;
  }
}

TEST(SpatialRender, AnIdWithoutAnEndIsCut) {
  const std::string endless(64, 'x');
  EXPECT_EQ(Render(Fixture(0, 0, endless), {}).id, endless.substr(0, 63));
}

TEST(SpatialMixer, ASphereFadesTowardsItsEdge) {
  const SphereSpatialEffect sphere({0, 0, 0}, 2, {1, 0, 0, 0}, 1);
  // Halfway out, 1 - (1/2)² is 0.75, where a linear fade would give 0.5.
  EXPECT_DOUBLE_EQ(sphere.GetColorForLight({"", {0, 1, 0}}).alpha, 0.75);
  EXPECT_DOUBLE_EQ(sphere.GetColorForLight({"", {0, 2, 0}}).alpha, 0);
  EXPECT_DOUBLE_EQ(sphere.GetColorForLight({"", {0, 3, 0}}).alpha, 0);
}
