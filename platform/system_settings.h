#pragma once

// Pages of the system's own settings.
enum class SystemSettingsPage { Bluetooth, BluetoothPrivacy, Location };

// False when there is no program that could show it.
bool openSystemSettings(SystemSettingsPage page);
