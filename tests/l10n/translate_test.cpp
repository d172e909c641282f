#include "translate.h"

#include <gtest/gtest.h>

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
  EXPECT_EQ(
      translateWithParams("firmware_switch_target",
                          {{"model", "A @version"}, {"protocol", "Matter"}, {"version", "3"}}),
      "Target firmware: A 3 · Matter · Version 3");
}

TEST_F(Translate, FillsThePositionalPlaceholdersOneAfterTheOther) {
  EXPECT_EQ(translateWithArgs("lightsConnected", {"2", "unused"}), "2 lights connected");
  EXPECT_EQ(translateWithArgs("%s and %s", {"%s!", "you"}), "you! and %s");
}

}  // namespace
