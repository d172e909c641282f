/*
 * Registers three handlers that together play an upload: the first hands out credentials and path
 * prefixes, the second stores a file if its address was signed with them, and the third keeps the
 * message. The handlers and the caller share one desk, so it lives as long as any of them holds
 * it. The server's address is read once, so it must be final before openFeedbackDesk() is called.
 */
#include "feedback_desk.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QJsonDocument>
#include <QMessageAuthenticationCode>

namespace {

const QByteArray kSecretKey = "simulated secret";
const QString kSecretId = QStringLiteral("simulated id");
// Its plus, slash, equals sign and space change under percent-encoding, so a client that forgets
// to encode the token gets another signature.
const QString kToken = QStringLiteral("tok+/= 1");

WebServer::Reply reply(const QJsonObject& answer) {
  return {.body = QJsonDocument(answer).toJson()};
}

QByteArray sha1(const QByteArray& text) {
  return QCryptographicHash::hash(text, QCryptographicHash::Sha1).toHex();
}

QByteArray keyedSha1(const QByteArray& key, const QByteArray& text) {
  return QMessageAuthenticationCode::hash(text, key, QCryptographicHash::Sha1).toHex();
}

// Signed with our key, for this very file, and with nothing added to the address.
bool isSigned(const WebServer::Request& request) {
  const auto parameter = [&](const char* name) {
    return request.query.queryItemValue(QLatin1String(name), QUrl::FullyDecoded);
  };
  const QByteArray time = parameter("q-sign-time").toUtf8();
  // The method is in lower case, and the token is encoded again although the parameter was
  // decoded: here it reads tok%2B%2F%3D%201. The last empty line stands where signed headers would
  // be listed.
  const QByteArray what = "put\n" + request.path.toUtf8() +
                          "\nx-cos-security-token=" + QUrl::toPercentEncoding(kToken, "!*'()") +
                          "\n\n";
  // Two steps: the secret key signs the time, and the hex text of that, not its raw bytes, is the
  // key that signs the hash of the request.
  const QByteArray signature =
      keyedSha1(keyedSha1(kSecretKey, time), "sha1\n" + time + '\n' + sha1(what) + '\n');
  return parameter("q-signature").toUtf8() == signature && parameter("q-ak") == kSecretId &&
         parameter("q-key-time").toUtf8() == time && parameter("x-cos-security-token") == kToken &&
         parameter("q-url-param-list") == QLatin1String("x-cos-security-token");
}

}  // namespace

std::shared_ptr<FeedbackDesk> openFeedbackDesk(VendorServer& server) {
  const auto desk = std::make_shared<FeedbackDesk>();
  const QString url = server.url();
  server.answer(QStringLiteral("/api/ota.feedback/getUploadToken"), [url](const auto&) {
    return reply(
        {{QStringLiteral("code"), 1},
         {QStringLiteral("data"),
          QJsonObject{{QStringLiteral("path_prefixes"),
                       QJsonObject{{QStringLiteral("image"), QStringLiteral("/feedback/image/")},
                                   {QStringLiteral("zip"), QStringLiteral("/feedback/zip")}}},
                      {QStringLiteral("tmp_secret_id"), kSecretId},
                      {QStringLiteral("tmp_secret_key"), QString::fromLatin1(kSecretKey)},
                      {QStringLiteral("session_token"), kToken},
                      {QStringLiteral("expired_time"), QDateTime::currentSecsSinceEpoch() + 3600},
                      {QStringLiteral("bucket"), QStringLiteral("feedback")},
                      {QStringLiteral("region"), QStringLiteral("here")},
                      {QStringLiteral("domain"), url}}}});
  });
  server.answer(QStringLiteral("/feedback/"), [desk, url](const WebServer::Request& request) {
    if (request.method != QLatin1String("PUT") || !isSigned(request)) {
      return WebServer::Reply{.status = 403, .body = "The signature does not match"};
    }
    // Keyed by full address, so a second upload to the same path replaces the first.
    desk->files[url + u'/' + request.path] = request.body;
    return WebServer::Reply{};
  });
  server.answer(QStringLiteral("/api/ota.feedback/add"), [desk](const WebServer::Request& request) {
    desk->messages << QJsonDocument::fromJson(request.body).object();
    return reply({{QStringLiteral("code"), 1}, {QStringLiteral("msg"), QStringLiteral("ok")}});
  });
  return desk;
}
