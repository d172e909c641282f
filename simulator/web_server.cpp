/*
 * Speaks just enough HTTP to hand each request to one answering function and send back what it
 * returns, including replies that stall or break off. Bytes gather per connection until head and
 * body are there; the request is then remembered and served. A connection closes after its reply
 * unless the reply is meant to keep the client waiting.
 */
#include "web_server.h"

#include <QTcpSocket>
#include <memory>

namespace {

WebServer::Request parseHead(const QByteArray& head) {
  const QList<QByteArray> lines = head.split('\n');
  WebServer::Request request;
  request.method = QString::fromLatin1(lines.first().split(' ').value(0));
  request.target = QString::fromLatin1(lines.first().split(' ').value(1));
  // Decoded only after the cut at the question mark: "/a%3Fb?c=1" has the path "/a?b" and the
  // query "c=1".
  request.path = QUrl::fromPercentEncoding(request.target.section(u'?', 0, 0).toLatin1());
  request.query = QUrlQuery(request.target.section(u'?', 1));
  for (const QByteArray& line : lines.mid(1)) {
    const qsizetype colon = line.indexOf(':');
    request.headers.insert(line.left(colon).toLower(), line.mid(colon + 1).trimmed());
  }
  return request;
}

}  // namespace

WebServer::WebServer(Answer answer) : answer_(std::move(answer)) {
  // Without a port given, the system picks a free one, which url() then reports.
  server_.listen(QHostAddress::LocalHost);
  QObject::connect(&server_, &QTcpServer::newConnection, &server_, [this] {
    QTcpSocket* client = server_.nextPendingConnection();
    // Shared with the closure below, so it lives as long as the client's connection to readyRead.
    const auto received = std::make_shared<QByteArray>();
    QObject::connect(client, &QTcpSocket::readyRead, client,
                     [this, client, received] { read(client, *received); });
    QObject::connect(client, &QTcpSocket::disconnected, client, &QObject::deleteLater);
  });
}

QString WebServer::url(const QString& path) const {
  return QStringLiteral("http://127.0.0.1:%1%2").arg(server_.serverPort()).arg(path);
}

QStringList WebServer::targets() const {
  QStringList targets;
  for (const Request& request : requests_) targets << request.target;
  return targets;
}

void WebServer::read(QTcpSocket* client, QByteArray& received) {
  received += client->readAll();
  const qsizetype headEnd = received.indexOf("\r\n\r\n");
  if (headEnd < 0) return;
  Request request = parseHead(received.left(headEnd));
  request.body = received.mid(headEnd + 4);
  // Without the header the length counts as 0, and the request is served once its head is
  // complete.
  if (request.body.size() < request.headers.value("content-length").toLongLong()) return;
  received.clear();
  requests_ << request;
  serve(client, request);
}

void WebServer::serve(QTcpSocket* client, const Request& request) {
  const Reply reply = answer_(request);
  if (reply.manner == Reply::Manner::Silent) return;
  if (reply.manner == Reply::Manner::HangsUp && reply.body.isEmpty()) return client->abort();
  const qint64 size = reply.announcedSize >= 0 ? reply.announcedSize : reply.body.size();
  QByteArray head = "HTTP/1.1 " + QByteArray::number(reply.status) +
                    " -\r\nContent-Length: " + QByteArray::number(size) +
                    "\r\nConnection: close\r\n";
  for (const auto& [name, value] : reply.headers) head += name + ": " + value + "\r\n";
  client->write(head + "\r\n" + reply.body);
  // Announcing 10 bytes and sending 4 leaves the client waiting for 6 on an open connection,
  // unless the manner is HangsUp.
  const bool isWaiting = reply.announcedSize >= 0 && reply.manner != Reply::Manner::HangsUp;
  if (!isWaiting) client->disconnectFromHost();
}
