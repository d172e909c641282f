#include "translate.h"

#include <gtest/gtest.h>

#include <QQmlComponent>
#include <QQmlEngine>
#include <memory>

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

TEST_F(Translate, SaysTheSameInQml) {
  QQmlEngine engine;
  engine.addImportPath("qrc:/qt/qml");
  QQmlComponent component(&engine);
  component.setData(R"(
      import QtQml
      import Vantrel
      QtObject {
        property string plain: Texts.text("done")
        property string args: Texts.withArgs("lightsConnected", [3])
        property string params: Texts.withParams(
            "firmware_switch_target", {version: 3, protocol: "@version", model: "A"})
      })",
                    QUrl());
  const std::unique_ptr<QObject> object(component.create());
  ASSERT_TRUE(object) << component.errorString().toStdString();
  EXPECT_EQ(object->property("plain"), "Done");
  EXPECT_EQ(object->property("args"), "3 lights connected");
  EXPECT_EQ(object->property("params"), "Target firmware: A · @version · Version 3");
}

}  // namespace
