#pragma once

#include <QList>
#include <QUrl>

#include "clock.h"

// What a submission may do at the object store, and for how long. It lives as long as the
// submission; no member and no log line ever holds it.
struct UploadCredentials {
  QMap<QString, QString> pathPrefixes;  // By the kind of file: "image", "zip".
  QString secretId;
  QString secretKey;
  QString sessionToken;
  qint64 expiredTime = 0;  // Seconds since 1970.
  QString bucket;
  QString region;
  QString domain;

  // Throws std::runtime_error for what is not as agreed with the server.
  static UploadCredentials parse(const QJsonValue& data);
  // Where stored files are found.
  QString publicBaseUrl() const { return domain.endsWith(u'/') ? domain.chopped(1) : domain; }
};

// Makes addresses at which the object store takes one file each.
class ObjectStoreSigner {
 public:
  // `serviceDomain` is where the buckets are when the credentials name no domain.
  ObjectStoreSigner(const UploadCredentials& credentials, QString serviceDomain, Clock& clock)
      : credentials_(credentials), serviceDomain_(std::move(serviceDomain)), clock_(clock) {}

  using Parameters = QList<std::pair<QString, QString>>;
  QUrl signedPutUrl(const QString& objectKey, std::chrono::seconds validity,
                    const Parameters& parameters) const;

 private:
  QString endpoint() const;

  const UploadCredentials& credentials_;
  const QString serviceDomain_;
  Clock& clock_;
};

// The host of a domain that may be an address, and nothing for an address that is none.
QString endpointHost(const QString& domain);
QByteArray hmacSha1Hex(const QByteArray& key, const QByteArray& message);
QByteArray encodeSignatureComponent(const QString& text);
