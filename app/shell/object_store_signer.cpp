/*
 * Turns temporary upload credentials into addresses that carry their own signature.
 * UploadCredentials::parse checks the server's JSON, and signedPutUrl signs path, parameters and a
 * span of time, then puts endpoint() in front. The signer keeps only references to the credentials
 * and the clock, so both must outlive it. The functions outside the class hold the steps of
 * hashing, encoding and finding the host.
 */
#include "object_store_signer.h"

#include <QCryptographicHash>
#include <QHostAddress>
#include <QJsonObject>
#include <QJsonValue>
#include <QMessageAuthenticationCode>
#include <stdexcept>

namespace {

QString textOf(const QJsonObject& object, const char* key) {
  const QJsonValue value = object.value(QLatin1String(key));
  if (!value.isString()) throw std::runtime_error(std::string("No text for ") + key);
  return value.toString();
}

bool isThisComputer(const QString& host) {
  return host == QLatin1String("localhost") || QHostAddress(host).isLoopback();
}

}  // namespace

UploadCredentials UploadCredentials::parse(const QJsonValue& data) {
  if (!data.isObject()) throw std::runtime_error("No upload credentials");
  const QJsonObject object = data.toObject();
  const QJsonValue prefixes = object.value(QLatin1String("path_prefixes"));
  // The prefixes may be absent or null, and then the map stays empty; a list or a text in their
  // place is refused.
  if (!prefixes.isObject() && !prefixes.isNull() && !prefixes.isUndefined()) {
    throw std::runtime_error("No object for path_prefixes");
  }
  const QJsonValue expiredTime = object.value(QLatin1String("expired_time"));
  if (!expiredTime.isDouble()) throw std::runtime_error("No number for expired_time");
  UploadCredentials credentials{.secretId = textOf(object, "tmp_secret_id"),
                                .secretKey = textOf(object, "tmp_secret_key"),
                                .sessionToken = textOf(object, "session_token"),
                                .expiredTime = qint64(expiredTime.toDouble()),
                                .bucket = textOf(object, "bucket"),
                                .region = textOf(object, "region"),
                                .domain = textOf(object, "domain")};
  const QJsonObject entries = prefixes.toObject();
  for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
    // An entry that is no text is left out without an error, unlike the required fields above.
    if (entry->isString()) credentials.pathPrefixes[entry.key()] = entry->toString();
  }
  return credentials;
}

QByteArray hmacSha1Hex(const QByteArray& key, const QByteArray& message) {
  return QMessageAuthenticationCode::hash(message, key, QCryptographicHash::Sha1).toHex();
}

// Letters, digits and -._~ stay as they are by default, and the marks given here as well; the
// slash doesn't: "a b/c" becomes "a%20b%2Fc".
QByteArray encodeSignatureComponent(const QString& text) {
  return QUrl::toPercentEncoding(text, "!*'()");
}

QString endpointHost(const QString& domain) {
  const QString trimmed = domain.trimmed();
  const bool isAddress =
      trimmed.startsWith(QLatin1String("http://")) || trimmed.startsWith(QLatin1String("https://"));
  return isAddress ? QUrl(trimmed).host() : trimmed;
}

// Pictures and logs travel encrypted, whatever the server's domain says. On this computer there is
// no need to, and tests speak http.
QString ObjectStoreSigner::endpoint() const {
  const QString host = endpointHost(credentials_.domain);
  if (host.isEmpty()) {
    return QStringLiteral("https://%1.%2.%3")
        .arg(credentials_.bucket, credentials_.region, serviceDomain_);
  }
  const QUrl own(credentials_.publicBaseUrl().trimmed());
  // The scheme and port of a local address are kept, and its path goes since the object's path
  // follows. A bare "localhost" has no scheme and gets https below.
  if (isThisComputer(host) && !own.scheme().isEmpty()) return own.toString(QUrl::RemovePath);
  return QStringLiteral("https://") + host;
}

QUrl ObjectStoreSigner::signedPutUrl(const QString& objectKey, std::chrono::seconds validity,
                                     const Parameters& parameters) const {
  // Signed as it is read, sent as it is written: "my #1.png" has to arrive as one name.
  const QString path = objectKey.startsWith(u'/') ? objectKey : u'/' + objectKey;
  const qint64 start = clock_.now().toSecsSinceEpoch();
  // With a start of 1000 and a validity of ten minutes this is "1000;1600".
  const QString signTime = QStringLiteral("%1;%2").arg(start).arg(start + validity.count());

  QMap<QString, QString> signedParameters;
  // The map sorts the names once they are in lower case: B=2 and a=1 are signed as a=1&b=2, with
  // a;b as the list of names. Of two names that differ only in case, the later value is signed.
  for (const auto& [key, value] : parameters) signedParameters[key.toLower()] = value;
  QByteArrayList names;
  QByteArrayList pairs;
  for (auto parameter = signedParameters.begin(); parameter != signedParameters.end();
       ++parameter) {
    names << encodeSignatureComponent(parameter.key());
    pairs << names.last() + '=' + encodeSignatureComponent(parameter.value());
  }
  // The empty line at the end stands for the headers, of which none are signed. Without parameters
  // the request for /a.png is "put\n/a.png\n\n\n".
  const QByteArray request = "put\n" + path.toUtf8() + '\n' + pairs.join('&') + "\n\n";
  const QByteArray toSign = "sha1\n" + signTime.toUtf8() + '\n' +
                            QCryptographicHash::hash(request, QCryptographicHash::Sha1).toHex() +
                            '\n';
  // The key is the hex text of the hash, not its raw bytes, and it depends on this span of time.
  const QByteArray signKey = hmacSha1Hex(credentials_.secretKey.toUtf8(), signTime.toUtf8());

  const Parameters query =
      parameters +
      Parameters{
          {QStringLiteral("q-sign-algorithm"), QStringLiteral("sha1")},
          {QStringLiteral("q-ak"), credentials_.secretId},
          {QStringLiteral("q-sign-time"), signTime},
          {QStringLiteral("q-key-time"), signTime},
          {QStringLiteral("q-header-list"), {}},
          {QStringLiteral("q-url-param-list"), QString::fromLatin1(names.join(';'))},
          {QStringLiteral("q-signature"), QString::fromLatin1(hmacSha1Hex(signKey, toSign))}};
  QByteArrayList entries;
  for (const auto& [key, value] : query) {
    entries << key.toUtf8() + '=' + encodeSignatureComponent(value);
  }
  return QUrl::fromEncoded(
      endpoint().toUtf8() + QUrl::toPercentEncoding(path, "/!*'()") + '?' + entries.join('&'),
      QUrl::StrictMode);
}
