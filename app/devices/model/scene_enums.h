#pragma once

#include <QtQml/qqmlregistration.h>

#include "enum_names.h"

// Scenes, and who shows them.
namespace scene_enums {
Q_NAMESPACE
QML_NAMED_ELEMENT(SceneEnums)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class LightingScopeKind { AllDevices, Room, Zone };
Q_ENUM_NS(LightingScopeKind)

enum class SceneType { Preset, Gradient };
Q_ENUM_NS(SceneType)

enum class ScenePlaybackStatus { Idle, Active, DynamicPlaying };
Q_ENUM_NS(ScenePlaybackStatus)

}  // namespace scene_enums
using namespace scene_enums;
