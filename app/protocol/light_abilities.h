#pragma once

#include <QByteArray>
#include <span>

#include "command_type.h"
#include "device_capabilities.h"
#include "rows.h"

class BleDevice;

// What one light can do and another can't. A question finds out: a light answers what it knows, and
// is silent otherwise.
struct LightAbility {
  CommandType question;  // Its answer has the same code.
  // Takes the answer. False when it does not fit.
  bool (*hear)(BleDevice& light, const QByteArray& answer);

  // Whether the light can do it: unknown when a session begins, supported with the first answer.
  // Nothing stands here for what has rules of its own, such as the microphone.
  CapabilitySupport (DeviceCapabilities::*support)() const = nullptr;
  void (DeviceCapabilities::*setSupport)(const CapabilitySupport&) = nullptr;
  // Where that is stored, if it has to be known before the light is connected.
  int db::Device::*column = nullptr;
};

// In the order in which a light is asked.
std::span<const LightAbility> lightAbilities();

// Of a light that has not been asked yet, or one that is not there.
void assumeSupport(DeviceCapabilities& capabilities, CapabilitySupport support);
