#pragma once

#include "scene_model.h"

// A ready-made scene of the scene library. It ships with the program or comes from the server.
//   LibraryScene{.name = "Adrift", .colors = colors, .brightness = 0.65}.colorTemperature()
struct LibraryScene {
  QString localImageName;  // Below the kit's pictures. Empty: none comes with the program.
  QString remoteImageThumbUrl;
  QString remoteImageLargeUrl;
  QString name;
  QList<PickedColor> colors;
  double brightness = 1;          // 0..1
  SceneKelvin statedTemperature;  // 4000 K is also what those have that state none.
  std::optional<int> presetId;    // Of the built-in scene that it stands for.
  QString category = QStringLiteral("unknown");
  QString sceneId;  // The server's. Empty: it ships with the program.
  int sortOrder = 0;
  QString author;  // Of its picture, as the next two.
  QString sourceUrl;
  QString license;
  std::optional<int> speed;
  std::optional<QList<int>> playOrder;  // Which colour comes first, second, ..., counted from 1.
  bool autoPlay = false;

  // Where nothing else was stated, a scene that ships has the temperature that goes with its name.
  int colorTemperature() const;
  // The large picture, or the small one where there is no other.
  QString remoteImageUrl() const;

  bool operator==(const LibraryScene&) const = default;
};

// Where a scene has no picture, its colours stand in for it: from the warm ones to the blue ones.
QList<PickedColor> displayOrderedColors(QList<PickedColor> colors);

// 4000 K for a name that has none. Every space and capital of the name counts.
int kelvinForSceneName(const QString& name);

// Mired are the other unit of colour temperatures: a million divided by the kelvin. What can't be
// one gives 4000 K.
int miredToKelvin(double mired);
