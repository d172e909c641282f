/*
 * Checks how the settings of the extractor are read from environment variables. Each case sets one
 * variable, reads all parameters anew and compares a single field, so the table shows which texts
 * are accepted, cut to a limit or replaced by the default.
 */
#include "recovered/extractor_params.h"

#include <gtest/gtest.h>

#include <functional>

#include "../environment.h"

using hue_recovered::ExtractorParams;

TEST(ExtractorParams, ComeFromTheEnvironmentWhenItHoldsWholeNumbersAndWords) {
  // The readers turn whole numbers and flags into double, so that one table can hold every kind of
  // field.
  const auto occurrence = [](const ExtractorParams& p) { return p.occurrenceExp; };
  const auto poolLimit = [](const ExtractorParams& p) { return double(p.poolLimit); };
  const auto regions = [](const ExtractorParams& p) { return double(p.regionGrowing); };
  const auto hueDistance = [](const ExtractorParams& p) { return p.minHueDist; };
  // Text after a number voids it, and the default of 0.3 stays. A fraction for a whole number is
  // cut instead, 12.5 to 12. Numbers below the range are raised to its lower end, -3 to 1 and -0.2
  // to 0.
  const struct {
    const char* variable;
    const char* text;
    std::function<double(const ExtractorParams&)> read;
    double value;
  } cases[] = {
      {"OCCURRENCE_EXP", " 0.5", occurrence, 0.5},
      {"OCCURRENCE_EXP", "+5e-1", occurrence, 0.5},
      {"OCCURRENCE_EXP", "0.5x", occurrence, 0.3},
      {"OCCURRENCE_EXP", "0,5", occurrence, 0.3},
      {"OCCURRENCE_EXP", "", occurrence, 0.3},
      {"CANDIDATE_POOL_LIMIT", "7", poolLimit, 7},
      {"CANDIDATE_POOL_LIMIT", "-3", poolLimit, 1},
      {"CANDIDATE_POOL_LIMIT", "12.5", poolLimit, 12},
      {"CANDIDATE_MIN_HUE_DISTANCE", "-0.2", hueDistance, 0},
      {"CANDIDATE_MIN_HUE_DISTANCE", "nan", hueDistance, 0},
      {"ENABLE_REGION_GROWING_BINS", "yes", regions, true},
      {"ENABLE_REGION_GROWING_BINS", "0", regions, false},
      {"ENABLE_REGION_GROWING_BINS", "", regions, false},
  };
  for (const auto& c : cases) {
    const Environment set{{std::string("HUE_RECOVERED_") + c.variable, c.text}};
    EXPECT_EQ(c.read(ExtractorParams::FromEnvironment()), c.value) << c.variable << "=" << c.text;
  }
}
