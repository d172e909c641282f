#pragma once

#include <QJsonObject>

#include "scene_group.h"

// The groups of the scene library as files and the server write them. Where a value has another
// type than it should, all of it is in doubt: std::invalid_argument.

// ---- Files of our own: what shipped with the program, and what the server said last.

QJsonArray groupsToJson(const QList<SceneGroup>& groups);
QList<SceneGroup> groupsFromJson(const QJsonValue& json, const ColorPointFromXy& colorPointFromXy);

// ---- The server's answer. Groups without scenes and scenes without colours are left out.

QList<SceneGroup> parseRemoteSceneGroups(const QJsonObject& payload,
                                         const ColorPointFromXy& colorPointFromXy);
