// What a light is asked once it has let us in.
#include "command_requests.h"
#include "light_abilities.h"
#include "light_session.h"
#include "log.h"

using namespace std::chrono_literals;

namespace {

// The mode decides which colours are worth asking for.
QList<CommandType> modeQueriesFor(std::optional<LightMode> mode) {
  if (!mode) return {CommandType::Effect, CommandType::ColorTemperature, CommandType::Color};
  switch (*mode) {
    case LightMode::Color:
      return {CommandType::Color};
    case LightMode::Effect:
      return {CommandType::Effect};
    case LightMode::PreScene:
      return {CommandType::Color, CommandType::ColorTemperature};
    default:
      return {CommandType::ColorTemperature};
  }
}

void resetCapabilitySupport(DeviceCapabilities& capabilities) {
  constexpr auto unknown = CapabilitySupport::Unknown;
  assumeSupport(capabilities, unknown);
  // What music sync relies on stays known until the light says otherwise.
  if (capabilities.phoneMicrophoneRhythmSupport() != CapabilitySupport::Supported) {
    capabilities.setPhoneMicrophoneRhythmSupport(unknown);
  }
  if (capabilities.rhythmGroupSupport() != CapabilitySupport::Supported) {
    capabilities.setRhythmGroupSupport(unknown);
  }
}

}  // namespace

bool LightSession::isCurrent(int epoch) const {
  return epoch == device_.sessionEpoch() && device_.sessionState() == BleDeviceState::Authored;
}

void LightSession::schedulePostAuthInit() {
  if (!device_.isAuthorized()) {
    device_.recordDiagnostic(
        QStringLiteral("postAuthInit skipped linkPhase=%1 accessPhase=%2")
            .arg(enumText(device_.linkPhase()), enumText(device_.accessPhase())));
    return;
  }
  if (initRun_ != 0) {
    device_.recordDiagnostic(QStringLiteral("postAuthInit skipped existingTask=true"));
    return;
  }
  const int run = initRun_ = ++lastInitRun_;
  device_.recordDiagnostic(QStringLiteral("postAuthInit scheduled"));
  appLog(QStringLiteral("[BleInit] start id=%1 name=%2 state=%3")
             .arg(device_.deviceId(), device_.name(), enumText(device_.sessionState())));
  const auto start = [](LightSession* self, int run) -> QCoro::Task<void> {
    const auto alive = self->device_.shared_from_this();
    try {
      co_await self->initPackets();
      appLog(QStringLiteral("[BleInit] completed id=%1 name=%2")
                 .arg(alive->deviceId(), alive->name()));
      appLog(QStringLiteral("[BleDevice] 设备初始化完成: ") + alive->label());
    } catch (...) {
      appLog(QStringLiteral("[BleDevice] 设备初始化失败: %1, 错误: %2")
                 .arg(alive->label(), describe(std::current_exception())));
    }
    if (self->initRun_ == run) self->initRun_ = 0;
  };
  spawn(start(this, run), "[BleInit]");
}

QCoro::Task<void> LightSession::initPackets() {
  const int epoch = device_.sessionEpoch();
  const qint64 timestamp = services_.clock.now().toSecsSinceEpoch();
  device_.recordDiagnostic(QStringLiteral("initPackets start timestamp=%1").arg(timestamp));
  co_await ask(syncTimestampRequest(timestamp), epoch);
  if (!isCurrent(epoch)) co_return;
  const std::optional<LightMode> mode = co_await queryCurrentMode(epoch);
  if (!isCurrent(epoch)) co_return;
  device_.recordDiagnostic(QStringLiteral("initPackets currentMode=") +
                           (mode ? enumName(*mode) : QStringLiteral("null")));

  // The mode stays that of a program that is long over. Its timers tell whether one has just begun.
  if (isFade(mode) && device_.wasLeftCovered())
    co_await failureOf(device_.queryAllTimerWakeSleepSlots());

  QList<BlePacket> look{readRequest(CommandType::PowerOnOff), readRequest(CommandType::Brightness)};
  for (const CommandType query : modeQueriesFor(mode)) look << readRequest(query);
  co_await askAll(look, epoch);
  // A light answers in the order of the questions, and some time after it has taken them.
  co_await answerTo(look.last().command(), 3s);
  if (!isCurrent(epoch)) co_return;
  device_.concludeLook();

  const QList<BlePacket> others{readRequest(CommandType::DeviceVersion),
                                readRequest(CommandType::ZigbeeSN),
                                readRequest(CommandType::MatterPairingCode),
                                readRequest(CommandType::MatterQRCode),
                                readFadeTimeRequest(false),
                                readFadeTimeRequest(true),
                                readRequest(CommandType::PowerReaction),
                                readRequest(CommandType::GetBootVer)};
  co_await askAll(others, epoch);
  co_await runCapabilityProbe(epoch);
}

