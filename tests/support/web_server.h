#pragma once

#include <QStringList>
#include <QTcpServer>
#include <functional>

// A web server on this computer that answers as a test wants, and remembers what it was asked.
class WebServer {
 public:
  struct Reply {
    int status = 200;
    QByteArray body = {};
    qint64 announcedSize = -1;  // Instead of the true one.
  };
  explicit WebServer(std::function<Reply(const QString& path)> answer);

  QString url(const QString& path) const;
  const QStringList& requests() const { return requests_; }

 private:
  void serve(QTcpSocket* client);

  std::function<Reply(const QString&)> answer_;
  QStringList requests_;
  QTcpServer server_;
};
