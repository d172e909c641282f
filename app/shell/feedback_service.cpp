#include "feedback_service.h"

#include <QFileInfo>
#include <QJsonArray>
#include <QPointer>
#include <algorithm>

#include "log.h"
#include "server_environment.h"
#include "translate.h"

using namespace std::chrono_literals;

namespace {

bool isAccepted(const QJsonValue& answer) { return answer[QLatin1String("code")].toDouble() == 1; }

QString messageIn(const QJsonValue& answer) {
  const QString message = answer[QLatin1String("msg")].toVariant().toString();
  return message.isEmpty() ? QStringLiteral("The server gave no reason") : message;
}

// "null" when there was no answer. Some servers send whole pages, of which the start says enough.
QString bodyOf(const HttpError& error) {
  return error.kind == HttpError::Kind::Status ? QString::fromUtf8(error.answer.body.left(2000))
                                               : QStringLiteral("null");
}

// What a person can read.
QString plainBodyOf(const HttpError& error) {
  const QString body = bodyOf(error).trimmed();
  const bool isPlain = !body.startsWith(u'<') && !body.contains(QChar::ReplacementCharacter) &&
                       !body.contains(QChar::Null);
  return isPlain ? body : QString();
}

QString textOf(const std::exception& error) { return QString::fromUtf8(error.what()); }

void logHttpError(const char* during, const HttpError& error) {
  appLog(QStringLiteral("%1: %2, %3").arg(QLatin1String(during), textOf(error), bodyOf(error)));
}

// In the person's language, as far as it is not the server's own word.
QString reasonOf(const HttpError& error) {
  switch (error.kind) {
    case HttpError::Kind::Status:
      return QStringLiteral("%1 %2: %3")
          .arg(translate(QStringLiteral("Error")))
          .arg(error.answer.status)
          .arg(plainBodyOf(error));
    case HttpError::Kind::TooLarge:
    case HttpError::Kind::File:
      return textOf(error);
    default:
      return translate(QStringLiteral("feedback_no_connection"));
  }
}

}  // namespace

FeedbackService::FeedbackService(Clock& clock, ServerEnvironment& server, QString objectStoreDomain)
    : clock_(clock),
      server_(server),
      objectStoreDomain_(std::move(objectStoreDomain)),
      client_(clock, {.connecting = 20s, .sending = 90s, .receiving = 20s}) {}

QCoro::Task<void> FeedbackService::submitFeedback(FeedbackRequest request, OnProgress onProgress) {
  try {
    co_await submit(request, onProgress);
  } catch (const HttpError& error) {
    logHttpError("HTTP error", error);
    throw FeedbackError(translate(QStringLiteral("feedback_network_failed")) + reasonOf(error));
  } catch (const std::exception& error) {
    appLog(QStringLiteral("Error: ") + textOf(error));
    throw FeedbackError(translate(QStringLiteral("feedback_submission_failed")) + textOf(error));
  }
}

QCoro::Task<void> FeedbackService::submit(FeedbackRequest request, OnProgress onProgress) {
  const QPointer self(this);
  onProgress(0.1);
  const UploadCredentials credentials = co_await fetchUploadCredentials();
  if (!self) throw GivenUpError("Given up");
  const Uploads uploads = co_await uploadAttachments(request, credentials, onProgress);
  if (!self) throw GivenUpError("Given up");
  onProgress(0.8);
  const HttpRequest post = HttpRequest::postJson(
      server_.url(QStringLiteral("/api/ota.feedback/add")),
      {{QStringLiteral("content"), request.content},
       {QStringLiteral("contact"), request.contact},
       {QStringLiteral("device_model"), QJsonValue::Null},
       {QStringLiteral("system_version"), QJsonValue::Null},
       {QStringLiteral("screenshots"), QJsonArray::fromStringList(uploads.screenshots)},
       {QStringLiteral("log_file"),
        uploads.logFile.isEmpty() ? QJsonValue(QJsonValue::Null) : QJsonValue(uploads.logFile)}});
  const HttpAnswer answer = co_await client_.send(post);
  onProgress(1);
  const QJsonValue said = answer.json();
  if (!isAccepted(said)) {
    appLog(QStringLiteral("Feedback submission failed: ") + messageIn(said));
    throw FeedbackError(translate(QStringLiteral("feedback_refused")) + messageIn(said));
  }
  appLog(QStringLiteral("Feedback submitted successfully"));
}

