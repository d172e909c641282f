#pragma once

#include <QFuture>
#include <QJsonObject>
#include <QList>
#include <QUrl>
#include <functional>
#include <memory>
#include <stdexcept>

#include "clock.h"

class QNetworkAccessManager;

using HttpHeaders = QList<std::pair<QByteArray, QByteArray>>;

// How long the other side may take, and how much it may send.
struct HttpLimits {
  Clock::Milliseconds connecting = std::chrono::seconds(30);  // Until the request is on its way.
  Clock::Milliseconds sending = std::chrono::seconds(90);     // For all of the body.
  Clock::Milliseconds receiving = std::chrono::seconds(30);   // Without a byte of the answer.
  qint64 answerBytes = 20 * 1000 * 1000;
};

struct HttpAnswer {
  int status = 0;
  QByteArray body = {};  // Empty when it went into a file.
  HttpHeaders headers = {};

  // An object or an array; undefined for all else.
  QJsonValue json() const;
};

// What went wrong, in words for logs and people: without the address, which may hold a key.
struct HttpError : std::runtime_error {
  enum class Kind {
    Connection,
    ConnectTimeout,
    SendTimeout,
    ReceiveTimeout,
    Status,
    TooLarge,
    File
  };

  HttpError(Kind kind, const QString& message, HttpAnswer answer = {})
      : std::runtime_error(message.toStdString()), kind(kind), answer(std::move(answer)) {}

  bool isTimeout() const {
    return kind == Kind::ConnectTimeout || kind == Kind::SendTimeout ||
           kind == Kind::ReceiveTimeout;
  }

  Kind kind;
  HttpAnswer answer;  // What the server said, with Kind::Status.
};

// Comes from one of the makers, and can be changed before it is sent.
struct HttpRequest {
  static HttpRequest get(const QUrl& url);
  // The file appears once the whole answer has come.
  static HttpRequest download(const QUrl& url, const QString& path);
  static HttpRequest post(const QUrl& url);
  static HttpRequest postJson(const QUrl& url, const QJsonObject& body);
  // Streams the file, however large it is.
  static HttpRequest putFile(const QUrl& url, const QString& path);

  QByteArray method;
  QUrl url;
  HttpHeaders headers = {};  // Beside those of the client, or in their place.
  QByteArray body = {};
  QString bodyPath = {};
  QString answerPath = {};
  // Which answers are no errors. By default those from 200 to 299.
  std::function<bool(int status)> isAnswer = {};
  // Bytes that have travelled, of how many: those of the body while one is sent, else those of the
  // answer. A total of -1 is unknown.
  std::function<void(qint64 done, qint64 total)> onProgress = {};
};

// Talks to web servers. What changes something there, such as a POST, is sent once at most: it may
// have arrived although its answer did not.
class HttpClient {
 public:
  explicit HttpClient(Clock& clock, HttpLimits limits = {}, HttpHeaders headers = {});
  // Ends what is under way: who waits for it gets a GivenUpError.
  ~HttpClient();
  HttpClient(const HttpClient&) = delete;
  HttpClient& operator=(const HttpClient&) = delete;

  // Fails with an HttpError.
  QFuture<HttpAnswer> send(const HttpRequest& request);

 private:
  Clock& clock_;
  const HttpLimits limits_;
  const HttpHeaders headers_;
  std::unique_ptr<QNetworkAccessManager> network_;  // Its connections serve one GET after another.
  std::unique_ptr<QObject> exchanges_;
};
