#pragma once

#include "vendor_server.h"

// The vendor's firmware: a newer one for the strip, and one that makes a Matter light of the bulb.
void offerFirmware(VendorServer& server);
