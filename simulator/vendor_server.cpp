/*
 * Looks up the answer for a requested path, or replies 404.
 */
#include "vendor_server.h"

VendorServer::VendorServer()
    : web_([this](const WebServer::Request& request) { return reply(request); }) {}

void VendorServer::answer(const QString& path, WebServer::Answer answer) {
  answers_[path] = std::move(answer);
}

WebServer::Reply VendorServer::reply(const WebServer::Request& request) const {
  // Sorted by path, so "/a/" is tried before "/a/b" and answers for it too.
  for (const auto& [path, answer] : answers_) {
    const bool isBelow = path.endsWith(u'/') && request.path.startsWith(path);
    if (request.path == path || isBelow) return answer(request);
  }
  return {.status = 404};
}
