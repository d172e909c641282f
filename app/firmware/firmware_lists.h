#pragma once

#include <QHash>
#include <QJsonValue>
#include <QList>
#include <functional>

#include "firmware_update_target.h"

// Another kind of light that the lights of a model can become.
struct FirmwareSwitchOption {
  QString buttonText;
  QString targetModel;

  bool operator==(const FirmwareSwitchOption&) const = default;
};

// What the vendor's server offers for one model of light.
struct OtaFirmwareList {
  QList<FirmwareModel> firmwares;
  QList<FirmwareSwitchOption> switchOptions;

  bool operator==(const OtaFirmwareList&) const = default;
};

// The offers for many models, in the order in which they came.
class FirmwareLists {
 public:
  // Nobody makes more. A server that names more is broken, and nothing that it says is kept.
  static constexpr int kMostModels = 1000;

  // Null for a model that none came for.
  const OtaFirmwareList* find(const QString& model) const;
  // Takes the place of an older one.
  void put(const QString& model, OtaFirmwareList list);
  // Takes all of them, or none and says so: together they would be too many.
  bool put(const FirmwareLists& lists);
  QStringList models() const;
  qsizetype size() const { return lists_.size(); }
  bool isEmpty() const { return lists_.isEmpty(); }

  // The file that keeps them until the next start.
  QByteArray toJson() const;

 private:
  QList<std::pair<QString, OtaFirmwareList>> lists_;
  QHash<QString, qsizetype> places_;  // By model.
};

// The newest of those that suit; null when none does.
const FirmwareModel* newestOf(const QList<FirmwareModel>& firmwares,
                              const std::function<bool(const FirmwareModel&)>& suits);

// Both throw std::runtime_error for what is not as agreed with the server, and take nothing of it.
OtaFirmwareList parseFirmwareList(const QJsonValue& list, const QString& model);
// The answer to a question for one model, which may bring those of others along.
FirmwareLists parseOtaResponse(const QJsonValue& answer, const QString& model);
