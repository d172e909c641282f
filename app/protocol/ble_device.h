#pragma once

#include <QColor>
#include <QCoroTask>
#include <QObject>
#include <QStringList>
#include <memory>
#include <optional>

#include "ble_packet.h"
#include "device_capabilities.h"
#include "device_category.h"
#include "device_microphone.h"
#include "energy_reader.h"
#include "energy_stats.h"
#include "firmware_update_target.h"
#include "light_look.h"
#include "light_services.h"
#include "light_values.h"
#include "link_enums.h"
#include "observable.h"
#include "rhythm_group_record.h"
#include "scene_view_model.h"
#include "throttled_writer.h"

class LightReplyHandler;
class LightSession;

// A request may be overtaken by a newer one while it waits; a guard that answers false drops it.
using SendGuard = std::function<bool()>;

struct ControlOptions {
  // For changes that are not a person's own, such as putting back what a light showed: nobody is
  // told, and the light stays in its scene.
  bool skipControlHook = false;
};

struct SceneApplyOptions {
  SendGuard guard = {};
  bool skipControlHook = false;           // For changes that are not a person's own.
  int white = 2700;                       // Kelvin. For lights without colours.
  std::optional<double> brightness = {};  // Instead of the scene's own.
  bool again = false;                     // Also when it seems to show it.
};

// One light as the application knows it: who it is, what it can do, what it shows, and how far the
// link to it has come. Screens watch its values; operations change the light.
//
// What it shows is remembered here and nowhere else: learn() hears of every command that the light
// has taken and of all that it tells. What a person wishes is on the screens at once; when all is
// quiet again, they show what the light has taken.
//
// Lights whose id begins with "mock-" are not there: they are ready at once, accept everything and
// send nothing.
class BleDevice : public QObject, public std::enable_shared_from_this<BleDevice> {
  Q_OBJECT
  OBSERVABLE(BleDevice, QString, name, storeName)

  // What it shows.
  OBSERVABLE(BleDevice, bool, power, storePower, false)
  OBSERVABLE(BleDevice, double, brightness, storeBrightness, 1.0)  // 0..1
  OBSERVABLE(BleDevice, std::optional<LightMode>, lightMode, storeLightMode)
  OBSERVABLE(BleDevice, std::optional<QList<PickedColor>>, pickedColors, storePickedColors)
  OBSERVABLE(BleDevice, std::optional<int>, colorTemperature, storeColorTemperature)  // Kelvin.
  OBSERVABLE(BleDevice, std::optional<int>, temperatureMinimum, storeTemperatureMinimum)
  OBSERVABLE(BleDevice, std::optional<int>, temperatureMaximum, storeTemperatureMaximum)
  OBSERVABLE(BleDevice, std::shared_ptr<SceneViewModel>, currentScene, storeCurrentScene)
  OBSERVABLE(BleDevice, bool, scenePlaying, storeScenePlaying, false)
  OBSERVABLE(BleDevice, int, sceneSpeed, storeSceneSpeed, 6)
  OBSERVABLE(BleDevice, bool, isCovered, storeCovered, false)  // See LightLook.
  OBSERVABLE(BleDevice, std::optional<EffectSelection>, currentEffect, storeCurrentEffect)
  // Whether it has told all that in this session. Before, nobody knows what it shows.
  OBSERVABLE(BleDevice, bool, hasToldLook, storeToldLook, false)
  // What a card glows in: empty while the light is not ready, else at least two colours.
  OBSERVABLE(BleDevice, QList<QColor>, displayColors, storeDisplayColors)

