#pragma once

#include <QColor>
#include <QObject>
#include <QUrl>

struct LibraryScene;

// A scene of the library as its entry on the home page shows it: a picture over its colours.
struct ScenePreview {
  Q_GADGET
  Q_PROPERTY(QUrl picture MEMBER picture)     // Comes with the program.
  Q_PROPERTY(QString address MEMBER address)  // On the server.
  Q_PROPERTY(QList<QColor> colors MEMBER colors)

 public:
  static ScenePreview of(const LibraryScene& scene);

  QUrl picture;
  QString address;
  QList<QColor> colors;
};
