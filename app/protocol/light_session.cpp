#include "light_session.h"

#include <QRandomGenerator>
#include <QtEndian>

#include "bluetooth_errors.h"
#include "log.h"
#include "rhythm_group_status.h"

using namespace std::chrono_literals;

namespace {

QString uuidsOf(const QList<AdapterCharacteristic>& characteristics) {
  QStringList uuids;
  for (const auto& characteristic : characteristics) uuids << characteristic.uuid;
  return uuids.join(u',');
}

const AdapterCharacteristic* find(const AdapterService& service, const QString& uuid) {
  for (const auto& characteristic : service.characteristics) {
    if (characteristic.uuid.compare(uuid, Qt::CaseInsensitive) == 0) return &characteristic;
  }
  return nullptr;
}

uint32_t readSeed(QByteArrayView bytes) { return qFromBigEndian<uint32_t>(bytes.data()); }

QByteArray seedBytes(uint32_t seed) {
  QByteArray bytes(4, '\0');
  qToBigEndian(seed, bytes.data());
  return bytes;
}

bool isEncryptionInsufficient(const Failure& failure) {
  const auto says = [](const std::exception_ptr& error) {
    return error && describe(error).contains(QStringLiteral("encryption is insufficient"),
                                             Qt::CaseInsensitive);
  };
  const auto known = failure.as<AdapterException>();
  return says(failure.error) || (known && says(known->cause()));
}

// What a log may show of bytes that travel: nothing of those that carry a setup code or a key.
QString loggable(QByteArrayView bytes) {
  const auto command = bytes.size() > 2 && uint8_t(bytes[0]) == 0xAE
                           ? commandTypeFromCode(uint8_t(bytes[1]) << 8 | uint8_t(bytes[2]))
                           : std::nullopt;
  return command && carriesSecrets(*command) ? QStringLiteral("[redacted len=%1]").arg(bytes.size())
                                             : formatHexBytes(bytes);
}

bool changesLook(const BlePacket& packet) {
  if (packet.payload().isEmpty()) return false;  // A question.
  switch (packet.command()) {
    case CommandType::Color:
    case CommandType::ColorTemperature:
    case CommandType::Effect:
    case CommandType::PresetScene:
    case CommandType::CustomScene:
    case CommandType::PhoneMicrophoneRhythm:
      return true;
    default:
      return false;
  }
}

}  // namespace

LightSession::LightSession(BleDevice& device, LightServices& services)
    : device_(device), services_(services), appSeed_(QRandomGenerator::global()->generate()) {
  QObject::connect(&device, &BleDevice::wentOffline, this, &LightSession::onOffline);
}

LightSession::~LightSession() = default;

// ---- Connection

QCoro::Task<void> LightSession::connect(bool cleanupOnFailure) {
  const auto alive = device_.shared_from_this();
  const int attempt = ++connectionAttempt_;
  appLog(QStringLiteral("[BleDevice]🔗 开始物理连接... ") + device_.deviceId());
  device_.recordDiagnostic(QStringLiteral("physicalConnection start"));
  device_.setSessionState(BleDeviceState::Connecting);

  const Failure failure = co_await failureOf(establishLink(attempt));
  if (!failure) co_return;
  // A stale attempt must not tear down the newer one.
  if (attempt == connectionAttempt_) {
    device_.recordDiagnostic(QStringLiteral("physicalConnection failed error=") + failure.text());
    appLog(QStringLiteral("[BleDevice] 连接失败: ") + failure.text());
    if (cleanupOnFailure) co_await cleanUpAfterFailedConnection();
  }
  std::rethrow_exception(failure.error);
}

QCoro::Task<void> LightSession::establishLink(int attempt) {
  if (!adapter_) {
    if (!services_.adapters)
      throw BluetoothException(QStringLiteral("BLE adapter not initialized"));
    adapter_ = services_.adapters->create();
    appLog(QStringLiteral("[BleDevice] BLE adapter initialized for device: ") + device_.deviceId());
  }
  const AdapterConnectionStateUpdate update = co_await settledUpdate(attempt);
  if (attempt != connectionAttempt_) throw StaleConnectionAttempt();
  if (update.state == AdapterConnectionState::Disconnected) {
    const QString reason = update.errorText.trimmed().isEmpty()
                               ? QStringLiteral("Device disconnected during connection")
                               : update.errorText.trimmed();
    device_.setLastConnectionFailureReason(reason);
    if (isTimeoutFailureText(reason)) throw TimeoutError(reason.toStdString());
    if (update.isFailure) throw BluetoothException(reason, device_.deviceId());
    throw BleDisconnectedException(reason, device_.deviceId());
  }
  if (device_.sessionState() == BleDeviceState::Connected) co_return;
  const QString reason =
      QStringLiteral("Physical connection completed but device state is not connected");
  device_.recordDiagnostic(reason);
  device_.setLastConnectionFailureReason(reason);
  throw BluetoothException(reason);
}

