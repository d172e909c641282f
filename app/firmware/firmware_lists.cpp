#include "firmware_lists.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <limits>
#include <stdexcept>

namespace {

// The keys of the server, which the cache file has too.
const QString kFirmwares = QStringLiteral("firmware_list");
const QString kSwitch = QStringLiteral("switch_config");
const QString kButton = QStringLiteral("button_text");
const QString kTarget = QStringLiteral("target_model");

[[noreturn]] void fail(const QString& key) {
  throw std::runtime_error("Unexpected type of \"" + key.toStdString() + '"');
}

void requireFew(qsizetype models) {
  if (models > FirmwareLists::kMostModels) throw std::runtime_error("Too many firmware models");
}

// ---- Reading. A value that is missing or null has its default, one of another type is an error.

QJsonValue valueOf(const QJsonObject& object, std::initializer_list<const char*> keys) {
  for (const char* key : keys) {
    const QJsonValue value = object.value(QLatin1String(key));
    if (!value.isNull() && !value.isUndefined()) return value;
  }
  return {};
}

template <typename Number>
Number numberIn(const QJsonValue& value, const char* key) {
  const double number = value.toDouble(NAN);
  const bool fits = std::abs(number) < double(std::numeric_limits<Number>::max());
  if (!fits) fail(QString::fromLatin1(key));
  return Number(number);
}

template <typename Number>
Number numberOf(const QJsonObject& object, const char* key, Number absent) {
  const QJsonValue value = valueOf(object, {key});
  return value.isNull() ? absent : numberIn<Number>(value, key);
}

QString textOf(const QJsonObject& object, std::initializer_list<const char*> keys,
               const QString& absent = {}) {
  const QJsonValue value = valueOf(object, keys);
  if (value.isNull()) return absent;
  if (!value.isString()) fail(QString::fromLatin1(*keys.begin()));
  return value.toString();
}

QJsonArray arrayOf(const QJsonObject& object, const QString& key) {
  const QJsonValue value = object.value(key);
  if (!value.isArray() && !value.isNull() && !value.isUndefined()) fail(key);
  return value.toArray();
}

QJsonObject objectIn(const QJsonValue& value, const QString& key) {
  if (!value.isObject()) fail(key);
  return value.toObject();
}

FirmwareModel parseFirmware(const QJsonObject& object, const QString& model) {
  FirmwareModel firmware{.version = numberOf(object, "version", 0),
                         .fileSize = numberOf(object, "file_size", qint64(0)),
                         .manufactory = numberOf(object, "manufactory", 1000),
                         .model = textOf(object, {"model"}, model),
                         .type = FirmwareType(object.value(QLatin1String("type")).toInt()),
                         .sha512 = textOf(object, {"sha512", "hash"}),
                         .url = textOf(object, {"url", "download_url"}),
                         .remarks = textOf(object, {"remarks", "release_notes"})};
  constexpr char range[] = "applicable_version";
  if (!valueOf(object, {range}).isNull()) {
    const QJsonArray versions = arrayOf(object, QLatin1String(range));
    if (versions.isEmpty()) fail(QLatin1String(range));
    firmware.minFW = numberIn<int>(versions.first(), range);
    firmware.maxFW = numberIn<int>(versions.last(), range);
  }
  return firmware;
}

// ---- Writing, with the keys in the order of the server's answers.

QByteArray jsonOf(const QJsonValue& value) {
  return QJsonDocument(QJsonArray{value}).toJson(QJsonDocument::Compact).chopped(1).mid(1);
}

QByteArray jsonOf(const QString& key, const QByteArray& value) { return jsonOf(key) + ':' + value; }

QByteArray jsonOf(const FirmwareModel& firmware) {
  const std::pair<const char*, QJsonValue> fields[] = {
      {"version", firmware.version},
      {"file_size", firmware.fileSize},
      {"manufactory", firmware.manufactory},
      {"model", firmware.model},
      {"type", int(firmware.type)},
      {"applicable_version", QJsonArray{firmware.minFW, firmware.maxFW}},
      {"sha512", firmware.sha512},
      {"url", firmware.url},
      {"remarks", firmware.remarks}};
  QByteArrayList texts;
  for (const auto& [key, value] : fields) texts << jsonOf(QLatin1String(key), jsonOf(value));
  return '{' + texts.join(',') + '}';
}

QByteArray jsonOf(const OtaFirmwareList& list) {
  QByteArrayList firmwares;
  for (const FirmwareModel& firmware : list.firmwares) firmwares << jsonOf(firmware);
  QJsonArray options;
  for (const FirmwareSwitchOption& option : list.switchOptions) {
    options << QJsonObject{{kButton, option.buttonText}, {kTarget, option.targetModel}};
  }
  return '{' + jsonOf(kFirmwares, '[' + firmwares.join(',') + ']') + ',' +
         jsonOf(kSwitch, options.isEmpty() ? "null" : jsonOf(QJsonValue(options))) + '}';
}

}  // namespace

