#pragma once

#include "library_scene.h"
#include "scene_model.h"

// What every scene has to be, whoever made it.

// Throws std::invalid_argument, with a text for the log, for a scene without a name or colours, and
// for a brightness or speed that no light has.
void validateScene(const SceneModel& scene);

// Only what a light plays as its own program is a preset. Everything else is a gradient, of which
// the lights want five colours: the first five, or the last one again until there are enough.
SceneModel completeScene(SceneModel scene);

// What a new scene is called that began with the name `offered`: "Sunset" becomes "Sunset 2" unless
// the person has typed another name.
QString newSceneName(const QString& typed, const QString& offered);

// What lights show while a person looks at a scene or makes one: it is never stored.
SceneModel buildPreviewScene(SceneModel scene);

// The same for a scene of the library, which then can also be kept.
SceneModel sceneFromLibrary(const LibraryScene& scene);
