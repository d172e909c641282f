#include "firmware_packages.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QRegularExpression>

#include "firmware_failures.h"
#include "log.h"

using namespace std::chrono_literals;

namespace {

constexpr int kAttempts = 3;

void log(const QString& text) { appLog(QStringLiteral("[FirmwareUpdater] ") + text); }

// None when there is no whole file. One that is not what the server promised is deleted, or it
// would come back at every attempt.
std::optional<DfuPackage> read(const QString& path, const QString& sha512) {
  QFile file(path);
  if (!file.open(QIODevice::ReadOnly)) return std::nullopt;
  const QByteArray bytes = file.readAll();
  try {
    const QByteArray hash = QCryptographicHash::hash(bytes, QCryptographicHash::Sha512).toHex();
    if (!sha512.isEmpty() && sha512.trimmed().toLower() != QLatin1String(hash)) {
      throw FirmwareIntegrityException();
    }
    return readDfuPackage(bytes);
  } catch (const DfuFormatError& unreadable) {
    file.remove();
    throw FirmwareIntegrityException(QString::fromUtf8(unreadable.what()));
  } catch (const FirmwareIntegrityException&) {
    file.remove();
    throw;
  }
}

}  // namespace

QCoro::Task<DfuPackage> FirmwarePackages::fetch(FirmwareModel firmware, OnProgress onProgress,
                                                QFuture<void> stop) const {
  const QString path = pathOf(firmware);
  try {
    if (const auto known = read(path, firmware.sha512)) {
      log(QStringLiteral("固件文件已存在，跳过下载: ") + path);
      onProgress(1);
      co_return *known;
    }
  } catch (const FirmwareIntegrityException&) {
    log(QStringLiteral("现有固件文件 Hash 不匹配，删除并重新下载"));
  }

  if (!QDir().mkpath(folder_)) throw FirmwareDownloadException(folder_);
  Failure failure;
  for (int attempt = 1; attempt <= kAttempts; ++attempt) {
    if (attempt > 1) co_await clock_.wait((attempt - 1) * 2s);
    if (stop.isFinished()) throw FirmwareUpdateAbortedException();
    log(QStringLiteral("开始下载固件: ") + path);
    onProgress(0);
    const QFuture<void> download = download_(QUrl(firmware.url), path, onProgress, stop);
    failure = co_await failureOf(download);
    try {
      if (failure) std::rethrow_exception(failure.error);
      const auto package = read(path, firmware.sha512);
      if (!package) throw FirmwareDownloadException(path);
      onProgress(1);
      co_return *package;
    } catch (...) {
      failure.error = std::current_exception();
    }
    log(QStringLiteral("下载固件文件失败(尝试 %1/%2): %3")
            .arg(attempt)
            .arg(kAttempts)
            .arg(failure.text()));
  }
  if (reasonOf(failure) == FirmwareUpdateFailureReason::IntegrityFailed) {
    std::rethrow_exception(failure.error);
  }
  throw FirmwareDownloadException(failure.text());
}

// Whatever the server calls its models, the file stays in its folder.
QString FirmwarePackages::pathOf(const FirmwareModel& firmware) const {
  static const QRegularExpression strange(QStringLiteral("[^A-Za-z0-9._-]"));
  const QString name = QStringLiteral("%1_%2_%3.zip")
                           .arg(firmware.model, enumText(firmware.type))
                           .arg(firmware.version);
  return QDir(folder_).filePath(QString(name).remove(strange));
}
