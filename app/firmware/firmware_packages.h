#pragma once

#include <QFuture>
#include <QUrl>
#include <functional>

#include "dfu_package.h"
#include "firmware_update_target.h"
#include "tasks.h"

// The packages that the vendor's server hands out. What has come once stays in the cache folder, so
// an interrupted update goes on without a network.
class FirmwarePackages {
 public:
  using OnProgress = std::function<void(double part)>;
  // Puts what lies at the address into the file, all of it or nothing. Ends early once `stop` is
  // done.
  using Download = std::function<QFuture<void>(const QUrl&, const QString& path, const OnProgress&,
                                               const QFuture<void>& stop)>;

  FirmwarePackages(QString folder, Clock& clock, Download download)
      : folder_(std::move(folder)), clock_(clock), download_(std::move(download)) {}

  // Checked and readable. Throws FirmwareIntegrityException or FirmwareDownloadException, and
  // FirmwareUpdateAbortedException once `stop` is done.
  QCoro::Task<DfuPackage> fetch(FirmwareModel firmware, OnProgress onProgress,
                                QFuture<void> stop) const;

 private:
  QString pathOf(const FirmwareModel& firmware) const;

  const QString folder_;
  Clock& clock_;
  const Download download_;
};
