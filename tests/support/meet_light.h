#pragma once

#include "light_session.h"

// All steps of a connection, one after the other.
inline QCoro::Task<void> meetLight(std::shared_ptr<BleDevice> light) {
  LightSession& session = light->session();
  co_await session.connect();
  co_await session.setupProtocolChannel();
  co_await session.pairRequest();
  co_await session.authenticate();
  session.schedulePostAuthInit();
}
