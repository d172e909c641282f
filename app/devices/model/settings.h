#pragma once

#include <QString>
#include <cstdint>

// What differs between installations. Each value can be set by the environment variable beside it.
struct Settings {
  // How lights and the application prove to each other that they belong together, and what a light
  // must hear before it forgets everything.
  uint32_t authAddend = 0x13579BDF;  // VANTREL_AUTH_ADDEND
  uint32_t authShift = 3;            // VANTREL_AUTH_SHIFT, in bits, 0..31
  uint32_t resetValue = 0x52534554;  // VANTREL_RESET_VALUE

  // Where people write for help.
  QString supportAddress = QStringLiteral("support@vantrel.example");  // VANTREL_SUPPORT_ADDRESS
  // Where Windows gets its web view when it has none.
  QString webViewDownload =  // VANTREL_WEBVIEW_DOWNLOAD
      QStringLiteral("https://developer.microsoft.com/microsoft-edge/webview2/");

  // The vendor's servers, as "https://api.vantrel.example". Nothing is asked of one that is empty.
  // CMake has a setting of the same name for what users get.
  QString server = {};      // VANTREL_SERVER; "simulated" stands for one inside this program
  QString testServer = {};  // VANTREL_TEST_SERVER
  // Where the files of feedback go when the server names no place: a domain with buckets.
  QString objectStore = QStringLiteral("cos.vantrel.example");  // VANTREL_OBJECT_STORE

  // Lights without hardware, and a file in which they note each packet.
  bool simulatedLights = false;  // VANTREL_LIGHTS=simulated
  QString simulationLog = {};    // VANTREL_SIM_LOG

  // Values that cannot be read are logged and keep their default.
  static Settings fromEnvironment();
};