// How the connection came about, or that it will not.
QCoro::Task<AdapterConnectionStateUpdate> LightSession::settledUpdate(int attempt) {
  using Update = AdapterConnectionStateUpdate;
  const QString id = device_.deviceId();
  Deferred<Update> settled;
  connection_.end();
  connection_ = adapter_->connectToDevice(id, 8s).listen(
      {.value =
           [=, this](const Update& update) mutable {
             // Before the light goes offline, which ends the wait as well.
             if (update.isSettled()) settled.complete(update);
             if (attempt == connectionAttempt_) onConnectionUpdate(update);
           },
       .error =
           [=, this](const std::exception_ptr& error) {
             if (attempt == connectionAttempt_) onConnectionError(error);
           },
       .end =
           [=]() mutable {
             settled.complete(Update(id, AdapterConnectionState::Disconnected,
                                     QStringLiteral("Connection stream closed before settling")));
           }});
  // A disconnection ends the subscription, and with it the wait.
  const auto watch = QObject::connect(&device_, &BleDevice::wentOffline, this, [=]() mutable {
    settled.complete(Update(id, AdapterConnectionState::Disconnected));
  });
  const Update update = co_await settled.future();
  QObject::disconnect(watch);
  co_return update;
}

void LightSession::onConnectionUpdate(const AdapterConnectionStateUpdate& update) {
  const QString id = device_.deviceId();
  device_.recordDiagnostic(QStringLiteral("connectionUpdate state=%1 reason=%2")
                               .arg(enumText(update.state), update.errorText));
  appLog(QStringLiteral("[BleDevice] Adapter connection state: %1 for %2")
             .arg(enumText(update.state), id));
  if (update.state == AdapterConnectionState::Connected) {
    if (device_.sessionState() == BleDeviceState::Connected) return;
    appLog(QStringLiteral("[BleDevice] Device connected via adapter: ") + id);
    device_.clearLastConnectionFailureReason();
    device_.recordDiagnostic(QStringLiteral("physicalConnection connected"));
    device_.setSessionState(BleDeviceState::Connected);
  } else if (update.state == AdapterConnectionState::Disconnected) {
    appLog(QStringLiteral("[BleDevice] Device disconnected via adapter: %1, reason: %2")
               .arg(id, update.errorText));
    if (device_.sessionState() == BleDeviceState::Offline) return;
    if (device_.sessionState() == BleDeviceState::Connecting) {
      device_.setLastConnectionFailureReason(
          update.errorText.isEmpty() ? QStringLiteral("Device disconnected during connection")
                                     : update.errorText);
    }
    device_.transitionToOffline(true);
  }
}

void LightSession::onConnectionError(const std::exception_ptr& error) {
  const QString text = describe(error);
  device_.recordDiagnostic(QStringLiteral("connectionStream error=") + text);
  appLog(QStringLiteral("[BleDevice] Connection stream error: ") + text);
  device_.setLastConnectionFailureReason(text);
  device_.transitionToOffline(true);
}

QCoro::Task<void> LightSession::cleanUpAfterFailedConnection() {
  connection_.end();
  if (adapter_) {
    try {
      co_await withTimeout(services_.clock, 1s, adapter_->disconnectDevice(device_.deviceId()));
    } catch (const TimeoutError&) {
      appLog(QStringLiteral("[BleDevice] Disconnect timeout after connection failure: ") +
             device_.deviceId());
    } catch (...) {
      appLog(QStringLiteral("[BleDevice] Disconnect error: ") + describe(std::current_exception()));
    }
  }
  device_.transitionToOffline(true);
}

