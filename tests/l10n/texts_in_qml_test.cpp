/*
 * Evaluates the text functions from QML bindings and compares the results with fixed texts, first
 * in English and then in German.
 */
#include <gtest/gtest.h>

#include <QQmlComponent>
#include <QQmlEngine>
#include <memory>

#include "translation_store.h"

TEST(TextsInQml, SayTheSame) {
  initTranslations();
  translationStore().setLocale({"en", "US"});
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
        property string measure: Texts.measure(1237.5, 1)
      })",
                    QUrl());
  const std::unique_ptr<QObject> object(component.create());
  ASSERT_TRUE(object) << component.errorString().toStdString();
  EXPECT_EQ(object->property("plain"), "Done");
  EXPECT_EQ(object->property("args"), "3 lights connected");
  // Version is filled in before protocol, so the @version that protocol brings stays; in
  // alphabetical order it would become 3.
  EXPECT_EQ(object->property("params"), "Target firmware: A · @version · Version 3");
  EXPECT_EQ(object->property("measure"), "1237.5");
  translationStore().setLocale({"de", {}});
  // A new object evaluates the bindings again, now with the German decimal comma.
  const std::unique_ptr<QObject> inGerman(component.create());
  EXPECT_EQ(inGerman->property("measure"), "1237,5");
}
