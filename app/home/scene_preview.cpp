/*
 * Turns a scene of the library into what its entry shows, its colours put in display order and
 * converted from xy.
 */
#include "scene_preview.h"

#include "color_maths.h"
#include "library_scene.h"

ScenePreview ScenePreview::of(const LibraryScene& scene) {
  ScenePreview preview{.address = scene.remoteImageUrl()};
  // Without a name `picture` stays empty, rather than pointing at the bare folder.
  if (!scene.localImageName.isEmpty()) {
    preview.picture =
        QUrl(QStringLiteral("qrc:/qt/qml/Vantrel/scene_ui/kit/images/") + scene.localImageName);
  }
  for (const PickedColor& color : displayOrderedColors(scene.colors)) {
    preview.colors.append(xyToColor(color.xy()));
  }
  return preview;
}

#include "moc_scene_preview.cpp"
