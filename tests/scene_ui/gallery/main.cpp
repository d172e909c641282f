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
  options.setApplicationDescription("Shows the pages of the UI kit.");
  options.addHelpOption();
  options.addPositionalArgument("page", "Basics");
  options.addOption({"scale", "Size of the letters, 1 to 1.35.", "factor", "1"});
  options.addOption({"still", "Reduced motion."});
  options.addOption({"contrast", "High contrast."});
  options.addOption({"size", "Of the window.", "size", "420x780"});
  options.addOption({"set", "Give the page a property: shown=rename.", "name=value"});
  options.addOption({"locale", "Language of the texts.", "locale", "en"});
  options.addOption({"photo", "Save a picture after --after milliseconds and end.", "file"});
  options.addOption({"after", "", "ms", "600"});
  options.process(application);

  initTranslations();
  translationStore().setLocale({options.value("locale"), {}});
  if (translationStore().isRightToLeft()) application.setLayoutDirection(Qt::RightToLeft);
  QQuickView view;
  view.engine()->addImportPath("qrc:/qt/qml");
  UiPrefs& prefs = uiPrefsOf(*view.engine());
  prefs.setTextScale(options.value("scale").toDouble());
  prefs.setReducedMotion(options.isSet("still"));
  prefs.setHighContrast(options.isSet("contrast"));
  const QStringList size = options.value("size").split('x');
  view.setResizeMode(QQuickView::SizeRootObjectToView);
  view.resize(size.value(0).toInt(), size.value(1).toInt());
  const QString page = options.positionalArguments().value(0, "Basics");
  view.setSource(QUrl("qrc:/gallery/" + page + ".qml"));
  for (const QString& option : options.values("set")) {
    const qsizetype equals = option.indexOf('=');
    view.rootObject()->setProperty(option.left(equals).toLatin1(), option.mid(equals + 1));
  }
  view.show();
  if (options.isSet("photo")) {
    QTimer::singleShot(options.value("after").toInt(), &view, [&] {
      application.exit(view.grabWindow().save(options.value("photo")) ? 0 : 1);
    });
  }
  return application.exec();
}
