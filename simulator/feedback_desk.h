#pragma once

#include <QJsonObject>
#include <memory>

#include "vendor_server.h"

// What has arrived where people write to the vendor.
struct FeedbackDesk {
  QList<QJsonObject> messages;
  QMap<QString, QByteArray> files;  // By their addresses, as the messages name them.
};

// Lets the vendor's server take feedback: it gives credentials, stores files that are signed with
// them, and takes the message itself.
std::shared_ptr<FeedbackDesk> openFeedbackDesk(VendorServer& server);
