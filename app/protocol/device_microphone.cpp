#include "device_microphone.h"

#include "ble_device.h"
#include "command_requests.h"
#include "light_session.h"

using namespace std::chrono_literals;

QCoro::Task<DeviceMicSettings> DeviceMicrophone::read() {
  const auto alive = device_.shared_from_this();
  const int session = device_.sessionEpoch();
  const int epoch = readEpoch_;
  const auto read = [=, this] { return readNow(session, epoch); };
  co_return co_await queue_.run<DeviceMicSettings>(read);
}

QCoro::Task<DeviceMicSettings> DeviceMicrophone::readNow(int session, int epoch) {
  const auto isCurrent = [=, this] {
    return session == device_.sessionEpoch() && epoch == readEpoch_;
  };
  if (!isCurrent()) co_return DeviceMicSettings();
  if (device_.isAuthorized()) {
    try {
      const DeviceMicSettings settings = co_await ask();
      co_return isCurrent() && device_.isAuthorized() ? settings : DeviceMicSettings();
    } catch (...) {
      // A silent light counts as one whose settings are not known.
    }
  }
  if (isCurrent()) device_.applyMicSettings({});
  co_return DeviceMicSettings();
}

QCoro::Task<DeviceMicSettings> DeviceMicrophone::ask() {
  // Before the question: the answer may be here before the write is confirmed.
  const Deferred<DeviceMicSettings> answer;
  pendingRead_ = answer;
  const auto forget = qScopeGuard([this] { pendingRead_.reset(); });
  co_await device_.session().send(readRequest(CommandType::DeviceMicrophone));
  if (device_.isMock()) {
    co_return device_.micSettings().value_or(DeviceMicSettings{DeviceMicMode::Disabled});
  }
  co_return co_await withTimeout(services_.clock, 3s, answer.future(), "Device mic read timeout");
}

void DeviceMicrophone::hear(const DeviceMicSettings& settings) {
  if (pendingRead_) pendingRead_->complete(settings);
}

void DeviceMicrophone::invalidateReads() {
  ++readEpoch_;
  hear({});
}

QCoro::Task<void> DeviceMicrophone::stop() {
  const auto alive = device_.shared_from_this();
  invalidateReads();
  co_await queue_.run<void>([this] { return stopNow(); });
  if (!device_.isAuthorized() || device_.isMock()) co_return;
  const auto readBack = [](DeviceMicrophone* self) -> QCoro::Task<void> { co_await self->read(); };
  spawn(readBack(this), "[BleDevice]");
}

QCoro::Task<void> DeviceMicrophone::stopNow() {
  invalidateReads();
  co_await device_.session().send(
      deviceMicrophoneRequest(QByteArray(1, char(DeviceMicMode::Disabled))));
  if (!device_.isAuthorized()) co_return;
  if (device_.isMock()) {
    device_.applyMicSettings({DeviceMicMode::Disabled});
  } else {
    invalidateReads();
  }
}
