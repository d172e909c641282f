/*
 * Builds the JSON reply to the desktop update check once, from the given offer, and registers a
 * handler that sends this same reply whatever the request contains.
 */
#include "program_offer.h"

#include <QJsonDocument>
#include <QJsonObject>

void offerProgram(VendorServer& server, const ProgramOffer& offer) {
  QJsonObject data{{QStringLiteral("has_update"), !offer.version.isEmpty()},
                   {QStringLiteral("is_force"), false},
                   {QStringLiteral("latest_version"), offer.version},
                   {QStringLiteral("latest_version_code"), offer.versionCode}};
  // An empty version leaves has_update false and the package out, so such a reply carries no
  // file_url or changelog.
  if (!offer.version.isEmpty()) {
    data[QStringLiteral("package")] =
        QJsonObject{{QStringLiteral("platform"), QStringLiteral("windows")},
                    {QStringLiteral("channel"), QStringLiteral("official")},
                    {QStringLiteral("version"), offer.version},
                    {QStringLiteral("file_url"), offer.fileUrl},
                    {QStringLiteral("changelog"), offer.changelog}};
  }
  const QJsonObject answer{{QStringLiteral("code"), 1}, {QStringLiteral("data"), data}};
  // The handler owns a copy of the reply, so the offer may be gone or changed afterwards.
  server.answer(QStringLiteral("/api/v1/desktop/check"),
                [answer](const WebServer::Request&) -> WebServer::Reply {
                  return {.body = QJsonDocument(answer).toJson()};
                });
}
