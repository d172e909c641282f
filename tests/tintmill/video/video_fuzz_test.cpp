/*
 * Feeds random pictures, fixtures, sound levels and zones to the exported render functions, and
 * checks what comes back. The frame test first works out from the picture whether it has to be
 * refused or accepted, then looks at the colours if they were rendered. The zone test expects
 * success whatever the zones hold. Both end in ExpectColors, which knows the limits that a
 * rendered colour keeps.
 */
#include <bit>

#include "../fuzz.h"
#include "../random_input.h"
#include "tintmill.h"

namespace {

std::vector<RenderFixture> AnyFixtures(std::mt19937& random) {
  std::vector<RenderFixture> fixtures(1 + Below(random, 50));
  for (RenderFixture& fixture : fixtures) {
    // Most ids end nowhere.
    for (char& letter : fixture.id) letter = static_cast<char>(random());
    fixture.x = 2 * AnyNumber(random) - 1;
    fixture.y = AnyNumber(random);
    fixture.z = 2 * AnyNumber(random) - 1;
  }
  return fixtures;
}

GraphicsAudioLevels AnyLevels(std::mt19937& random) {
  // Random bits rather than random numbers, so that NaN, infinities and tiny denormal values turn
  // up too.
  return {Below(random, 3), Below(random, 2), std::bit_cast<float>(uint32_t(random())),
          std::bit_cast<float>(uint32_t(random())), 0};
}

void ExpectColors(const std::vector<RenderFixtureColor>& colors) {
  for (const RenderFixtureColor& color : colors) {
    EXPECT_EQ(color.id[63], 0);
    // NaN fails here as well, since it compares false with both limits.
    for (const double share :
         {color.red, color.green, color.blue, color.x, color.y, color.brightness}) {
      EXPECT_GE(share, 0);
      EXPECT_LE(share, 1);
    }
  }
}

}  // namespace

// Nothing that comes in may crash, hang or be read beyond its end: run this under the sanitizers.
TEST(VideoFuzz, AnyFrameColorsTheLightsOrIsRefused) {
  Fuzz(1500, [](std::mt19937& random) {
    const AnyPicture picture(random, 4);
    const BgraFrame frame{picture.pixels.data(), picture.width, picture.height, picture.stride};
    const auto fixtures = AnyFixtures(random);
    const auto count = static_cast<int32_t>(fixtures.size());
    const GraphicsAudioLevels levels = AnyLevels(random);
    std::vector<RenderFixtureColor> colors(fixtures.size());

    const auto render = OneOf(random, std::array{hue_recovered_render_video_bgra_with_audio,
                                                 hue_recovered_render_game_bgra_with_audio});
    const int32_t status = render(&frame, fixtures.data(), count, &levels, colors.data());
    // A readable picture smaller than 10 by 10 may go either way; from that size on it must be
    // rendered, and an unreadable one must be refused.
    const bool hasRegions = picture.IsReadable() && picture.width >= 10 && picture.height >= 10;
    ASSERT_TRUE(picture.IsReadable() || status != 0);
    ASSERT_TRUE(!hasRegions || status == 0);
    if (status == 0) ExpectColors(colors);
  });
}

TEST(VideoFuzz, AnyZonesColorTheLights) {
  Fuzz(1500, [](std::mt19937& random) {
    const auto fixtures = AnyFixtures(random);
    std::vector<ZoneColor> zones(Below(random, 20));
    for (ZoneColor& zone : zones) {
      // Numbers start at -2, so some colours name no zone; they must be passed over without an
      // error.
      zone = {Below(random, 18) - 2, AnyNumber(random), AnyNumber(random), AnyNumber(random)};
    }
    std::vector<RenderFixtureColor> colors(fixtures.size());
    ASSERT_EQ(hue_recovered_spatial_render(fixtures.data(), static_cast<int32_t>(fixtures.size()),
                                           zones.data(), static_cast<int32_t>(zones.size()),
                                           AnyNumber(random), colors.data()),
              0);
    ExpectColors(colors);
  });
}
