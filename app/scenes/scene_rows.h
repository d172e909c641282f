#pragma once

#include <QDateTime>

#include "scene_model.h"
#include "scenes_dao.h"

// A scene as the database keeps it.
SceneRowBundle toRows(const SceneModel& scene, const QDateTime& now);
// Throws std::invalid_argument for rows that make no scene.
SceneModel sceneFromRows(const SceneRowBundle& rows);
