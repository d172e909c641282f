#include "http_client.h"

#include <gmock/gmock.h>

#include <QDeadlineTimer>
#include <QDir>
#include <QFile>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

#include "tasks.h"
#include "web_server.h"

using namespace std::chrono_literals;
using Kind = HttpError::Kind;
using Manner = WebServer::Reply::Manner;

namespace {

QByteArray contentOf(const QString& path) {
  QFile file(path);
  return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("(none)");
}

void writeFile(const QString& path, const QByteArray& content) {
  QFile file(path);
  ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(content) == content.size());
}

class HttpClientTest : public testing::Test {
 protected:
  QUrl url(const QString& path = "/a?key=secret") const { return QUrl(server.url(path)); }
  QString path(const QString& name) const { return folder.filePath(name); }

  static bool isDone(const QFuture<HttpAnswer>& answer) {
    // Not qWaitFor: a large body takes thousands of turns, and it rests after each.
    QTimer alarm;
    alarm.start(100);
    const QDeadlineTimer limit(60'000);
    while (!answer.isFinished() && !limit.hasExpired()) {
      QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
    return answer.isFinished();
  }
  static HttpAnswer answerTo(QFuture<HttpAnswer> answer) {
    EXPECT_TRUE(isDone(answer));
    return answer.result();
  }
  static HttpError errorOf(QFuture<HttpAnswer> answer) {
    EXPECT_TRUE(isDone(answer));
    try {
      answer.waitForFinished();
    } catch (const HttpError& error) {
      return error;
    }
    ADD_FAILURE() << "no error";
    return {Kind::File, {}};
  }

  QTemporaryDir folder;
  SteppedClock clock;
  WebServer::Reply reply;
  WebServer server{[this](const WebServer::Request&) { return reply; }};
  HttpClient client{clock,
                    {.connecting = 10s, .sending = 90s, .receiving = 15s, .answerBytes = 1000}};
};

}  // namespace

TEST_F(HttpClientTest, SendsWhatItIsGivenAndReadsTheAnswer) {
  reply = {.status = 201, .body = R"({"code":1})", .headers = {{"x-version", "7"}}};
  HttpRequest request = HttpRequest::postJson(url(), {{"a", 1}});
  request.headers << std::pair("Accept-Language", "de-DE");
  const HttpAnswer answer = answerTo(client.send(request));
  EXPECT_EQ(answer.status, 201);
  EXPECT_EQ(answer.json()["code"], 1);
  EXPECT_TRUE(answer.headers.contains(std::pair(QByteArray("x-version"), QByteArray("7"))));

  const WebServer::Request received = server.requests().value(0);
  EXPECT_EQ(received.method, "POST");
  EXPECT_EQ(received.target, "/a?key=secret");
  EXPECT_EQ(received.body, R"({"a":1})");
  EXPECT_EQ(received.headers.value("content-type"), "application/json");
  EXPECT_EQ(received.headers.value("accept-language"), "de-DE");
}

TEST_F(HttpClientTest, PostsOnceWhenTheConnectionBreaks) {
  reply = {.manner = Manner::HangsUp};
  writeFile(path("picture"), QByteArray(100'000, 'x'));
  const struct {
    const char* what;
    HttpRequest request;
  } cases[] = {{"with a body", HttpRequest::postJson(url(), {})},
               {"without a body", HttpRequest::post(url())},
               {"a file", HttpRequest::putFile(url(), path("picture"))}};
  qsizetype asked = 0;
  for (const auto& c : cases) {
    EXPECT_EQ(errorOf(client.send(c.request)).kind, Kind::Connection) << c.what;
    EXPECT_EQ(server.requests().size(), ++asked) << c.what;
  }
}

TEST_F(HttpClientTest, TellsWhatWentWrongWithoutTheAddress) {
  QTcpServer closed;
  closed.listen(QHostAddress::LocalHost);
  const QString nobody = QString("http://127.0.0.1:%1/?key=secret").arg(closed.serverPort());
  closed.close();
  writeFile(path("own"), "secret");
  const WebServer::Reply redirect{.status = 302,
                                  .headers = {{"Location", "file://" + path("own").toUtf8()}}};
  const struct {
    const char* what;
    WebServer::Reply reply;
    QUrl url;
    Kind kind;
  } cases[] = {
      {"nobody there", {}, nobody, Kind::Connection},
      {"no address", {}, {}, Kind::Connection},
      {"a file", {}, QUrl::fromLocalFile(path("own")), Kind::Connection},
      {"the way to a file", redirect, url(), Kind::Connection},
      {"refused", {.status = 403, .body = "no"}, url(), Kind::Status},
      {"a wrong request", {.status = 400, .body = "no"}, url(), Kind::Status},
      {"broken", {.status = 500, .body = "no"}, url(), Kind::Status},
      {"too much", {.body = QByteArray(1001, 'x')}, url(), Kind::TooLarge},
      {"too much announced", {.announcedSize = 1001}, url(), Kind::TooLarge},
  };
  for (const auto& c : cases) {
    reply = c.reply;
    const HttpError error = errorOf(client.send(HttpRequest::get(c.url)));
    EXPECT_EQ(error.kind, c.kind) << c.what;
    EXPECT_EQ(error.answer.body, c.kind == Kind::Status ? "no" : "") << c.what;
    EXPECT_THAT(error.what(), testing::Not(testing::HasSubstr("secret"))) << c.what;
  }
}

TEST_F(HttpClientTest, GivesUpOnWhoStaysSilent) {
  reply = {.manner = Manner::Silent};
  HttpRequest request = HttpRequest::postJson(url(), {});
  bool isSent = false;
  request.onProgress = [&](qint64 done, qint64 total) { isSent = done == total; };
  const QFuture<HttpAnswer> answer = client.send(request);
  ASSERT_TRUE(QTest::qWaitFor([&] { return isSent; }, 20'000));
  clock.advance(14s);
  EXPECT_FALSE(answer.isFinished());
  clock.advance(1s);
  EXPECT_EQ(errorOf(answer).kind, Kind::ReceiveTimeout);

  const QFuture<HttpAnswer> withoutBody = client.send(HttpRequest::post(url()));
  clock.advance(25s);
  EXPECT_TRUE(errorOf(withoutBody).isTimeout());
}

TEST_F(HttpClientTest, GivesUpOnWhoTakesNothing) {
  // Nobody accepts the connection's bytes: the system's buffers fill.
  QTcpServer stuck;
  stuck.listen(QHostAddress::LocalHost);
  QTcpSocket* guest = nullptr;
  QObject::connect(&stuck, &QTcpServer::newConnection, [&] {
    guest = stuck.nextPendingConnection();
    guest->setReadBufferSize(1);
  });
  writeFile(path("film"), QByteArray(50'000'000, 'x'));
  HttpRequest request =
      HttpRequest::putFile(QString("http://127.0.0.1:%1/").arg(stuck.serverPort()), path("film"));
  qint64 sent = 0;
  request.onProgress = [&](qint64 done, qint64) { sent = done; };
  const QFuture<HttpAnswer> answer = client.send(request);
  ASSERT_TRUE(QTest::qWaitFor([&] { return sent > 0; }, 20'000));
  clock.advance(89s);
  EXPECT_FALSE(answer.isFinished());
  clock.advance(1s);
  EXPECT_EQ(errorOf(answer).kind, Kind::SendTimeout);
}

TEST_F(HttpClientTest, StreamsAFileHoweverLargeItIs) {
  // Takes everything, and keeps nothing.
  QTcpServer greedy;
  greedy.listen(QHostAddress::LocalHost);
  qint64 taken = 0;
  QObject::connect(&greedy, &QTcpServer::newConnection, [&] {
    QTcpSocket* const guest = greedy.nextPendingConnection();
    QObject::connect(guest, &QTcpSocket::readyRead, guest, [&taken, guest] {
      taken += guest->readAll().size();
      if (taken > 100'000'000) guest->write("HTTP/1.1 200 -\r\nContent-Length: 0\r\n\r\n");
    });
  });
  const auto usedMemory = [] {
    QFile facts("/proc/self/statm");
    const bool isOpen = facts.open(QIODevice::ReadOnly);
    return isOpen ? facts.readAll().split(' ').value(1).toLongLong() * 4096 : 0;
  };
  QFile film(path("film"));
  ASSERT_TRUE(film.open(QIODevice::WriteOnly) && film.resize(100'000'000));
  HttpRequest request =
      HttpRequest::putFile(QString("http://127.0.0.1:%1/").arg(greedy.serverPort()), path("film"));
  const qint64 before = usedMemory();
  qint64 most = before;
  request.onProgress = [&](qint64, qint64) { most = std::max(most, usedMemory()); };
  EXPECT_EQ(answerTo(client.send(request)).status, 200);
  EXPECT_GT(most, 0);
#ifndef __SANITIZE_ADDRESS__  // Which keeps memory that was freed, to find its later uses.
  EXPECT_LT(most - before, 10'000'000);
#endif
}

TEST_F(HttpClientTest, AFileIsThereOnceAllOfItHasCome) {
  writeFile(path("image.zip"), "old");
  qint64 loaded = 0;
  HttpRequest request = HttpRequest::download(url(), path("image.zip"));
  request.onProgress = [&](qint64 done, qint64) { loaded = done; };
  const auto load = [&] { return client.send(request); };
  reply = {.status = 404, .body = "no such file"};
  EXPECT_EQ(errorOf(load()).kind, Kind::Status);

  reply = {.body = "half", .announcedSize = 100};
  const QFuture<HttpAnswer> half = load();
  ASSERT_TRUE(QTest::qWaitFor([&] { return loaded == 4; }, 20'000));
  clock.advance(15s);
  EXPECT_EQ(errorOf(half).kind, Kind::ReceiveTimeout);

  reply = {.body = "half", .announcedSize = 100, .manner = Manner::HangsUp};
  EXPECT_EQ(errorOf(load()).kind, Kind::Connection);
  EXPECT_EQ(contentOf(path("image.zip")), "old");

  reply = {.body = "whole"};
  EXPECT_EQ(answerTo(load()).body, "");
  EXPECT_EQ(contentOf(path("image.zip")), "whole");
  EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("image.zip"));
}

TEST_F(HttpClientTest, EndsWhatIsUnderWayWithTheClient) {
  reply = {.manner = Manner::Silent};
  auto shortLived = std::make_unique<HttpClient>(clock);
  QFuture<HttpAnswer> answer = shortLived->send(HttpRequest::get(url()));
  ASSERT_TRUE(QTest::qWaitFor([&] { return !server.requests().isEmpty(); }, 20'000));
  shortLived.reset();
  EXPECT_THROW(answer.waitForFinished(), GivenUpError);
  EXPECT_EQ(clock.pending(), 0);
}