  // What it has told about itself.
  OBSERVABLE(BleDevice, std::optional<DeviceInfo>, deviceInfo, storeDeviceInfo)
  OBSERVABLE(BleDevice, std::optional<DeviceInfo>, bootInfo, storeBootInfo)
  OBSERVABLE(BleDevice, std::optional<DeviceMicSettings>, micSettings, storeMicSettings)
  OBSERVABLE(BleDevice, bool, isHardwareRhythmActive, storeHardwareRhythmActive, false)
  OBSERVABLE(BleDevice, PowerOnSettings, powerOnSettings, storePowerOnSettings)
  OBSERVABLE(BleDevice, std::optional<SwitchType>, switchType, storeSwitchType)
  OBSERVABLE(BleDevice, int, turnOnFadeTime, storeTurnOnFadeTime, 2)
  OBSERVABLE(BleDevice, int, secondFadeTime, storeSecondFadeTime, 2)
  // For joining other systems. Never in a log.
  OBSERVABLE(BleDevice, std::optional<QString>, zigbeeSerialNumber, storeZigbeeSerialNumber)
  OBSERVABLE(BleDevice, std::optional<QString>, matterPairingCode, storeMatterPairingCode)
  OBSERVABLE(BleDevice, std::optional<QString>, matterQrCode, storeMatterQrCode)
  // In units of 12.5 cm; -1: unknown.
  OBSERVABLE(BleDevice, int, lightStripLength, storeLightStripLength, -1)
  OBSERVABLE(BleDevice, ProgramSlots, programSlots, storeProgramSlots)

  // Its firmware: what it is offered, and what is being installed right now.
  OBSERVABLE(BleDevice, std::optional<FirmwareUpdateTarget>, updateModel, storeUpdateModel)
  // Somebody has begun to update it. Until the rest has come, it answers nobody else.
  OBSERVABLE(BleDevice, bool, isHalfUpdated, storeIsHalfUpdated, false)
  OBSERVABLE(BleDevice, std::optional<FirmwareUpdateTarget>, activeFirmwareUpdate,
             storeActiveFirmwareUpdate)

  // The link.
  OBSERVABLE(BleDevice, BleDeviceState, sessionState, storeSessionState)
  OBSERVABLE(BleDevice, BleLinkPhase, linkPhase, storeLinkPhase)
  OBSERVABLE(BleDevice, BleAccessPhase, accessPhase, storeAccessPhase)
  OBSERVABLE(BleDevice, bool, needsReconnect, storeNeedsReconnect, false)
  OBSERVABLE(BleDevice, int, rssi, storeRssi, 0)

 public:
  static std::shared_ptr<BleDevice> create(int iconCode, const QString& deviceId,
                                           const QString& name, LightServices& services);
  ~BleDevice() override;

  const QString& deviceId() const { return deviceId_; }
  int iconCode() const { return iconCode_; }
  DeviceCategory category() const { return classifyDeviceCategory(iconCode_, name()); }
  bool isMock() const;
  DeviceCapabilities& capabilities() { return capabilities_; }
  const DeviceCapabilities& capabilities() const { return capabilities_; }
  EnergyStats& energy() { return energy_; }
  RhythmGroupRecord& rhythmGroup() { return rhythmGroup_; }

  // Connected, and it has let us in.
  bool isAuthorized() const;
  // The light follows music with its own microphone: what others tell it to show would be lost.
  bool isBusyWithOwnMusic() const;
  // On its way up to wake somebody, or down to lull them to sleep.
  bool isFading() const;

  // ---- What a person does with the light

  // Completes when the light has taken it; throws when it has not.
  QCoro::Task<void> setPower(bool on, ControlOptions options = {});
  // For sliders: what comes too fast is left out, but never the last value.
  void setBrightness(double brightness);
  void setColors(const std::optional<QList<PickedColor>>& colors);
  void setColorTemperature(int kelvin);
  // Also when another mode shows now.
  void selectTemperatureMode(int kelvin, ControlOptions options = {});
  void setEffect(const EffectSelection& effect, ControlOptions options = {});

  // What still waits to be sent is not wanted any more, since something else is to be shown.
  void dropWaiting();

