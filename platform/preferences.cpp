#include "preferences.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QSaveFile>

#include "log.h"

Preferences::Preferences(QString path) : path_(std::move(path)) {
  QFile file(path_);
  if (!file.open(QIODevice::ReadOnly)) return;
  QJsonParseError error;
  const QJsonDocument document = QJsonDocument::fromJson(file.readAll(), &error);
  if (document.isObject()) {
    values_ = document.object();
    return;
  }
  file.close();
  const QString aside = path_ + QStringLiteral(".broken");
  QFile::remove(aside);
  const bool kept = QFile::rename(path_, aside);
  appLog(QStringLiteral("[Preferences] %1 is unreadable (%2)%3")
             .arg(path_, error.errorString(),
                  kept ? QStringLiteral(", kept as ") + aside : QString()));
}

bool Preferences::boolean(const QString& key, bool absent) const {
  return values_.value(key).toBool(absent);
}
int Preferences::integer(const QString& key, int absent) const {
  return values_.value(key).toInt(absent);
}
double Preferences::number(const QString& key, double absent) const {
  return values_.value(key).toDouble(absent);
}
QString Preferences::text(const QString& key, const QString& absent) const {
  return values_.value(key).toString(absent);
}
QStringList Preferences::texts(const QString& key) const {
  QStringList texts;
  for (const QJsonValue& value : values_.value(key).toArray()) texts << value.toString();
  return texts;
}

bool Preferences::set(const QString& key, const QJsonValue& value) {
  if (values_.value(key) == value) return true;
  values_[key] = value;
  return save();
}
bool Preferences::set(const QString& key, const QStringList& values) {
  return set(key, QJsonArray::fromStringList(values));
}
bool Preferences::remove(const QString& key) {
  if (!values_.contains(key)) return true;
  values_.remove(key);
  return save();
}

bool Preferences::save() const {
  QSaveFile file(path_);
  if (!file.open(QIODevice::WriteOnly)) return false;
  file.write(QJsonDocument(values_).toJson());
  return file.commit();
}
