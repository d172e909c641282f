#include "ble_device.h"

#include "light_reply_handler.h"
#include "light_session.h"
#include "log.h"
#include "mock_light.h"
#include "tasks.h"

using namespace std::chrono_literals;

DeviceConnectionPhase connectionPhaseOf(BleLinkPhase link, BleAccessPhase access) {
  switch (link) {
    case BleLinkPhase::Offline:
      return DeviceConnectionPhase::Offline;
    case BleLinkPhase::Disconnecting:
      return DeviceConnectionPhase::Disconnecting;
    case BleLinkPhase::Connecting:
      return DeviceConnectionPhase::Connecting;
    case BleLinkPhase::Connected:
      break;
  }
  switch (access) {
    case BleAccessPhase::Authorized:
      return DeviceConnectionPhase::Ready;
    case BleAccessPhase::Authenticating:
      return DeviceConnectionPhase::Authenticating;
    case BleAccessPhase::Pairing:
      return DeviceConnectionPhase::Pairing;
    default:
      return DeviceConnectionPhase::ProtocolPreparing;
  }
}

static BleDeviceState deviceStateOf(BleLinkPhase link, BleAccessPhase access) {
  switch (connectionPhaseOf(link, access)) {
    case DeviceConnectionPhase::Offline:
      return BleDeviceState::Offline;
    case DeviceConnectionPhase::Ready:
      return BleDeviceState::Authored;
    case DeviceConnectionPhase::Authenticating:
      return BleDeviceState::Authoring;
    case DeviceConnectionPhase::Pairing:
      return BleDeviceState::Pairing;
    case DeviceConnectionPhase::ProtocolPreparing:
      return BleDeviceState::Connected;
    default:
      return BleDeviceState::Connecting;
  }
}

QString normalizeDiagnosticText(const QString& text) {
  constexpr int longest = 240;
  const QString folded = text.simplified();
  return folded.size() > longest ? folded.left(longest) + QStringLiteral("...") : folded;
}

std::shared_ptr<BleDevice> BleDevice::create(int iconCode, const QString& deviceId,
                                             const QString& name, LightServices& services) {
  std::shared_ptr<BleDevice> device(new BleDevice(iconCode, deviceId, name, services),
                                    [](BleDevice* device) { device->deleteLater(); });
  if (device->isMock()) device->startMock();
  return device;
}

BleDevice::BleDevice(int iconCode, const QString& deviceId, const QString& name,
                     LightServices& services)
    : deviceId_(deviceId),
      iconCode_(iconCode),
      services_(services),
      energyReader_(*this, services),
      microphone_(*this, services),
      rhythmGroup_(*this, services),
      session_(std::make_unique<LightSession>(*this, services)),
      replies_(std::make_unique<LightReplyHandler>(*this, services, *session_)),
      brightnessWriter_(writerFor(&BleDevice::brightnessWriter_, "Brightness")),
      colorsWriter_(writerFor(&BleDevice::colorsWriter_, "Color")),
      temperatureWriter_(writerFor(&BleDevice::temperatureWriter_, "Temperature")),
      effectWriter_(writerFor(&BleDevice::effectWriter_, "Effect")) {
  storeName(name);
  appLog(QStringLiteral("[BleDevice] BleDevice() name = %1 id = %2").arg(name, deviceId));
  watchDisplayColors();
  connect(session_.get(), &LightSession::packetReceived, this,
          [this](const BlePacket& packet) { replies_->handle(packet); });
  connect(session_.get(), &LightSession::rhythmGroupNotified, &rhythmGroup_,
          &RhythmGroupRecord::receive);
}

BleDevice::~BleDevice() = default;

bool BleDevice::isMock() const { return deviceId_.startsWith(QStringLiteral("mock-")); }

bool BleDevice::isAuthorized() const {
  return linkPhase() == BleLinkPhase::Connected && accessPhase() == BleAccessPhase::Authorized;
}

int BleDevice::colorSlots() const {
  const int points = deviceInfo() ? deviceInfo()->colorPoints : kLightColors;
  return points < kLightColors ? std::min(points, 1) : kLightColors;
}

bool BleDevice::isBusyWithOwnMusic() const {
  return isHardwareRhythmActive() || (micSettings() && micSettings()->mode == DeviceMicMode::Music);
}

// ---- The phases of the link

