#pragma once

#include <QQuickItem>
#include <QQuickView>

class UiPrefs;

// How the gallery is looked at.
struct GalleryLook {
  QString page = "Controls";
  QString shown = {};  // What the page opens at once.
  QString locale = "en";
  double textScale = 1;
  bool reducedMotion = false;
  bool highContrast = false;
  QSize size = {420, 780};
};

// A window with one page of the gallery, the preferences set as for a real person.
class GalleryView : public QQuickView {
 public:
  explicit GalleryView(const GalleryLook& look);

  UiPrefs& prefs() const;
  // Puts an item into the page: view.add("Toggle { text: 'Music' }").
  QQuickItem* add(const QByteArray& qml);
  // A part of the page by its object name.
  template <typename T = QObject>
  T* part(const char* name) const {
    return rootObject()->findChild<T*>(name);
  }
};
