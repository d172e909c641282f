#include "energy_reader.h"

#include "ble_device.h"
#include "command_requests.h"
#include "light_session.h"
#include "log.h"

using namespace std::chrono_literals;

QCoro::Task<void> EnergyReader::fetchPowerStats() {
  const auto alive = device_.shared_from_this();
  if (!refresh_ || refresh_->isFinished()) refresh_ = toFuture(refresh());
  co_await *refresh_;
}

QCoro::Task<void> EnergyReader::refresh() {
  const auto alive = device_.shared_from_this();
  appLog(QStringLiteral("[BleDevice] fetchPowerStats start"));
  Failure failure = co_await failureOf(readTotals());
  if (!failure) {
    QList<double> history(EnergyStats::days, -1);
    failure = co_await failureOf(readDays(history));
    device_.energy().setDailyEnergyKwh(history);
  }
  appLog(failure ? QStringLiteral("[BleDevice] fetchPowerStats error: ") + failure.text()
                 : QStringLiteral("[BleDevice] fetchPowerStats done"));
}

QCoro::Task<void> EnergyReader::readTotals() {
  const QList<CommandType> questions{CommandType::ReadCurrentPower, CommandType::ReadTodayEnergy,
                                     CommandType::ReadTotalEnergy};
  for (const CommandType question : questions) {
    co_await device_.session().send(readRequest(question));
  }
}

QCoro::Task<void> EnergyReader::readDays(QList<double>& history) {
  for (int day = 0; day < EnergyStats::days; ++day) {
    const Deferred<double> answer;
    pendingDay_ = answer;
    const auto forget = qScopeGuard([this] { pendingDay_.reset(); });
    try {
      co_await device_.session().send(readDailyEnergyRequest(day));
      const double kwh = co_await withTimeout(services_.clock, 2s, answer.future());
      history[day] = kwh;
    } catch (const TimeoutError&) {
      appLog(QStringLiteral("[BleDevice] readDailyEnergy timeout at day=%1; stop current history "
                            "refresh to prevent response misalignment")
                 .arg(day));
      co_return;
    }
  }
}

void EnergyReader::hearDay(double kwh) {
  if (!pendingDay_) {
    return appLog(
        QStringLiteral("[BleDevice] readDailyEnergy ignored because no request is pending"));
  }
  pendingDay_->complete(kwh);
}

QCoro::Task<void> EnergyReader::fetchCurrentPower() {
  const auto alive = device_.shared_from_this();
  appLog(QStringLiteral("[BleDevice] fetchCurrentPower start"));
  const Failure failure =
      co_await failureOf(device_.session().send(readRequest(CommandType::ReadCurrentPower)));
  if (failure) appLog(QStringLiteral("[BleDevice] fetchCurrentPower error: ") + failure.text());
}

QCoro::Task<void> EnergyReader::clearEnergyStats() {
  const auto alive = device_.shared_from_this();
  appLog(QStringLiteral("[BleDevice] clearEnergyStats"));
  co_await device_.session().send(clearEnergyRequest());
  device_.energy().forget();
}