QCoro::Task<UploadCredentials> FeedbackService::fetchUploadCredentials() {
  const HttpRequest request =
      HttpRequest::post(server_.url(QStringLiteral("/api/ota.feedback/getUploadToken")));
  try {
    const HttpAnswer answer = co_await client_.send(request);
    const QJsonValue said = answer.json();
    if (!isAccepted(said)) {
      appLog(QStringLiteral("Get token failed: ") + messageIn(said));
      throw FeedbackError(translate(QStringLiteral("feedback_token_refused")) + messageIn(said));
    }
    appLog(QStringLiteral("Upload token retrieved successfully"));
    co_return UploadCredentials::parse(said[QLatin1String("data")]);
  } catch (const HttpError& error) {
    logHttpError("HTTP error getting token", error);
    throw FeedbackError(reasonOf(error));
  } catch (const std::exception& error) {
    appLog(QStringLiteral("Unexpected error getting token: ") + textOf(error));
    throw FeedbackError(translate(QStringLiteral("feedback_token_failed")) + textOf(error));
  }
}

// One after the other, the log last.
QCoro::Task<FeedbackService::Uploads> FeedbackService::uploadAttachments(
    FeedbackRequest request, UploadCredentials credentials, OnProgress onProgress) {
  const QPointer self(this);
  Uploads uploads;
  QList<std::pair<QString, QString>> files;  // With their kinds.
  for (const QString& path : request.screenshots) files << std::pair(path, "image");
  if (!request.logArchive.isEmpty()) files << std::pair(request.logArchive, "zip");
  for (int done = 0; done < files.size(); ++done) {
    const auto& [path, kind] = files[done];
    const QString url = co_await uploadFile(path, kind, credentials);
    if (!self) throw GivenUpError("Given up");
    if (kind == QLatin1String("zip")) {
      uploads.logFile = url;
    } else if (!url.isEmpty()) {
      uploads.screenshots << url;
    }
    onProgress(0.3 + 0.5 * (done + 1) / files.size());
  }
  co_return uploads;
}

// Answers with the address of the stored file, or nothing when the store did not keep it.
QCoro::Task<QString> FeedbackService::uploadFile(QString path, QString kind,
                                                 UploadCredentials credentials) {
  const QString prefix = credentials.pathPrefixes.value(kind);
  if (prefix.isEmpty()) {
    throw FeedbackError(translate(QStringLiteral("feedback_path_missing")) + kind);
  }
  const QDateTime now = clock_.now();
  const QString objectKey =
      QStringLiteral("%1%2%3_%4")
          .arg(prefix, prefix.endsWith(u'/') ? QString() : QStringLiteral("/"))
          .arg(now.toMSecsSinceEpoch())
          .arg(QFileInfo(path).fileName());
  const std::chrono::seconds left(credentials.expiredTime - now.toSecsSinceEpoch());
  const ObjectStoreSigner signer(credentials, objectStoreDomain_, clock_);
  const QUrl url =
      signer.signedPutUrl(objectKey, std::clamp<std::chrono::seconds>(left - 60s, 60s, 30min),
                          {{QStringLiteral("x-cos-security-token"), credentials.sessionToken}});
  appLog(QStringLiteral("Starting COS PUT: objectKey=%1 size=%2")
             .arg(objectKey)
             .arg(QFileInfo(path).size()));
  const HttpRequest put = HttpRequest::putFile(url, path);
  const HttpAnswer answer = co_await client_.send(put);
  if (answer.status != 200 && answer.status != 201 && answer.status != 204) {
    appLog(QStringLiteral("COS PUT failed: status=%1, body=%2")
               .arg(answer.status)
               .arg(QString::fromUtf8(answer.body)));
    co_return QString();
  }
  const QString stored = credentials.publicBaseUrl() + u'/' + objectKey;
  appLog(QStringLiteral("COS PUT success: ") + stored);
  co_return stored;
}

#include "moc_feedback_service.cpp"
