#include <QCommandLineParser>
#include <QGuiApplication>
#include <QImage>
#include <QLocale>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <QTimer>

#include "translation_store.h"
#include "ui_prefs_in_qml.h"

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  QCommandLineParser options;
  options.setApplicationDescription(
      "Shows the components of the UI kit. Page Up and Page Down turn its pages.");
  options.addHelpOption();
  options.addPositionalArgument("page", "Controls, Cards, Sheets …");
  options.addOption({"scale", "Size of the letters, 1 to 1.35.", "factor", "1"});
  options.addOption({"still", "Reduced motion."});
  options.addOption({"contrast", "High contrast."});
  options.addOption({"size", "Of the window.", "size", "420x780"});
  options.addOption({"shown", "What the page opens at once: rename, on the page Sheets.", "name"});
  options.addOption({"locale", "Language of the texts.", "locale", "en"});
  options.addOption({"photo", "Save a picture after --after milliseconds and end.", "file"});
  options.addOption({"after", "", "ms", "600"});
  options.process(application);

  initTranslations();
  translationStore().setLocale({options.value("locale"), {}});
  QLocale::setDefault(QLocale(options.value("locale")));
  QQuickView view;
  view.engine()->addImportPath("qrc:/qt/qml");
  UiPrefs& prefs = uiPrefsOf(*view.engine());
  prefs.setTextScale(options.value("scale").toDouble());
  prefs.setReducedMotion(options.isSet("still"));
  prefs.setHighContrast(options.isSet("contrast"));
  const QStringList size = options.value("size").split('x');
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.resize(size.value(0).toInt(), size.value(1).toInt());
  view.setInitialProperties({{"page", options.positionalArguments().value(0, "Controls")},
                             {"shown", options.value("shown")}});
  view.setSource(QUrl("qrc:/gallery/Gallery.qml"));
  view.show();
  // As if the person had come there with the Tab key.
  if (auto* item = view.rootObject()->findChild<QQuickItem*>("focused")) {
    item->forceActiveFocus(Qt::TabFocusReason);
  }
  if (options.isSet("photo")) {
    QTimer::singleShot(options.value("after").toInt(), &view, [&] {
      application.exit(view.grabWindow().save(options.value("photo")) ? 0 : 1);
    });
  }
  return application.exec();
}
