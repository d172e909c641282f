/*
 * Supplies the update dialog's notes and hands the download's address on, staying busy after a
 * success and becoming ready again after a failure.
 */
#include "update_dialog_controller.h"

#include "translate.h"

QString UpdateDialogController::notes() const {
  // Notes of nothing but white space count as none; others keep their spacing.
  return package_.changelog.trimmed().isEmpty()
             ? translate(QStringLiteral("desktop_update_no_release_notes"))
             : package_.changelog;
}

void UpdateDialogController::startDownload() {
  if (busy()) return;
  storeBusy(true);
  const bool isOpened = openDownloadUrl(QUrl(package_.fileUrl));
  if (isOpened) {
    emit done();
  } else {
    storeBusy(false);
    notices_.toast(translate(QStringLiteral("desktop_update_download_failed")));
  }
}

#include "moc_update_dialog_controller.cpp"