QCoro::Task<void> LightSession::disconnect(bool shouldReconnect) {
  const auto alive = device_.shared_from_this();
  ++connectionAttempt_;
  appLog(QStringLiteral("[BleDevice] disconnect"));
  emit device_.connectionPhaseAnnounced(DeviceConnectionPhase::Disconnecting);
  connection_.end();
  notifications_.end();
  device_.beginEpoch();  // First, or it would return as one that was off and has been switched on.
  device_.storePower(false);
  if (adapter_) {
    try {
      co_await withTimeout(services_.clock, 2s, adapter_->disconnectDevice(device_.deviceId()));
    } catch (const TimeoutError&) {
      appLog(QStringLiteral("[BleDevice] Adapter disconnect timeout for ") + device_.deviceId());
    } catch (...) {
      appLog(QStringLiteral("[BleDevice] disconnect 异常: ") + describe(std::current_exception()));
    }
  }
  device_.transitionToOffline(shouldReconnect);
}

void LightSession::onOffline() {
  if (auto waiting = std::exchange(pendingAuthentication_, std::nullopt)) {
    waiting->complete(BleAuthOutcome::Disconnected);
  }
  completeModeQuery(std::nullopt);
  asked_.clear();
  discoveredServices_.clear();
  pendingDiscovery_.reset();
  initRun_ = 0;
  connection_.end();
  notifications_.end();
}

const AdapterService* LightSession::cachedVendorService() const {
  for (const AdapterService& service : discoveredServices_) {
    if (service.uuid.compare(light_gatt::kService, Qt::CaseInsensitive) == 0) return &service;
  }
  return nullptr;
}

QCoro::Task<AdapterService> LightSession::requireVendorService() {
  // Systems answer from a cache of their own at times: a light without its service is asked again.
  std::exception_ptr failure;
  for (int round = 0; round < 2 && !cachedVendorService(); ++round) {
    failure = nullptr;
    try {
      if (!pendingDiscovery_ || round > 0) {
        pendingDiscovery_ = adapter_->discoverServices(device_.deviceId());
      }
      discoveredServices_ = co_await *pendingDiscovery_;
    } catch (...) {
      failure = std::current_exception();
    }
    pendingDiscovery_.reset();
  }
  if (const AdapterService* service = cachedVendorService()) co_return *service;
  if (failure) std::rethrow_exception(failure);
  QStringList found;
  for (const AdapterService& service : discoveredServices_) found << service.uuid;
  throw BluetoothException(QStringLiteral("Service %1 not found. availableServices=[%2]")
                               .arg(light_gatt::kService, found.join(QStringLiteral(", "))),
                           device_.deviceId());
}

// ---- The light's answers

QCoro::Task<void> LightSession::setupProtocolChannel() {
  const auto alive = device_.shared_from_this();
  const Failure failure = co_await failureOf(subscribeToAnswers());
  if (!failure) {
    device_.recordDiagnostic(QStringLiteral("protocolChannel ready at ") +
                             services_.clock.now().toString(Qt::ISODateWithMs));
    co_return;
  }
  appLog(QStringLiteral("[BleDevice] setupProtocolChannel failed for %1: %2")
             .arg(device_.label(), failure.text()));
  device_.setLastConnectionFailureReason(failure.text());
  std::rethrow_exception(failure.error);
}

QCoro::Task<void> LightSession::subscribeToAnswers() {
  device_.recordDiagnostic(QStringLiteral("notificationSetup start"));
  if (!adapter_) throw BluetoothException(QStringLiteral("BLE adapter not initialized"));
  const AdapterService service = co_await requireVendorService();
  const AdapterCharacteristic* answers = find(service, light_gatt::kNotify);
  if (!answers) {
    throw BluetoothException(
        QStringLiteral("Receive characteristic not found. expected=%1, available=%2")
            .arg(light_gatt::kNotify, uuidsOf(service.characteristics)));
  }
  if (!answers->subscribable) {
    throw BluetoothException(
        QStringLiteral("Characteristic does NOT support notifications. char=%1, notify=false")
            .arg(answers->uuid));
  }

  notifications_ =
      adapter_
          ->subscribeToCharacteristic(
              {device_.deviceId(), light_gatt::kService, light_gatt::kNotify})
          .listen({.value = [this](const QByteArray& bytes) { onNotification(bytes); },
                   .error =
                       [this](const std::exception_ptr& error) {
                         device_.recordDiagnostic(QStringLiteral("notification stream error=") +
                                                  describe(error));
                         device_.setLastConnectionFailureReason(
                             QStringLiteral("Notification stream error: ") + describe(error));
                       }});
  const Failure refusal =
      co_await failureOf(adapter_->awaitPendingSubscriptions(device_.deviceId()));
  if (refusal) {
    notifications_.end();
    std::rethrow_exception(refusal.error);
  }
  device_.recordDiagnostic(QStringLiteral("notificationSetup success char=") + light_gatt::kNotify);
}

