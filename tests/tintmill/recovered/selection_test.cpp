/*
 * Tests the steps that choose palette colours, on hand-made bins instead of photos: giving roles
 * to five colours, picking five as a set, picking by colour family, and narrowing the candidates
 * beforehand. Each step takes a list of bins and is tested by itself, so no test depends on
 * another step's result. Hues are written in degrees and stored as a fraction of the circle, and
 * the selected bins are recognised by that unchanged hue.
 */
#include <gtest/gtest.h>

#include "recovered/candidate_pool.h"
#include "recovered/family_coverage.h"
#include "recovered/palette_roles.h"
#include "recovered/structured_selection.h"

using namespace hue_recovered;

namespace {

Bin Color(double degrees, double s, double v, double baseScore) {
  Bin bin;
  bin.h = degrees / 360;
  bin.s = s;
  bin.v = v;
  bin.baseScore = baseScore;
  return bin;
}

// Scores fall from red to violet, so picking by score alone would favour the warm colours and
// leave blue and violet out.
const Bin kRed = Color(2, 0.9, 0.9, 0.9), kOrange = Color(28, 0.9, 0.9, 0.8),
          kYellow = Color(58, 0.8, 0.9, 0.7), kGreen = Color(130, 0.7, 0.8, 0.6),
          kCyan = Color(190, 0.8, 0.8, 0.5), kBlue = Color(225, 0.8, 0.9, 0.4),
          kViolet = Color(265, 0.7, 0.8, 0.3);

Selection Select(const Bins& candidates, int32_t count = 5) {
  const PathOwnership noPaths;
  return SelectStructured(candidates, count, noPaths,
                          ComputeStructuredInput(candidates, noPaths, false), {}, nullptr);
}

}  // namespace

TEST(PaletteRoles, GoToTheWarmestTheCoolestAndWhatBridgesThem) {
  using enum PaletteRole;
  // Has the same hue as kOrange, so only saturation and value can tell the two apart when roles
  // are given.
  const Bin bridge = Color(28, 0.46, 0.95, 0.5);  // Soft and bright.
  const struct {
    const char* what;
    Bins bins;
    std::vector<PaletteRole> roles;
  } cases[] = {
      {"with an orange that stands out",
       {kBlue, kRed, bridge, kOrange, kYellow},
       {LastEnd, FirstStep, Middle, FirstEnd, LastStep}},
      {"four colours have none", {kBlue, kRed, bridge, kOrange}, {}},
  };
  for (const auto& c : cases) EXPECT_EQ(AssignPaletteRoles(c.bins).roles, c.roles) << c.what;
}

TEST(StructuredSelection, NeedsFiveColorsThatDiffer) {
  const Selection selection = Select({kRed, kOrange, kYellow, kGreen, kCyan, kBlue, kViolet});
  ASSERT_EQ(selection.bins.size(), 5u);
  const auto has = [&](const Bin& bin) {
    return std::any_of(selection.bins.begin(), selection.bins.end(),
                       [&](const Bin& other) { return other.h == bin.h; });
  };
  EXPECT_TRUE(has(kRed) || has(kOrange)) << "a warm one";
  EXPECT_TRUE(has(kBlue) || has(kViolet)) << "and a cool one";

  // An empty selection means that no set was found: too few candidates, a count other than five,
  // or five bins with only three different hues.
  EXPECT_TRUE(Select({kRed, kOrange, kYellow, kGreen}).bins.empty());
  EXPECT_TRUE(Select({kRed, kOrange, kYellow, kGreen, kBlue}, 4).bins.empty());
  EXPECT_TRUE(Select({kRed, kRed, kRed, kGreen, kBlue}).bins.empty()) << "three reds alike";
}

// There are about 2.7 trillion ways to take five out of 800, so a search that tried them all would
// hang here. Steps of 137 degrees reach all 360 whole degrees before a hue repeats.
TEST(StructuredSelection, EndsSoonWhateverTheNumberOfCandidates) {
  Bins many;
  for (int i = 0; i < 800; ++i)
    many.push_back(Color(i * 137 % 360, 0.5 + i % 5 * 0.1, 0.9, 1 - i / 800.0));
  EXPECT_EQ(Select(many).bins.size(), 5u);
}

TEST(FamilyCoverage, TakesAWarmAndACoolColorFirst) {
  std::vector<FamilyCoveragePickDebug> decisions;
  const Bin almostRed = Color(5, 0.8, 0.9, 0.85);
  const Bins candidates = {kGreen, kYellow, kOrange, kBlue, kRed, almostRed};
  const Selection selection = SelectByFamilyCoverage(candidates, 5, &decisions);
  ASSERT_EQ(selection.bins.size(), 5u);
  EXPECT_EQ(selection.bins[0].h, kOrange.h) << "the warmest";
  EXPECT_EQ(selection.bins[1].h, kBlue.h);
  // Index 5 is almostRed, only 3 degrees from kRed. Passing over it leaves five candidates for the
  // five seats.
  EXPECT_TRUE(std::any_of(decisions.begin(), decisions.end(), [](const auto& decision) {
    return decision.pickedIndex == 5 && decision.skippedForDuplicateHue;
  }));
}

TEST(CandidatePool, LetsEveryHueSpeak) {
  Bins reds;
  // Twenty reds within 9 degrees, with scores from 0.9 down to 0.71. The blue added next has index
  // 20 and a score of 0.01, so by score it would be last.
  for (int i = 0; i < 20; ++i) reds.push_back(Color(i % 10, 0.95 - i * 0.01, 0.9, 0.9 - i * 0.01));
  reds.push_back(Color(225, 0.7, 0.7, 0.01));
  const ExtractorParams params;
  const auto pool = BuildCandidatePool(reds, 5, params, {}, nullptr);
  const auto cool = std::find_if(pool.begin(), pool.end(),
                                 [](const auto& entry) { return entry.sourceIndex == 20; });
  ASSERT_NE(cool, pool.end()) << "the one blue is weak, but the only one";
  EXPECT_TRUE(cool->flags.coolSeed);
  EXPECT_LE(pool.size(), 12u);
  EXPECT_TRUE(BuildCandidatePool({}, 5, params, {}, nullptr).empty());
}
