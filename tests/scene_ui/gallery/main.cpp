/*
 * Shows a page of the gallery in a window, or with --photo saves a picture of it and ends. The
 * options become a GalleryLook, from which the view is built.
 */
#include <QCommandLineParser>
#include <QGuiApplication>
#include <QImage>
#include <QTimer>

#include "gallery_view.h"

int main(int argc, char** argv) {
  QGuiApplication application(argc, argv);
  QCommandLineParser options;
  options.setApplicationDescription(
      "Shows the components of the UI kit. Page Up and Page Down turn its pages.");
  options.addHelpOption();
  options.addPositionalArgument("page", "Controls, Cards, Sheets …");
  options.addOption({"shown", "What the page opens at once: rename, on the page Sheets.", "name"});
  options.addOption({"locale", "Language of the texts.", "locale", "en"});
  options.addOption({"scale", "Size of the letters, 1 to 1.35.", "factor", "1"});
  options.addOption({"still", "Reduced motion."});
  options.addOption({"contrast", "High contrast."});
  options.addOption({"size", "Of the window.", "size", "420x780"});
  options.addOption({"photo", "Save a picture after --after milliseconds and end.", "file"});
  options.addOption({"after", "", "ms", "600"});
  // Ends the program itself after --help or an option it doesn't know.
  options.process(application);

  // "420x780" is split into "420" and "780". A part that is missing or no number becomes 0.
  const QStringList size = options.value("size").split('x');
  GalleryView view({.page = options.positionalArguments().value(0, "Controls"),
                    .shown = options.value("shown"),
                    .locale = options.value("locale"),
                    .textScale = options.value("scale").toDouble(),
                    .reducedMotion = options.isSet("still"),
                    .highContrast = options.isSet("contrast"),
                    .size = {size.value(0).toInt(), size.value(1).toInt()}});
  if (options.isSet("photo")) {
    // The timer fires only once exec() runs, so the page has that long to load and settle before
    // the grab. The exit code is 0 if the picture was saved and 1 if not, which a script can
    // check.
    QTimer::singleShot(options.value("after").toInt(), &view, [&] {
      application.exit(view.grabWindow().save(options.value("photo")) ? 0 : 1);
    });
  }
  return application.exec();
}
