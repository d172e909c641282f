#pragma once

#include <map>

#include "web_server.h"

// The vendor's server, on a free port of this computer, so that real HTTP is spoken. Each subject
// adds its own answers.
class VendorServer {
 public:
  VendorServer();

  QString url() const { return web_.url(); }
  // Takes the place of what was answered there before. A path that ends with "/" stands for all
  // below it.
  void answer(const QString& path, WebServer::Answer answer);
  const QList<WebServer::Request>& requests() const { return web_.requests(); }

 private:
  WebServer::Reply reply(const WebServer::Request& request) const;

  std::map<QString, WebServer::Answer> answers_;
  WebServer web_;
};
