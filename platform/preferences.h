#pragma once

#include <QHash>
#include <QJsonObject>
#include <QString>
#include <QStringList>
#include <optional>

// Small things that are remembered by key, in one JSON file. It is read by the first question. One
// that makes no sense is kept aside, and everything starts from its default. One that another
// program holds, as virus scanners do, is asked for until it can be read, and left alone before.
class Preferences {
 public:
  explicit Preferences(QString path) : path_(std::move(path)) {}
  ~Preferences();
  Preferences(const Preferences&) = delete;
  Preferences& operator=(const Preferences&) = delete;

  bool boolean(const QString& key, bool absent = false) const;
  int integer(const QString& key, int absent = 0) const;
  double number(const QString& key, double absent = 0) const;
  QString text(const QString& key, const QString& absent = {}) const;
  QStringList texts(const QString& key) const;
  bool contains(const QString& key) const { return values().contains(key); }
  QStringList keys() const { return values().keys(); }

  // Each writes the file, whole or not at all; false when that fails. The value holds for this run
  // either way, and is written with the next one, or at the end.
  bool set(const QString& key, const QJsonValue& value);
  bool set(const QString& key, const QStringList& values);
  bool remove(const QString& key);

 private:
  const QJsonObject& values() const;
  std::optional<QJsonObject> read() const;
  bool change(const QString& key, const QJsonValue& value);

  QString path_;
  mutable bool isRead_ = false;
  mutable QJsonObject values_;
  // What was set before the file could be read, and as undefined what was removed.
  mutable QHash<QString, QJsonValue> early_;
  mutable bool isSaved_ = true;
};
