#pragma once

#include <QJsonArray>

#include "vendor_server.h"

// Lets the vendor's server offer a scene library. Whoever has this version already hears just that.
// A server that offers none leaves people with the scenes of the program.
void offerSceneLibrary(VendorServer& server, const QString& version, const QJsonArray& groups);
