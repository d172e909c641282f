#pragma once

#include <QList>
#include <QMap>
#include <QTcpServer>
#include <QUrlQuery>
#include <functional>

class QTcpSocket;

// A web server on this computer that answers as it is told, and remembers what it was asked.
class WebServer {
 public:
  struct Request {
    QString method;
    QString target;  // As it came: "/lake%20side.png?size=large".
    QString path;    // "/lake side.png"
    QUrlQuery query;
    QMap<QByteArray, QByteArray> headers;  // With names in lower case.
    QByteArray body;
  };
  struct Reply {
    enum class Manner {
      Polite,
      Silent,
      HangsUp,  // After the body, or before any answer when there is none.
    };

    int status = 200;
    QByteArray body = {};
    QList<std::pair<QByteArray, QByteArray>> headers = {};
    qint64 announcedSize = -1;  // Instead of the true one. The rest never comes.
    Manner manner = Manner::Polite;
  };
  using Answer = std::function<Reply(const Request&)>;

  explicit WebServer(Answer answer);

  QString url(const QString& path = {}) const;
  const QList<Request>& requests() const { return requests_; }
  QStringList targets() const;

 private:
  void read(QTcpSocket* client, QByteArray& received);
  void serve(QTcpSocket* client, const Request& request);

  Answer answer_;
  QList<Request> requests_;
  QTcpServer server_;
};
