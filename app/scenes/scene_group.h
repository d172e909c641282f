#pragma once

#include <functional>

#include "library_scene.h"

// Scenes of the library that belong together.
struct SceneGroup {
  QString groupId;
  QString groupName;  // A key of the text tables, or the name itself.
  int sortOrder = 0;
  QList<LibraryScene> scenes;

  bool operator==(const SceneGroup&) const = default;
};

// Finds what the screen shows of a colour of the lights, and its place on the colour wheel.
using ColorPointFromXy = std::function<PickedColor(XyPoint)>;
