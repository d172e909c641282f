#pragma once

#include <QList>
#include <QString>
#include <QStringList>
#include <utility>

// The text that the user reads for `key`; the key itself when no table has it. What it says is in
// the folder texts/.
QString translate(const QString& key);

// Puts values in place of "@name", in the order given:
//   translateWithParams("firmware_notice_single", {{"device", light.name()}})
using TextParams = QList<std::pair<QString, QString>>;
QString translateWithParams(const QString& key, const TextParams& params);

// Puts one value after the other in place of "%s".
QString translateWithArgs(const QString& key, const QStringList& args);