const OtaFirmwareList* FirmwareLists::find(const QString& model) const {
  const auto place = places_.constFind(model);
  return place == places_.constEnd() ? nullptr : &lists_[*place].second;
}

void FirmwareLists::put(const QString& model, OtaFirmwareList list) {
  const auto place = places_.constFind(model);
  if (place != places_.constEnd()) {
    lists_[*place].second = std::move(list);
    return;
  }
  places_[model] = lists_.size();
  lists_.append({model, std::move(list)});
}

bool FirmwareLists::put(const FirmwareLists& lists) {
  FirmwareLists together = *this;
  for (const auto& [model, list] : lists.lists_) together.put(model, list);
  if (together.size() > kMostModels) return false;
  *this = together;
  return true;
}

QStringList FirmwareLists::models() const {
  QStringList models;
  for (const auto& [model, list] : lists_) models << model;
  return models;
}

QByteArray FirmwareLists::toJson() const {
  QByteArrayList entries;
  for (const auto& [model, list] : lists_) entries << jsonOf(model, jsonOf(list));
  return '{' + entries.join(',') + '}';
}

const FirmwareModel* newestOf(const QList<FirmwareModel>& firmwares,
                              const std::function<bool(const FirmwareModel&)>& suits) {
  const FirmwareModel* newest = nullptr;
  for (const FirmwareModel& firmware : firmwares) {
    if (suits(firmware) && (!newest || firmware.version > newest->version)) newest = &firmware;
  }
  return newest;
}

OtaFirmwareList parseFirmwareList(const QJsonValue& list, const QString& model) {
  const QJsonObject object = objectIn(list, model);
  OtaFirmwareList parsed;
  const QJsonArray firmwares = arrayOf(object, kFirmwares);
  requireFew(firmwares.size());
  for (const QJsonValue& entry : firmwares) {
    const QJsonObject firmware = objectIn(entry, kFirmwares);
    // An image of a kind that we don't know fits no light that we know.
    const QJsonValue type = firmware.value(QLatin1String("type"));
    const bool isUnknown =
        type.isDouble() && !QMetaEnum::fromType<FirmwareType>().valueToKey(int(type.toDouble()));
    const FirmwareModel image = parseFirmware(firmware, model);
    if (!isUnknown) parsed.firmwares << image;
  }
  for (const QJsonValue& entry : object.value(kSwitch).toArray()) {
    const QJsonObject option = objectIn(entry, kSwitch);
    const FirmwareSwitchOption parsedOption{textOf(option, {"button_text"}),
                                            textOf(option, {"target_model"})};
    if (!parsedOption.buttonText.isEmpty() && !parsedOption.targetModel.isEmpty()) {
      parsed.switchOptions << parsedOption;
    }
  }
  return parsed;
}

FirmwareLists parseOtaResponse(const QJsonValue& answer, const QString& model) {
  const QString data = QStringLiteral("data");
  const bool isWrapped = answer.isObject() && answer.toObject().contains(data);
  const QJsonValue content = isWrapped ? answer[data] : answer;
  FirmwareLists lists;
  if (content.isArray() && content.toArray().isEmpty()) {
    lists.put(model, {});
    return lists;
  }
  if (!content.isObject()) {
    const QString text =
        content.isUndefined() ? QStringLiteral("no JSON") : QString::fromUtf8(jsonOf(content));
    throw std::runtime_error(
        QStringLiteral("Unexpected OTA payload for %1: %2").arg(model, text).toStdString());
  }
  const QJsonObject object = content.toObject();
  if (object.contains(kFirmwares)) {
    lists.put(model, parseFirmwareList(object, model));
    return lists;
  }
  requireFew(object.size());
  for (auto entry = object.begin(); entry != object.end(); ++entry) {
    if (entry.value().isObject()) lists.put(entry.key(), parseFirmwareList(*entry, entry.key()));
  }
  if (!lists.find(model)) lists.put(model, {});
  return lists;
}
