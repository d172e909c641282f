/*
 * Describes a palette as a plain value that is compared field by field and can pass through JSON.
 */
#pragma once

#include <QColor>
#include <QJsonObject>
#include <QList>
#include <QString>
#include <optional>

// Named colours that music plays with.
struct SyncPalette {
  static const QList<SyncPalette>& presets();
  static bool isPresetId(const QString& id);

  QJsonObject toJson() const;
  static std::optional<SyncPalette> fromJson(const QJsonObject& json);

  QString id;
  QString name;
  QList<QColor> colors;
  // Also what fromJson assumes when the field is absent.
  bool isCustom = true;

  bool operator==(const SyncPalette&) const = default;
};