void BleDevice::setSessionState(BleDeviceState state) {
  switch (state) {
    case BleDeviceState::Offline:
      return setPhases(BleAccessPhase::Unknown, BleLinkPhase::Offline);
    case BleDeviceState::Connecting:
      return setPhases(BleAccessPhase::Unknown, BleLinkPhase::Connecting);
    case BleDeviceState::Connected:
      return setPhases(BleAccessPhase::Unauthenticated, BleLinkPhase::Connected);
    case BleDeviceState::Pairing:
      return setPhases(BleAccessPhase::Pairing, BleLinkPhase::Connected);
    case BleDeviceState::Authoring:
      return setPhases(BleAccessPhase::Authenticating, BleLinkPhase::Connected);
    case BleDeviceState::Authored:
      return setPhases(BleAccessPhase::Authorized, BleLinkPhase::Connected);
  }
}

void BleDevice::setPhases(BleAccessPhase access, BleLinkPhase link) {
  storeLinkPhase(link);
  storeAccessPhase(access);
  emit connectionPhaseAnnounced(connectionPhaseOf(link, access));
  enterState(deviceStateOf(link, access));
}

void BleDevice::enterState(BleDeviceState state) {
  appLog(QStringLiteral("[BleDevice] _updateState %1 %2").arg(enumText(state), deviceId_));
  if (state == sessionState()) return;
  storeSessionState(state);
  if (state == BleDeviceState::Authored) {
    beginEpoch();
    clearNeedsReconnect();
    appLog(QStringLiteral("[BleDevice] 设备已连接并授权: %1 (%2)").arg(name(), deviceId_));
  } else if (state == BleDeviceState::Offline) {
    beginEpoch();
    emit wentOffline();
    settle([](LightLook& look) { look.power = false; });
    storeMicSettings(std::nullopt);
    storeHardwareRhythmActive(false);
  }
}

void BleDevice::beginEpoch() {
  ++sessionEpoch_;
  if (hasToldLook()) {
    left_ = look();
    leftTimers_ = programSlots();
    hasLeftInChange_ = wishes_ > 0;
    storeToldLook(false);
  }
  lightModeConfirmed_ = false;
  // Who knows what it shows after a power cut?
  settle([](LightLook& look) {
    look.takenScene.reset();
    look.isCovered = false;
  });
  microphone_.invalidateReads();
}

void BleDevice::transitionToOffline(bool shouldReconnect) {
  if (!shouldReconnect || !isAutoReconnectEnabled()) {
    clearNeedsReconnect();
  } else if (!needsReconnect()) {
    storeNeedsReconnect(true);
    appLog(QStringLiteral("[BleDevice] 设备离线，标记需要重连: %1 (%2)").arg(name(), deviceId_));
  }
  setSessionState(BleDeviceState::Offline);
  appLog(QStringLiteral("[BleDevice] transitionToOffline %1 (%2) shouldReconnect=%3 "
                        "isAutoReconnectEnabled=%4")
             .arg(name(), deviceId_)
             .arg(QVariant(shouldReconnect).toString(),
                  QVariant(isAutoReconnectEnabled()).toString()));
}

// ---- What it shows

LightLook BleDevice::look() const {
  return {.power = power(),
          .brightness = brightness(),
          .mode = lightMode(),
          .modeBeforeFade = modeBeforeFade_,
          .colors = pickedColors(),
          .colorTemperature = colorTemperature(),
          .effect = currentEffect(),
          .beforeEffect = beforeEffect_,
          .scene = currentScene(),
          .takenScene = takenScene_,
          .scenePlaying = scenePlaying(),
          .sceneSpeed = sceneSpeed(),
          .isCovered = isCovered()};
}

LightLook BleDevice::taken() const { return taken_ ? *taken_ : look(); }

void BleDevice::settle(const LookChange& change) {
  if (taken_) change(*taken_);
  LightLook shown = look();
  change(shown);
  show(shown);
}

void BleDevice::show(const LightLook& look) {
  takenScene_ = look.takenScene;
  beforeEffect_ = look.beforeEffect;
  modeBeforeFade_ = look.modeBeforeFade;
  storeLightMode(look.mode);  // First: it says what the others mean.
  storePickedColors(look.colors);
  storeColorTemperature(look.colorTemperature);
  storeCurrentEffect(look.effect);
  storeCurrentScene(look.scene);
  storeScenePlaying(look.scenePlaying);
  storeSceneSpeed(look.sceneSpeed);
  storeCovered(look.isCovered);
  storeBrightness(look.brightness);
  storePower(look.power);
}

