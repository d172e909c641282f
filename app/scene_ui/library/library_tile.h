#pragma once

#include <QtQml/qqmlregistration.h>
#include <QColor>
#include <QList>
#include <QString>
#include <QUrl>

// A scene of the library as its page shows it.
struct LibraryTile {
  Q_GADGET
  QML_VALUE_TYPE(libraryTile)
  Q_PROPERTY(int place MEMBER place)
  Q_PROPERTY(QString identifier MEMBER identifier)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(QUrl picture MEMBER picture)
  Q_PROPERTY(QString address MEMBER address)
  Q_PROPERTY(QList<QColor> colors MEMBER colors)
  Q_PROPERTY(QList<QColor> face MEMBER face)
  Q_PROPERTY(QString author MEMBER author)
  Q_PROPERTY(QString source MEMBER source)
  Q_PROPERTY(QString license MEMBER license)

 public:
  int place = 0;       // Among all scenes of the library.
  QString identifier;  // For tests and tools.
  QString name;
  QUrl picture;     // Comes with the program.
  QString address;  // On the server.
  QList<QColor> colors;
  QList<QColor> face;  // The same, as they stand in for a picture.
  QString author;      // Of the picture, as the next two.
  QString source;
  QString license;

  bool operator==(const LibraryTile&) const = default;
};

// Scenes that belong together, under their title.
struct LibrarySection {
  Q_GADGET
  QML_VALUE_TYPE(librarySection)
  Q_PROPERTY(QString title MEMBER title)
  Q_PROPERTY(QList<LibraryTile> tiles MEMBER tiles)

 public:
  QString title;
  QList<LibraryTile> tiles;

  bool operator==(const LibrarySection&) const = default;
};
