/*
 * Holds the settings as one JSON object and rewrites the whole file when they change. values()
 * loads it, and tries again at each call until the file could be read. Before that, `isRead_` bars
 * every write, and changes gather in `early_`.
 */
#include "preferences.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>

#include "log.h"
#include "whole_file.h"

Preferences::~Preferences() {
  // Catches up on a write that failed earlier.
  if (isRead_ && !isSaved_) writeWholeFile(path_, QJsonDocument(values_).toJson());
}

const QJsonObject& Preferences::values() const {
  if (isRead_) return values_;
  const std::optional<QJsonObject> found = read();
  isRead_ = found.has_value();
  values_ = found.value_or(QJsonObject());
  // Early changes win over the file: with a=1 and b=2 stored, an early a=5 and a removed b leave
  // only a=5.
  for (auto change = early_.cbegin(); change != early_.cend(); ++change) {
    values_.insert(change.key(), change.value());
  }
  if (isRead_ && !early_.isEmpty()) {
    early_.clear();
    isSaved_ = writeWholeFile(path_, QJsonDocument(values_).toJson());
  }
  return values_;
}

// None while another program holds the file.
std::optional<QJsonObject> Preferences::read() const {
  QFile file(path_);
  // A missing file counts as read and empty, so the first change creates it.
  if (!file.exists()) return QJsonObject();
  if (!file.open(QIODevice::ReadOnly)) return std::nullopt;
  const QByteArray text = file.readAll();
  if (file.error() != QFileDevice::NoError) return std::nullopt;
  QJsonParseError error;
  const QJsonDocument document = QJsonDocument::fromJson(text, &error);
  if (document.isObject()) return document.object();
  // Windows won't rename a file that is open here, and rename() doesn't replace an older one.
  file.close();
  const QString aside = path_ + QStringLiteral(".broken");
  QFile::remove(aside);
  const bool kept = QFile::rename(path_, aside);
  appLog(QStringLiteral("[Preferences] %1 is unreadable (%2)%3")
             .arg(path_, error.errorString(),
                  kept ? QStringLiteral(", kept as ") + aside : QString()));
  return QJsonObject();
}

bool Preferences::boolean(const QString& key, bool absent) const {
  return values().value(key).toBool(absent);
}
int Preferences::integer(const QString& key, int absent) const {
  // Also `absent` for a number with a fraction, such as 2.5, or another type.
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

bool Preferences::set(const QString& key, const QJsonValue& value) { return change(key, value); }
bool Preferences::set(const QString& key, const QStringList& values) {
  return set(key, QJsonArray::fromStringList(values));
}
bool Preferences::remove(const QString& key) { return change(key, QJsonValue::Undefined); }

bool Preferences::change(const QString& key, const QJsonValue& value) {
  values();
  // An equal value is still written if the last write failed.
  if (isRead_ && isSaved_ && values_.value(key) == value) return true;
  values_.insert(key, value);  // Undefined removes it.
  if (!isRead_) early_[key] = value;
  isSaved_ = isRead_ && writeWholeFile(path_, QJsonDocument(values_).toJson());
  return isSaved_;
}