// Anything can have the address of a light: until it has proved itself, only its proof counts.
void LightSession::onNotification(const QByteArray& bytes) {
  const QString light = QStringLiteral("id=%1 name=%2").arg(device_.deviceId(), device_.name());
  if (isRhythmGroupNotification(bytes)) {
    const QString described = describeRhythmGroupNotification(bytes);
    device_.recordDiagnostic(QStringLiteral("notification ") + described);
    appLog(QStringLiteral("[BleInit] notification-rhythm-group %1 %2").arg(light, described));
    if (device_.isAuthorized()) emit rhythmGroupNotified(bytes);
    return;
  }
  const QString shown = loggable(bytes);
  device_.recordDiagnostic(
      QStringLiteral("notification payload len=%1 hex=%2").arg(bytes.size()).arg(shown));
  const std::optional<BlePacket> packet = parseBlePacket(bytes);
  appLog(QStringLiteral("[BleInit] notification-%1 %2 payload=%3")
             .arg(packet ? QStringLiteral("raw") : QStringLiteral("parse-failed"), light, shown));
  if (!packet) return;
  if (packet->command() == CommandType::Auth) return handleAuthPacket(*packet);
  if (!device_.isAuthorized()) return;
  // Its length tells what the answer means, so padding makes it unreadable.
  if (packet->command() == CommandType::DeviceMicrophone &&
      packet->frame().size() != bytes.size()) {
    appLog(QStringLiteral("[BleDevice] 0x0028 invalid total frame length: expected=%1, actual=%2")
               .arg(packet->frame().size())
               .arg(bytes.size()));
    return device_.applyMicSettings({});
  }
  emit packetReceived(*packet);
  if (auto question = asked_.extract(packet->command())) question.mapped().complete();
}

// ---- Pairing and authentication

QCoro::Task<void> LightSession::pairRequest() {
  const auto alive = device_.shared_from_this();
  appLog(QStringLiteral("🤝 开始配对..."));
  device_.recordDiagnostic(QStringLiteral("pairRequest start payload=01"));
  device_.setSessionState(BleDeviceState::Pairing);
  // A single byte, no packet. That the light takes it is its answer.
  bool written = false;
  const Failure failure = co_await failureOf(write(QByteArray(1, 0x01), false, {}, &written));
  if (!failure) {
    device_.clearLastConnectionFailureReason();
    device_.recordDiagnostic(QStringLiteral("pairRequest write success attempt=1"));
    appLog(QStringLiteral("✅ 配对成功（通过写入确认）"));
    co_return;
  }
  device_.recordDiagnostic(QStringLiteral("pairRequest write failed attempt=1 error=") +
                           failure.text());
  const QString text =
      QStringLiteral("Pairing write failed: ") + (isEncryptionInsufficient(failure)
                                                      ? QStringLiteral("encryption is insufficient")
                                                      : failure.text());
  device_.setLastConnectionFailureReason(text);
  appLog(QStringLiteral("‼️ 配对失败: ") + text);
  throw BluetoothException(text, device_.deviceId(), failure.error);
}

uint32_t LightSession::authProof(uint32_t seed) const {
  return (seed + services_.settings.authAddend) << services_.settings.authShift;
}

