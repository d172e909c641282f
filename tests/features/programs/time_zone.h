#pragma once

#include <QByteArray>
#include <ctime>

// Where the computer stands, for the life of this object.
class TimeZone {
 public:
  explicit TimeZone(const char* name) { use(name); }
  ~TimeZone() { use(before_); }
  TimeZone(const TimeZone&) = delete;
  TimeZone& operator=(const TimeZone&) = delete;

 private:
  static void use(const QByteArray& name) {
    name.isNull() ? qunsetenv("TZ") : qputenv("TZ", name);
    tzset();
  }

  const QByteArray before_ = qEnvironmentVariableIsSet("TZ") ? qgetenv("TZ") : QByteArray();
};
