/*
 * Sets the language and the preferences, then loads the gallery's QML on the chosen page, shows it
 * and gives its "focused" item the keyboard focus. Further items can be built from QML text and
 * put into the page.
 */
#include "gallery_view.h"

#include <QLocale>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>

#include "translation_store.h"
#include "ui_prefs_in_qml.h"

GalleryView::GalleryView(const GalleryLook& look) {
  if (!translationStore().currentLocale()) initTranslations();
  translationStore().setLocale({look.locale, {}});
  QLocale::setDefault(QLocale(look.locale));
  engine()->addImportPath("qrc:/qt/qml");
  prefs().setTextScale(look.textScale);
  prefs().setReducedMotion(look.reducedMotion);
  prefs().setHighContrast(look.highContrast);
  setResizeMode(SizeRootObjectToView);
  resize(look.size);
  // Must come before setSource(), which creates the root object with these values.
  setInitialProperties({{"page", look.page}, {"shown", look.shown}});
  setSource(QUrl("qrc:/gallery/Gallery.qml"));
  show();
  requestActivate();
  // As if the person had come there with the Tab key.
  if (auto* item = part<QQuickItem>("focused")) item->forceActiveFocus(Qt::TabFocusReason);
}

QQuickItem* GalleryView::add(const QByteArray& qml) {
  QQmlComponent component(engine());
  component.setData("import QtQuick; import Vantrel; " + qml, QUrl("qrc:/gallery/added.qml"));
  auto* item = qobject_cast<QQuickItem*>(component.create());
  if (!item) qFatal("%s", qPrintable(component.errorString()));
  // The QObject parent owns the item and deletes it with the page; the parent item is what makes
  // it appear in the window.
  item->setParent(rootObject());
  item->setParentItem(rootObject());
  return item;
}

UiPrefs& GalleryView::prefs() const { return uiPrefsOf(*engine()); }
