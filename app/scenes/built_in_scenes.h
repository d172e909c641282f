#pragma once

#include "scene_group.h"

// The scenes that ship with the program, in five groups: "extreme", "cultural", "dark", "natural"
// and "plant". A designer changes them in built_in_scenes.json, which gives colours as the lights
// understand them. Their pictures lie in the folder pictures/, each beside the drawing it was made
// of.
QList<SceneGroup> builtInSceneGroups(const ColorPointFromXy& colorPointFromXy);
