#pragma once

#include <QDir>
#include <QHash>

#include "firmware_lists.h"
#include "http_client.h"
#include "tasks.h"

class DeviceManager;
class ServerEnvironment;

// The firmware that the vendor's server offers for our models of lights. It is kept in a file, so
// that offers are there before the server has answered, and asked for anew from time to time. All
// of it can fail: then what was known goes on being offered.
class FirmwareRepository : public QObject {
  Q_OBJECT

 public:
  struct Services {
    Clock& clock;
    DeviceManager& devices;
    ServerEnvironment& server;
    std::function<QDir()> dataFolder;
    // Fetches a file of an older version into the data folder.
    std::function<void(const QString& name)> migrate;
  };
  explicit FirmwareRepository(Services services);

  // Reads the file, and asks the server half a second later.
  void start();

  // Asks for those that were not asked for lately, or with `force` for all. False when one failed;
  // it keeps the list that it had.
  QCoro::Task<bool> ensureOtaLists(QStringList models, bool force = false);
  // Null when none is known. Never asks the server.
  const OtaFirmwareList* cachedFirmwareList(const QString& model) const {
    return lists_.find(model);
  }
  // What is known, or else what the server says. With `refresh` it is asked in any case.
  QCoro::Task<std::optional<OtaFirmwareList>> getOtaList(QString model, bool refresh);

  // The window is seen again.
  void onAppResumed();

 signals:
  void changed();

 private:
  QCoro::Task<void> refreshUpdateListInfo(QString reason);
  QCoro::Task<QStringList> fetchOtaLists(QStringList models);
  QFuture<FirmwareLists> requestOtaList(const QString& model);
  QCoro::Task<FirmwareLists> fetchOtaResponse(QString model);
  void onEnvironmentChanged();
  void resetState();
  bool wasFetchedLately(const QString& model) const;
  QString cacheFileName() const;
  void loadCachedFirmwareList();
  void persistCache();
  void deleteLegacyCaches();

  const Services services_;
  HttpClient client_;
  FirmwareLists lists_;
  QHash<QString, Clock::Milliseconds> fetchedAt_;
  QHash<QString, QFuture<FirmwareLists>> inFlight_;
  std::optional<Clock::Milliseconds> lastRefresh_;
  // Grows with every change of the server. What an older one answers is of no use.
  int generation_ = 0;
  Timer firstRefresh_;
};
