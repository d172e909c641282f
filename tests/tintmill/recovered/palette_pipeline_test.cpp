/*
 * Checks the way from a photo to a finished palette, and the remapper that adjusts the colours for
 * output. The helper Pipeline joins the real extractor, sorter and mappers and leaves the remapper
 * and extender to the test. The remapper tests skip the photo and change small palettes in place.
 */
#include "recovered/palette_pipeline.h"

#include <gtest/gtest.h>

#include "../environment.h"
#include "color/oklab.h"
#include "color/rgb.h"
#include "recovered/histogram_palette_extractor.h"
#include "recovered/hue_output_remapper.h"
#include "recovered/hue_palette_sorter.h"
#include "test_photo.h"

using namespace hue_recovered;

namespace {

// Repeats the last colour.
class Repeater : public IPaletteExtender {
 public:
  Status Extend(const Palette& palette, int32_t count, Palette* out) const override {
    *out = palette;
    // New entries are copies of the last one, so the palette must not be empty.
    out->resize(count, palette.back());
    return Status::Ok();
  }
};

class Pipeline {
 public:
  PalettePackage Run(int32_t count, const IOutputRemapper* remapper,
                     const IPaletteExtender* extender) const {
    const WhiteMapperSp white(&targets_);
    // The pipeline is given pointers, so all its parts have to outlive the call. The remapper and
    // the extender may be null.
    const PalettePipeline pipeline(&extractor_, &sorter_, remapper, &colors_, &white, extender);
    PalettePackage package;
    EXPECT_TRUE(pipeline.ProcessImage(photo_.View(), count, {}, &package).ok());
    return package;
  }

 private:
  // Two flat bands can give only two colours, however many are requested. Both are dark: the
  // largest channel is 120 of 255, about 0.47.
  const TestPhoto photo_ = TestPhoto::OfBands({{30, {120, 60, 20}}, {20, {20, 40, 110}}});
  const HistogramPaletteExtractor extractor_;
  const HuePaletteSorter sorter_;
  const Warp2021Mapper colors_;
  const SaturationWhiteTargetMapper targets_;
};

PaletteEntry Entry(const Rgb& color, PaletteRole role = PaletteRole::None) {
  PaletteEntry entry;
  // Only the colour part of the entry is assigned; its other fields keep their defaults.
  static_cast<Rgb&>(entry) = color;
  entry.role = role;
  return entry;
}

}  // namespace

TEST(PalettePipeline, ExtendsAPaletteThatIsTooShort) {
  const Repeater repeater;
  EXPECT_EQ(Pipeline().Run(5, nullptr, nullptr).palette.size(), 2u);
  const PalettePackage package = Pipeline().Run(5, nullptr, &repeater);
  EXPECT_EQ(package.palette.size(), 5u);
  // The second palette has to grow along with the first, or their entries would no longer match.
  EXPECT_EQ(package.xybPalette.size(), 5u);
  EXPECT_GT(package.white.kelvin, 2200);
  EXPECT_EQ(Pipeline().Run(2, nullptr, &repeater).palette.size(), 2u);
}

TEST(PalettePipeline, BrightensColorsUnlessToldOtherwise) {
  EXPECT_NEAR(LargestChannel(Pipeline().Run(1, nullptr, nullptr).palette[0]), 1, 1e-9);
  // The variable stays set to the end of the test, so both runs below see it. The last one shows
  // that the explicit setting wins over the entry point.
  const Environment entryPoint{{"HUE_RECOVERED_ENTRYPOINT", "another"}};
  EXPECT_LT(LargestChannel(Pipeline().Run(1, nullptr, nullptr).palette[0]), 0.5);
  const Environment setMax{{"HUE_RECOVERED_PRE_SORT_SETMAX", "1"}};
  EXPECT_NEAR(LargestChannel(Pipeline().Run(1, nullptr, nullptr).palette[0]), 1, 1e-9);
}

TEST(PalettePipeline, SaysWhatIsMissing) {
  PalettePackage package;
  const PalettePipeline empty(nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
  // The dependencies are missing here too, so this also shows that the output pointer is checked
  // first.
  EXPECT_STREQ(empty.ProcessImage({}, 5, {}, nullptr).message, "out package is null");
  EXPECT_STREQ(empty.ProcessImage({}, 5, {}, &package).message, "pipeline dependency is null");
  Palette palette;
  EXPECT_STREQ(HistogramPaletteExtractor().Extract({}, 5, {}, &palette, nullptr, nullptr).message,
               "image view is invalid");
}

TEST(OutputRemapper, LiftsDarkBluesAndLeavesBrightScenesAlone) {
  Palette night = {Entry({0.02, 0.05, 0.4})};
  ASSERT_TRUE(HueOutputRemapper().Remap(&night).ok());
  // The entry came without a role. When no entry has one, the remapper gives them out itself.
  EXPECT_EQ(night[0].role, PaletteRole::Middle);
  EXPECT_NEAR(LargestChannel(night[0]), 0.98, 1e-6);

  const Palette summer = {Entry({1, 0.75, 0.1}), Entry({1, 0.8, 0.1})};
  Palette remapped = summer;
  ASSERT_TRUE(HueOutputRemapper().Remap(&remapped).ok());
  // Exact equality is meant: bright warm colours must pass through without even a rounding error.
  EXPECT_EQ(remapped[0].green, summer[0].green);
  EXPECT_EQ(remapped[1].green, summer[1].green);
}

TEST(OutputRemapper, KeepsRolesAndVividAccents) {
  const Rgb vividOrange = HsvToRgb({25 / 360.0, 0.9, 0.95});
  // One entry of each kind: a dark blue with a role, a vivid accent and a colour without a role.
  // Since two roles are already given, the third entry must not receive one.
  Palette palette = {Entry({0.1, 0.05, 0.3}, PaletteRole::LastEnd),
                     Entry(vividOrange, PaletteRole::Accent), Entry({0.1, 0.1, 0.1})};
  ASSERT_TRUE(HueOutputRemapper().Remap(&palette).ok());
  EXPECT_GT(SrgbToOklab(palette[0]).L, 0.5) << "dark blues are lifted";
  EXPECT_EQ(palette[1].green, vividOrange.green);
  EXPECT_EQ(palette[2].role, PaletteRole::None) << "whoever gives roles gives them all";
}