  // Shows a scene, or its white where the light has no colours. False when the light did not take
  // it: then all is as before, unless something newer has come since.
  QCoro::Task<bool> applySceneWithResult(std::shared_ptr<SceneViewModel> scene, bool autoPlay,
                                         SceneApplyOptions options = {});
  // How many colours it shows side by side: all of kLightColors, one or none. A light with two to
  // four points shows one on all of them. One that has not told yet probably has them all.
  int colorSlots() const;
  bool hasColors() const { return colorSlots() > 0; }
  // Its scene as it shines: the light took it so, and it may have been edited since, or deleted.
  std::optional<SceneModel> shownScene() const;
  void unbindCurrentScene();
  // Sends a scene's colours. Without `autoPlay` the scene itself says whether it plays. A light
  // that shows it already stays as bright as it is. False when the guard dropped it; throws when
  // the light did not take it.
  QCoro::Task<bool> setCustomScene(SceneModel scene, std::optional<bool> autoPlay = {},
                                   SendGuard guard = {});
  QCoro::Task<bool> sendCustomSceneProtocol(QList<XyPoint> colors, int speed, bool playing,
                                            double brightness, SendGuard guard = {},
                                            LookChange shows = {});
  // One of the scenes that the lights know by number.
  QCoro::Task<bool> sendPresetSceneProtocol(int presetId, double brightness, SendGuard guard = {},
                                            LookChange shows = {});

  // ---- How the light behaves. All of these throw when it did not take the change.

  QCoro::Task<void> updateSwitchType(SwitchType type);  // Only some switches have one.
  QCoro::Task<void> setLightStripTotalLength(int length);
  QCoro::Task<void> setPowerOnSettings(PowerOnSettings settings);
  QCoro::Task<void> saveFadeTimes(int whenTurnedOn, int whenTurnedOff);
  QCoro::Task<void> setFirmwareType(FirmwareType type);
  QCoro::Task<void> resetDevice();  // The light forgets everything.
  // Asks anew, for 12 s at most.
  QCoro::Task<DeviceInfo> queryVersion(bool ofBootLoader);

  // While an update runs, the light belongs to it alone: nobody reconnects to it or tells it
  // anything. Throws when there is one already.
  void beginFirmwareUpdate(const FirmwareUpdateTarget& target);
  void endFirmwareUpdate();

  bool hasActiveProgram() const;  // It will wake somebody, or let them sleep.
  // Timers that the light keeps by itself, 0 to 8. What it has arrives in programSlots().
  QCoro::Task<void> queryTimerWakeSleepSlot(int index);
  QCoro::Task<void> queryAllTimerWakeSleepSlots();
  void askForPrograms();  // The same, when it is there, and without waiting.
  QCoro::Task<void> saveTimerWakeSleepSlot(ProgramScheduleData slot);
  QCoro::Task<void> deleteTimerWakeSleepSlot(int index);
  // One of them starts within a moment, or has just started.
  bool isTimerDue() const;
  // Frames lay over it when it was lost: if it fades now, a timer may have begun since.
  bool wasLeftCovered() const { return left_ && left_->isCovered; }
  // What it tells now may have happened long ago: it was away, or the computer has slept since
  // frames were laid over it.
  bool mayTellOldNews() const;
  // Also those that nobody has asked it for.
  QCoro::Task<void> switchOffTimers();
  // Lights run them by clocks of their own. They get the time as they connect; this tells it again.
  QCoro::Task<void> tellTime();

  // What the light has used arrives in energy().
  QCoro::Task<void> fetchPowerStats() { return energyReader_.fetchPowerStats(); }
  QCoro::Task<void> fetchCurrentPower() { return energyReader_.fetchCurrentPower(); }
  QCoro::Task<void> clearEnergyStats() { return energyReader_.clearEnergyStats(); }

  // Whether the light follows music with its own microphone.
  QCoro::Task<DeviceMicSettings> readDeviceMicSettings() { return microphone_.read(); }
  QCoro::Task<void> stopHardwareRhythm() { return microphone_.stop(); }

  // ---- The session's part

