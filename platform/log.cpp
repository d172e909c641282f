/*
 * Hands the line to Qt's debug output without quotes or escapes.
 */
#include "log.h"

#include <QDebug>

void appLog(const QString& line) { qDebug().noquote() << line; }
