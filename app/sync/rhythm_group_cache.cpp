#include "rhythm_group_cache.h"

#include <QJsonDocument>

void forgetRhythmGroupCache(Preferences& preferences, const QString& deviceId) {
  const QString key = QStringLiteral("f3_rhythm_group_state_cache_v1");
  QJsonObject states = QJsonDocument::fromJson(preferences.text(key).toUtf8()).object();
  if (!states.contains(deviceId)) return;
  states.remove(deviceId);
  const QByteArray rest = QJsonDocument(states).toJson(QJsonDocument::Compact);
  preferences.set(key, QString::fromUtf8(rest));
}
