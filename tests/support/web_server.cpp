/*
 * Serves HTTP on a local port that the system picks, asks the test's function for a reply to each
 * path, and notes the paths in the order in which they came.
 */
#include "web_server.h"

#include <QTcpSocket>

WebServer::WebServer(std::function<Reply(const QString&)> answer) : answer_(std::move(answer)) {
  server_.listen(QHostAddress::LocalHost);
  QObject::connect(&server_, &QTcpServer::newConnection, &server_, [this] {
    QTcpSocket* client = server_.nextPendingConnection();
    QObject::connect(client, &QTcpSocket::readyRead, client, [this, client] { serve(client); });
    QObject::connect(client, &QTcpSocket::disconnected, client, &QObject::deleteLater);
  });
}

QString WebServer::url(const QString& path) const {
  return QStringLiteral("http://127.0.0.1:%1%2").arg(server_.serverPort()).arg(path);
}

void WebServer::serve(QTcpSocket* client) {
  // Peeking leaves the bytes where they are, so the next readyRead sees the head from its start.
  if (!client->peek(64 * 1024).contains("\r\n\r\n")) return;  // The rest is on its way.
  const QByteArray request = client->readAll();
  const QString path = QString::fromUtf8(request.split(' ').value(1));
  requests_.append(path);
  const Reply reply = answer_(path);
  const qint64 size = reply.announcedSize >= 0 ? reply.announcedSize : reply.body.size();
  client->write("HTTP/1.1 " + QByteArray::number(reply.status) + " -\r\nContent-Length: " +
                QByteArray::number(size) + "\r\nConnection: close\r\n\r\n" + reply.body);
  // Announcing 100 bytes for a body of 10 leaves the connection open, with the client waiting for
  // the rest.
  if (reply.announcedSize < 0) client->disconnectFromHost();
}
