#include "settings.h"

#include <QtGlobal>
#include <limits>

#include "log.h"

namespace {

// Decimal, or hexadecimal with 0x.
void readNumber(const char* name, uint32_t& value,
                uint32_t max = std::numeric_limits<uint32_t>::max()) {
  if (!qEnvironmentVariableIsSet(name)) return;
  const QString text = qEnvironmentVariable(name);
  bool ok = false;
  const uint32_t read = text.toUInt(&ok, 0);
  if (ok && read <= max) {
    value = read;
  } else {
    appLog(QStringLiteral("[Settings] %1 is no number in range: \"%2\"").arg(name, text));
  }
}

void readText(const char* name, QString& value) {
  const QString text = qEnvironmentVariable(name);
  if (!text.isEmpty()) value = text;
}

}  // namespace

Settings Settings::fromEnvironment() {
  Settings settings;
  settings.server = QStringLiteral(BUILT_FOR_SERVER);
  settings.testServer = QStringLiteral(BUILT_FOR_TEST_SERVER);
  readNumber("VANTREL_AUTH_ADDEND", settings.authAddend);
  readNumber("VANTREL_AUTH_SHIFT", settings.authShift, 31);
  readNumber("VANTREL_RESET_VALUE", settings.resetValue);
  readText("VANTREL_SUPPORT_ADDRESS", settings.supportAddress);
  readText("VANTREL_WEBVIEW_DOWNLOAD", settings.webViewDownload);
  readText("VANTREL_SERVER", settings.server);
  readText("VANTREL_TEST_SERVER", settings.testServer);
  readText("VANTREL_OBJECT_STORE", settings.objectStore);
  settings.simulatedLights = qEnvironmentVariable("VANTREL_LIGHTS") == QStringLiteral("simulated");
  settings.simulationLog = qEnvironmentVariable("VANTREL_SIM_LOG");
  return settings;
}
