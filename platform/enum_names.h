#pragma once

#include <QMetaEnum>
#include <QString>
#include <optional>

// Members of enumerations as texts and numbers.

// As the database and ids write a member: "customColor".
template <typename Enum>
QString enumName(Enum value) {
  QString key = QString::fromLatin1(QMetaEnum::fromType<Enum>().valueToKey(int(value)));
  if (!key.isEmpty()) key[0] = key[0].toLower();
  return key;
}

// As logs write a member: "BleLinkPhase.connected".
template <typename Enum>
QString enumText(Enum value) {
  return QString::fromLatin1(QMetaEnum::fromType<Enum>().enumName()) + u'.' + enumName(value);
}

// A number from a light or a file as a member, or `fallback` when there is none with that number.
template <typename Enum>
Enum enumFromValue(int value, Enum fallback) {
  return QMetaEnum::fromType<Enum>().valueToKey(value) ? Enum(value) : fallback;
}

// The member with this name, if there is one.
template <typename Enum>
std::optional<Enum> enumFromName(const QString& name) {
  const QMetaEnum meta = QMetaEnum::fromType<Enum>();
  for (int i = 0; i < meta.keyCount(); ++i) {
    if (enumName(Enum(meta.value(i))) == name) return Enum(meta.value(i));
  }
  return std::nullopt;
}
