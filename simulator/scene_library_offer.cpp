/*
 * Serves a scene library as JSON and answers a conditional HTTP request with a bare 304.
 */
#include "scene_library_offer.h"

#include <QJsonDocument>
#include <QJsonObject>

void offerSceneLibrary(VendorServer& server, const QString& version, const QJsonArray& groups) {
  const QJsonObject answer{
      {QStringLiteral("code"), 1},
      {QStringLiteral("message"), QStringLiteral("success")},
      {QStringLiteral("data"),
       QJsonObject{{QStringLiteral("version"), version}, {QStringLiteral("groups"), groups}}}};
  server.answer(QStringLiteral("/api/v1/scenes/groups"),
                [version, answer](const WebServer::Request& request) -> WebServer::Reply {
                  // The comparison is exact: for version 7, a header of 7 gets 304, while 6 or no
                  // header gets the whole library.
                  if (request.headers.value("if-none-match") == version.toUtf8()) {
                    return {.status = 304};
                  }
                  return {.body = QJsonDocument(answer).toJson()};
                });
}
