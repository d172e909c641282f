#pragma once

#include <QtQml/qqmlregistration.h>

#include "enum_names.h"

// What a light can be asked.
namespace command_types {
Q_NAMESPACE
QML_NAMED_ELEMENT(CommandTypes)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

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

}  // namespace command_types
using namespace command_types;
