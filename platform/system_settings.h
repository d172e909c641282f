#pragma once

// Pages of the system's own settings.
enum class SystemSettingsPage { Bluetooth, BluetoothPrivacy };

// False when there is no program that could show it.
bool openSystemSettings(SystemSettingsPage page);
