#pragma once

#include "ble_packet.h"
#include "light_values.h"

// The packets that tell a light what to do, from values that mean something.

// Asks for what the command with the same code sets. Some want to know which of several.
BlePacket readRequest(CommandType command);
BlePacket readDailyEnergyRequest(int daysAgo);  // 0..29
BlePacket readFadeTimeRequest(bool whenTurnedOn);

BlePacket powerOnOffRequest(bool on);
// From 0 to 1. A light is never asked for less than its dimmest glow: off is another command.
BlePacket brightnessRequest(double brightness, BrightnessEncoding encoding);
BlePacket colorRequest(const QList<XyPoint>& colors);  // One colour for each colour point.
BlePacket colorTemperatureRequest(int kelvin);
BlePacket effectRequest(const EffectSelection& effect);
BlePacket presetSceneRequest(int sceneId, double brightness);
BlePacket customSceneRequest(const QList<XyPoint>& colors, double brightness, int speed,
                             bool playing);
// What does not fit into one write, from the fortieth segment on, is left out.
BlePacket phoneMicrophoneRhythmRequest(const QList<RhythmSegmentColor>& segments);

BlePacket powerReactionRequest(const PowerOnSettings& settings);
BlePacket fadeTimeRequest(bool whenTurnedOn, int fadeTime);
BlePacket switchTypeRequest(SwitchType type);
BlePacket stripLengthRequest(int length);
BlePacket deviceMicrophoneRequest(const QByteArray& settings);
BlePacket syncTimestampRequest(int64_t secondsSince1970);

BlePacket setTimerRequest(const ProgramScheduleData& slot);
BlePacket deleteTimerRequest(int index);
BlePacket queryTimerRequest(int index);

BlePacket clearEnergyRequest();
BlePacket setFirmwareTypeRequest(FirmwareType type);
// The light forgets everything. It only listens to the right confirmation.
BlePacket resetDeviceRequest(uint32_t confirmation);

// A colour as it travels: 4 bytes.
QByteArray encodeBleXyColor(XyPoint color);
