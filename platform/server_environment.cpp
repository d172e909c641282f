/*
 * Keeps the choice between two servers, builds addresses from it and stores it in the preferences.
 */
#include "server_environment.h"

#include "log.h"

using namespace std::chrono_literals;

namespace {
const QString testKey = QStringLiteral("env_is_test");
}

ServerEnvironment::ServerEnvironment(Preferences& preferences, Clock& clock, QString server,
                                     QString testServer)
    : preferences_(preferences),
      clock_(clock),
      server_(std::move(server)),
      testServer_(std::move(testServer)) {}

// Uses storeTest() and not setTest(), so reading the stored choice neither writes it back nor
// raises the version.
void ServerEnvironment::load() { storeTest(preferences_.boolean(testKey)); }

void ServerEnvironment::setTest(bool test) {
  const bool changed = test != isTest();
  storeTest(test);
  preferences_.set(testKey, test);
  // Raised last, so whoever reloads on this signal already gets addresses of the new server.
  if (changed) storeEnvironmentVersion(environmentVersion() + 1);
}

QUrl ServerEnvironment::url(const QString& path) const {
  QString server = isTest() ? testServer_ : server_;
  // Avoids a double slash, as paths bring their own.
  if (server.endsWith(u'/')) server.chop(1);
  return server.isEmpty() ? QUrl() : QUrl(server + path);
}

std::optional<QString> ServerEnvironment::tap() {
  const Clock::Milliseconds now = clock_.elapsed();
  // Measured from the previous tap, not the first: a gap of 500 ms still counts, while 501 ms
  // starts again at one.
  const bool quick = lastTap_ && now - *lastTap_ <= 500ms;
  taps_ = quick ? taps_ + 1 : 1;
  lastTap_ = now;
  if (taps_ < 10) return std::nullopt;
  taps_ = 0;
  setTest(!isTest());
  const QString text =
      isTest() ? QStringLiteral("已切换到测试环境") : QStringLiteral("已切换到正式环境");
  appLog(text);
  return text;
}

#include "moc_server_environment.cpp"
