/*
 * Checks how placeholders are filled and how colors are named; the shared store goes back to
 * English before each test, since one of them leaves it in German.
 */
#include "translate.h"

#include <gtest/gtest.h>

#include "color_name.h"
#include "translation_store.h"

namespace {

class Translate : public testing::Test {
 protected:
  void SetUp() override {
    initTranslations();
    translationStore().setLocale({"en", "US"});
  }
};

TEST_F(Translate, FillsTheNamedPlaceholdersInTheOrderGiven) {
  EXPECT_EQ(translateWithParams("rhythm_group_summary_followers", {{"count", "3"}}),
            "3 followers added");
  EXPECT_EQ(translateWithParams("rhythm_group_summary_followers", {}), "@count followers added");
  // Model goes in first and brings @version along, which the later version then fills too: A
  // @version becomes A 3.
  EXPECT_EQ(
      translateWithParams("firmware_switch_target",
                          {{"model", "A @version"}, {"protocol", "Matter"}, {"version", "3"}}),
      "Target firmware: A 3 · Matter · Version 3");
}

TEST_F(Translate, FillsThePositionalPlaceholdersOneAfterTheOther) {
  EXPECT_EQ(translateWithArgs("lightsConnected", {"2", "unused"}), "2 lights connected");
  // The first step gives "%s! and %s"; the second fills the first %s it finds, the one just put
  // in.
  EXPECT_EQ(translateWithArgs("%s and %s", {"%s!", "you"}), "you! and %s");
}

TEST_F(Translate, CallsAColorWhatPeopleSee) {
  // The two reds lie on either side of hue 0, where the circle closes.
  const struct {
    const char* color;
    const char* name;
  } cases[] = {
      {"#FDFDF8", "White"},           {"#FDE1AE", "Light Orange"}, {"#FDCDEF", "Light Pink"},
      {"#FF9F00", "Orange"},          {"#FF0010", "Red"},          {"#FF1000", "Red"},
      {"#9FE8FF", "Light Turquoise"}, {"#0000FF", "Blue"}};
  for (const auto& c : cases) EXPECT_EQ(nameOfColor(QColor(c.color)), c.name) << c.color;
  translationStore().setLocale({"de", "DE"});
  EXPECT_EQ(nameOfColor("#FDE1AE"), "Helles Orange");
}

}  // namespace
