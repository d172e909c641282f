#pragma once

#include <QtQml/qqmlregistration.h>
#include <QMetaEnum>
#include <QObject>
#include <QString>
#include <optional>

// The words that all of the application shares. A number behind a member is stored in the
// database or spoken by the lights; where there is none, the position counts.
namespace enumerations {
Q_NAMESPACE
QML_NAMED_ELEMENT(Enums)
// Many share a name, so QML says Enums.DeviceCategory.Bulb.
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

// ---- The link to a light

enum class BleLinkPhase { Offline, Connecting, Connected, Disconnecting };
Q_ENUM_NS(BleLinkPhase)

enum class BleAccessPhase { Unknown, Unauthenticated, Pairing, Authenticating, Authorized };
Q_ENUM_NS(BleAccessPhase)

enum class BleDeviceState { Offline, Connecting, Connected, Pairing, Authoring, Authored };
Q_ENUM_NS(BleDeviceState)

enum class DeviceConnectionPhase {
  Offline,
  Connecting,
  ProtocolPreparing,
  Pairing,
  Authenticating,
  Ready,
  Disconnecting,
  Failed
};
Q_ENUM_NS(DeviceConnectionPhase)

enum class DeviceAvailability { Offline, Connecting, Ready };
Q_ENUM_NS(DeviceAvailability)

// ---- What a light is and can do

// Stored as its position.
enum class CapabilitySupport { Unknown, Supported, Unsupported };
Q_ENUM_NS(CapabilitySupport)

enum class BrightnessEncoding { Unknown, OneByte, TwoBytes };
Q_ENUM_NS(BrightnessEncoding)

enum class DeviceKind { Unknown, Light, Socket, SwitchDevice, Other };
Q_ENUM_NS(DeviceKind)

enum class FirmwareType { Zigbee, Matter, Boot };
Q_ENUM_NS(FirmwareType)

enum class DeviceCategory {
  Bulb,
  LightStrip,
  CeilingLight,
  PortableLight,
  SmartPlug,
  SwitchDevice,
  Sensor
};
Q_ENUM_NS(DeviceCategory)

enum class PowerOnOption { DefaultOption, LastUsed, PowerRecovery, Custom };
Q_ENUM_NS(PowerOnOption)

enum class SwitchType { RockerSwitch, PushButton };
Q_ENUM_NS(SwitchType)

enum class DeviceMicMode { Unknown = -1, Disabled = 0, Music = 1, Sleep = 2 };
Q_ENUM_NS(DeviceMicMode)

// ---- What a light is asked

// The number is the command's code in a packet.
enum class CommandType {
  Auth = 0x0001,
  Brightness = 0x0002,
  Color = 0x0003,
  ColorTemperature = 0x0004,
  DeviceVersion = 0x0005,
  ZigbeeSN = 0x0006,
  MatterPairingCode = 0x0007,
  MatterQRCode = 0x0008,
  PowerOnOff = 0x0009,
  ResetDevice = 0x000A,
  PowerReaction = 0x000B,
  BleName = 0x000C,
  PresetScene = 0x000D,
  CustomScene = 0x000E,
  TimerWakeSleep = 0x000F,
  SyncTimestamp = 0x0010,
  Effect = 0x0011,
  CurrentMode = 0x0012,
  LightGradualTime = 0x0013,
  SwitchType = 0x0014,
  ChangeFirmware = 0x0015,
  GetPinCode = 0x0016,
  SetFirmwareType = 0x0017,
  GetBootVer = 0x0018,
  GetProtocolVersion = 0x0019,
  ReadCurrentPower = 0x0020,
  ReadTodayEnergy = 0x0021,
  ReadTotalEnergy = 0x0022,
  ReadDailyEnergy = 0x0023,
  ClearEnergyData = 0x0024,
  LightStripTotalLength = 0x0025,
  SideLength = 0x0026,
  ColorTemperatureRange = 0x0027,
  DeviceMicrophone = 0x0028,
  PhoneMicrophoneRhythm = 0x0029,
  MusicModeColor = 0x0030,
  GetRhythmSegmentCount = 0x0031,
  CalibrateMicrophone = 0x0033,
  RhythmGroup = 0x7F30
};
Q_ENUM_NS(CommandType)

enum class LightMode {
  PreScene = -1,
  Temperature = 1,
  Color = 2,
  Effect = 3,
  Sleep = 4,
  Wakeup = 5
};
Q_ENUM_NS(LightMode)

enum class EffectType {
  Candle = 1,
  Fireplace,
  Yellow,
  Glow,
  Underwater,
  Space,
  Sunbeam,
  Enchant,
  Prism,
  Milky
};
Q_ENUM_NS(EffectType)

enum class EffectVisualKind { Candle, Fireplace, CustomColor };
Q_ENUM_NS(EffectVisualKind)

// What is done with one of a light's timer slots.
enum class TimerSlotAction { Set, Delete, Query };
Q_ENUM_NS(TimerSlotAction)

enum class WakeOrSleep { Wake = 1, Sleep = 2 };
Q_ENUM_NS(WakeOrSleep)

// In minutes.
enum class FadeTime { TenMinutes = 10, TwentyMinutes = 20, ThirtyMinutes = 30 };
Q_ENUM_NS(FadeTime)

enum class TimerStyle { Sunrise = 1, TransitionToBright, Sunset, TransitionToDim };
Q_ENUM_NS(TimerStyle)

// ---- Groups of lights that follow the same music by themselves

enum class RhythmGroupOperation { Unknown = -1, Idle = 0, Forming, Joining, Leaving };
Q_ENUM_NS(RhythmGroupOperation)

enum class RhythmGroupLastResult {
  Unknown = -1,
  Ok = 0,
  BusyOrRejected,
  NetworkOrRoleMismatch,
  RadioFailed,
  Timeout,
  StorageFailed
};
Q_ENUM_NS(RhythmGroupLastResult)

enum class RhythmGroupNetworkRole {
  Unknown,
  NotJoined,
  ExternalGateway,
  PrivateLeader,
  PrivateFollower
};
Q_ENUM_NS(RhythmGroupNetworkRole)

enum class RhythmGroupMusicRole { Unknown = -1, Unassigned = 0, Leader, Follower };
Q_ENUM_NS(RhythmGroupMusicRole)

enum class RhythmGroupParseErrorKind {
  UnknownPrefix,
  InvalidLength,
  UnsupportedProtocolVersion,
  InvalidRegisteredCount
};
Q_ENUM_NS(RhythmGroupParseErrorKind)

// ---- Finding and commissioning a light

enum class BlePermissionStatus { Granted, Denied, PermanentlyDenied };
Q_ENUM_NS(BlePermissionStatus)

enum class BleReadiness { Available, Unauthorized, LocationServiceDisabled, BluetoothDisabled };
Q_ENUM_NS(BleReadiness)

enum class BleAuthOutcome { Authorized, Rejected, Disconnected, TimedOut };
Q_ENUM_NS(BleAuthOutcome)

enum class DeviceReconnectSessionPhase {
  Preparing = 1,
  PhysicalConnecting,
  ProtocolSettingUp,
  PairingCommand,
  Authenticating,
  Ready,
  Cleanup,
  Failure
};
Q_ENUM_NS(DeviceReconnectSessionPhase)

enum class ScanFlowPhase {
  Idle,
  Scanning,
  CandidateFound,
  Connecting,
  Authorizing,
  Initialized,
  Ready
};
Q_ENUM_NS(ScanFlowPhase)

enum class CommissioningProblem {
  None = 0,
  BluetoothDisabled = 1,
  PermissionDenied = 2,
  LocationServiceDisabled = 3,
  NeedsPowerCycle = 5,
  ScanTimeout = 6,
  ScanFailed = 7,
  ConnectionTimeout = 8,
  AuthorizationFailed = 9,
  Unknown = 10
};
Q_ENUM_NS(CommissioningProblem)

enum class PairingSessionPhase {
  Idle,
  Preparing,
  PhysicalConnecting,
  ProtocolSettingUp,
  PairingCommand,
  Authenticating,
  Initializing,
  Persisting,
  Success,
  Failure,
  Cleanup
};
Q_ENUM_NS(PairingSessionPhase)

enum class PairingFailureStage {
  PhysicalConnection,
  ProtocolSetup,
  PairCommand,
  Authentication,
  Cleanup,
  Unknown
};
Q_ENUM_NS(PairingFailureStage)

enum class PairingFailureCause {
  Timeout,
  Disconnected,
  AuthRejected,
  PermissionDenied,
  Cancelled,
  Unknown
};
Q_ENUM_NS(PairingFailureCause)

// ---- What lights show together

enum class LightingStep { Color, Temperature, Brightness, Power };
Q_ENUM_NS(LightingStep)

enum class LightingStepStatus { TransportAccepted, Simulated, Skipped, Failed };
Q_ENUM_NS(LightingStepStatus)

// Why a picked colour did not go to a light.
enum class CommandRejection {
  Cancelled,
  Disposed,
  NoSelection,
  InvalidTarget,
  UnknownCapability,
  Unsupported,
  Unavailable,
  Updating,
  CapabilityChanged,
  ColorChanged,
  InvalidDraft,
  TemperatureRangeUnknown,
  OutOfRange,
  Busy
};
Q_ENUM_NS(CommandRejection)

enum class LightingScopeKind { AllDevices, Room, Zone };
Q_ENUM_NS(LightingScopeKind)

enum class SceneType { Preset, Gradient };
Q_ENUM_NS(SceneType)

enum class ScenePlaybackStatus { Idle, Active, DynamicPlaying };
Q_ENUM_NS(ScenePlaybackStatus)

enum class HomePageMode { Normal, Editing, Brightness };
Q_ENUM_NS(HomePageMode)

// ---- The colour picker

enum class PickerPage { Temperature, StandardPage, SpecialPage, Effect };
Q_ENUM_NS(PickerPage)

// How a light with several colours spreads them over the wheel. Stored by name for each light.
enum class PointMode { Bracket, Mirrored, Scatter };
Q_ENUM_NS(PointMode)

// ---- Helpers

// As the database and ids write a member: "customColor".
template <typename Enum>
QString enumName(Enum value) {
  QString key = QString::fromLatin1(QMetaEnum::fromType<Enum>().valueToKey(int(value)));
  if (!key.isEmpty()) key[0] = key[0].toLower();
  return key;
}

// As logs write a member: "BleLinkPhase.connected".
template <typename Enum>
QString enumText(Enum value) {
  return QString::fromLatin1(QMetaEnum::fromType<Enum>().enumName()) + u'.' + enumName(value);
}

// A number from a light or a file as a member, or `fallback` when there is none with that number.
template <typename Enum>
Enum enumFromValue(int value, Enum fallback) {
  return QMetaEnum::fromType<Enum>().valueToKey(value) ? Enum(value) : fallback;
}

// The member with this name, if there is one.
template <typename Enum>
std::optional<Enum> enumFromName(const QString& name) {
  const QMetaEnum meta = QMetaEnum::fromType<Enum>();
  for (int i = 0; i < meta.keyCount(); ++i) {
    if (enumName(Enum(meta.value(i))) == name) return Enum(meta.value(i));
  }
  return std::nullopt;
}

DeviceKind deviceKindOfType(int deviceType);

}  // namespace enumerations
using namespace enumerations;
