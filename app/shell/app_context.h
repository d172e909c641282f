#pragma once

#include <memory>

#include "app_database.h"
#include "app_launch.h"
#include "clock.h"
#include "container.h"
#include "debug_log.h"
#include "flags.h"
#include "light_services.h"
#include "navigator.h"
#include "notices.h"
#include "preferences.h"
#include "settings.h"
#include "storage.h"

class QQmlEngine;

// All services that live as long as the application. Made first, gone last; nothing else is global.
// Members are destroyed from below: who uses another stands below it.
class AppContext {
 public:
  explicit AppContext(Storage storage, Settings settings = Settings::fromEnvironment(),
                      std::unique_ptr<Clock> clock = std::make_unique<SystemClock>());
  ~AppContext();
  AppContext(const AppContext&) = delete;
  AppContext& operator=(const AppContext&) = delete;

  // The context behind a QML engine, for the singletons of the pages.
  static AppContext& of(QQmlEngine& engine);
  void attachTo(QQmlEngine& engine);

  const std::unique_ptr<Clock> clock;
  const Settings settings;
  const Storage storage;
  DebugLog log;
  AppLaunch launch;
  Preferences preferences;
  ConsentFlag consent;
  ServerEnvironment serverEnvironment;
  AppDatabase database;
  LightServices lightServices;
  Notices notices;
  Container container;
  Navigator navigator;
};
