/*
 * Translates between a SceneModel and its rows, one for the scene and one for each colour.
 * toRows() writes what it is given, while sceneFromRows() refuses unknown types and ids below 1
 * and passes the rest through completeScene(). The order of the colours has two forms: absent in
 * the model when it is the plain 1, 2, 3, but written out in the rows.
 */
#include "scene_rows.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "log.h"
#include "scene_rules.h"

namespace {

// No value and an empty list are different answers: missing text, broken JSON and anything but an
// array give no value, "[]" gives an empty list. Numbers in the array become text, so [12, "a"] is
// read as "12" and "a".
std::optional<QStringList> deviceIdsFromJson(const std::optional<QString>& text) {
  if (!text || text->isEmpty()) return std::nullopt;
  QJsonParseError error;
  const QJsonDocument json = QJsonDocument::fromJson(text->toUtf8(), &error);
  // Only logged: after a failed parse the document is no array, and the next check ends with no
  // value.
  if (error.error != QJsonParseError::NoError) {
    appLog(QStringLiteral("[SceneDbMapper] 解析 activeDeviceIds 失败: ") + error.errorString());
  }
  if (!json.isArray()) return std::nullopt;
  QStringList ids;
  for (const QJsonValue& id : json.array()) ids << id.toVariant().toString();
  return ids;
}

QString toJson(const QStringList& deviceIds) {
  return QString::fromUtf8(
      QJsonDocument(QJsonArray::fromStringList(deviceIds)).toJson(QJsonDocument::Compact));
}

// Counted from 1. What a colour's place can't be is left open.
std::optional<int> displayOrderAt(const SceneModel& scene, int position) {
  // An order of another length can't be matched to the colours, so these are counted plainly.
  if (!scene.slotOrder || scene.slotOrder->size() != scene.colors.size()) return position + 1;
  // An order of 3, 0, 1 is stored as 3, null, 1.
  const int order = (*scene.slotOrder)[position];
  return order < 1 ? std::nullopt : std::optional(order);
}

}  // namespace

SceneRowBundle toRows(const SceneModel& scene, const QDateTime& now) {
  SceneRowBundle rows{.scene = {.id = scene.id,
                                .name = scene.name,
                                .sceneType = enumName(scene.sceneType),
                                .brightness = scene.brightness,
                                .sortOrder = scene.sortOrder,
                                .speed = scene.speed,
                                .autoPlay = scene.autoPlay,
                                .presetId = scene.presetId,
                                .colorTemperature = scene.colorTemperature,
                                .createdAt = now.toMSecsSinceEpoch(),
                                .updatedAt = now.toMSecsSinceEpoch()}};
  // Left unset otherwise, so that the row holds null and not an empty text. The same goes for
  // activeDeviceIds, where null and an empty list must stay apart.
  if (!scene.iconKey.isEmpty()) rows.scene.iconKey = scene.iconKey;
  if (scene.activeDeviceIds) rows.scene.activeDeviceIds = toJson(*scene.activeDeviceIds);
  // position counts from 0 and displayOrder from 1.
  for (int position = 0; position < scene.colors.size(); ++position) {
    const SceneColorPoint& color = scene.colors[position];
    rows.colors.append({.sceneId = scene.id,
                        .position = position,
                        .displayOrder = displayOrderAt(scene, position),
                        .cieX = color.cieX,
                        .cieY = color.cieY,
                        .rgbValue = color.rgbValue,
                        .normalizedX = color.normalizedX,
                        .normalizedY = color.normalizedY});
  }
  return rows;
}

SceneModel sceneFromRows(const SceneRowBundle& rows) {
  const db::Scene& row = rows.scene;
  const auto type = enumFromName<SceneType>(row.sceneType);
  // Thrown for this scene alone: SceneManager::initialize() catches it, logs it and goes on with
  // the next.
  if (!type) throw std::invalid_argument("Unknown scene_type " + row.sceneType.toStdString());
  if (row.id < 1) throw std::invalid_argument("Not the id of a kept scene");
  // slotOrder begins as an empty list, not as no value, because the loop below takes no value as
  // the sign that the order was given up.
  SceneModel scene{.id = row.id,
                   .name = row.name,
                   .colorTemperature = row.colorTemperature,
                   .brightness = row.brightness,
                   .sortOrder = row.sortOrder,
                   .iconKey = row.iconKey.value_or(QString()),
                   .speed = row.speed,
                   .autoPlay = row.autoPlay,
                   .slotOrder = QList<int>(),
                   .sceneType = *type,
                   .presetId = row.presetId,
                   .activeDeviceIds = deviceIdsFromJson(row.activeDeviceIds)};
  // They differ only when the model's member changed the value on taking it. The log keeps both.
  if (scene.colorTemperature != row.colorTemperature) {
    appLog(QStringLiteral("[SceneDbMapper] colorTemperature clamped scene=%1 raw=%2 sanitized=%3")
               .arg(row.name)
               .arg(row.colorTemperature)
               .arg(scene.colorTemperature));
  }
  bool isInOrder = true;
  for (const db::SceneColor& color : rows.colors) {
    scene.colors.append(
        {color.cieX, color.cieY, color.rgbValue, color.normalizedX, color.normalizedY});
    // The colour is already appended, so the size is its place counted from 1. A null order never
    // equals it.
    isInOrder &= color.displayOrder == int(scene.colors.size());
    // A single colour without a place gives up the whole order. As nothing sets slotOrder again,
    // later colours can't start a partial one.
    if (!color.displayOrder) scene.slotOrder.reset();
    if (scene.slotOrder) scene.slotOrder->append(*color.displayOrder);
  }
  // Orders 1, 2, 3 end as no slotOrder; 2, 1, 3 are kept as they are.
  if (isInOrder) scene.slotOrder.reset();
  return completeScene(scene);
}
