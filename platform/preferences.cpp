#include "preferences.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>

#include "log.h"
#include "whole_file.h"

QJsonObject& Preferences::values() const {
  if (!values_) values_ = read();
  return *values_;
}

QJsonObject Preferences::read() const {
  QFile file(path_);
  isLocked_ = file.exists() && !file.open(QIODevice::ReadOnly);
  if (!file.isOpen()) return {};
  QJsonParseError error;
  const QJsonDocument document = QJsonDocument::fromJson(file.readAll(), &error);
  if (document.isObject()) return document.object();
  file.close();
  const QString aside = path_ + QStringLiteral(".broken");
  QFile::remove(aside);
  const bool kept = QFile::rename(path_, aside);
  appLog(QStringLiteral("[Preferences] %1 is unreadable (%2)%3")
             .arg(path_, error.errorString(),
                  kept ? QStringLiteral(", kept as ") + aside : QString()));
  return {};
}

bool Preferences::boolean(const QString& key, bool absent) const {
  return values().value(key).toBool(absent);
}
int Preferences::integer(const QString& key, int absent) const {
  return values().value(key).toInt(absent);
}
double Preferences::number(const QString& key, double absent) const {
  return values().value(key).toDouble(absent);
}
QString Preferences::text(const QString& key, const QString& absent) const {
  return values().value(key).toString(absent);
}
QStringList Preferences::texts(const QString& key) const {
  QStringList texts;
  for (const QJsonValue& value : values().value(key).toArray()) texts << value.toString();
  return texts;
}

bool Preferences::set(const QString& key, const QJsonValue& value) {
  if (isSaved_ && values().value(key) == value) return true;
  values()[key] = value;
  return save();
}
bool Preferences::set(const QString& key, const QStringList& values) {
  return set(key, QJsonArray::fromStringList(values));
}
bool Preferences::remove(const QString& key) {
  if (isSaved_ && !values().contains(key)) return true;
  values().remove(key);
  return save();
}

bool Preferences::save() {
  if (isLocked_) {  // Another program held it at the first question.
    const QJsonObject changes = *std::exchange(values_, std::nullopt);
    for (auto change = changes.begin(); change != changes.end(); ++change) {
      values()[change.key()] = change.value();
    }
    if (isLocked_) return isSaved_ = false;
  }
  isSaved_ = writeWholeFile(path_, QJsonDocument(values()).toJson());
  return isSaved_;
}
