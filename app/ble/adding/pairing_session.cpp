/*
 * Takes one light through connection, protocol setup, pairing and authentication, and returns
 * either nothing or a failure with its stage, cause and reason. run() walks a table of steps and
 * tells the listener of each phase before taking the step. The first error ends the walk, and
 * cleanUp() classifies it and disconnects. cancel() can come during any wait: it sets a flag and
 * disconnects, and run() looks at the flag after each wait, so that a cancellation outweighs the
 * error it brings about.
 */
#include "pairing_session.h"

#include "bluetooth_errors.h"
#include "light_session.h"
#include "log.h"

namespace {

PairingFailureCause causeBehind(const std::exception_ptr& inner, const QString& text) {
  // The text goes first, so an error that speaks of a timeout counts as Timeout whatever its cause
  // says.
  if (isTimeoutFailureText(text)) return PairingFailureCause::Timeout;
  // Calls back into classifyPairingFailure(), which unwraps nested errors level by level until one
  // has a known cause.
  return inner ? classifyPairingFailure(inner) : PairingFailureCause::Unknown;
}

}  // namespace

// Rethrows the error to sort it by type, so the pointer must not be null. causeBehind() checks for
// that before it passes an inner error on.
PairingFailureCause classifyPairingFailure(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const TimeoutError&) {
    return PairingFailureCause::Timeout;
  } catch (const BleAuthRejectedException&) {
    return PairingFailureCause::AuthRejected;
  } catch (const BleDisconnectedException& ended) {
    return isTimeoutFailureText(ended.what()) ? PairingFailureCause::Timeout
                                              : PairingFailureCause::Disconnected;
  } catch (const AdapterException& refused) {
    // The adapter's own error type decides before its message and cause are looked into.
    if (refused.type() == AdapterErrorType::ConnectionTimeout) return PairingFailureCause::Timeout;
    if (refused.type() == AdapterErrorType::PermissionDenied) {
      return PairingFailureCause::PermissionDenied;
    }
    return causeBehind(refused.cause(), refused.message());
  } catch (const BluetoothException& failed) {
    return causeBehind(failed.cause(), failed.what());
  } catch (...) {
    return causeBehind({}, describe(error));
  }
}

PairingSession::PairingSession(std::shared_ptr<BleDevice> light, ReconnectScheduler& reconnects,
                               PhaseListener listener)
    : light_(std::move(light)), reconnects_(reconnects), listener_(std::move(listener)) {}

QCoro::Task<std::optional<PairingFailure>> PairingSession::run() {
  if (isCancelled_) co_return cancelled();
  // Held in a local variable, so the pause lasts until run() returns, through cleanUp() as well.
  const ReconnectPause pause = reconnects_.pause();
  co_await pause.quiet;
  light_->beginDiagnosticTrail(QStringLiteral("pairingSession start"));

  LightSession& session = light_->session();
  struct Step {
    PairingSessionPhase phase;
    PairingFailureStage stage;
    std::function<QCoro::Task<void>()> take;
  };
  // Each step is a function and not a task, because a QCoro task starts running as soon as it is
  // created. The connection has to be up before the next step begins.
  const std::vector<Step> steps = {
      {PairingSessionPhase::PhysicalConnecting, PairingFailureStage::PhysicalConnection,
       [&] { return session.connect(); }},
      {PairingSessionPhase::ProtocolSettingUp, PairingFailureStage::ProtocolSetup,
       [&] { return session.setupProtocolChannel(); }},
      {PairingSessionPhase::PairingCommand, PairingFailureStage::PairCommand,
       [&] { return session.pairRequest(); }},
      {PairingSessionPhase::Authenticating, PairingFailureStage::Authentication,
       [&] { return session.authenticate(); }},
  };
  for (const Step& step : steps) {
    if (isCancelled_) co_return cancelled();
    enter(step.phase);
    const Failure failure = co_await failureOf(step.take());
    // If cancel() breaks off connect(), the failure is passed over here and the next check returns
    // Cancelled instead of Disconnected.
    if (failure && !isCancelled_) co_return co_await cleanUp(step.stage, failure);
  }
  if (isCancelled_) co_return cancelled();
  enter(PairingSessionPhase::Initializing);
  // Success is returned without waiting for this initialization.
  session.schedulePostAuthInit();
  co_return std::nullopt;
}

void PairingSession::enter(PairingSessionPhase phase, const QString& why) {
  appLog(QStringLiteral("[PairingSession] phase=%1, device=%2 (%3)%4")
             .arg(enumText(phase), light_->name(), light_->deviceId(),
                  why.isEmpty() ? QString() : QStringLiteral(", ") + why));
  listener_(phase);
}

PairingFailure PairingSession::cancelled() {
  return {PairingFailureStage::Cleanup, PairingFailureCause::Cancelled,
          QStringLiteral("Pairing session cancelled")};
}

QCoro::Task<PairingFailure> PairingSession::cleanUp(PairingFailureStage stage, Failure failure) {
  // Put together before the disconnection, so cause and reason describe the step that failed. The
  // light's own record of the failure is preferred to the text of the error.
  PairingFailure result{stage, classifyPairingFailure(failure.error),
                        light_->lastConnectionFailureReason().value_or(failure.text())};
  enter(PairingSessionPhase::Cleanup,
        QStringLiteral("failureStage=%1, cause=%2, reason=%3")
            .arg(enumText(stage), enumText(result.cause), result.reason));
  appLog(QStringLiteral("[PairingSession] 诊断轨迹: ") + light_->diagnosticTrailText());
  const Failure cleanup = co_await failureOf(light_->session().disconnect());
  // Added beside the first failure, which stays the result.
  if (cleanup) result.cleanupError = cleanup.text();
  if (isCancelled_) co_return cancelled();
  co_return result;
}

void PairingSession::cancel() {
  // A second call does nothing.
  if (std::exchange(isCancelled_, true)) return;
  appLog(QStringLiteral("[PairingSession] 取消配对会话: %1 (%2)")
             .arg(light_->name(), light_->deviceId()));
  spawn(light_->session().disconnect(), "[PairingSession] 取消断开设备异常:");
}
