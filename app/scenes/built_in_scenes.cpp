/*
 * Reads the scene groups from a JSON file among the program's resources; the caller's function
 * serves to turn its xy colours into points.
 */
#include "built_in_scenes.h"

#include <QFile>
#include <QJsonDocument>

#include "scene_library_json.h"

// A static library leaves out what nobody asks for.
static void initPictures() { Q_INIT_RESOURCE(scene_pictures); }

QList<SceneGroup> builtInSceneGroups(const ColorPointFromXy& colorPointFromXy) {
  initPictures();
  QFile file(QStringLiteral(":/qt/qml/Vantrel/scenes/built_in_scenes.json"));
  // Without the file there are simply no groups.
  if (!file.open(QIODevice::ReadOnly)) return {};
  const QJsonObject json = QJsonDocument::fromJson(file.readAll()).object();
  return groupsFromJson(json[QLatin1String("groups")], colorPointFromXy);
}
