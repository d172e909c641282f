#pragma once

#include "vendor_server.h"

// What the vendor's server says when a program asks for a newer one. Without a version there is
// none.
struct ProgramOffer {
  QString version = {};
  int versionCode = 0;
  QString fileUrl = QStringLiteral("https://vantrel.example/download");
  QString changelog = {};
};
void offerProgram(VendorServer& server, const ProgramOffer& offer);
