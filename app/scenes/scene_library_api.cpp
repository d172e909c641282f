/*
 * Asks the server for the scene groups with one HTTP request and turns the outcome into a
 * SceneLibraryApiResponse: groups, word that nothing is new, or a failure with its code.
 * fetchRemoteSceneGroups builds the request and sorts out what the transport reports; an answer
 * with a body goes on to read(), which checks the envelope before the groups are parsed. What the
 * parser throws travels back up into the fetch and becomes InvalidPayload there.
 */
#include "scene_library_api.h"

#include <QUrlQuery>

#include "scene_library_json.h"
#include "tasks.h"
#include "translation_store.h"

namespace {

using Code = SceneLibraryQueryErrorCode;

SceneLibraryApiResponse failure(Code code, const QString& message) {
  return {.failure = SceneLibraryQueryError{code, message}};
}

QString textOf(const QJsonValue& value) {
  return value.isUndefined() || value.isNull() ? QStringLiteral("null")
                                               : value.toVariant().toString();
}

}  // namespace

QString SceneLibraryQueryError::toString() const {
  // Indexed by the enum's number, so the texts must stand in the order of
  // SceneLibraryQueryErrorCode: Timeout is 3 and takes the fourth.
  constexpr const char* names[] = {"invalidPayload", "emptyResponse", "networkError", "timeout"};
  return QStringLiteral("SceneLibraryQueryError(SceneLibraryQueryErrorCode.%1, %2)")
      .arg(QLatin1String(names[int(code)]), message);
}

SceneLibraryApiClient::SceneLibraryApiClient(Clock& clock, std::function<QUrl()> groupsUrl,
                                             ColorPointFromXy colorPointFromXy)
    : http_(clock, {.sending = std::chrono::seconds(30)},
            {{"Accept", "application/json"}, {"Content-Type", "application/json"}}),
      groupsUrl_(std::move(groupsUrl)),
      colorPointFromXy_(std::move(colorPointFromXy)) {}

QCoro::Task<SceneLibraryApiResponse> SceneLibraryApiClient::fetchRemoteSceneGroups(
    QString language, QString version) {
  QUrl url = groupsUrl_();
  if (url.isEmpty()) co_return failure(Code::NetworkError, QStringLiteral("There is no server"));
  QUrlQuery query;
  query.addQueryItem(QStringLiteral("lang"), language);
  // Replaces whatever query the address came with.
  url.setQuery(query);
  HttpRequest request = HttpRequest::get(url);
  // The system's language, whatever the application speaks.
  request.headers << std::pair(QByteArray("Accept-Language"),
                               systemLocale().canonical().language.toUtf8());
  // Without a version there is nothing to compare with, so the request goes out unconditional.
  if (!version.isEmpty()) {
    request.headers << std::pair(QByteArray("If-None-Match"), version.toUtf8());
  }
  // 304 is let through as well, for the branch below that reports notModified.
  request.isAnswer = [](int status) { return status == 200 || status == 304; };
  try {
    const HttpAnswer answer = co_await http_.send(std::move(request));
    if (answer.status == 304) co_return SceneLibraryApiResponse{.notModified = true};
    co_return read(answer);
  } catch (const HttpError& error) {
    co_return failure(error.isTimeout() ? Code::Timeout : Code::NetworkError,
                      QString::fromUtf8(error.what()));
  } catch (const std::exception& error) {
    // The parser's std::invalid_argument ends up here: one value that it refuses costs the whole
    // answer.
    co_return failure(Code::InvalidPayload, QString::fromUtf8(error.what()));
  }
}

SceneLibraryApiResponse SceneLibraryApiClient::read(const HttpAnswer& answer) const {
  const QJsonValue body = answer.json();
  if (!body.isObject()) {
    return failure(Code::InvalidPayload, QStringLiteral("Response data is not a Map"));
  }
  const QJsonValue code = body[QLatin1String("code")];
  // An absent code is undefined, equals neither number and fails here too; textOf then writes it
  // as null.
  if (code != 0 && code != 1) {
    return failure(Code::InvalidPayload,
                   QStringLiteral("Response code is %1: %2")
                       .arg(textOf(code), textOf(body[QLatin1String("message")])));
  }
  const QJsonValue data = body[QLatin1String("data")];
  if (!data.isObject()) {
    return failure(Code::InvalidPayload, QStringLiteral("Payload data is missing or not a Map"));
  }
  const QList<SceneGroup> groups = parseRemoteSceneGroups(data.toObject(), colorPointFromXy_);
  // The parser leaves out what it can't use, so this also catches a payload with groups but not
  // one usable colour.
  if (groups.isEmpty()) {
    return failure(Code::EmptyResponse, QStringLiteral("No scene groups found in remote payload"));
  }
  const QJsonValue version = data[QLatin1String("version")];
  // Null or absent passes and becomes an empty text below, so the next request carries no
  // If-None-Match. A number is refused, even though the groups could be read.
  if (!version.isString() && !version.isNull() && !version.isUndefined()) {
    return failure(Code::InvalidPayload, QStringLiteral("The version is not a text"));
  }
  return {.groups = groups, .version = version.toString()};
}
