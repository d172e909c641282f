/*
 * Sends HTTP requests and hands back each answer as a future that completes or fails with an
 * HttpError. The client makes one Exchange per request, which opens its files, starts the reply
 * and then follows the reply's signals. These move it forward through its phases, whose time
 * limits share one timer. Failures pass through fail() and endings through finish(), after which
 * the exchange deletes itself.
 */
#include "http_client.h"

#include <QBuffer>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QSaveFile>

#include "tasks.h"
#include "turns.h"
#include "whole_file.h"

namespace {

using Kind = HttpError::Kind;

// When a connection breaks before any answer, Qt sends the request again by itself, a POST too,
// unless its body can't be read from the start a second time.
class SentOnce : public QIODevice {
 public:
  // A source that can't be opened leaves this device closed, with the source's error text for
  // start() to pass on.
  explicit SentOnce(std::unique_ptr<QIODevice> source) : source_(std::move(source)) {
    if (source_->open(QIODevice::ReadOnly)) open(QIODevice::ReadOnly | QIODevice::Unbuffered);
    setErrorString(source_->errorString());
  }
  qint64 size() const override { return source_->size(); }
  // Without a way back to the start, Qt ends the reply with ContentReSendError instead of sending
  // twice.
  bool reset() override { return false; }

 protected:
  qint64 readData(char* data, qint64 most) override { return source_->read(data, most); }
  qint64 writeData(const char*, qint64) override { return -1; }

 private:
  std::unique_ptr<QIODevice> source_;
};

std::unique_ptr<QIODevice> bodyOf(const HttpRequest& request) {
  if (!request.bodyPath.isEmpty()) {
    return std::make_unique<SentOnce>(std::make_unique<QFile>(request.bodyPath));
  }
  auto bytes = std::make_unique<QBuffer>();
  bytes->setData(request.body);
  return std::make_unique<SentOnce>(std::move(bytes));
}

QString wordsFor(QNetworkReply::NetworkError error) {
  switch (error) {
    case QNetworkReply::ConnectionRefusedError:
      return QStringLiteral("The server refuses the connection");
    case QNetworkReply::HostNotFoundError:
      return QStringLiteral("The server was not found");
    case QNetworkReply::RemoteHostClosedError:
    // Here this too means a broken connection: SentOnce has refused to rewind.
    case QNetworkReply::ContentReSendError:
      return QStringLiteral("The server closed the connection");
    case QNetworkReply::SslHandshakeFailedError:
      return QStringLiteral("No secure connection to the server");
    default:
      return QStringLiteral("No connection to the server (%1)").arg(error);
  }
}

// A complete answer, whatever it says. Qt counts the refusals among the errors.
bool isAnswered(QNetworkReply::NetworkError error) {
  switch (error) {
    case QNetworkReply::NoError:
    case QNetworkReply::ProtocolInvalidOperationError:  // 400
      return true;
    // Its number lies inside the first range below, so it must be taken out before. A 404, as
    // ContentNotFoundError, belongs in that range and counts as answered.
    case QNetworkReply::ContentReSendError:
      return false;
    default:
      return (error >= QNetworkReply::ContentAccessDenied &&
              error <= QNetworkReply::UnknownContentError) ||
             (error >= QNetworkReply::InternalServerError &&
              error <= QNetworkReply::UnknownServerError);
  }
}

// One request and its answer.
class Exchange : public QObject {
 public:
  Exchange(Clock& clock, const HttpLimits& limits, HttpRequest request, QObject* parent)
      : QObject(parent), limits_(limits), request_(std::move(request)), limit_(clock) {}

  QFuture<HttpAnswer> result() const { return result_.future(); }
  void start(const HttpHeaders& headers, QNetworkAccessManager& shared);

 private:
  enum class Phase { Connecting, Sending, Receiving };

  void follow();
  void reach(Phase phase);
  void limit(Clock::Milliseconds time, Kind kind, const char* problem);
  void tell(qint64 done, qint64 total);
  void receive();
  void fail(Kind kind, const QString& message);
  void finish();
  HttpAnswer answer() const;
  bool isWanted() const;

