/*
 * JSON such as a server might send goes through json() into parseFirmwareList() or
 * parseOtaResponse(), and the result is compared with what a light may be offered. A wrong value
 * has to end in std::runtime_error, not in a list read halfway. The later cases cover how many
 * models and images are taken, and the text that toJson() writes back.
 */
#include "firmware_lists.h"

#include <gtest/gtest.h>

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace {

QJsonValue json(const QByteArray& text) {
  // Text that does not parse gives a null document and so an empty object, not an error: a typo in
  // a case looks like an empty answer.
  const QJsonDocument document = QJsonDocument::fromJson(text);
  return document.isArray() ? QJsonValue(document.array()) : QJsonValue(document.object());
}

// What a list with one image says about it.
FirmwareModel imageOf(const QByteArray& fields) {
  const auto list = parseFirmwareList(json("{\"firmware_list\":[{" + fields + "}]}"), "LS05");
  return list.firmwares.value(0);
}

}  // namespace

TEST(FirmwareLists, ReadsEveryWayInWhichTheServerTellsAnImage) {
  // The first case names no model, so LS05 can only come from the second argument of
  // parseFirmwareList().
  const FirmwareModel bare{.model = "LS05"};
  const auto with = [&](auto change) {
    FirmwareModel image = bare;
    change(image);
    return image;
  };
  // A null counts as missing, 261.9 is cut to 261, sha512 wins over hash, and a lone applicable
  // version is both ends of the range: [5] means 5 to 5.
  const struct {
    const char* fields;
    FirmwareModel image;
  } cases[] = {
      {"", bare},
      {R"("version":261.9,"model":null)", with([](auto& i) { i.version = 261; })},
      {R"("hash":"ab","download_url":"u","release_notes":"r")",
       with([](auto& i) { i.sha512 = "ab", i.url = "u", i.remarks = "r"; })},
      {R"("sha512":"cd","hash":"ab")", with([](auto& i) { i.sha512 = "cd"; })},
      {R"("type":2)", with([](auto& i) { i.type = FirmwareType::Boot; })},
      {R"("type":"matter")", bare},
      {R"("applicable_version":[5])", with([](auto& i) { i.minFW = i.maxFW = 5; })},
  };
  for (const auto& c : cases) EXPECT_EQ(imageOf(c.fields), c.image) << c.fields;
  EXPECT_TRUE(
      parseFirmwareList(json(R"({"firmware_list":[{"type":7}]})"), "LS05").firmwares.isEmpty())
      << "an unknown kind of image fits no light";
}

TEST(FirmwareLists, TakesNothingOfAListWithAWrongValue) {
  for (const char* fields : {R"("version":"261")", R"("version":1e300)", R"("remarks":[])",
                             R"("applicable_version":[])", R"("applicable_version":[1,"2"])"}) {
    EXPECT_THROW(imageOf(fields), std::runtime_error) << fields;
  }
  for (const char* list : {R"({"firmware_list":{}})", R"({"firmware_list":[1]})"}) {
    EXPECT_THROW(parseFirmwareList(json(list), "LS05"), std::runtime_error) << list;
  }
}

// The model asked for is in the result even if the answer leaves it out, and entries that are no
// objects, like "note", are dropped.
TEST(FirmwareLists, AnAnswerMayBringOtherModelsAlong) {
  const struct {
    const char *what, *answer;
    QStringList models;
  } cases[] = {
      {"nothing on offer", R"({"data":[]})", {"LS05"}},
      {"a list", R"({"code":1,"data":{"firmware_list":[]}})", {"LS05"}},
      {"without a wrapping", R"({"firmware_list":[]})", {"LS05"}},
      {"others", R"({"data":{"A":{},"B":{},"note":1}})", {"A", "B", "LS05"}},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(parseOtaResponse(json(c.answer), "LS05").models(), c.models) << c.what;
  }
  for (const QJsonValue& answer : {json(R"({"data":null})"), json("[1]"), QJsonValue()}) {
    EXPECT_THROW(parseOtaResponse(answer, "LS05"), std::runtime_error);
  }
}

TEST(FirmwareLists, TakeNothingOfABrokenServersThousands) {
  const auto modelsFrom = [](int first, int count) {
    QJsonObject models;
    for (int i = first; i < first + count; ++i) models[QString::number(i)] = QJsonObject();
    return models;
  };
  // "0" is among the numbers from 0 to 999, so the model asked for adds none and the count is
  // exactly 1000.
  FirmwareLists lists = parseOtaResponse(modelsFrom(0, 1000), "0");
  EXPECT_EQ(lists.size(), 1000);
  EXPECT_THROW(parseOtaResponse(modelsFrom(0, 1001), "0"), std::runtime_error);
  QJsonArray images;
  for (int i = 0; i < 1001; ++i) images << QJsonObject();
  EXPECT_THROW(parseFirmwareList(QJsonObject{{"firmware_list", images}}, "0"), std::runtime_error);

  EXPECT_TRUE(lists.put(parseOtaResponse(modelsFrom(500, 500), "500"))) << "known ones";
  // 999 is known but 1000 would be the 1001st model, so put() refuses and the size stays.
  EXPECT_FALSE(lists.put(parseOtaResponse(modelsFrom(999, 2), "999"))) << "others each time";
  EXPECT_EQ(lists.size(), 1000);
}

TEST(FirmwareLists, AreKeptAsTheServerWritesThem) {
  const QByteArray text =
      R"({"LS05":{"firmware_list":[{"version":261,"file_size":100000,"manufactory":1000,)"
      R"("model":"LS05","type":0,"applicable_version":[0,260],"sha512":"ab","url":"u",)"
      R"("remarks":"\"New\""}],"switch_config":null},)"
      R"("AB01":{"firmware_list":[],"switch_config":[{"button_text":"Matter","target_model":"AB02"}]}})";
  FirmwareLists lists;
  // LS05 is put before AB01, an order that a QJsonObject would sort away. The comparison thus
  // holds toJson() to the order of put().
  for (const char* model : {"LS05", "AB01"}) {
    lists.put(model, parseFirmwareList(json(text)[QLatin1String(model)], model));
  }
  EXPECT_EQ(lists.toJson(), text);
}
