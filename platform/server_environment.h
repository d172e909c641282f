#pragma once

#include <QUrl>
#include <optional>

#include "clock.h"
#include "observable.h"
#include "preferences.h"

// Which of the vendor's servers is asked. Ten quick taps on a heading of the home screen change it.
class ServerEnvironment : public QObject {
  Q_OBJECT
  OBSERVABLE(ServerEnvironment, bool, isTest, storeTest, false)
  // Grows with each change: who has loaded something from the server loads it again.
  OBSERVABLE(ServerEnvironment, int, environmentVersion, storeEnvironmentVersion, 0)

 public:
  ServerEnvironment(Preferences& preferences, Clock& clock, QString server = {},
                    QString testServer = {});

  void load();
  void setTest(bool test);
  // Where to ask now, for a path as "/api/v1/scenes/groups". Empty: nothing is asked.
  QUrl url(const QString& path) const;
  // What to tell the person, on the tenth tap.
  std::optional<QString> tap();

 private:
  Preferences& preferences_;
  Clock& clock_;
  const QString server_;
  const QString testServer_;
  int taps_ = 0;
  std::optional<Clock::Milliseconds> lastTap_;
};