QCoro::Task<void> LightSession::askAll(QList<BlePacket> questions, int epoch) {
  for (const BlePacket& question : std::as_const(questions)) {
    if (!isCurrent(epoch)) co_return;
    announce("initPackets", "state-send", question);
    co_await ask(question, epoch);
  }
}

QCoro::Task<void> LightSession::ask(BlePacket question, int epoch) {
  for (const Clock::Milliseconds pause : {100ms, 1000ms, 3000ms, 0ms}) {
    const Failure failure = co_await failureOf(send(question));
    if (!failure || !isCurrent(epoch)) co_return;
    co_await services_.clock.wait(pause);
    if (!isCurrent(epoch)) co_return;
  }
}

QCoro::Task<void> LightSession::answerTo(CommandType question, Clock::Milliseconds patience) {
  const auto asked = asked_.find(question);
  if (asked == asked_.end()) co_return;
  const QFuture<void> answer = asked->second.future();
  co_await failureOf(withTimeout(services_.clock, patience, answer));
}

void LightSession::announce(const char* stage, const char* event, const BlePacket& question) {
  const QString type = QStringLiteral("type=0x%1").arg(int(question.command()), 4, 16, QChar('0'));
  const QString command = QStringLiteral("command=") + enumName(question.command());
  device_.recordDiagnostic(
      QStringLiteral("%1 sending %2 %3").arg(QLatin1String(stage), command, type));
  appLog(QStringLiteral("[BleInit] %1 id=%2 name=%3 %4 %5 payload=%6")
             .arg(QLatin1String(event), device_.deviceId(), device_.name(), type, command,
                  formatHexBytes(question.payload())));
}

QCoro::Task<std::optional<LightMode>> LightSession::queryCurrentMode(int epoch) {
  if (device_.isMock()) co_return device_.lightMode();
  // Before the question: the answer may be here before the write is confirmed.
  const Deferred<std::optional<LightMode>> answer;
  pendingModeQuery_ = answer;
  co_await ask(readRequest(CommandType::CurrentMode), epoch);
  try {
    co_return co_await withTimeout(services_.clock, 3s, answer.future());
  } catch (const TimeoutError&) {
    appLog(QStringLiteral("[BleDevice] 查询当前模式超时，按未知模式继续初始化: ") +
           device_.label());
  }
  pendingModeQuery_.reset();
  if (epoch == device_.sessionEpoch() && !device_.isLightModeConfirmed()) {
    device_.hear([](LightLook& look) { look.mode.reset(); });
  }
  co_return std::nullopt;
}

void LightSession::completeModeQuery(std::optional<LightMode> mode) {
  if (auto waiting = std::exchange(pendingModeQuery_, std::nullopt)) waiting->complete(mode);
}

// Asks one after the other, with pauses: lights answer what they know and are silent otherwise.
QCoro::Task<void> LightSession::runCapabilityProbe(int epoch) {
  const auto tellEnd = [this, epoch](const char* how) {
    device_.recordDiagnostic(QStringLiteral("capabilityProbe %1 epoch=%2 current=%3 state=%4")
                                 .arg(QLatin1String(how))
                                 .arg(epoch)
                                 .arg(device_.sessionEpoch())
                                 .arg(enumText(device_.accessPhase())));
  };
  if (!isCurrent(epoch)) co_return tellEnd("skipped");
  if (device_.isMock()) {
    device_.recordDiagnostic(QStringLiteral("capabilityProbe skipped mockDevice=true"));
    co_return;
  }
  resetCapabilitySupport(device_.capabilities());
  device_.recordDiagnostic(QStringLiteral("capabilityProbe start settleMs=300"));
  appLog(QStringLiteral("[MusicSync][CapabilityProbe] connection scan start id=%1 name=%2 "
                        "settleMs=300")
             .arg(device_.deviceId(), device_.name()));
  co_await services_.clock.wait(300ms);
  if (!isCurrent(epoch)) co_return;
  for (const LightAbility& ability : lightAbilities()) {
    if (!isCurrent(epoch)) co_return tellEnd("stopped");
    const BlePacket question = readRequest(ability.question);
    announce("capabilityProbe", "capability-send", question);
    co_await ask(question, epoch);
    if (!isCurrent(epoch)) co_return;
    co_await services_.clock.wait(150ms);
  }
  device_.recordDiagnostic(QStringLiteral("capabilityProbe completed"));
  appLog(QStringLiteral("[MusicSync][CapabilityProbe] connection scan completed id=%1 name=%2")
             .arg(device_.deviceId(), device_.name()));
}