  LightSession& session() { return *session_; }

  // The only way to move the link; everything derived from the phases follows.
  void setPhases(BleAccessPhase access, BleLinkPhase link);
  void setSessionState(BleDeviceState state);
  void transitionToOffline(bool shouldReconnect);
  // All that the screens show of its look.
  LightLook look() const;
  // The same without a wish that is on its way, and may be refused.
  LightLook taken() const;
  // The light has taken a command.
  void learn(const LookChange& change);
  // Neither a wish nor an answer to one: it holds for both.
  void settle(const LookChange& change);
  // Frames of music lie over what it shows, or a colour to know lights apart.
  void cover();
  // It shows something else by now. When that is no scene any more, its scene hears of it.
  void hear(const LookChange& news);
  // The same, as the light itself has told it with this command. What it may only repeat is not
  // believed; what somebody has done at the light counts as a change by hand.
  void hearFromLight(CommandType told, const LookChange& news);
  // Asks it for something that it shows. The answer comes as its own news.
  void readBack(CommandType question, bool whenQuiet = false);
  // Asks how it shines: somebody else may have changed that. Returns once it has had time to
  // answer.
  QCoro::Task<void> hearOut();
  // It has answered the first questions of a session. What somebody has done at it since the last
  // one counts as a change by hand, too.
  void concludeLook();
  // A person's wish is on its way until the answer and all its copies are gone. The screens show it
  // so long, and then what the light has taken.
  [[nodiscard]] std::shared_ptr<void> wish(const LookChange& change);
  // What the application knows by its own doing counts as confirmed, like the light's own report.
  void confirmLightMode(LightMode mode);
  bool isLightModeConfirmed() const { return lightModeConfirmed_; }
  // Grows whenever a session begins or ends. Work that waits compares it, and stops when it is of
  // an older session.
  int sessionEpoch() const { return sessionEpoch_; }
  // What the light shows now is what it is left with.
  void beginEpoch();
  void setTemperatureRange(int minimum, int maximum);
  int withinTemperatureRange(int kelvin) const;
  void updateRssi(int rssi);
  void applyMicSettings(const DeviceMicSettings& settings);
  void hearDailyEnergy(double kwh) { energyReader_.hearDay(kwh); }

  // ---- Reconnection

  // Never during a firmware update, which needs the light for itself.
  bool isAutoReconnectEnabled() const { return autoReconnect_ && !activeFirmwareUpdate(); }
  void setAutoReconnectEnabled(bool enabled);
  void markNeedsReconnect();
  void clearNeedsReconnect();

  // ---- For the support

  QString label() const { return QStringLiteral("%1 (%2)").arg(name(), deviceId_); }
  void recordDiagnostic(const QString& text);
  QString diagnosticTrailText() const { return diagnosticTrail_.join(QStringLiteral(" | ")); }
  void beginDiagnosticTrail(const QString& firstEntry);
  void setLastConnectionFailureReason(const QString& text);
  void clearLastConnectionFailureReason() { lastFailure_.reset(); }
  const std::optional<QString>& lastConnectionFailureReason() const { return lastFailure_; }

 signals:
  // Every step of the link, also one that repeats the last.
  void connectionPhaseAnnounced(DeviceConnectionPhase phase);
  // A session has ended: whoever waits for an answer of the light waits in vain.
  void wentOffline();