  const HttpLimits limits_;
  const HttpRequest request_;
  // Members are destroyed in reverse order: the reply goes before its manager and before the body
  // it may still be reading.
  std::unique_ptr<QSaveFile> file_;
  std::unique_ptr<QIODevice> body_;
  std::unique_ptr<QNetworkAccessManager> own_;
  std::unique_ptr<QNetworkReply> reply_;
  Phase phase_ = Phase::Connecting;
  Timer limit_;
  qint64 receivedBytes_ = 0;
  QByteArray received_;
  bool isFinished_ = false;
  Deferred<HttpAnswer> result_;
};

void Exchange::start(const HttpHeaders& headers, QNetworkAccessManager& shared) {
  // Qt would open files as well, and it may be a server that names the address.
  const QString scheme = request_.url.scheme();
  if ((scheme != QLatin1String("https") && scheme != QLatin1String("http")) ||
      request_.url.host().isEmpty()) {
    // There is no reply yet. fail() goes straight on to finish(), which returns at isDone() before
    // it would need one.
    return fail(Kind::Connection, QStringLiteral("This is not the address of a server"));
  }
  if (!request_.answerPath.isEmpty()) {
    file_ = std::make_unique<QSaveFile>(request_.answerPath);
    if (!file_->open(QIODevice::WriteOnly)) return fail(Kind::File, file_->errorString());
  }
  QNetworkRequest request(request_.url);
  // Only with the older protocol does Qt tell when a request has left.
  request.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);
  // The request's headers come second and so win: setRawHeader replaces an earlier value of the
  // same name.
  for (const auto& [name, value] : headers + request_.headers) request.setRawHeader(name, value);
  if (request_.method == "GET") {
    reply_.reset(shared.get(request));
  } else {
    body_ = bodyOf(request_);
    if (!body_->isOpen()) return fail(Kind::File, body_->errorString());
    // The body can't be read again for another address. A 302 comes back as the answer and fails
    // with Kind::Status, unless isAnswer accepts it.
    request.setAttribute(QNetworkRequest::RedirectPolicyAttribute,
                         QNetworkRequest::ManualRedirectPolicy);
    // A connection that has lain idle may have ended unnoticed, and there is no second try.
    own_ = std::make_unique<QNetworkAccessManager>();
    reply_.reset(own_->sendCustomRequest(request, request_.method, body_.get()));
  }
  follow();
}

void Exchange::follow() {
  const bool hasBody = body_ && body_->size() > 0;
  connect(reply_.get(), &QNetworkReply::requestSent, this,
          [this, hasBody] { reach(hasBody ? Phase::Sending : Phase::Receiving); });
  connect(reply_.get(), &QNetworkReply::uploadProgress, this, [this](qint64 done, qint64 total) {
    // Qt may report 0 of 0, which would look like a finished upload.
    if (total <= 0) return;
    reach(done == total ? Phase::Receiving : Phase::Sending);
    tell(done, total);
  });
  connect(reply_.get(), &QNetworkReply::metaDataChanged, this, [this] {
    reach(Phase::Receiving);
    // A missing length reads as 0 and passes; receive() counts what really comes.
    if (reply_->header(QNetworkRequest::ContentLengthHeader).toLongLong() > limits_.answerBytes) {
      fail(Kind::TooLarge, QStringLiteral("The answer is too large"));
    }
  });
  connect(reply_.get(), &QNetworkReply::readyRead, this, &Exchange::receive);
  connect(reply_.get(), &QNetworkReply::finished, this, &Exchange::finish);
  // With 10 s for connecting and 30 s for receiving, such a request has 40 s until reach() sets a
  // new limit.
  if (body_ && !hasBody) {
    // Nothing tells when such a request has left.
    limit(limits_.connecting + limits_.receiving, Kind::ReceiveTimeout,
          "The server did not answer");
  } else {
    limit(limits_.connecting, Kind::ConnectTimeout, "The server could not be reached in time");
  }
}

// The signals of a short request may come in another order than its phases.
void Exchange::reach(Phase phase) {
  // Phases only go forward. Repeated upload progress doesn't renew the sending limit, which covers
  // the whole body, but each arrival of data renews the receiving limit: a long download may go on
  // as long as it never pauses for that time.
  if (phase < phase_ || (phase == phase_ && phase != Phase::Receiving)) return;
  phase_ = phase;
  if (phase == Phase::Sending) {
    limit(limits_.sending, Kind::SendTimeout, "Sending took too long");
  } else {
    limit(limits_.receiving, Kind::ReceiveTimeout, "The server did not answer in time");
  }
}

// Replaces the limit that was running. The action keeps only the pointer to `problem`, so pass a
// literal.
void Exchange::limit(Clock::Milliseconds time, Kind kind, const char* problem) {
  limit_.start(time, [=, this] { fail(kind, QString::fromLatin1(problem)); });
}

// Later, since the listener may end the client in the middle of Qt's work.
void Exchange::tell(qint64 done, qint64 total) {
  if (!request_.onProgress) return;
  soon(this, [listener = request_.onProgress, done, total] { listener(done, total); });
}

