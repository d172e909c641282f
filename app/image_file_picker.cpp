/*
 * Shows a file dialog for pictures and returns at once with a future, which the dialog's finished
 * signal completes.
 */
#include "image_file_picker.h"

#include <QFileDialog>
#include <QImageReader>
#include <QStandardPaths>
#include <QWindow>

#include "tasks.h"
#include "translate.h"

namespace {

QString pictureFilter() {
  QStringList patterns;
  for (const QByteArray& format : QImageReader::supportedImageFormats()) {
    // The prefix covers "svgz" too.
    if (format.startsWith("svg")) continue;  // No photo: see isPhoto().
    patterns << QStringLiteral("*.") + QString::fromLatin1(format);
  }
  return QStringLiteral("%1 (%2)").arg(translate(QStringLiteral("pictures")), patterns.join(u' '));
}

}  // namespace

QFuture<QStringList> pickImageFiles(QWindow& above, int most) {
  // Has no parent and outlives this function; WA_DeleteOnClose deletes it once it closes.
  auto* const dialog = new QFileDialog();
  dialog->setAttribute(Qt::WA_DeleteOnClose);
  dialog->setWindowModality(Qt::ApplicationModal);
  dialog->setFileMode(most > 1 ? QFileDialog::ExistingFiles : QFileDialog::ExistingFile);
  dialog->setOption(QFileDialog::ReadOnly);  // A drag in it would move folders.
  dialog->setNameFilter(pictureFilter());
  dialog->setDirectory(QStandardPaths::writableLocation(QStandardPaths::PicturesLocation));
  dialog->winId();  // Only now is there a window that can stand above another.
  if (dialog->windowHandle()) dialog->windowHandle()->setTransientParent(&above);
  Deferred<QStringList> chosen;
  // Comes on cancelling too, so the future completes either way, then with an empty list. The
  // lambda completes its own copy of `chosen`, which has to share its result with the one whose
  // future is returned.
  QObject::connect(dialog, &QFileDialog::finished, [dialog, chosen](int result) mutable {
    chosen.complete(result == QDialog::Accepted ? dialog->selectedFiles() : QStringList());
  });
  dialog->show();
  return chosen.future();
}
