/*
 * Builds a package for each offer and registers two kinds of answers: the package at a path of its
 * own, and a check that looks up the entry for the model asked about. Everything is made once,
 * during offerFirmware(), and the handlers keep copies, so later requests build no archives. The
 * entries contain server.url(), which therefore must be final before the call.
 */
#include "firmware_offer.h"

#include <QCryptographicHash>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include "firmware_image.h"

namespace {

struct Offer {
  FirmwareImage image;
  QString remarks;
};

// One of the vendor's entries, with its package to be had from the same server.
QJsonObject entryOf(VendorServer& server, const Offer& offer) {
  // Size and hash below are those of this archive, as it is downloaded, not of the image inside.
  const QByteArray package = firmwarePackage(offer.image.bytes());
  const QString model = QString::fromLatin1(offer.image.number);
  // For the strip this is /firmware/LS05_261.zip.
  const QString path = QStringLiteral("/firmware/%1_%2.zip").arg(model).arg(offer.image.version);
  server.answer(
      path, [package](const WebServer::Request&) -> WebServer::Reply { return {.body = package}; });
  const QByteArray hash = QCryptographicHash::hash(package, QCryptographicHash::Sha512);
  return {{QStringLiteral("version"), offer.image.version},
          {QStringLiteral("file_size"), package.size()},
          {QStringLiteral("manufactory"), 1000},
          {QStringLiteral("model"), model},
          {QStringLiteral("type"), offer.image.type},
          {QStringLiteral("applicable_version"), QJsonArray{0, 999999}},
          {QStringLiteral("sha512"), QString::fromLatin1(hash.toHex())},
          {QStringLiteral("url"), server.url() + path},
          {QStringLiteral("remarks"), offer.remarks}};
}

}  // namespace

void offerFirmware(VendorServer& server) {
  const Offer offers[] = {
      {{"LS05", FirmwareImage::Zigbee, 261},
       QStringLiteral("Softer fades at low brightness.\nThe strip reconnects faster.")},
      {{"LB01", FirmwareImage::Matter, 300}, {}},
  };
  QHash<QString, QJsonObject> lists;
  for (const Offer& offer : offers) {
    // One list for each model: a second offer with the same number would replace the first instead
    // of joining it.
    lists[QString::fromLatin1(offer.image.number)] = {
        {QStringLiteral("firmware_list"), QJsonArray{entryOf(server, offer)}}};
  }
  server.answer(
      QStringLiteral("/api/v1/ota/check"),
      [lists](const WebServer::Request& request) -> WebServer::Reply {
        const auto list = lists.find(request.query.queryItemValue(QStringLiteral("model")));
        // An unknown model gets an empty array as data, a known one an object with firmware_list.
        const QJsonValue data = list == lists.end() ? QJsonValue(QJsonArray()) : *list;
        return {.body = QJsonDocument(QJsonObject{{QStringLiteral("data"), data}}).toJson()};
      });
}