void Exchange::receive() {
  reach(Phase::Receiving);
  const QByteArray bytes = reply_->readAll();
  receivedBytes_ += bytes.size();
  if (receivedBytes_ > limits_.answerBytes) {
    fail(Kind::TooLarge, QStringLiteral("The answer is too large"));
  } else if (!file_ || !isWanted()) {
    // The body of a refused download comes here too: the HttpError carries it, and the file gets
    // none of it.
    received_ += bytes;
  } else if (file_->write(bytes) != bytes.size()) {
    fail(Kind::File, file_->errorString());
  }
  const QVariant announced = reply_->header(QNetworkRequest::ContentLengthHeader);
  // With a body, progress means the upload, which follow() reports. Here -1 stands for a length
  // that was not announced.
  if (!body_) tell(receivedBytes_, announced.isValid() ? announced.toLongLong() : -1);
}

void Exchange::fail(Kind kind, const QString& message) {
  // Other kinds may fail before there is a reply, which answer() needs.
  const HttpAnswer said = kind == Kind::Status ? answer() : HttpAnswer();
  // Before abort(), which leads into finish(): that would otherwise report the abort as a
  // connection problem.
  result_.fail(std::make_exception_ptr(HttpError(kind, message, said)));
  if (reply_ && reply_->isRunning()) {
    reply_->abort();  // Comes back to finish().
  } else {
    finish();
  }
}

void Exchange::finish() {
  // On a 404 the reply's signal leads here, then to fail(), which calls finish() again and gets no
  // further than this.
  if (std::exchange(isFinished_, true)) return;
  limit_.stop();
  // Not at once: this may run inside a signal of the reply, which the exchange owns.
  deleteLater();
  if (result_.isDone()) return;
  receive();
  // The error comes before the status, since an answer cut short may already say 200. The file is
  // committed last, so a failed download leaves what was at its path.
  if (!isAnswered(reply_->error())) {
    fail(Kind::Connection, wordsFor(reply_->error()));
  } else if (!isWanted()) {
    fail(Kind::Status, QStringLiteral("The server answered %1").arg(answer().status));
  } else if (file_ && !commitWhole(*file_)) {
    fail(Kind::File, file_->errorString());
  } else {
    result_.complete(answer());
  }
}

// The status is 0 when none has arrived. The body is empty when a wanted answer went to a file.
HttpAnswer Exchange::answer() const {
  return {.status = reply_->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt(),
          .body = received_,
          .headers = reply_->rawHeaderPairs()};
}

// The request's own test replaces the usual range: one that accepts just 304 refuses 200.
bool Exchange::isWanted() const {
  const int status = reply_->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
  return request_.isAnswer ? request_.isAnswer(status) : status >= 200 && status < 300;
}

}  // namespace

// Undefined for a body that is empty, broken, or neither an object nor an array.
QJsonValue HttpAnswer::json() const {
  const QJsonDocument document = QJsonDocument::fromJson(body);
  if (document.isObject()) return document.object();
  return document.isArray() ? QJsonValue(document.array()) : QJsonValue(QJsonValue::Undefined);
}

HttpRequest HttpRequest::get(const QUrl& url) { return {.method = "GET", .url = url}; }

HttpRequest HttpRequest::download(const QUrl& url, const QString& path) {
  return {.method = "GET", .url = url, .answerPath = path};
}

HttpRequest HttpRequest::post(const QUrl& url) { return {.method = "POST", .url = url}; }

// Even an empty object makes a body of two bytes, "{}", so unlike a bare post() it has a sending
// phase.
HttpRequest HttpRequest::postJson(const QUrl& url, const QJsonObject& body) {
  return {.method = "POST",
          .url = url,
          .headers = {{"Content-Type", "application/json"}},
          .body = QJsonDocument(body).toJson(QJsonDocument::Compact)};
}

// The file is opened when sending starts; if that fails, the future says so with Kind::File.
HttpRequest HttpRequest::putFile(const QUrl& url, const QString& path) {
  return {.method = "PUT", .url = url, .bodyPath = path};
}

HttpClient::HttpClient(Clock& clock, HttpLimits limits, HttpHeaders headers)
    : clock_(clock),
      limits_(limits),
      headers_(std::move(headers)),
      exchanges_(std::make_unique<QObject>()) {}

HttpClient::~HttpClient() = default;

QFuture<HttpAnswer> HttpClient::send(const HttpRequest& request) {
  if (!network_) network_ = std::make_unique<QNetworkAccessManager>();
  // Its parent deletes it if the client ends first, otherwise finish() has it deleted. After a bad
  // address or file the future has already failed when it is returned.
  auto* const exchange = new Exchange(clock_, limits_, request, exchanges_.get());
  const QFuture<HttpAnswer> result = exchange->result();
  exchange->start(headers_, *network_);
  return result;
}