QCoro::Task<void> LightSession::authenticate() {
  const auto alive = device_.shared_from_this();
  const QString id = device_.deviceId();
  appLog(QStringLiteral("[BleDevice] 🔐 开始鉴权..."));
  device_.recordDiagnostic(QStringLiteral("authentication start"));
  appLog(QStringLiteral("[SMOKE_BLE_AUTH] event=start device_id=") + id);
  device_.setSessionState(BleDeviceState::Authoring);
  Deferred<BleAuthOutcome> outcome;
  pendingAuthentication_ = outcome;

  const BlePacket challenge(CommandType::Auth, seedBytes(appSeed_) + QByteArray(4, '\0'));
  device_.recordDiagnostic(QStringLiteral("authentication challenge seed=") +
                           formatHexBytes(challenge.payload()));
  co_await send(challenge);
  BleAuthOutcome result = BleAuthOutcome::TimedOut;
  try {
    result = co_await withTimeout(services_.clock, 5s, outcome.future());
  } catch (const TimeoutError&) {
    outcome.complete(BleAuthOutcome::TimedOut);  // A later proof counts no more.
    pendingAuthentication_.reset();
  }

  const auto fail = [this](const QString& reason) {
    device_.recordDiagnostic(reason);
    device_.setLastConnectionFailureReason(reason);
  };
  switch (result) {
    case BleAuthOutcome::Authorized:
      device_.clearLastConnectionFailureReason();
      device_.recordDiagnostic(QStringLiteral("authentication success"));
      appLog(QStringLiteral("✅ 鉴权成功"));
      co_return;
    case BleAuthOutcome::Rejected:
      fail(QStringLiteral("Authentication rejected by device"));
      throw BleAuthRejectedException(QStringLiteral("Authentication rejected by device"), id);
    case BleAuthOutcome::Disconnected: {
      const QString reason = device_.lastConnectionFailureReason().value_or(
          QStringLiteral("Device disconnected during authentication"));
      fail(reason);
      throw BleDisconnectedException(reason, id);
    }
    case BleAuthOutcome::TimedOut:
      appLog(QStringLiteral("[BleDevice] 鉴权等待回包超时: ") + device_.label());
      fail(QStringLiteral("Authentication response timeout"));
      throw TimeoutError("Authentication response timeout");
  }
}

void LightSession::handleAuthPacket(const BlePacket& packet) {
  if (!pendingAuthentication_ || device_.sessionState() != BleDeviceState::Authoring ||
      packet.payload().size() != 8) {
    return;
  }
  const QByteArrayView payload = packet.payload();
  if (readSeed(payload.sliced(4)) == authProof(appSeed_)) {
    appLog(QStringLiteral("密钥验证成功，允许访问"));
    spawn(answerChallenge(payload.first(4).toByteArray()), "[BleDevice]");
    return;
  }
  appLog(QStringLiteral("密钥验证失败，拒绝访问"));
  device_.recordDiagnostic(QStringLiteral("authPacket validation failed"));
  appLog(QStringLiteral("[SMOKE_BLE_AUTH] event=failed device_id=") + device_.deviceId());
  device_.setLastConnectionFailureReason(
      QStringLiteral("Authentication challenge validation failed"));
  std::exchange(pendingAuthentication_, std::nullopt)->complete(BleAuthOutcome::Rejected);
}

QCoro::Task<void> LightSession::answerChallenge(QByteArray seed) {
  const auto alive = device_.shared_from_this();
  Deferred<BleAuthOutcome> waiting = *pendingAuthentication_;
  const int attempt = connectionAttempt_;
  try {
    co_await send(BlePacket(CommandType::Auth, seedBytes(authProof(readSeed(seed)))));
  } catch (...) {
    const QString text = describe(std::current_exception());
    appLog(QStringLiteral("[BleDevice] 发送鉴权应答失败: ") + text);
    device_.recordDiagnostic(QStringLiteral("authPacket response write failed error=") + text);
    device_.setLastConnectionFailureReason(text);
    waiting.fail(std::make_exception_ptr(
        BluetoothException(text, device_.deviceId(), std::current_exception())));
    co_return;
  }
  if (waiting.isDone() || attempt != connectionAttempt_ ||
      device_.sessionState() != BleDeviceState::Authoring) {
    co_return;
  }
  device_.clearLastConnectionFailureReason();
  device_.recordDiagnostic(QStringLiteral("authPacket validated"));
  pendingAuthentication_.reset();
  adapter_->keepPairing(device_.deviceId());
  device_.setSessionState(BleDeviceState::Authored);
  waiting.complete(BleAuthOutcome::Authorized);
  appLog(QStringLiteral("校验成功"));
  appLog(QStringLiteral("[SMOKE_BLE_AUTH] event=done device_id=") + device_.deviceId());
}

// ---- Sending

