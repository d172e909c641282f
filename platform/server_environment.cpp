#include "server_environment.h"

#include "log.h"

using namespace std::chrono_literals;

namespace {
const QString testKey = QStringLiteral("env_is_test");
}

ServerEnvironment::ServerEnvironment(Preferences& preferences, Clock& clock)
    : preferences_(preferences), clock_(clock) {}

void ServerEnvironment::load() { storeTest(preferences_.boolean(testKey)); }

void ServerEnvironment::setTest(bool test) {
  const bool changed = test != isTest();
  storeTest(test);
  preferences_.set(testKey, test);
  if (changed) storeEnvironmentVersion(environmentVersion() + 1);
}

std::optional<QString> ServerEnvironment::tap() {
  const Clock::Milliseconds now = clock_.elapsed();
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
