/*
 * Holds the built-in palettes and turns palettes into JSON and back. Reading is strict about id,
 * name and colours, and gives nothing rather than half a palette.
 */
#include "sync_palette.h"

#include <QJsonArray>

const QList<SyncPalette>& SyncPalette::presets() {
  static const QList<SyncPalette> presets = {
      {QStringLiteral("preset_sunset"),
       QStringLiteral("暖阳落日"),
       {0xFFFF5E36, 0xFFFFAE33, 0xFFFFE66D, 0xFF86E3CE, 0xFF4ECDC4},
       false},
      {QStringLiteral("preset_cyber"),
       QStringLiteral("赛博霓虹"),
       {0xFFFF007F, 0xFF9D00FF, 0xFF00E5FF, 0xFF7000FF, 0xFFFF00C8},
       false},
      {QStringLiteral("preset_aurora"),
       QStringLiteral("极光幻彩"),
       {0xFF00C9FF, 0xFF38EF7D, 0xFF4568DC, 0xFFB06AB3, 0xFF0575E6},
       false},
  };
  // Built once and shared by reference. The order matters: the settings store falls back on the
  // first one's id.
  return presets;
}

// Goes by the prefix alone, so an id that is in no preset counts as well.
bool SyncPalette::isPresetId(const QString& id) { return id.startsWith(QStringLiteral("preset_")); }

QJsonObject SyncPalette::toJson() const {
  QJsonArray values;
  // With its alpha a colour exceeds a signed 32-bit int: 0xFFFF5E36 is 4294925878.
  for (const QColor& color : colors) values.append(qint64(color.rgba()));
  return {{QStringLiteral("id"), id},
          {QStringLiteral("name"), name},
          {QStringLiteral("colors"), values},
          {QStringLiteral("isCustom"), isCustom}};
}

std::optional<SyncPalette> SyncPalette::fromJson(const QJsonObject& json) {
  const QJsonValue id = json[QStringLiteral("id")], name = json[QStringLiteral("name")],
                   colors = json[QStringLiteral("colors")];
  if (!id.isString() || !name.isString() || !colors.isArray()) return std::nullopt;
  SyncPalette palette{.id = id.toString(),
                      .name = name.toString(),
                      .colors = {},
                      .isCustom = json[QStringLiteral("isCustom")].toBool(true)};
  for (const QJsonValue& color : colors.toArray()) {
    // One entry that is no number rejects the whole palette, while an empty list is accepted.
    if (!color.isDouble()) return std::nullopt;
    palette.colors.append(QColor::fromRgba(QRgb(color.toInteger())));
  }
  return palette;
}