void BleDevice::learn(const LookChange& change) {
  lastTaken_ = services_.clock.elapsed();
  const bool wasCovered = taken().isCovered;
  store(change);
  const bool isUncovered = wasCovered && !taken().isCovered;
  if (isUncovered && std::exchange(mayBeDimmed_, false)) readBack(CommandType::Brightness, true);
  if (const auto mode = modeChosenBy(change)) confirmLightMode(*mode);
}

void BleDevice::store(const LookChange& change) {
  LightLook known = taken();
  change(known);
  if (taken_) {
    taken_ = known;
  } else {
    show(known);
  }
}

void BleDevice::hear(const LookChange& news) {
  const bool wasInScene = taken().isInScene();
  store(news);
  if (wasInScene == taken().isInScene()) return;
  if (wasInScene && (!taken().power || taken().mode == LightMode::Sleep)) {
    emit services_.wentDark(deviceId_);
  } else if (wasInScene) {
    emit services_.sceneRuntimeReleaseHook({deviceId_});
  } else {
    emit services_.returnedInScene(deviceId_);
  }
}

void BleDevice::cover() {
  lastCover_ = services_.clock.elapsed();
  coveredAt_ = services_.clock.timestamp().toSecsSinceEpoch();
  store([](LightLook& look) { look.isCovered = true; });
}

bool BleDevice::mayTellOldNews() const {
  const int64_t now = services_.clock.now().toSecsSinceEpoch();
  const auto awake =
      std::chrono::duration_cast<std::chrono::seconds>(services_.clock.elapsed() - lastCover_);
  return !hasToldLook() || now - coveredAt_ > awake.count() + 5;
}

void BleDevice::hearFromLight(CommandType told, const LookChange& news) {
  const LightLook known = taken();
  LightLook next = known;
  news(next);
  lightModeConfirmed_ |= next.mode && (told == CommandType::CurrentMode || !known.mode);
  // Also when its mode is still that of yesterday's program, or somebody ends the fade at once.
  if (told == CommandType::CurrentMode && isFade(next.mode)) {
    followFade();
    const bool mayBeOver = isUnderWay(lastCover_) && !session_->isAsked(told);
    if (mayBeOver) spawn(beginTimerAgain(), "[BleDevice]");
  }
  if (known.mayOnlyTellItsCover(told, next)) {
    mayBeDimmed_ |= told == CommandType::Brightness;
    return;
  }
  const bool isNew = (told == CommandType::CurrentMode && !known.mode) ||
                     (told == CommandType::Color && !known.colors) ||
                     (told == CommandType::ColorTemperature && !known.colorTemperature);
  const bool isUnasked = !session_->isAsked(told);
  // Frames have no white and no sunrise: it shows something else, perhaps the same as below them.
  const bool isUncovered =
      isUnasked && known.isCovered &&
      ((told == CommandType::ColorTemperature && next.mode == LightMode::Temperature) ||
       (told == CommandType::CurrentMode && isFade(next.mode)));
  // One that was put out tells late, too, what its last frames were.
  const bool isLate =
      isUnasked && isUnderWay(lastCover_) && told == CommandType::Color && !known.power;
  if ((next != known || isUncovered) && !isNew && (isLate || hasJustTaken())) {
    return readBack(told, true);
  }
  hear(news);
  LightLook before = known;
  if (isUncovered) before.mode.reset();
  const bool isNextStep = told == CommandType::Brightness && isFade(known.mode);
  // The first answers of a session tell how we have found the light.
  if (hasToldLook() && !isNextStep) tellChangeAtLight(before, next);
}

void BleDevice::concludeLook() {
  if (hasToldLook()) return;
  const LightLook found = taken();
  if (left_) {
    const bool isSure = !left_->isCovered && !hasLeftInChange_;
    // Its mode may have been that of yesterday's program before.
    const bool isUncovered = wasLeftCovered() && isFade(found.mode) && hasTimerBegun();
    const bool isSame = !isUncovered && found.mayStillBe(*left_, isSure);
    LightLook before = isSame ? found : *left_;
    if (isUncovered) before.mode.reset();
    before.power = left_->power;
    if (isSure) before.brightness = left_->brightness;
    if (isSame && left_->isCovered) cover();  // Nobody has taken the last frame away.
    if (!found.isAfterPowerCut(powerOnSettings())) tellChangeAtLight(before, found);
  }
  storeToldLook(true);
}

