#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>
#include <QRectF>
#include <QString>

// What the pages that follow music and the screen share with their logic.
namespace sync_values {
Q_NAMESPACE
QML_NAMED_ELEMENT(SyncValues)
// QML says SyncValues.SyncMode.Music.
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class SyncMode { Game, Music, Video };
Q_ENUM_NS(SyncMode)

// As the capture plug-in numbers them.
enum class CaptureTargetType { Display, Window, AudioOnly };
Q_ENUM_NS(CaptureTargetType)

enum class CapturePermissionStatus { Granted, Denied, Restricted, Unknown };
Q_ENUM_NS(CapturePermissionStatus)

}  // namespace sync_values
using namespace sync_values;

// A screen or a window that the lights may follow.
struct CaptureSource {
  qint64 id = 0;
  QString title = QStringLiteral("Screen / Window");
  QString appName = {};
  CaptureTargetType targetType = CaptureTargetType::Display;
  QRectF bounds = {};  // On the screen that all monitors share.

  bool operator==(const CaptureSource&) const = default;
};
