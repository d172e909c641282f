#include "reconnect_attempt.h"

#include "bluetooth_errors.h"
#include "light_session.h"

namespace {

// The link may end between two steps, which nobody but the light's phase would tell.
void requireLink(const BleDevice& light) {
  if (light.linkPhase() == BleLinkPhase::Offline) {
    throw BluetoothException(QStringLiteral("Reconnect attempt is no longer active"),
                             light.deviceId());
  }
}

QCoro::Task<void> meetAgain(const BleDevice& light, LightSession& session) {
  co_await session.connect(false);
  requireLink(light);
  co_await session.setupProtocolChannel();
  requireLink(light);
  co_await session.pairRequest();
  requireLink(light);
  co_await session.authenticate();
  requireLink(light);
}

}  // namespace

QCoro::Task<bool> reconnect(std::shared_ptr<BleDevice> light) {
  if (light->linkPhase() != BleLinkPhase::Offline) co_return false;
  light->beginDiagnosticTrail(QStringLiteral("reconnectSession start"));
  LightSession& session = light->session();
  const Failure failure = co_await failureOf(meetAgain(*light, session));
  if (!failure) {
    session.schedulePostAuthInit();
    co_return true;
  }
  if (!light->lastConnectionFailureReason()) light->setLastConnectionFailureReason(failure.text());
  // Whoever took over has the link now.
  if (!failure.as<StaleConnectionAttempt>()) co_await failureOf(session.disconnect(true));
  co_return false;
}