QCoro::Task<bool> LightSession::send(BlePacket packet, SendOptions options) {
  const auto alive = device_.shared_from_this();
  appLog(QStringLiteral("[BleDeviceProtocol] _sendPacket %1 name = %2 id = %3")
             .arg(describePacketForLog(int(packet.command()), packet.payload()), device_.name(),
                  device_.deviceId()));
  if (options.guard && !options.guard()) co_return false;
  // For the support: whether a light was asked for its microphone at all.
  const bool isTraced =
      packet.command() == CommandType::DeviceMicrophone && packet.payload().isEmpty();
  const auto trace = [this, isTraced](const char* event, const QString& rest) {
    if (!isTraced) return;
    appLog(QStringLiteral("[MusicSync][CapabilityProbe] 0x0028 read %1 id=%2 name=%3 %4")
               .arg(QLatin1String(event), device_.deviceId(), device_.name(), rest));
  };
  trace("write-start", QStringLiteral("state=%1 payload=").arg(enumText(device_.accessPhase())));
  if (device_.isMock()) {
    appLog(QStringLiteral(">>>> 模拟设备，不发送数据"));
    remember(packet, options.shows);
    trace("write-accepted", QStringLiteral("payload="));
    co_return true;
  }
  const bool isQuestion = packet.payload().isEmpty();
  if (isQuestion) asked_.try_emplace(packet.command());
  // A light takes one write after the other, also one that it does not answer.
  const QFuture<void> before = lastAnswer_;
  Deferred<void> answer;
  if (!options.withoutResponse) lastAnswer_ = answer.future();
  bool written = false;
  const Failure failure =
      co_await failureOf(write(packet.frame(), options.withoutResponse, options.guard, &written));
  if (options.withoutResponse && before.isValid() && !before.isFinished()) {
    co_await failureOf(before);
  }
  answer.complete();
  if (written) remember(packet, options.shows);
  if (isQuestion && !written) asked_.erase(packet.command());
  if (written) trace("write-accepted", QStringLiteral("payload="));
  if (!failure) co_return written;
  trace("write-failed", QStringLiteral("error=") + failure.text());
  device_.recordDiagnostic(QStringLiteral("sendPacket failed error=") + failure.text());
  appLog(QStringLiteral("[BleDeviceProtocol] Write failed: ") + failure.text());
  std::rethrow_exception(failure.error);
}

QCoro::Task<bool> LightSession::sendSurely(BlePacket packet, SendGuard isMeant,
                                           SendOptions options) {
  const auto alive = device_.shared_from_this();
  const Clock::Milliseconds begin = services_.clock.elapsed();
  Failure failure;
  try {
    co_return co_await send(packet, options);
  } catch (...) {
    failure.error = std::current_exception();
  }
  // Nobody waits twice for a light that does not answer.
  const bool isLost = services_.clock.elapsed() - begin < 3s && device_.isAuthorized();
  if (!isLost || !isMeant()) std::rethrow_exception(failure.error);
  co_return co_await send(packet, options);
}

void LightSession::remember(const BlePacket& packet, const LookChange& shows) {
  if (shows) {
    device_.learn(shows);
  } else if (changesLook(packet)) {
    device_.cover();
  }
}

QCoro::Task<void> LightSession::write(QByteArray bytes, bool withoutResponse, SendGuard guard,
                                      bool* written) {
  if (!adapter_) throw BluetoothException(QStringLiteral("BLE adapter not initialized"));
  const AdapterService service = co_await requireVendorService();
  if (!find(service, light_gatt::kWrite)) {
    throw BluetoothException(
        QStringLiteral("Send characteristic not found. expected=%1, available=%2")
            .arg(light_gatt::kWrite, uuidsOf(service.characteristics)));
  }
  if (guard && !guard()) co_return;  // Overtaken while the services were looked up.
  if (!withoutResponse) appLog(QStringLiteral(">>>> 发送数据包: ") + loggable(bytes));
  const AdapterQualifiedCharacteristic target{device_.deviceId(), light_gatt::kService,
                                              light_gatt::kWrite};
  // Named, because GCC 12 destroys twice what a condition in a waiting expression has made.
  const QFuture<void> answer = withoutResponse ? adapter_->writeWithoutResponse(target, bytes)
                                               : adapter_->writeWithResponse(target, bytes);
  co_await withTimeout(services_.clock, 10s, answer, "Ble write timeout");
  *written = true;
}

#include "moc_light_session.cpp"