 private:
  BleDevice(int iconCode, const QString& deviceId, const QString& name, LightServices& services);
  void enterState(BleDeviceState state);
  void watchDisplayColors();
  QList<QColor> computeDisplayColors() const;
  void show(const LightLook& look);
  void store(const LookChange& change);
  void endWish();
  void tellChangeAtLight(const LightLook& before, const LightLook& next);
  void followFade();
  // Whoever dims or colours a light wants it on, and it switches itself on.
  LookChange andOn(const LookChange& change) const;
  void showBrightness(double brightness);
  LookChange whiteOf(int kelvin) const;
  void showTemperature(int kelvin);
  void showWhiteOf(const SceneModel& scene, const SceneApplyOptions& options);
  void tellManualChange(const LookChange& change);
  // What the light tells may have crossed with a command, or repeat an older one.
  static constexpr Clock::Milliseconds kUnderWay{300};
  bool isUnderWay(Clock::Milliseconds sent) const {
    return services_.clock.elapsed() - sent < kUnderWay;
  }
  bool hasJustTaken() const { return isUnderWay(lastTaken_); }
  // Since the light was covered, and while it was away.
  bool hasTimerBegun() const;
  // A frame that was on its way has ended the timer that has just begun. Another program has set
  // it, or there would have been none.
  QCoro::Task<void> beginTimerAgain();
  void startMock();
  // In the way that this scene needs. False when the guard dropped it or the light did not take it.
  QCoro::Task<bool> tellScene(SceneModel scene, bool playing, SendGuard guard, LookChange shows);
  QCoro::Task<bool> sendScene(BlePacket scene, double brightness, SendGuard guard,
                              LookChange shows);
  QCoro::Task<bool> sendSceneColors(SceneModel scene, bool playing, SendGuard guard,
                                    LookChange shows);
  SendGuard newestSceneRequest(SendGuard guard);
  // Whether sending it again would change nothing.
  bool isShowingScene(const SceneModel& scene, bool playing) const;

  // A command that waits until its light can take it, and how the light looks then.
  struct Waiting {
    BlePacket command;
    LookChange shows;
    std::shared_ptr<void> wish;
  };
  using Writer = ThrottledWriter<Waiting>;
  Writer writerFor(Writer BleDevice::*writer, const char* what);
  void offer(Writer& writer, const BlePacket& command, const LookChange& change);
  QCoro::Task<bool> deliver(const Writer& writer, const char* what, Waiting waiting);
  // Commands that carry a brightness: an older one must not overtake a newer.
  SendGuard newestBrightness();

  const QString deviceId_;
  const int iconCode_;
  LightServices& services_;
  DeviceCapabilities capabilities_;
  EnergyStats energy_;
  bool lightModeConfirmed_ = false;
  int sessionEpoch_ = 0;
  bool autoReconnect_ = true;
  QMetaObject::Connection sceneWatch_;
  QStringList diagnosticTrail_;
  std::optional<QString> lastFailure_;

  EnergyReader energyReader_;
  DeviceMicrophone microphone_;
  RhythmGroupRecord rhythmGroup_;
  std::unique_ptr<LightSession> session_;
  std::unique_ptr<LightReplyHandler> replies_;
  bool mayBeDimmed_ = false;              // At the light itself, below what covers it.
  int sceneRequests_ = 0;                 // A newer one drops those that still wait.
  std::optional<SceneModel> takenScene_;  // See LightLook.
  std::shared_ptr<const LightLook> beforeEffect_;
  std::optional<LightMode> modeBeforeFade_;
  Timer fade_{services_.clock};
  // What the light shows, while the screens run ahead of it.
  std::optional<LightLook> taken_;
  int wishes_ = 0;
  Clock::Milliseconds lastTaken_{-1000}, lastCover_{-1000};
  int64_t coveredAt_ = 0;          // By the date, which goes on while the computer sleeps.
  std::optional<LightLook> left_;  // What it showed when its last session ended.
  ProgramSlots leftTimers_;        // What was known of them then.
  bool hasLeftInChange_ = false;   // Or perhaps something else, which was on its way.
  QSet<CommandType> doubted_;      // Asked again.
  int brightnessWriteEpoch_ = 0;
  Writer brightnessWriter_;
  Writer colorsWriter_;
  Writer temperatureWriter_;
  Writer effectWriter_;
};

DeviceConnectionPhase connectionPhaseOf(BleLinkPhase link, BleAccessPhase access);

// White space folded, and cut to what a log line can carry.
QString normalizeDiagnosticText(const QString& text);
