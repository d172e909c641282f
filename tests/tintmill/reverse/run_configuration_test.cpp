/*
 * Checks how environment variables and the caller's parameters become the settings of a run.
 * ReadWrapperSettings returns the stage switches and also changes the ExtractorParams passed to
 * it, so tests look at either result. Each case therefore sets its environment first, then makes
 * fresh parameters, then calls.
 */
#include "reverse/run_configuration.h"

#include <gtest/gtest.h>

#include "../environment.h"

using hue_reverse::ExtractorParams;
using hue_reverse::ReadWrapperSettings;
using hue_reverse::WrapperSettings;

// The mode's text and its label differ: full_local reports product_local. Full_Local reports
// baseline, so capitals matter to the label although both run the same stages.
TEST(RunConfiguration, ModeDecidesWhichStagesRun) {
  const struct {
    const char* mode;
    std::string label;
    // The table says what runs while the settings say what is disabled, hence the negations below.
    // Strict does not mean bare: strict_so runs both groups of stages.
    bool strict, postPasses, selections, fullBrightness;
  } cases[] = {
      {"", "extract_palette_and_white", true, false, false, true},
      {"ios_process", "process_image_for_hue_app", true, false, false, false},
      {"NATIVE_RESEARCH", "strict_so", true, true, true, false},
      {"selection_only", "selection_only", false, false, true, false},
      {"postsort_only", "postsort_only", false, true, false, false},
      {"full_local", "product_local", false, true, true, false},
      {"Full_Local", "baseline", false, true, true, false},
  };
  for (const auto& c : cases) {
    const Environment set{{"HUE_NATIVE_WRAPPER_MODE", c.mode}};
    ExtractorParams params;
    const WrapperSettings settings = ReadWrapperSettings(params);
    EXPECT_EQ(settings.mode, c.label);
    EXPECT_EQ(settings.strictSo, c.strict) << c.mode;
    EXPECT_EQ(settings.normaliseToWhite, c.fullBrightness) << c.mode;
    for (const bool disabled : {settings.disableDominantFamilyRep, settings.disableSplitTailReorder,
                                settings.disableRoleSourceRep, settings.disableCorridorCompletion,
                                settings.disableLightRemap}) {
      EXPECT_EQ(disabled, !c.postPasses) << c.mode;
    }
    for (const bool disabled :
         {settings.disablePathSelection, settings.disableStructuredSelection,
          settings.disableBridgeRefine, settings.disableSplitSourceSelection}) {
      EXPECT_EQ(disabled, !c.selections) << c.mode;
    }
  }
}

TEST(RunConfiguration, VariablesTurnSingleStagesOff) {
  const struct {
    const char* variable;
    // A pointer to member lets one loop read any of the flags by table entry.
    bool WrapperSettings::*stage;
  } cases[] = {
      {"HUE_NATIVE_DISABLE_DOMINANT_FAMILY_REP", &WrapperSettings::disableDominantFamilyRep},
      {"HUE_NATIVE_DISABLE_SPLIT_TAIL_REORDER", &WrapperSettings::disableSplitTailReorder},
      {"HUE_NATIVE_DISABLE_ROLE_SOURCE_REP", &WrapperSettings::disableRoleSourceRep},
      {"HUE_NATIVE_DISABLE_CORRIDOR_COMPLETION", &WrapperSettings::disableCorridorCompletion},
      {"HUE_NATIVE_DISABLE_LIGHT_REMAP", &WrapperSettings::disableLightRemap},
      {"HUE_NATIVE_DISABLE_PATH_SELECTION", &WrapperSettings::disablePathSelection},
      {"HUE_NATIVE_DISABLE_STRUCTURED_SELECTION", &WrapperSettings::disableStructuredSelection},
      {"HUE_NATIVE_DISABLE_BRIDGE_REFINE", &WrapperSettings::disableBridgeRefine},
      {"HUE_NATIVE_DISABLE_SPLIT_SOURCE_SELECTION", &WrapperSettings::disableSplitSourceSelection},
  };
  for (const auto& chosen : cases) {
    // The mode full_local leaves all the listed stages on, so a disabled one can be traced to its
    // variable.
    const Environment set{{"HUE_NATIVE_WRAPPER_MODE", "full_local"}, {chosen.variable, "on"}};
    ExtractorParams params;
    const WrapperSettings settings = ReadWrapperSettings(params);
    for (const auto& c : cases) {
      // The addresses tell whether both loops stand on the same entry. This needs references in
      // both: copies would never compare equal. Checking the whole table also catches a variable
      // that switches off a neighbour's stage.
      EXPECT_EQ(settings.*c.stage, &c == &chosen) << chosen.variable << ", " << c.variable;
    }
  }
}

TEST(RunConfiguration, GridIsFixedOnTheStrictRoad) {
  const struct {
    const char* what;
    Environment::Variables variables;
    int hueBins, saturationBins;
  } cases[] = {
      {"the caller's is replaced", {}, 64, 10},
      {"four hues on the old axis", {{"HUE_NATIVE_REVERSE_CLUSTER_AXIS_MODE", "shv"}}, 4, 10},
      {"elsewhere the caller's stays", {{"HUE_NATIVE_WRAPPER_MODE", "full_local"}}, 12, 7},
      {"unless it is reset",
       {{"HUE_NATIVE_WRAPPER_MODE", "full_local"}, {"HUE_NATIVE_REVERSE_CLUSTER_DIMS", "1"}},
       64,
       10},
  };
  for (const auto& c : cases) {
    const Environment set(c.variables);
    ExtractorParams params;
    // 12 and 7 occur in none of the fixed grids, so the result shows whose numbers won. They must
    // be set before the call, which overwrites them with 64 and 10 unless the mode leaves them
    // alone.
    params.hueBins = 12;
    params.saturationBins = 7;
    ReadWrapperSettings(params);
    EXPECT_EQ(params.hueBins, c.hueBins) << c.what;
    EXPECT_EQ(params.saturationBins, c.saturationBins) << c.what;
  }
}

// A number followed by other text is refused as a whole and the scale stays 3: "0.5x" must not
// count as 0.5, nor "2,5" as 2. Negative numbers pass, but "nan" does not, although common parsers
// accept it.
TEST(RunConfiguration, NumbersCountOnlyWhenTheyAreWhole) {
  const struct {
    const char* text;
    double scale;
  } cases[] = {{"2.5", 2.5}, {" 3", 3}, {"-1", -1}, {"", 3.0},
               {"0.5x", 3},  {"1e", 3}, {"nan", 3}, {"2,5", 3}};
  for (const auto& c : cases) {
    const Environment set{{"HUE_NATIVE_DIFF_HUE_SCALE", c.text}};
    ExtractorParams params;
    ReadWrapperSettings(params);
    EXPECT_EQ(params.diffHueScale, c.scale) << "'" << c.text << "'";
  }
}
