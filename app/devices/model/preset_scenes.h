#pragma once

#include <functional>

#include "library_scene.h"

// Finds the place of a colour of the screen on the colour wheel, and what the lights are told of
// it.
using ColorToColorPoint = std::function<PickedColor(const QColor&)>;

// The nine scenes that every user has, in the order of their ids, named in the user's language.
QList<SceneModel> builtInPresetScenes(const ColorToColorPoint& colorToColorPoint);
// The same as the scene library offers them.
QList<LibraryScene> presetLibraryScenes(const ColorToColorPoint& colorToColorPoint);

// The picture of a preset scene, below the kit's pictures. Any other scene gets one of them too.
QString presetSceneImageAsset(const SceneModel& scene);
