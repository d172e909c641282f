#pragma once

#include <QByteArray>
#include <cstdint>
#include <optional>

// What travels between a light and whoever controls it.
struct LightFrame {
  uint16_t command = 0;
  QByteArray payload;

  QByteArray seal() const;
  static std::optional<LightFrame> open(const QByteArray& bytes);
};

// The commands that simulated lights understand.
namespace light_command {
enum : uint16_t {
  Authenticate = 0x0001,
  Brightness = 0x0002,
  Color = 0x0003,
  Temperature = 0x0004,
  Version = 0x0005,
  SerialNumber = 0x0006,
  PairingCode = 0x0007,
  QrCode = 0x0008,
  Power = 0x0009,
  Reset = 0x000A,
  PowerReaction = 0x000B,
  PresetScene = 0x000D,
  CustomScene = 0x000E,
  Timer = 0x000F,
  SetClock = 0x0010,
  Effect = 0x0011,
  Mode = 0x0012,
  FadeTime = 0x0013,
  SwitchType = 0x0014,
  FirmwareType = 0x0017,
  BootVersion = 0x0018,
  ProtocolVersion = 0x0019,
  CurrentPower = 0x0020,
  EnergyToday = 0x0021,
  EnergyTotal = 0x0022,
  EnergyOfDay = 0x0023,
  ClearEnergy = 0x0024,
  StripLength = 0x0025,
  TemperatureRange = 0x0027,
  Microphone = 0x0028,
  MusicFrame = 0x0029,
  MusicColor = 0x0030,
  SegmentCount = 0x0031
};
// Settings that change nothing in a simulated light: it keeps them, and repeats them as it was
// told.
inline constexpr uint16_t keptAsTold[] = {SwitchType, StripLength};
}  // namespace light_command

// Numbers travel high byte first.
QByteArray bytesOf(uint16_t number);
QByteArray bytesOf(uint32_t number);
uint16_t wordAt(const QByteArray& bytes, qsizetype place);
uint32_t longAt(const QByteArray& bytes, qsizetype place);