void BleDevice::tellChangeAtLight(const LightLook& before, const LightLook& next) {
  if (next.isLike(before)) return;
  const LookChange change = [next, before](LightLook& look) {
    if (isFade(next.mode)) {
      look.hearMode(*next.mode);  // What was tried on it before does not come back after it.
    } else if (!next.showsLike(before)) {
      look = next;
    }
    look.power = next.power;
    // Who only switches it does not want the brightness that somebody tries on it.
    if (next.brightness != before.brightness) look.brightness = next.brightness;
  };
  emit services_.deviceControlHook({deviceId_, change, before});
}

// Asks on until the fade is over, and once more: whoever ends it early leaves it half bright. One
// that has stood still for a while was over before, since the mode stays. In half an hour a sunrise
// takes 254 steps at least; a dim light that goes out takes few.
void BleDevice::followFade() {
  readBack(CommandType::Brightness, true);
  const auto now = [this] { return services_.clock.elapsed(); };
  fade_.startRepeating(5s, [this, now, shown = taken().brightness, since = now()]() mutable {
    readBack(CommandType::Brightness, true);
    if (std::exchange(shown, taken().brightness) != taken().brightness) since = now();
    const auto longestStep = taken().mode == LightMode::Wakeup ? 30s : 5min;
    if (!isFade(taken().mode) || now() - since > longestStep) fade_.stop();
  });
}

bool BleDevice::isFading() const {
  const bool isFull = lightMode() == LightMode::Wakeup && brightness() == 1;
  return power() && isFade(lightMode()) && fade_.isActive() && !isFull;
}

std::shared_ptr<void> BleDevice::wish(const LookChange& change) {
  if (wishes_++ == 0) taken_ = look();
  LightLook wanted = look();
  change(wanted);
  show(wanted);
  return {this, [light = weak_from_this()](void*) {
            if (const auto alive = light.lock()) alive->endWish();
          }};
}

void BleDevice::endWish() {
  if (--wishes_ == 0) show(*std::exchange(taken_, std::nullopt));
}

void BleDevice::confirmLightMode(LightMode mode) {
  lightModeConfirmed_ = true;
  hear([mode](LightLook& look) { look.hearMode(mode); });
}

void BleDevice::setTemperatureRange(int minimum, int maximum) {
  if (minimum <= 0 || maximum < minimum) return;
  storeTemperatureMinimum(minimum);
  storeTemperatureMaximum(maximum);
  appLog(QStringLiteral("[BleDevice] 色温范围已更新为: %1 K - %2 K").arg(minimum).arg(maximum));
}

int BleDevice::withinTemperatureRange(int kelvin) const {
  const int lowest = temperatureMinimum().value_or(1000);
  return std::clamp(kelvin, lowest, std::max(lowest, temperatureMaximum().value_or(6500)));
}

void BleDevice::updateRssi(int rssi) {
  appLog(QStringLiteral("[BleDevice] updateRssi %1").arg(rssi));
  if (rssi == this->rssi()) return;
  storeRssi(rssi);
  appLog(QStringLiteral("🔥 RSSI更新: %1").arg(rssi));
}

// ---- Reconnection

void BleDevice::setAutoReconnectEnabled(bool enabled) {
  autoReconnect_ = enabled;
  if (enabled) return markNeedsReconnect();
  storeNeedsReconnect(false);
  appLog(QStringLiteral("[Reconnectable] 已禁用自动重连并清除重连标记: %1 (%2)")
             .arg(name(), deviceId_));
}

void BleDevice::markNeedsReconnect() {
  if (!isAutoReconnectEnabled() || sessionState() != BleDeviceState::Offline || needsReconnect()) {
    return;
  }
  storeNeedsReconnect(true);
  appLog(QStringLiteral("[Reconnectable] 标记需要重连: %1 (%2)").arg(name(), deviceId_));
}

void BleDevice::clearNeedsReconnect() {
  if (!needsReconnect()) return;
  storeNeedsReconnect(false);
  appLog(QStringLiteral("[Reconnectable] 清除重连标记: %1 (%2)").arg(name(), deviceId_));
}

// ---- What the card of the light glows in

// By signals: a binding whose sources change with the mode crashes in Qt 6.4.
void BleDevice::watchDisplayColors() {
  const auto refresh = [this] { storeDisplayColors(computeDisplayColors()); };
  for (const auto changed : {&BleDevice::accessPhaseChanged, &BleDevice::lightModeChanged,
                             &BleDevice::pickedColorsChanged, &BleDevice::colorTemperatureChanged,
                             &BleDevice::currentEffectChanged, &BleDevice::currentSceneChanged}) {
    connect(this, changed, this, refresh);
  }
  connect(this, &BleDevice::currentSceneChanged, this, [this, refresh] {
    disconnect(sceneWatch_);
    if (currentScene()) {
      sceneWatch_ = connect(currentScene().get(), &SceneViewModel::sceneChanged, this, refresh);
    }
  });
}

QList<QColor> BleDevice::computeDisplayColors() const {
  if (accessPhase() != BleAccessPhase::Authorized) return {};
  const auto picked = [this] {
    QList<QColor> colors;
    for (const PickedColor& color : pickedColors().value_or(QList<PickedColor>())) {
      colors << color.color();
    }
    return colors;
  };
  const auto white = [this](int usual = 4000) {
    return QList<QColor>{services_.kelvinToColor(colorTemperature().value_or(usual))};
  };
  const auto scene = [this, picked] {
    const std::optional<SceneModel> shown = shownScene();
    if (!shown) return picked();
    QList<QColor> colors;
    for (const SceneColorPoint& point : shown->colors) colors << point.color();
    return colors;
  };

  QList<QColor> colors;
  if (!lightMode()) {
    colors = picked();
    if (colors.isEmpty()) colors = colorTemperature() ? white() : scene();
  } else if (*lightMode() == LightMode::Color) {
    colors = picked();
  } else if (*lightMode() == LightMode::Temperature) {
    colors = white();
  } else if (*lightMode() == LightMode::PreScene) {
    colors = scene();
  } else if (*lightMode() == LightMode::Effect && currentEffect()) {
    colors = {currentEffect()->color.color()};
  } else if (isFade(*lightMode())) {
    colors = white(kSunriseKelvin);
  }
  if (colors.size() == 1) colors << colors.first();  // Every face is a gradient.
  return colors;
}

// ---- For the support

void BleDevice::recordDiagnostic(const QString& text) {
  constexpr int most = 40;
  const QString normalized = normalizeDiagnosticText(text);
  diagnosticTrail_ << services_.clock.timestamp().toString(
                          QStringLiteral("yyyy-MM-ddTHH:mm:ss.zzz ")) +
                          normalized;
  if (diagnosticTrail_.size() > most) diagnosticTrail_.removeFirst();
  appLog(QStringLiteral("[BleDevice][diag] %1 (%2): %3").arg(name(), deviceId_, normalized));
}

void BleDevice::beginDiagnosticTrail(const QString& firstEntry) {
  diagnosticTrail_.clear();
  clearLastConnectionFailureReason();
  recordDiagnostic(firstEntry);
}

void BleDevice::setLastConnectionFailureReason(const QString& text) {
  const QString normalized = normalizeDiagnosticText(text);
  lastFailure_ =
      normalized.isEmpty() ? QStringLiteral("Unknown BLE connection failure") : normalized;
  appLog(QStringLiteral("[BleDevice] lastConnectionFailureReason %1 (%2): %3")
             .arg(name(), deviceId_, *lastFailure_));
}

// ---- Lights that are not there

void BleDevice::startMock() {
  appLog(QStringLiteral("[BleDevice] 检测到模拟设备，跳过实际蓝牙连接"));
  setSessionState(BleDeviceState::Connected);
  setSessionState(BleDeviceState::Pairing);
  setSessionState(BleDeviceState::Authored);
  storePower(true);
  setBrightness(1.0);
  storeLightMode(LightMode::Color);
  if (!colorTemperature()) storeColorTemperature(4000);
  if (!temperatureMinimum()) storeTemperatureMinimum(2000);
  if (!temperatureMaximum()) storeTemperatureMaximum(6500);
  storeToldLook(true);

  const DeviceInfo info = mockDeviceInfo(iconCode_);
  storeDeviceInfo(info);
  if (pickedColors().value_or(QList<PickedColor>()).isEmpty()) setColors(mockColors(deviceId_));
  claimEverything(capabilities_, info);
  rhythmGroup_.apply(mockRhythmGroupState(deviceId_));
  appLog(QStringLiteral("[BleDevice] 检测到模拟设备，已启用全部 Mock 设备能力"));
}

#include "moc_ble_device.cpp"
